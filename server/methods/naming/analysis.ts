import type { NameAnalysisResult } from '../../../contracts/naming/analysis.ts'
import { seasons } from '../../calendar/branch-relations.ts'
import { elementBearing } from '../../calendar/element-relation.ts'
import { nayin } from '../../calendar/ganzhi.ts'
import type { Moment } from '../../calendar/moment.ts'
import { characterOf } from '../../classics/characters.ts'
import { trigramElement } from '../../classics/hexagram-layout.ts'
import { say } from '../../classics/listener.ts'
import { hexagramSense } from '../../classics/hexagram-senses.ts'
import { trigramOf } from '../../classics/zhouyi.ts'
import { bodies, signAt } from '../astrology/zodiac.ts'
import { longitudeOf } from '../bazi/sky.ts'
import { signElements, starSigns } from '../bazi/star-signs.ts'
import type { Judged } from '../judgement/judged.ts'
import { givenChars } from './given-chars.ts'
import { jokeOf, mostForJoke } from './bad-sounds.ts'
import { charsOf, fiveNumbers, nameHexagram, type Name, type NameChar } from './name.ts'
import { needsOf } from './needs.ts'
import { luckOfNumber } from './number-luck.ts'
import { mean, scoresOf } from './score.ts'
import { levelOf, soundOf, toneNames } from './sound.ts'
import { animalOf, fitOf, rulesOf, signText } from './zodiac.ts'

/** The sections of a name's analysis. Each count names what was added up, so that it can be checked by hand. */

type Section<Part extends keyof NameAnalysisResult> = NonNullable<NameAnalysisResult[Part]>

const grades = [
  [90, '极佳'],
  [80, '优秀'],
  [70, '良好'],
  [60, '中等'],
  [45, '偏差'],
  [0, '不佳'],
] as const

/** Unicode has the 214 radicals in their order. */
const radicalText = (number: number): string => String.fromCodePoint(0x2eff + number).normalize('NFKC')

const quoted = (chars: readonly string[]) => chars.map((char) => `“${char}”`).join('')

// ---- The animal ----

/** Common characters of the same element that suit the animal. */
function betterChars({ char, element }: NameChar, branch: string, gender: number): string[] {
  return givenChars
    .filter((each) => each.char !== char && (!each.gender || each.gender === gender))
    .map((each) => ({ char: each.char, character: characterOf(each.char)! }))
    .filter(({ character }) => character.element === element && character.level === 1)
    .map((each) => ({ char: each.char, fit: fitOf(each.character, branch) }))
    .filter(({ fit }) => fit.good.length > 0 && !fit.bad.length)
    .sort((one, other) => other.fit.score - one.fit.score)
    .slice(0, 4)
    .map((each) => each.char)
}

function zodiacSection({ given }: Name, judged: Judged, score: number): Section<'zodiac'> {
  const branch = judged.pillars.year[1]!
  const { sanhe, liuhe, xiChong, xiangHai } = rulesOf(branch)
  const fits = given.map((char) => ({ char, fit: fitOf(char, branch) }))
  return {
    shengxiao: animalOf(branch),
    totalScore: score,
    sanhe,
    liuhe,
    xiChong,
    xiangHai,
    sanHui: [...seasons.find((season) => season.includes(branch))!]
      .filter((each) => each !== branch)
      .map(signText),
    chars: fits.map(({ char, fit }) => ({
      char: char.char,
      zodiacScore: fit.score,
      stroke: char.kangxi,
      wuxing: char.element,
      radical: radicalText(char.radical),
      favorable: fit.good,
      unfavorable: fit.bad,
    })),
    suggestions: fits.flatMap(({ char, fit }) => {
      const better = fit.bad.length ? betterChars(char, branch, judged.isMale ? 1 : 2) : []
      return better.length
        ? [`“${char.char}”若要换字，同属${char.element}而合属${animalOf(branch)}的有${quoted(better)}`]
        : []
    }),
  }
}

// ---- The birth ----

const statusOf = { 用: 'good', 喜: 'good', 闲: 'neutral', 仇: 'bad', 忌: 'bad' } as const

function birthSection({ given }: Name, judged: Judged, score: number): Section<'bazi'> {
  const needs = needsOf(judged)
  const plain = { good: '正是命中所喜', bad: '不合命中所喜', neutral: '不增不减' }
  const lacking = {
    good: '正是命中所喜，又补八字所缺',
    bad: '八字虽缺，却不宜补',
    neutral: '补八字所缺，影响不大',
  }
  return {
    score,
    ...needs,
    charAnalysis: given.map(({ char, element }) => {
      const status = statusOf[judged.useful.tags[element]!]
      const desc = (needs.lackWuxing.includes(element) ? lacking : plain)[status]
      return { char, wuxing: element, status, desc }
    }),
  }
}

// ---- Strokes ----

function hexagramSection(name: Name, currentAge: number): Section<'hexagram'> {
  const hexagram = nameHexagram(name)
  const [lower, upper] = [hexagram.lines.slice(0, 3), hexagram.lines.slice(3)].map(
    (half) => trigramOf(half).name,
  ) as [string, string]
  const strokesOf = (chars: NameChar[]) => chars.reduce((sum, { strokes }) => sum + strokes, 0)
  return {
    benMingGua: {
      fullName: hexagram.name,
      upperName: upper,
      upperElement: trigramElement(upper),
      lowerName: lower,
      lowerElement: trigramElement(lower),
      desc: `${hexagram.judgement}\n${hexagramSense(hexagram.number)}`,
    },
    totalStrokes: strokesOf(charsOf(name)),
    nameStrokes: strokesOf(name.given),
    daYunList: [],
    currentDaYun: null,
    currentLiuNian: [],
    currentAge,
  }
}

function numberSection(name: Name): Section<'shuli'> {
  const { total, person, earth } = fiveNumbers(name)
  const numberOf = (number: number, chars: NameChar[], isShort = false) => {
    const { luck, name: image, text } = luckOfNumber(number)
    const sum = chars.map(({ char, kangxi }) => `${char}${kangxi}`).join(' + ')
    return { heShu: '', gua: '', type: luck, text: `${image}：${text}`, basis: isShort ? `${sum} + 1` : sum }
  }
  const { surname, given } = name
  return {
    strokeBasis: '康熙笔画',
    zongGe: total,
    zong: numberOf(total, charsOf(name)),
    renGe: person,
    ren: numberOf(person, [surname.at(-1)!, given[0]!]),
    diGe: earth,
    di: numberOf(earth, given, given.length === 1),
    cha: null,
    stars: null,
  }
}

// ---- Sound and stars ----

function soundSection(name: Name): Section<'sound'> {
  const chars = charsOf(name)
  const { score, issues } = soundOf(chars)
  const joke = jokeOf(chars)
  return {
    score: joke ? Math.min(score, mostForJoke.sound) : score,
    issues: joke ? [`连姓念听来像“${joke}”，容易被人取笑`, ...issues] : issues,
    charDetails: chars.map(({ char, reading, tone }) => ({
      char,
      pinyin: reading,
      toneLabel: toneNames[tone]!,
    })),
    pingze: chars.map(levelOf),
  }
}

function starSection(birth: Moment, yearPillar: string, age: number): Section<'constellation'> {
  const at = signAt(longitudeOf(bodies[0].body, birth))
  const { name, style, growth } = starSigns[at]!
  const { name: element, traits } = signElements[at % 4]!
  const born = nayin(yearPillar)
  const own = born.at(-1)!
  return {
    constellation: { name, element, traits: traits.join('、') },
    nayinWuxing: own,
    wuxingFortune: `${yearPillar}年生，纳音${born}；得${elementBearing(own)}相生，与${own}相和`,
    constellationFortune: { title: style, desc: say({ ages: [age] }, growth) },
  }
}

// ---- The whole ----

/** Without pillars, animal and birth count as neither good nor bad. */
const unknownScores = { zodiac: 68, element: 70 }

/** What to mind first. The tabs tell the details. */
function advise({ zodiac, bazi, sound, scores }: NameAnalysisResult): string[] {
  const unfit = bazi?.charAnalysis.filter(({ status }) => status === 'bad') ?? []
  const clashing = zodiac?.chars.filter(({ unfavorable }) => unfavorable.length) ?? []
  const advices = [
    zodiac ? '' : '没有出生时间，生肖与八字按中性计分',
    clashing.length && scores.zodiac < 70
      ? `生肖：${quoted(clashing.map(({ char }) => char))}带有属${zodiac!.shengxiao}所忌的字形，可参考改善建议换字`
      : '',
    unfit.length
      ? `五行：${quoted(unfit.map(({ char }) => char))}不合命中所喜，取字宜偏${bazi!.xiyong.join('、')}`
      : '',
    sound?.issues[0] && scores.sound < 90 ? `读音：${sound.issues[0]}` : '',
  ].filter(Boolean)
  if (advices.length) return advices
  const isFlawless = !clashing.length && !sound?.issues.length
  return [isFlawless ? '生肖、五行、读音都相合，可以放心使用' : '整体相合，可以放心使用；小处不足见各项分析']
}

export interface NamedPerson {
  /** Null without pillars. */
  judged: Judged | null
  birth: Moment
  currentAge: number
}

export function analyseName(name: Name, { judged, birth, currentAge }: NamedPerson): NameAnalysisResult {
  const sound = soundSection(name)
  const { zodiac, element } = judged ? scoresOf(name, judged) : unknownScores
  const isJoke = sound.score <= mostForJoke.sound
  const totalScore = Math.min(
    Math.round(mean([zodiac, element, sound.score])),
    isJoke ? mostForJoke.total : 100,
  )
  const result: NameAnalysisResult = {
    totalScore,
    grade: grades.find(([from]) => totalScore >= from)![1],
    scores: { zodiac, bazi: element, sound: sound.score },
    zodiac: judged && zodiacSection(name, judged, zodiac),
    sixRelations: null,
    bazi: judged && birthSection(name, judged, element),
    sound,
    hexagram: hexagramSection(name, currentAge),
    shuli: numberSection(name),
    constellation: judged && starSection(birth, judged.pillars.year, currentAge),
    suggestions: [],
  }
  return { ...result, suggestions: advise(result) }
}
