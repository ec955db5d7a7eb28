import type { Relation } from '../../../contracts/relation.ts'
import type { ZiweiStar } from '../../../contracts/ziwei/chart.ts'
import type { ZiweiHepanDimension, ZiweiHepanResult, ZiweiHepanSide } from '../../../contracts/ziwei/hepan.ts'
import { branchRelation } from '../../calendar/branch-relations.ts'
import { babyNote, say, type Line } from '../../classics/listener.ts'
import { pairAdvice, pairAnswers, troubleIn, type Person } from './pair-advice.ts'
import { branchOfIndex, mainStarsOf, palaceAt, reachOf } from './ring.ts'
import { spouseNotes } from './spouse-notes.ts'
import { listed, sidesOf } from './telling.ts'

/**
 * Two charts side by side. What to look at is told by those who match couples by Ziwei; no book gives it weights, so
 * each point counts the same, and the answer says so.
 */

interface Side extends Person {
  /** The palace that stands for people like the other one. */
  palace: string
}

type Grade = 'yes' | 'partly' | 'no'
interface Finding {
  grade: Grade
  text: string
}

const points: Record<Grade, number> = { yes: 90, partly: 60, no: 30 }
const tones = { yes: 'good', partly: '', no: 'bad' } as const

const shared = (some: readonly string[], others: readonly string[]) =>
  some.filter((name) => others.includes(name))

/** A palace with its main stars, and how it is called in a sentence. */
function look({ name, cast }: Person, palace: string) {
  const index = palace === '身宫' ? cast.body : palaceAt(cast.soul, palace)
  const { stars, isBorrowed } = mainStarsOf(cast, index)
  return {
    index,
    isBorrowed,
    stars: stars.map((star) => star.name),
    called: `${name}的${palace}${isBorrowed ? '（空宫，借对宫）' : ''}`,
  }
}

const starsInReach = ({ cast }: Side) =>
  reachOf(cast.soul).flatMap((at) => cast.palaces[at]!.majorStars.map(({ name }) => name))

/** What somebody looks for in a partner or a friend stands in that palace; what the other one is, in 命宫 and 身宫. */
function wish(one: Side, other: Side): Finding {
  const { stars, called } = look(one, one.palace)
  const wanted = `${called}有${listed(stars)}`
  for (const palace of ['命宫', '身宫'] as const) {
    const there = look(other, palace)
    const met = shared(stars, there.stars)
    if (met.length) return { grade: 'yes', text: `${wanted}，${there.called}也有${listed(met)}` }
  }
  const near = shared(stars, starsInReach(other))
  return near.length
    ? { grade: 'partly', text: `${wanted}，${listed(near)}在${other.name}命宫的三方四正` }
    : { grade: 'no', text: `${wanted}，${other.name}的命宫、身宫与三方四正都没有` }
}

/** The other one's stars in one's own reach: what he is plays a part in one's life. */
function presence(one: Side, other: Side): Finding {
  const reach = starsInReach(one)
  const where = `${one.name}命宫的三方四正`
  const [soul, body] = [look(other, '命宫'), look(other, '身宫')]
  const met = shared(soul.stars, reach)
  if (met.length) return { grade: 'yes', text: `${soul.called}有${listed(met)}，也在${where}` }
  const late = shared(body.stars, reach)
  return late.length
    ? { grade: 'partly', text: `${body.called}有${listed(late)}，也在${where}` }
    : { grade: 'no', text: `${soul.called}有${listed(soul.stars)}，不在${where}` }
}

const families: [name: string, stars: string[]][] = [
  ['杀破狼', ['七杀', '破军', '贪狼']],
  ['机月同梁', ['天机', '太阴', '天同', '天梁']],
  ['紫府廉武相', ['紫微', '天府', '廉贞', '武曲', '天相']],
  ['巨日', ['巨门', '太阳']],
]
const familiesOf = (stars: readonly string[]) =>
  families.filter(([, members]) => shared(stars, members).length).map(([name]) => name)

function kinship(one: Side, other: Side): Finding {
  const [first, second] = [look(one, '命宫'), look(other, '命宫')]
  const text = `${first.called}有${listed(first.stars)}，${second.called}有${listed(second.stars)}`
  const [common] = shared(familiesOf(first.stars), familiesOf(second.stars))
  if (common) return { grade: 'yes', text: `${text}，同属${common}` }
  for (const [side, soul] of [
    [one, second],
    [other, first],
  ] as const) {
    const body = look(side, '身宫')
    const [late] = shared(familiesOf(body.stars), familiesOf(soul.stars))
    if (late)
      return { grade: 'partly', text: `${text}；${body.called}有${listed(body.stars)}，才同属${late}` }
  }
  return { grade: 'no', text: `${text}，不是同一星系` }
}

function birthYears(one: Side, other: Side): Finding {
  const [first, second] = [one.cast.year[1]!, other.cast.year[1]!]
  const relation = branchRelation(first, second)
  const isGood = relation === '六合' || relation === '三合' || relation === '同支'
  return {
    grade: isGood ? 'yes' : relation ? 'no' : 'partly',
    text: `${one.name}生于${one.cast.year}年，${other.name}生于${other.cast.year}年，年支${relation || '无冲合刑害'}`,
  }
}

function calm(side: Side): Finding {
  const { name, palace } = side
  const { blocked, hard } = troubleIn(side, palace)
  const found = [...blocked, ...hard]
  return found.length
    ? {
        grade: blocked.length || hard.length > 1 ? 'no' : 'partly',
        text: `${name}的${palace}有${listed(found)}`,
      }
    : { grade: 'yes', text: `${name}的${palace}没有煞星与化忌` }
}

interface Point {
  key: keyof (typeof pairAdvice)['couple']
  /** 本宫 is the palace that stands for people like the other one. */
  name: string
  judge: (one: Side, other: Side) => Finding[]
  /** What it comes to where the charts meet, and where they don't. */
  met: string
  missed: string
}

const pointsOfMatch: Point[] = [
  {
    key: 'fuqi',
    name: '本宫与对方命身',
    judge: (one, other) => [wish(one, other), wish(other, one)],
    met: '本宫的主星与对方相应',
    missed: '本宫的主星与对方不相应',
  },
  {
    key: 'sanfang',
    name: '命宫三方四正',
    judge: (one, other) => [presence(one, other), presence(other, one)],
    met: '主星互见于三方四正',
    missed: '主星不见于对方的三方四正',
  },
  {
    key: 'xingxi',
    name: '命宫星系',
    judge: (one, other) => [kinship(one, other)],
    met: '命宫同属一个星系',
    missed: '命宫不是同一星系',
  },
  {
    key: 'nianzhi',
    name: '生年地支',
    judge: (one, other) => [birthYears(one, other)],
    met: '生年地支相合',
    missed: '生年地支不合',
  },
  {
    key: 'shaji',
    name: '本宫煞忌',
    judge: (one, other) => [calm(one), calm(other)],
    met: '本宫少煞忌',
    missed: '本宫见煞忌',
  },
]

const mean = (values: readonly number[]) =>
  Math.round(values.reduce((sum, value) => sum + value, 0) / values.length)

const levels: [from: number, stars: number, label: string][] = [
  [78, 5, '处处相投'],
  [66, 4, '多处相合'],
  [50, 3, '合多于不合'],
  [42, 2, '要多磨合'],
  [0, 1, '差异明显'],
]

/** Which palace tells of the other one: for parent and child it is another one on each side. */
const palaces: Record<Relation, [ofElder: string, ofYounger: string]> = {
  couple: ['夫妻宫', '夫妻宫'],
  parent: ['子女宫', '父母宫'],
  kin: ['兄弟宫', '兄弟宫'],
  friend: ['交友宫', '交友宫'],
  work: ['交友宫', '交友宫'],
}

export function matchPair(first: Person, second: Person, relation: Relation): ZiweiHepanResult {
  const [ofElder, ofYounger] = palaces[relation]
  const isElder = first.age >= second.age
  const one = { ...first, palace: isElder ? ofElder : ofYounger }
  const other = { ...second, palace: isElder ? ofYounger : ofElder }
  const named = (text: string) => text.replaceAll('本宫', [...new Set([one.palace, other.palace])].join('、'))
  const dimensions = pointsOfMatch.map(({ key, name, judge }): ZiweiHepanDimension => {
    const findings = judge(one, other)
    return {
      key,
      name: named(name),
      score: mean(findings.map(({ grade }) => points[grade])),
      items: findings.map(({ grade, text }) => ({ tone: tones[grade], text })),
    }
  })
  const score = mean(dimensions.map((dimension) => dimension.score))
  const [, stars, label] = levels.find(([from]) => score >= from)!
  const graded = (isSo: (score: number) => boolean) =>
    pointsOfMatch.filter((_, at) => isSo(dimensions[at]!.score))
  const met = graded((each) => each > points.partly)
  const missed = graded((each) => each < points.partly)
  const desc = [met.map((point) => point.met), missed.map((point) => point.missed)]
    .map((told) => named(told.join('，')))
    .filter(Boolean)
    .join('；')
  const listener = { ages: [one.age, other.age], relation }
  return {
    relation,
    level: { stars, label, desc: desc || '各项都只是部分相合' },
    score,
    yuanfen: null,
    dimensions,
    persons: { a: sideOf(one, other, relation), b: sideOf(other, one, relation) },
    advice: [
      babyNote([one, other]),
      ...pairAnswers[relation](isElder ? [one, other] : [other, one]),
      ...missed.map(({ key }) => pairAdvice[relation][key]),
    ]
      .map((line) => say(listener, line))
      .filter(Boolean),
    disclaimer: '五项同等计分，古书并没有给出轻重。分数只表示相合的多少，仅供传统文化参考。',
  }
}

type Wordings = Record<string, { well?: Line; badly?: Line }>

/** In place of what 父母宫 says of one's own father or mother: the other one may be an aunt or a mother-in-law. */
const ofElders: Wordings = {
  太阳: {
    well: '得长辈照顾，彼此亲近',
    badly: {
      text: '与长辈相聚少，或看法不合',
      child: '长辈忙，要多留时间在一起',
      youth: '与长辈相聚少，或看法不合',
    },
  },
  太阴: {
    well: '长辈慈爱，彼此亲近',
    badly: {
      text: '与长辈相聚少，或为对方操心',
      child: '长辈忙，要多留时间在一起',
      youth: '与长辈相聚少，或为对方操心',
    },
  },
}

/** In place of what 子女宫 says of children at home. */
const ofYounger: Wordings = { 天同: { well: '晚辈乖巧，与家里亲近' } }

/** The same of what only children do, beside somebody who has grown up. */
const ofGrownUps: Wordings = {
  紫微: { badly: '晚辈小时候个性强' },
  天机: { well: '晚辈小时候聪明好动' },
  天同: { ...ofYounger.天同, badly: '晚辈小时候娇惯' },
  贪狼: { badly: '晚辈小时候贪玩' },
  巨门: { well: '晚辈小时候善于表达', badly: '晚辈小时候爱顶嘴' },
}

const wordingsBeside = (palace: string, other: Side): Wordings =>
  palace === '父母宫' ? ofElders : palace === '子女宫' ? (other.age < 30 ? ofYounger : ofGrownUps) : {}

/** 子女宫 and 交友宫 tell of nephews and of colleagues too. */
const othersToo: Partial<Record<Relation, [said: RegExp, here: string]>> = {
  parent: [/子女/g, '晚辈'],
  work: [/(?<!酒肉)朋友/g, '同伴'],
}

function sideOf(side: Side, other: Side, relation: Relation): ZiweiHepanSide {
  const { cast, palace, age } = side
  const { index, stars, isBorrowed } = look(side, palace)
  const listener = { ages: [age], relation }
  const noteOf = (star: ZiweiStar) => {
    if (relation !== 'couple') {
      const { first, isWeak } = sidesOf({ ...cast, listener }, index, star)!
      const own = wordingsBeside(palace, other)[star.name]?.[isWeak ? 'badly' : 'well']
      const [said, here] = othersToo[relation] ?? ['', '']
      return { summary: say(listener, own ?? first).replace(said, here), traits: '', timing: '' }
    }
    const { summary, traits, age: suited, timing } = spouseNotes[star.name]!
    // How one finds somebody. At fifty most have.
    return {
      summary,
      traits: suited && age < 50 ? `${traits}，${suited}` : traits,
      timing: say(listener, timing),
    }
  }
  return {
    name: side.name,
    fuqi: {
      palace,
      branch: branchOfIndex(index),
      stars,
      borrowed: isBorrowed,
      notes: mainStarsOf(cast, index)
        .stars.map((star) => ({ star: star.name, ...noteOf(star) }))
        .filter(({ summary }) => summary),
    },
  }
}
