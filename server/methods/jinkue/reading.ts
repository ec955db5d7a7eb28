import type { Answer } from '../../../contracts/answer.ts'
import {
  practicalReadingSource,
  type JinkueReading,
  type JinkueSection,
  type JinkueTiming,
} from '../../../contracts/jinkue.ts'
import { voidBranches } from '../../calendar/ganzhi.ts'
import { judge, nameUsed, spiritAt, type Judgement, type Reason } from './judgement.ts'
import {
  countYang,
  innerStrength,
  isVoid,
  isYang,
  placeKeys,
  usedPlace,
  type Lesson,
  type PlaceKey,
  type Places,
} from './lesson.ts'
import { lackingPlaces, missingElement, mixtureOf, patternsOf } from './patterns.ts'
import { generalOn, spiritOn } from './placements.ts'
import { besideAnswer, sayingsBeside } from '../../classics/beside-answer.ts'
import { readQuestion } from '../../questions/question.ts'
import { answerMatter, matterKindOf, timesFor } from './question-answer.ts'
import { spiritSaying } from './spirit-sayings.ts'
import { spirits } from './spirits.ts'
import { bondsOf, fullNames, motionsOf, namePlace, relationsOf } from './ties.ts'
import { nextDecade, timingsOf } from './timing.ts'

// ---- Short lines, which the lesson shows too ----

/** Which position is used by yin and yang, and where the matter therefore lies. */
function yinYang(places: Places): { rule: string; scope: string } {
  switch (countYang(places)) {
    case 4:
      return { rule: '四位纯阳，取贵神', scope: '为外面、远处的事，宜主动出外' }
    case 3:
      return { rule: '三阳一阴，取其独阴', scope: '事在女子' }
    case 2:
      return {
        rule: '二阴二阳，取将神',
        scope: isYang(places.将) ? '将神属阳，事在男子' : '将神属阴，事在女子',
      }
    case 1:
      return { rule: '三阴一阳，取其独阳', scope: '事在男子' }
    default:
      return { rule: '四位纯阴，取将神', scope: '为里面、近处的事，宜守不宜攻' }
  }
}

export const usedSummary = (places: Places): string => `${nameUsed(places)}，${yinYang(places).rule}`

export function motionSummary(day: string, places: Places): string {
  const names = motionsOf(places).map(({ name, from }) =>
    isVoid(day, places[from]) ? `${name}（落空）` : name,
  )
  return `动象：${names.join('、')}`
}

function voidSummary(day: string, places: Places): string {
  const hollow = placeKeys.filter((key) => isVoid(day, places[key])).map((key) => namePlace(places, key))
  const missing = missingElement(day)
  return [
    `${voidBranches(day)}，${hollow.length ? `${hollow.join('、')}落空` : '四位都不落空'}`,
    ...(lackingPlaces(day, places).length ? [`本旬缺${missing}而课中见${missing}，为四大空亡`] : []),
  ].join('；')
}

// ---- The verdict with its reasons ----

const because = (reasons: readonly Reason[]) =>
  reasons.map(({ ground, says }) => `${ground}，${says}`).join('；')

const gate = (flag: string, basis: string, verdict: string) => ({ flag, basis, verdict })

/** What has to be seen before anything else. */
function gatesOf({ day, places }: Lesson, { hollow, verdict }: Judgement, answer: Answer | null) {
  const gates = [
    ...hollow.map((reason) => gate('旬空', reason.ground, weighed(reason, verdict).says)),
    ...patternsOf(places)
      .filter(({ isBarrier }) => isBarrier)
      .map(({ name, ground, says }) => {
        const left = besideAnswer(says, answer).replace(/。$/, '')
        // Where the matter comes about all the same, its opening is enough.
        const told = verdict === '事可成' ? left.split('，')[0]! : left
        return gate(name, ground, told && weighed({ ground, says: told, weight: -1 }, verdict).says)
      }),
  ]
  const lacking = lackingPlaces(day, places).map((key) => namePlace(places, key))
  if (lacking.length) {
    const basis = `本旬缺${missingElement(day)}，课中却有${lacking.join('、')}`
    gates.push(gate('四大空亡', basis, '吉凶都要打折扣'))
  }
  const prison = [places.将.branch, places.方.branch].find((branch) => '辰戌'.includes(branch))
  if (places.神.name === '贵人' && prison)
    gates.push(gate('贵人入狱', `贵人临${prison}`, '贵人不理事，托人无益'))
  return gates
}

/** They say nothing where nobody is ill. */
const ofIllness = ['丧车', '三丘', '四墓', '病符']

const steps = [...'一二三四五六七八九十']

/** A sign that the others outweigh says so. */
function weighed(reason: Reason, verdict: Judgement['verdict']): Reason {
  const { weight, says } = reason
  if (verdict === '事可成' && weight < 0) return { ...reason, says: `虽有“${says}”之象，不碍大局` }
  if (verdict === '事不成' && weight > 0) return { ...reason, says: `虽有“${says}”之象，抵不过阻力` }
  return reason
}

function ironVerdict(
  lesson: Lesson,
  judgement: Judgement,
  matter: string,
  [timing]: readonly JinkueTiming[],
  answer: Answer | null,
) {
  const { day, places, spirits: found } = lesson
  const used = usedPlace(places)
  const { head, days } = nextDecade(day)
  const { verdict, headline, hollow, strength, signs } = judgement
  const isNew = (name: string) => signs.every(({ ground }) => ground !== spiritAt(name, used))
  return {
    headline: answer?.verdict.replace(/。$/, '') ?? headline,
    gate: gatesOf(lesson, judgement, answer),
    steps: [
      ...strength.map((reason) => ({ step: '用爻', ...weighed(reason, verdict) })),
      ...signs.slice(0, 5).map((reason) => ({ step: matter, ...weighed(reason, verdict) })),
      ...(timing ? [{ step: '应期', ground: timing.note, says: timing.result }] : []),
    ].map(({ step, ground, says }, at) => ({ no: steps[at]!, step, basis: ground, verdict: says })),
    cautions: [
      ...found[used]
        .filter((name) => spirits[name]!.isBad && !ofIllness.includes(name) && isNew(name))
        .flatMap((name) => besideAnswer(spiritLine(name, used), answer) || []),
      ...(matter === '疾病' || matter === '孕育' ? ['身体的事以医生的诊断为准。'] : []),
    ],
    remedy:
      verdict !== '事可成' && hollow.some(({ weight }) => weight < 0)
        ? [`用爻落空，等${head}日（占日后第${days}天）出旬再看。`]
        : [],
  }
}

// ---- What else the positions say ----

const spiritLine = (name: string, ...keys: PlaceKey[]) => `${spiritAt(name, ...keys)}：${spirits[name]!.says}`

function spiritLines({ spirits: found }: Lesson): string[] {
  const names = new Set(placeKeys.flatMap((key) => found[key]))
  return [...names].map((name) => spiritLine(name, ...placeKeys.filter((key) => found[key].includes(name))))
}

const section = (label: string, text: string, source = ''): JinkueSection => ({
  label,
  text,
  source,
  verse_text: '',
  analysis: '',
  categoryBreakdown: {},
  shenshaOverlay: [],
})

/** A practitioner looks for each by its name, also where the answer leaves nothing more to say. */
const patternItems = (places: Places, answer: Answer | null) =>
  patternsOf(places).map(({ name, ground, says }) => {
    const left = besideAnswer(says, answer)
    return { label: name, text: left ? `${ground}：${left}` : `${ground}。` }
  })

function sectionsOf(lesson: Lesson, answer: Answer | null): JinkueSection[] {
  const { day, places } = lesson
  const mixture = mixtureOf(places)
  const lines = spiritLines(lesson)
  const { 神, 将, 方 } = places
  const placements = [
    {
      label: `${神.name}临${将.branch}`,
      ground: `贵神在将神${将.branch}上`,
      says: spiritOn(神.name, 将.branch),
    },
    {
      label: `${将.name}临${方.branch}`,
      ground: `将神在地分${方.branch}上`,
      says: generalOn(将.name, 方.branch),
    },
  ].filter(({ says }) => says)
  const others = [
    section(`贵神${places.神.name}`, spiritSaying(places.神.name, innerStrength(places, '神'))),
    ...placements.map(({ label, ground, says }) => section(label, `${ground}：${says}。`)),
    ...bondsOf(day, places).map(({ name, ground, says, isBroken }) =>
      section(name, `${ground}：${isBroken ? '其中有落空的，出旬才合得拢。' : says}`),
    ),
    ...(mixture ? [section('五行聚管', `${mixture.name}：${mixture.says}`)] : []),
    ...(lines.length ? [section('神煞', lines.join('\n'), 'shensha_overlay')] : []),
  ]
  return [
    ...patternItems(places, answer).map(({ label, text }) => section(label, text)),
    ...others.map((each) => ({ ...each, text: besideAnswer(each.text, answer) })).filter(({ text }) => text),
  ]
}

/** The verdict, what speaks for it, what against, and when. */
function conclusionOf(
  { day, places }: Lesson,
  { verdict, headline, hollow, strength, signs }: Judgement,
): string {
  const reasons = [...hollow, ...signs, ...strength].sort(
    (one, other) => Math.abs(other.weight) - Math.abs(one.weight),
  )
  const good = reasons.filter(({ weight }) => weight > 0)
  const bad = reasons.filter(({ weight }) => weight < 0)
  const [first, second] = verdict === '事不成' ? [bad, good] : [good, bad]
  const grounds = [first.slice(0, 2), second.slice(0, 1)].filter(({ length }) => length).map(because)
  const [timing] = timingsOf(day, places)
  return [
    `主断：${headline}。`,
    grounds.length ? `${grounds.join('。不过')}。` : '',
    `${verdict === '事不成' ? '若有转机，应期为' : '主应期：'}${timing!.method}，${timing!.result}。`,
  ].join('')
}

/** What this lesson says about a matter. Every sentence names the positions that it rests on. */
export function readingOf(lesson: Lesson, matter: string): JinkueReading {
  const { day, places } = lesson
  const kind = matterKindOf(matter)
  const used = usedPlace(places)
  const judgement = judge(lesson, kind)
  const about = { 神: '尊长、上司与名位', 将: '自己、配偶与钱财' }[used]

  const answer = answerMatter(lesson, matter)
  const question = readQuestion(matter)
  const isSilent = kind === '天气' || question?.isBeyondCharts
  const timings = question && answer ? timesFor(lesson, question, answer.grade).ways : timingsOf(day, places)
  const patterns = patternItems(places, answer)
  return {
    answer,
    keTi: patterns
      .slice(0, 2)
      .map(({ label }) => label)
      .join('、'),
    // Whoever typed a question knows what it is about.
    fandingFanwei: answer ? '' : `${yinYang(places).scope}；用在${fullNames[used]}，应在${about}。`,
    conclusionText: `本课以${nameUsed(places)}为用。${
      answer
        ? `主断：${[answer.verdict, ...answer.reasons].join('')}${answer.time && `主应期：${answer.time}`}`
        : conclusionOf(lesson, judgement)
    }`,
    yongYaoSummary: usedSummary(places),
    yongYaoQushiText: because(judgement.strength),
    kongSummary: voidSummary(day, places),
    motionSummary: motionSummary(day, places),
    matterCategory: kind ?? '综合',
    sourceText: '依《六壬神课金口诀》的用爻、五动、生克、合与应期诸法，就本课四位推断',
    source: practicalReadingSource,
    siweiRelations: sayingsBeside(relationsOf(day, places), answer),
    yingqiItems: timings,
    integratedItems: [],
    integratedText: '',
    combinedSections: sectionsOf(lesson, answer),
    primaryGejuItems: patterns,
    ironVerdict: isSilent ? null : ironVerdict(lesson, judgement, kind ?? '所问', timings, answer),
    missing: false,
  }
}
