import type {
  ZiweiClassicalSaying,
  ZiweiInterpretation,
  ZiweiKnowledge,
  ZiweiReadStar,
} from '../../../contracts/ziwei/readings.ts'
import type { ZiweiStar } from '../../../contracts/ziwei/chart.ts'
import { entryOf } from '../../../contracts/read.ts'
import { otherTimeOf } from '../judgement/houses-of-life.ts'
import { say, type Line, type Said } from '../../classics/listener.ts'
import { isRetired } from '../judgement/judged.ts'
import { stageNoteAt } from '../judgement/reading.ts'
import { linesOfChart, linesOfPalaces } from './old-lines.ts'
import { findPatterns, type FoundPattern } from './patterns.ts'
import { reachOf, shortPalaceName, type ZiweiBoard } from './ring.ts'
import type { RunningPalaces } from './running-palaces.ts'
import { companionStars, hardStars, palaceSenses } from './senses.ts'
import {
  birthMutagens,
  heardAt,
  sayAll,
  sayOf,
  type HeardBoard,
  companionEffect,
  mainStarNames,
  mutagenEffect,
  palaceTitle,
  titleOfMutagen,
  tellPalace,
  tellStar,
  type PlacedMutagen,
} from './telling.ts'
import { changeOf, monthReading, timeReadings } from './time-readings.ts'

/** What 形性赋 says of each main star, without its harsh words: whoever reads this is told of himself. */
const portraits: Record<string, string> = {
  紫微: '紫微帝座，生为厚重之容',
  天机: '天机为不长不短之姿，情怀好善',
  太阳: '金乌圆满',
  武曲: '武曲乃至刚至毅之操，心性果决',
  天同: '天同肥满，目秀清奇',
  廉贞: '廉贞眉宽，口阔面横',
  天府: '天府尊星，当主纯和之体',
  太阴: '玉兔清奇',
  贪狼: '贪狼为善恶之星，入庙必应长耸',
  巨门: '巨门乃是非之曜，在庙敦厚温良',
  天相: '天相精神，相貌持重',
  天梁: '天梁稳重，心事玉洁冰清',
  七杀: '七杀如子路暴虎冯河',
  破军: '背重眉宽，行坐腰斜',
}

/** By the palace in which 身宫 lies: where the second half of life finds its weight. */
const bodySenses: Record<string, Line> = {
  命: '想的和做的一致，认定的路会一直走下去',
  福德: '后半生看重心境与享受',
  官禄: { text: '后半生看重工作与成就', late: '后半生看重名声与做成的事' },
  迁移: { text: '后半生离不开外面的天地，生活多变动', late: '后半生闲不住，爱往外走' },
  财帛: '后半生看重钱财与实际',
  夫妻: { text: '后半生看重感情与家庭，受伴侣影响大', late: '后半生看重感情与家庭' },
}

function readStar({ name, brightness, mutagen }: ZiweiStar, effect: Said): ZiweiReadStar {
  const portrait = entryOf(portraits, name)
  return { name, brightness, mutagen, effect, description: portrait ? `《形性赋》：“${portrait}。”` : '' }
}

function readStars(board: HeardBoard, index: number): ZiweiReadStar[] {
  const stars = board.palaces[index]!.majorStars
  const said = sayAll(
    board,
    index,
    stars.map((star) => tellStar(board, index, star)),
  )
  return stars.map((star, at) => readStar(star, said[at]!))
}

const kindOf = (star: string) => (hardStars.includes(star) ? '煞星' : star === '天马' ? '动星' : '吉星')

const tellBody = (board: HeardBoard) => {
  const title = palaceTitle(board, board.body)
  const where = title === '命宫' ? '身宫与命宫同在一处' : `身宫在${title}`
  return `${where}，主星${mainStarNames(board, board.body)}：${say(board.listener, bodySenses[shortPalaceName(title)] ?? '')}。`
}

/** A 四化 of the birth: where the palace is his already, in the words of his age. */
export const birthChangeOf = (board: HeardBoard, placed: PlacedMutagen): Said =>
  otherTimeOf(shortPalaceName(palaceTitle(board, placed.index)), board.listener)
    ? sayOf(board, placed.index, mutagenEffect(board, placed))
    : changeOf(board, placed)

/** The first sentences that anybody reads: who this is, where life leads, what helps and what is in the way. */
function plainSummary(board: HeardBoard, patterns: readonly FoundPattern[]): string[] {
  const { listener } = board
  const best =
    patterns.find(({ level }) => level === '成格') ?? patterns.find(({ level }) => level === '减色')
  return [
    ...listener.ages.flatMap((age) => (isRetired(age) ? stageNoteAt(age) : [])),
    tellPalace(board, board.soul)
      .map((text) => say(listener, text))
      .join(''),
    say(listener, tellBody(board)),
    best ? `${best.name}（${best.evidence}）：${sayMeaning(board, best.meaning, best.ofWholeLife)}` : '',
    ...birthMutagens(board)
      .filter(({ tag }) => tag === '禄' || tag === '忌')
      .map((each) => `${titleOfMutagen(board, each)}：${birthChangeOf(board, each)}`),
  ].filter(Boolean)
}

/** Patterns speak of what becomes of somebody. */
function sayMeaning({ listener }: HeardBoard, meaning: string, ofWholeLife = false): Said {
  const text = `${meaning}。`
  return say(listener, ofWholeLife ? text : { text, child: `长大以后，${text}`, late: `这一生，${text}` })
}

/** 命宫 first, then 兄弟, 夫妻 … as everybody goes through a chart. */
const fromSoul = ({ soul, palaces }: ZiweiBoard) => palaces.map((_, at) => palaces[(soul - at + 12) % 12]!)

function interpretation(board: HeardBoard): ZiweiInterpretation {
  const { soul, body, palaces } = board
  const patterns = findPatterns(board).filter(({ isOfOther }) => !isOfOther)
  const bodyTitle = palaceTitle(board, body)
  return {
    soulStars: readStars(board, soul),
    soulMinorStars: palaces[soul]!.minorStars.filter(({ name }) => companionStars[name]).map(({ name }) => ({
      name,
      type: kindOf(name),
      effect: say(board.listener, companionEffect(board, soul, name)),
    })),
    patterns: patterns.map((each) => ({
      name: each.name,
      level: each.level,
      evidence: each.evidence,
      description: sayMeaning(board, each.meaning, each.ofWholeLife),
    })),
    sihuaList: birthMutagens(board).map((each) => ({
      star: each.star,
      tag: each.tag,
      palace: palaceTitle(board, each.index),
      nature: each.tag === '忌' ? '凶' : '吉',
      effect: birthChangeOf(board, each),
    })),
    chartInsights: { plainSummary: plainSummary(board, patterns) },
    soulSanfang: reachOf(soul).map((index) => ({
      name: palaceTitle(board, index),
      stars: readStars(board, index),
    })),
    bodyInfo: {
      name: bodyTitle,
      domain: say(board.listener, palaceSenses[shortPalaceName(bodyTitle)] ?? ''),
      stars: readStars(board, body),
    },
    allPalaces: fromSoul(board).map(({ index, majorStars, minorStars }) => ({
      name: palaceTitle(board, index),
      isSoul: index === soul,
      isBody: index === body,
      isEmpty: !majorStars.length,
      stars: readStars(board, index),
      minorStars: minorStars.map(({ name }) => ({ name })),
    })),
  }
}

/** Lines on one palace stand with its own sayings too, and are known there by their category. */
export const classicalSayings = (board: HeardBoard): ZiweiClassicalSaying[] => [
  ...linesOfChart(board).map(({ book, line, quote, basis, means, ofWholeLife }) =>
    sayingOf(`《${book}》`, line, `${quote}${basis}：${sayMeaning(board, means, ofWholeLife)}`),
  ),
  ...linesOfPalaces(board).map(({ line, quote, basis, means, palace }) =>
    sayingOf('直断古籍', line, quote + sayOf(board, palace, `${basis}：${means}。`)),
  ),
]

const sayingOf = (category: string, name: string, description: string): ZiweiClassicalSaying => ({
  category,
  name,
  description,
  title: '',
  text: '',
  duanyu: '',
})

/** All that is said of a chart. No source tells character by 五行局, nor what `talvenceData` is to hold. */
export function knowledgeOf(chart: ZiweiBoard, running: RunningPalaces): ZiweiKnowledge {
  const board = heardAt(chart, running.nominalAge)
  return {
    interpretData: interpretation(board),
    yunshiData: timeReadings(board, running),
    wuxingJuData: null,
    monthlyData: monthReading(board, running),
    enhancedShengongData: board.palaces[board.body]
      ? {
          palaceName: palaceTitle(board, board.body),
          mainStars: board.palaces[board.body]!.majorStars,
          effect: [
            say(board.listener, tellBody(board)),
            ...sayAll(board, board.body, tellPalace(board, board.body)),
          ].join(''),
        }
      : null,
    extendedPatternsData: findPatterns(board)
      .filter(({ isOfOther }) => isOfOther)
      .map(({ name, meaning, evidence, ofWholeLife }) => ({
        name,
        description: sayMeaning(board, `${meaning}（${evidence}）`, ofWholeLife),
      })),
    classicalDuanyuData: classicalSayings(board),
    talvenceData: null,
  }
}
