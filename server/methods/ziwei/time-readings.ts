import { ziweiMutagens } from '../../../contracts/ziwei/chart.ts'
import type { ZiweiEffect, ZiweiKnowledge, ZiweiTimeReading } from '../../../contracts/ziwei/readings.ts'
import { say, type Said } from '../../classics/listener.ts'
import { otherTimeOf } from '../judgement/houses-of-life.ts'
import { isChild } from '../judgement/judged.ts'
import type { RunningPalace, RunningPalaces } from './running-palaces.ts'
import { mainStarsOf, palaceAt, shortPalaceName, type ZiweiBoard } from './ring.ts'
import { companionStars, hardStars, mutagensAtEnds, palaceSenses, strengthOf } from './senses.ts'
import { starInPalace } from './star-in-palace.ts'
import {
  brightName,
  listed,
  mainStarNames,
  mutagenEffect,
  namesOf,
  palaceTitle,
  tellMutagen,
  tellPalace,
  type HeardBoard,
  type PlacedMutagen,
} from './telling.ts'
import { transformationsOf } from './transformations.ts'

/** What the running decade, year, small limit and month say, by the palaces of the birth in which they lie. */

const effectOf = (known: Partial<ZiweiEffect>): ZiweiEffect => ({
  summary: '',
  career: '',
  wealth: '',
  love: '',
  health: '',
  advice: '',
  ...known,
})

const pillarOf = ({ stem, branch }: RunningPalace) => ({ stemBranch: stem + branch, stem, branch })

/** The four stars that a stem changes, where they stand at birth. */
const mutagensOf = (board: ZiweiBoard, stem: string): PlacedMutagen[] =>
  transformationsOf(stem, board.school).flatMap((star, at) => {
    const index = board.starAt.get(star)
    return index === undefined ? [] : [{ star, tag: ziweiMutagens[at]!, index }]
  })

/** What moves somebody of that age in a palace. */
const senseOf = (board: HeardBoard, index: number): Said =>
  say(board.listener, palaceSenses[shortPalaceName(board.palaces[index]!.name)]!)

/** A year has no later and no earlier, as a life has. */
const today = ({ listener }: HeardBoard) => ({ ...listener, hearsWholeLife: false })

const isOfOtherTime = ({ palaces, listener }: HeardBoard, index: number): boolean =>
  !!otherTimeOf(shortPalaceName(palaces[index]!.name), listener)

/** What a running stem changes, in the words that fit the age. */
export function changeOf(board: HeardBoard, placed: PlacedMutagen): Said {
  const sense = senseOf(board, placed.index)
  const { child, late } = mutagensAtEnds[placed.tag]
  const calm = `${sense}方面${late}。`
  const told = say(today(board), {
    // Parents of fifty teach nobody any more.
    text: isOfOtherTime(board, placed.index) ? calm : mutagenEffect(board, placed),
    child: `${sense}方面${child}。`,
    late: calm,
  })
  // Somebody of 22 hears nothing of his children's school.
  return told || say(board.listener, calm)
}

/** "重心是工作与事业：大限命宫在本命官禄宫，主星廉贞。" */
const focusOf = (board: HeardBoard, index: number, moment: string) =>
  `重心是${senseOf(board, index)}：${moment}在本命${palaceTitle(board, index)}，主星${mainStarNames(board, index)}。`

/** Work, money and love are no matters of a child, nor news to the old. */
const inBetween = (board: HeardBoard, text: string): Said => say(today(board), { text, child: '', late: '' })

/** What the stars of a palace mean for a year: they speak of trades and partners. */
const tellNow = (board: HeardBoard, index: number) => inBetween(board, tellPalace(board, index).join(''))

/** Counted from the decade's own 命宫, its 官禄, 财帛 … lie in other palaces than those of the birth. */
function fieldOfDecade(board: HeardBoard, from: number, palace: string): string {
  const index = palaceAt(from, palace)
  const { stars, isBorrowed } = mainStarsOf(board, index)
  const hard = namesOf(board.palaces[index]!.minorStars).filter((name) => hardStars.includes(name))
  const told = stars.flatMap((star) => {
    const sides = starInPalace(star.name, palace, board.listener)
    // A chart that came back may name others than the fourteen.
    if (!sides) return []
    return strengthOf(star) === 'weak' ? sides.badly : sides.well
  })
  const basis = `${palace}宫在本命${palaceTitle(board, index)}，${isBorrowed ? '无主星，借对宫的' : '有'}${listed(stars.map(brightName))}：`
  const text = `${told.join('；')}${hard.length ? `；同宫有${listed(hard)}，要留余地` : ''}。`
  if (palace !== '疾厄') return basis + text
  // The ailments and the strength of a body in its prime are nobody's of three or ninety.
  const isWeak = hard.length || stars.some((star) => strengthOf(star) === 'weak')
  const atEnds = isWeak ? '多留心冷暖和作息，不舒服就去看医生。' : '起居平稳，照平日的作息来。'
  return basis + say(board.listener, { text, child: atEnds, late: atEnds })
}

const adviceOf = (board: HeardBoard, mutagens: readonly PlacedMutagen[]) => {
  const [gain, loss] = ['禄', '忌'].map((tag) => mutagens.find((each) => each.tag === tag))
  if (!gain || !loss) return ''
  const told = ({ star, tag, index }: PlacedMutagen) => `${star}化${tag}在${palaceTitle(board, index)}`
  // Nobody asks a child to put more work into its food and its toys.
  const more = say(board.listener, { text: '可以多用力', child: '顺心', late: '顺心' })
  const less = say(board.listener, { text: '要留余地', child: '要多留心', late: '少操心，慢慢来' })
  return gain.index === loss.index
    ? `${told(gain)}，${told(loss)}：${senseOf(board, gain.index)}方面有得有失，见好就收。`
    : `${told(gain)}，${senseOf(board, gain.index)}方面${more}；${told(loss)}，${senseOf(board, loss.index)}方面${less}。`
}

function decadeReading(board: HeardBoard, decade: RunningPalace): ZiweiTimeReading['decadalInfo'] {
  const { index, stem, isChildhood } = decade
  const mutagens = mutagensOf(board, stem)
  const names = mainStarNames(board, index)
  const name = isChildhood ? '童限' : '大限'
  const field = (palace: string) => name + fieldOfDecade(board, index, palace)
  const palaceEffect = effectOf({
    summary: `${isChildhood ? '还没有起大限，这一年' : '这十年'}${focusOf(board, index, `${name}命宫`)}`,
    career: inBetween(board, field('官禄')),
    wealth: inBetween(board, field('财帛')),
    love: inBetween(board, field('夫妻')),
    health: field('疾厄'),
    advice: adviceOf(board, mutagens),
  })
  return {
    ...pillarOf(decade),
    palaceName: palaceTitle(board, index),
    mainStarName: names,
    allMainStars: names.split('、'),
    palaceEffect,
    stemOverview: {
      summary: `${name}走${stem}干，${listed(mutagens.map(({ star, tag }) => `${star}化${tag}`))}。`,
      sihua: mutagens.map((each) => ({
        star: each.star,
        type: each.tag,
        effect: `入${palaceTitle(board, each.index)}，${changeOf(board, each)}`,
      })),
    },
    mainStarEffect: board.listener.ages.some(isChild)
      ? null
      : effectOf({ summary: say(board.listener, field('命')) }),
  }
}

function yearReading(board: HeardBoard, year: RunningPalace): ZiweiTimeReading['yearlyInfo'] {
  const mutagens = mutagensOf(board, year.stem)
  const within = (...palaces: string[]) =>
    mutagens
      .filter(({ index }) => palaces.some((name) => palaceAt(board.soul, name) === index))
      .map((each) => tellMutagen(board, each))
      .join('')
  const { minorStars } = board.palaces[year.index]!
  const beside = namesOf(minorStars).filter((name) => companionStars[name])
  const told = (names: readonly string[]) => names.map((name) => `${companionStars[name]}（${name}）`)
  const [hard, helping] = [true, false].map((isHard) =>
    told(beside.filter((name) => hardStars.includes(name) === isHard)),
  )
  return {
    ...pillarOf(year),
    stemEffect: effectOf({
      summary: adviceOf(board, mutagens),
      career: inBetween(board, within('官禄')),
      wealth: inBetween(board, within('财帛', '田宅')),
      love: inBetween(board, within('夫妻')),
      health: inBetween(board, within('疾厄')),
    }),
    branchEffect: {
      traits: `这一年${focusOf(board, year.index, '流年命宫')}`,
      goodFor: listed(helping!),
      risks: listed(hard!),
    },
  }
}

const mindOf = (board: HeardBoard, index: number): Said => {
  const sense = senseOf(board, index)
  const text = `这一年自己最在意的是${sense}`
  return say(board.listener, { text, child: `这一年要多留意${sense}`, youth: text })
}

const limitReading = (board: HeardBoard, limit: RunningPalace): ZiweiTimeReading['xiaoxianInfo'] => ({
  ...pillarOf(limit),
  palaceName: palaceTitle(board, limit.index),
  palaceEffect: effectOf({
    summary: `${mindOf(board, limit.index)}：小限在本命${palaceTitle(board, limit.index)}。${tellNow(board, limit.index)}`,
  }),
})

export function timeReadings(board: HeardBoard, running: RunningPalaces): ZiweiTimeReading | null {
  const { decadal, yearly, age } = running
  if (!decadal && !yearly && !age) return null
  return {
    decadalInfo: decadal ? decadeReading(board, decadal) : null,
    yearlyInfo: yearly ? yearReading(board, yearly) : null,
    xiaoxianInfo: age ? limitReading(board, age) : null,
  }
}

export const monthReading = (board: HeardBoard, { monthly }: RunningPalaces): ZiweiKnowledge['monthlyData'] =>
  monthly
    ? {
        palaceName: palaceTitle(board, monthly.index),
        stemBranch: monthly.stem + monthly.branch,
        starEffect: effectOf({
          summary: tellNow(board, monthly.index),
          advice: adviceOf(board, mutagensOf(board, monthly.stem)),
        }),
        palaceEffect: effectOf({ summary: `这个月${focusOf(board, monthly.index, '流月命宫')}` }),
      }
    : null

/** The same moments in one line each, as they lie over each other. */
export function overlaps(board: HeardBoard, { decadal, yearly, age }: RunningPalaces) {
  const changes = (name: string, { stem }: RunningPalace) =>
    mutagensOf(board, stem).map((each) => ({
      name: `${name}化${each.tag}`,
      description: `${stem}干，${each.star}化${each.tag}在${palaceTitle(board, each.index)}：${changeOf(board, each)}`,
    }))
  return [
    ...(decadal ? changes('大限', decadal) : []),
    ...(yearly
      ? [{ name: '流年命宫', description: `这一年${focusOf(board, yearly.index, '流年命宫')}` }]
      : []),
    ...(age ? [{ name: '小限', description: `这一年${focusOf(board, age.index, '小限')}` }] : []),
  ]
}
