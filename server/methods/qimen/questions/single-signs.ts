import type { QuestionKind } from '../../../../contracts/answer.ts'
import { elementRuling } from '../../../calendar/element-relation.ts'
import { stemElement, stems } from '../../../calendar/ganzhi.ts'
import { godSenses } from '../readings/sign-senses.ts'
import { palaceOf } from '../palaces.ts'
import { arrivalOf, dueOf } from './due.ts'
import { heartRoles, pronounOf, type Finding, type Inquiry } from './inquiry.ts'
import { relationOf, tellBond } from './pairs.ts'
import {
  emptyIn,
  fact,
  gentleStandingOf,
  helpIn,
  searchFact,
  standingOf,
  toneInVoid,
  type Tone,
} from './reasons.ts'
import { placeName } from './signs.ts'

/**
 * Questions that one sign answers, by the palace where it stands. After 奇门遁甲秘笈大全 4 to 10, 奇门遁甲元灵经 4 to 15
 * and 奇门旨归 38.
 */

/** 开门 is the post. */
const posts: Record<number, [Tone, string]> = {
  1: [1, '入水为旺'],
  2: [1, '得土来生'],
  6: [1, '在本位，有力'],
  7: [1, '得金相助'],
  8: [0, '入墓，被压着'],
  5: [0, '停在中间'],
  9: [-1, '受火克，留不住'],
  3: [-1, '受迫，位子不稳'],
  4: [-1, '受迫，位子不稳'],
}

const bosses = {
  isBornBy: [1, '来生你，肯帮忙'],
  same: [0, '与你同气'],
  bears: [0, '等你先出力'],
  rules: [0, '不拦你'],
  isRuledBy: [-1, '来克你，不看好你'],
} as const

function findWork({ signs, person, name }: Inquiry): Finding {
  const [post, me, boss] = [signs.find('开'), signs.find(person), signs.find('符')]
  const [tone, why] = posts[post]!
  const [bossTone, bossWhy] = bosses[relationOf(me, boss)]
  const isVoid = signs.isVoid(post)
  return {
    verdict: isVoid ? toneInVoid(tone) : tone,
    facts: [
      fact(tone, `开门（职位）在${placeName(post)}，${why}`, post),
      ...(isVoid ? [emptyIn(post)] : signs.isPressed(post) ? [] : [helpIn(signs, post, true)]),
      fact(bossTone, `值符（上司）在${placeName(boss)}，${bossWhy.replaceAll('你', name)}`, boss),
    ],
    marks: [
      { id: post, word: '职' },
      { id: me, word: name, standing: standingOf(signs, person, name) },
    ],
    due: dueOf(signs, post),
  }
}

/** 天芮 is the illness. */
const courses: Record<number, [Tone, string]> = {
  3: [1, '受木克，病会退'],
  4: [1, '受木克，病会退'],
  6: [-1, '正在势头上，别拖'],
  7: [-1, '正在势头上，别拖'],
  1: [0, '拖得久，治得好'],
  9: [0, '得火来生，容易反复'],
}

const lives: Record<string, [Tone, string]> = {
  死: [-1, '气力弱，大意不得'],
  生: [1, '得生门，有生机'],
}

function findIllness({ signs, person, name }: Inquiry): Finding {
  const [illness, patient, doctor] = [signs.find('芮'), signs.find(person), signs.find('心')]
  const isVoid = signs.isVoid(illness)
  const isCured = relationOf(doctor, illness) === 'rules'
  const [course, why] = isVoid
    ? ([0, '逢空亡，新病易退，老病要当心'] as const)
    : (courses[illness] ?? [0, '不进不退'])
  const isTreatable = course === 0 && isCured && !isVoid
  // Nobody is steady in a palace where his illness grows.
  const isHard = illness === patient && course < 0
  const [life, sign] = lives[signs.at(patient).door] ?? [0, isHard ? '与病同宫，要歇着养' : '人还稳']
  const facts = [
    fact(course, `天芮（病）在${placeName(illness)}，${isTreatable ? '治得住' : why}`, illness),
    fact(
      life,
      `${signs.called(person)}（${name === '你' ? '病人' : name}）在${placeName(patient)}，${sign}`,
      patient,
    ),
  ]
  const curing = stems.filter((stem) => stemElement(stem) === elementRuling(palaceOf(illness).element))
  return {
    verdict: life || (isTreatable ? 1 : course),
    facts: [
      ...(life ? facts.reverse() : facts),
      ...(isCured ? [fact(1, `天心（医生）在${placeName(doctor)}，克得住病，治疗见效`, doctor)] : []),
    ],
    marks: [
      { id: illness, word: '病' },
      { id: patient, word: '人' },
    ],
    due: { unit: 'day', signs: curing, what: '见轻' },
  }
}

/** 坤 is the mother. */
function findBirth({ signs }: Inquiry): Finding {
  const { door } = signs.at(2)
  const [tone, why]: [Tone, string] =
    door === '伤' || door === '杜'
      ? [-1, `受${door}门克，要多休养`]
      : door === '休'
        ? [-1, '克着休门，胎气要养']
        : [1, '安稳']
  const [isVoid, wonder] = [signs.isVoid(2), signs.wonderIn(2)]
  const child = gentleStandingOf(signs, '时', '孩子')
  return {
    verdict: isVoid ? toneInVoid(tone) : tone,
    facts: [
      fact(tone, `坤宫（母亲）${why}`, 2),
      ...(isVoid ? [fact(-1, '坤宫逢空亡，还要等一等', 2)] : []),
      ...(wonder && !isVoid ? [fact(1, `坤宫有${wonder}奇，孩子好`, 2)] : []),
      child,
    ],
    marks: [
      { id: 2, word: '母' },
      { id: signs.find('时'), word: '孩', standing: child },
    ],
    due: { unit: 'day', signs: [signs.at(signs.find('使')).heaven[0]!] },
  }
}

/** 开门 is the judge, 值符 who sued, 值使 the accused. */
function findTrial({ signs, isSecond }: Inquiry): Finding {
  const [judge, plaintiff, accused] = [signs.find('开'), signs.find('符'), signs.find('使')]
  const [mine, its] = isSecond ? [accused, plaintiff] : [plaintiff, accused]
  const favours = (id: number) =>
    ({ bears: 1, isRuledBy: 0, isBornBy: 0, same: 0, rules: -1 })[relationOf(judge, id)]
  const isVoid = signs.isVoid(judge)
  const leaning = isVoid ? 0 : (Math.sign(favours(mine) - favours(its)) as Tone)
  const strength = ({ isBornBy: 1, same: 0, bears: -1, rules: 1, isRuledBy: -1 } as const)[
    relationOf(mine, its)
  ]
  const why = { 1: '偏向你这边', 0: '不偏不倚', [-1]: '偏向对方' }[leaning]
  const places =
    mine === its ? `你和对方同在${placeName(its)}` : `你在${placeName(mine)}，对方在${placeName(its)}`
  return {
    verdict: leaning || strength,
    facts: [
      fact(leaning, `开门（法官）在${placeName(judge)}，${isVoid ? '逢空亡，一时审不下来' : why}`, judge),
      fact(strength, `${places}，${tellBond(mine, its, strength)}`, mine, its),
    ],
    marks: [
      { id: mine, word: '你' },
      { id: its, word: '他' },
      { id: judge, word: '官' },
    ],
    due: dueOf(signs, judge),
  }
}

/** 六合 is who or what ran away: a door that lets nobody through has stopped it. */
function findRunaway({ signs }: Inquiry): Finding {
  const id = signs.find('合')
  const { door } = signs.at(id)
  const isVoid = signs.isVoid(id)
  const tone: Tone = isVoid || '开休生杜'.includes(door) ? -1 : door === '中' ? 0 : 1
  // 死门 stops as the others do, but nobody who misses somebody wants to read its name.
  const halted = door === '死' ? '已经停下' : `遇${door}门，已经停下`
  const why = isVoid ? '逢空亡，又往别处去了' : tone > 0 ? halted : `是${door}门，还在走动`
  return {
    verdict: tone,
    facts: [fact(tone, `六合（要找的）在${placeName(id)}，${why}`, id), searchFact(signs, id, tone)],
    marks: [{ id, word: '寻' }],
    due: dueOf(signs, id),
  }
}

/** 庚 tells when somebody comes home. */
function findReturn({ signs }: Inquiry): Finding {
  const id = signs.find('庚')
  const [tone, why]: [Tone, string] = signs.isStill
    ? [-1, '全盘不动，人还没动身']
    : signs.isVoid(id)
      ? [-1, '逢空亡，归期落空']
      : signs.isNear(id)
        ? [1, '已在近处']
        : [0, '还在远处']
  return {
    verdict: tone,
    facts: [
      fact(tone, `庚（归期）在${placeName(id)}，${why}`, id),
      gentleStandingOf(signs, '时', '在外的人'),
    ],
    marks: [{ id, word: '归' }],
    due: arrivalOf(signs),
  }
}

function findMessage({ signs }: Inquiry): Finding {
  const id = signs.find('景')
  const [tone, why]: [Tone, string] = signs.isVoid(id)
    ? [-1, '逢空亡，没有下文']
    : signs.isPressed(id)
      ? [-1, '门被迫，传不过来']
      : signs.isNear(id)
        ? [1, '在近处，来得快']
        : [0, '在远处，来得慢']
  return {
    verdict: tone,
    facts: [fact(tone, `景门（消息）在${placeName(id)}，${why}`, id), standingOf(signs, '丁', '信')],
    marks: [{ id, word: '信' }],
    due: arrivalOf(signs),
  }
}

const secrets: Record<string, string> = {
  阴: '太阴，有些往来没跟你说',
  合: '六合，身边来往的人多',
  玄: '玄武，话没有说全',
  朱: '朱雀，话没有说全',
}

const closeness = {
  isBornBy: '对方的心还向着你',
  same: '两人脾气相投',
  bears: '你付出得多些',
  rules: '你管得紧些',
  isRuledBy: '两人有摩擦，好好谈谈',
}

function findAffair(inquiry: Inquiry): Finding {
  const { signs } = inquiry
  const { self, partner } = heartRoles(inquiry)
  const [mine, its] = [signs.find(self), signs.find(partner)]
  const secret = secrets[signs.at(its).god]
  const tone = secret ? -1 : 1
  return {
    verdict: tone,
    facts: [
      fact(
        tone,
        `${signs.called(partner)}（对方）在${placeName(its)}，同宫${secret ? `有${secret}` : '没有太阴、六合、玄武'}`,
        its,
      ),
      fact(0, `${signs.called(self)}（你）在${placeName(mine)}，${closeness[relationOf(mine, its)]}`, mine),
    ],
    marks: [
      { id: its, word: pronounOf(partner) },
      { id: mine, word: '你' },
    ],
  }
}

function findWeather({ signs }: Inquiry): Finding {
  const hasWater = (star: string) => {
    const id = signs.find(star)
    const { heaven, earth } = signs.at(id)
    return [1, 3, 7].includes(id) && /[壬癸]/.test(heaven + earth)
  }
  const rain = ['柱', '蓬'].find(hasWater)
  const sun = ['英', '辅'].find((star) => [3, 4, 9].includes(signs.find(star)))
  const tone: Tone = rain ? -1 : sun ? 1 : 0
  const [wet, dry] = [rain ?? '柱', sun ?? '英']
  const [wetAt, dryAt] = [signs.find(wet), signs.find(dry)]
  return {
    verdict: tone,
    facts: [
      fact(tone, `天${wet}（雨）在${placeName(wetAt)}，${rain ? '带着壬癸水' : '不带水'}`, wetAt),
      fact(
        tone,
        `天${dry}（晴）在${placeName(dryAt)}，${!sun ? '不得位' : rain ? '压不住雨' : '得位'}`,
        dryAt,
      ),
    ],
    marks: [
      { id: wetAt, word: '雨' },
      { id: dryAt, word: '晴' },
    ],
  }
}

const companions: Record<string, [Tone, string]> = {
  符: [1, '有贵人'],
  阴: [1, '暗中有人帮'],
  合: [1, '人缘好'],
  天: [1, '宜往外走'],
  地: [0, '求稳为上'],
  常: [0, '多应酬'],
  蛇: [-1, '多虚惊'],
  虎: [-1, '防碰伤争执'],
  玄: [-1, '防丢失受骗'],
  勾: [-1, '事情牵扯'],
  朱: [-1, '防口舌'],
}

/** 运势 and 家人: how somebody fares. */
function findFortune({ signs, person, name: who }: Inquiry): Finding {
  const id = signs.find(person)
  const isSelf = person === '日'
  const { tone } = helpIn(signs, id)
  const wonder = signs.wonderIn(id)
  const { god } = signs.at(id)
  const [godTone, sense] = companions[god]!
  const isVoid = signs.isVoid(id)
  return {
    verdict: isVoid ? 0 : tone || (wonder ? 1 : 0),
    facts: [
      isVoid
        ? fact(0, `${signs.called(person)}（${who}）在${placeName(id)}，逢空亡，好坏都不大`, id)
        : (isSelf ? standingOf : gentleStandingOf)(signs, person, who),
      ...(wonder ? [fact(1, `${placeName(id)}有${wonder}奇，得人帮忙`, id)] : []),
      fact(godTone, `${godSenses[god]!.fullName}同宫，${sense}`),
    ],
    marks: [{ id, word: who }],
  }
}

const finders: Partial<Record<QuestionKind, (inquiry: Inquiry) => Finding>> = {
  工作: findWork,
  疾病: findIllness,
  孕育: findBirth,
  官司: findTrial,
  走失: findRunaway,
  行人: findReturn,
  消息: findMessage,
  外遇: findAffair,
  天气: findWeather,
}

export const findBySign = (inquiry: Inquiry): Finding => (finders[inquiry.kind] ?? findFortune)(inquiry)
