import type { HaomaResult, NumberCarrier } from '../../../contracts/naming/numbers.ts'
import { luckOfNumber } from '../naming/number-luck.ts'
import { Refusal } from '../../frame/call.ts'
import { isGoodStar, pairsOf, trigramOfDigit, type DigitPair, type NumberStar } from './pairs.ts'
import { luckWords } from './luck-words.ts'
import { carrierWords, doorWords, levelWords, starWords, trigramWords } from './words.ts'

const maxPossible = 1000

type StarredPair = DigitPair & { star: NumberStar }

const hasStar = (pair: DigitPair): pair is StarredPair => pair.star !== undefined

/** "ji" and "xi" are coloured green and red. 伏位 only waits, and is neither. */
const natureOf = (star?: NumberStar) => (!star || star === '伏位' ? '' : isGoodStar(star) ? 'ji' : 'xi')

/** A number drawn by lot has about 48 points in a hundred: most shall read that theirs will do. */
const grades = [
  [70, '优秀', 'excellent'],
  [60, '良好', 'good'],
  [45, '尚可', 'fair'],
  [33, '一般', 'average'],
  [0, '偏弱', 'weak'],
] as const

/** By the same counts that stand above it; `share` is that of the whole number, empty pairs and all. */
function tellCounts({ good, bad, empty }: Record<'good' | 'bad' | 'empty', number>, share: number): string {
  const isFair = share >= 60
  const stars = !bad
    ? '没有凶星'
    : !good
      ? '没有吉星'
      : good > bad
        ? '吉星多于凶星'
        : `${good < bad ? '凶星多于吉星' : '吉凶各半'}${isFair ? '，吉星更有力' : ''}`
  return empty && !isFair ? `${stars}，空位拉低了分数` : stars
}

/** Pairs of one number are worth equally much, so that any number can reach a thousand. Whole points, never too many. */
const scoreIn = (pairs: DigitPair[]) => (pair: DigitPair) =>
  Math.floor((pair.points * maxPossible) / 100 / pairs.length)

/** Stars by how often they come, equal ones as they come. */
function countStars(pairs: StarredPair[]): [NumberStar, number][] {
  const counts = new Map<NumberStar, number>()
  for (const { star } of pairs) counts.set(star, (counts.get(star) ?? 0) + 1)
  return [...counts].sort(([, one], [, other]) => other - one)
}

function judgePairs(pairs: DigitPair[]): Pick<HaomaResult, 'summary' | 'scoring'> {
  const starred = pairs.filter(hasStar)
  if (!starred.length) return { summary: null, scoring: null }
  const scoreOf = scoreIn(pairs)
  const breakdown = pairs.map((pair) => ({
    pair: pair.pair,
    star: pair.star ?? '空位',
    score: scoreOf(pair),
  }))
  const totalScore = breakdown.reduce((sum, { score }) => sum + score, 0)
  // Empty pairs count too: a number of two good ones and many empty ones isn't a good number.
  const share = Math.round((totalScore * 100) / maxPossible)
  const [, level, levelColor] = grades.find(([from]) => share >= from)!
  const jiCount = starred.filter(({ star }) => isGoodStar(star)).length
  const [xiongCount, emptyCount] = [starred.length - jiCount, pairs.length - starred.length]
  const [[most, times] = ['伏位' as const, 0]] = countStars(starred)
  const last = pairs.at(-1)!
  return {
    summary: {
      level,
      levelColor,
      levelDesc: tellCounts({ good: jiCount, bad: xiongCount, empty: emptyCount }, share),
      totalScore,
      maxPossible,
      // Of the pairs that have a star.
      scoreRatio: Math.round(starred.reduce((sum, { points }) => sum + points, 0) / starred.length),
      jiCount,
      xiongCount,
      emptyCount,
      verdict: `${times > 1 ? `${most}最多，共${times}组` : `以${most}为主`}：${starWords[most].type}`,
      endComment: last.star ? starWords[last.star].ending : '收在空位，结尾使不上力',
    },
    scoring: { totalScore, breakdown },
  }
}

function luckOfDigits(digits: string): NonNullable<HaomaResult['shuli']> {
  const tail = Number(digits.slice(-4))
  const number = tail % 80 || 80
  const { luck, name, text } = luckOfNumber(number)
  const shown = digits.length > 4 ? `末四位 ${digits.slice(-4)}` : digits
  return {
    number,
    basis: tail > 80 ? `${shown} ÷ 80，余 ${tail % 80}${tail % 80 ? '' : '，作 80'}` : '',
    data: {
      luck,
      name,
      ...luckWords(number),
      meaning: text,
    },
  }
}

/** By 河图: 1 and 6 are water, and so on. */
const elementOfDigit = (digit: string) => '土水火木金'[Number(digit) % 5]!

function tabooTexts(digits: string, pairs: DigitPair[]): string[] {
  const empty = pairs.filter((pair) => !hasStar(pair)).length
  const last = pairs.at(-1)
  return [
    ...(last && natureOf(last.star) === 'xi' ? [`结尾 ${last.pair} 是${last.star}，收尾的事多留余地`] : []),
    ...(pairs.length > 1 && empty * 2 >= pairs.length
      ? [`${pairs.length}组里有${empty}组空位，力量不足`]
      : []),
  ]
}

/** Letters, blanks and dashes count for nothing. Refuses what has no digit. */
export function readNumber(typed: string, carrier: NumberCarrier): HaomaResult {
  const digits = typed.normalize('NFKC').replace(/[^0-9]/g, '')
  if (!digits) throw new Refusal('号码里没有数字，请重新输入')
  const pairs = pairsOf(digits)
  const starred = pairs.filter(hasStar)
  const counts = countStars(starred)
  const last = pairs.at(-1)
  const lastDigit = digits.at(-1)!
  const tail = pairs.length ? trigramOfDigit(lastDigit) : undefined
  const { name, notes, endAdvice } = carrierWords[carrier]
  return {
    carrier,
    carrierName: name,
    carrierNotes: notes,
    ...judgePairs(pairs),
    endAdvice,
    lastPair: last?.pair ?? '',
    lastInfo: last ? { star: last.star ?? '空位', score: scoreIn(pairs)(last) } : null,
    doorMeaning: carrier === 'doorPlate' ? doorWords[elementOfDigit(lastDigit)]! : '',
    doorResolve: '',
    taboos: tabooTexts(digits, pairs),
    shuli: luckOfDigits(digits),
    groups: pairs.map(({ pair }) => pair),
    groupsShen: pairs.map(({ star }) => star ?? ''),
    groupsShenJx: pairs.map(({ star }) => natureOf(star)),
    groupsShenCnt: Object.fromEntries(counts),
    tailMeaning: tail ? { gua: tail, meaning: trigramWords[tail]! } : null,
    diseases: [],
    zeroPositions: [],
    results: counts.map(([star]) => starWords[star].texts),
    resultsShen: counts.map(([star]) => star),
    resultsShenType: counts.map(([star]) => starWords[star].type),
    resultsJx: counts.map(([star]) => natureOf(star)),
    levels: starred.map(({ star, pair, level }) => ({
      field: star,
      pair,
      level,
      effect: { label: levelWords[level]!, specific: '' },
      behavior: null,
    })),
    combos: [],
    results0: lastDigit === '0' ? ['末位是 0：得来的不易留住，前一位的好处也打折扣'] : [],
    results1: digits.includes('5') ? ['号码里的 5 居中不成卦，读时已跳过，前后两位直接相连'] : [],
    results2: [],
  }
}
