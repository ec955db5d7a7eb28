import type { MeihuaHexagram, MeihuaInterpretation, MeihuaResultAnswer } from '../../../contracts/meihua.ts'
import { hourBranch, voidBranches } from '../../calendar/ganzhi.ts'
import { lunarDateAt, lunarDayText } from '../../calendar/lunar-date.ts'
import { clockMs, solarText, twoDigits, type Moment } from '../../calendar/moment.ts'
import { fourPillars, type FourPillars } from '../../calendar/pillars.ts'
import { termAt } from '../../calendar/solar-terms.ts'
import { relatedLines, type HexagramCast } from '../../classics/hexagram-cast.ts'
import { layOut } from '../../classics/hexagram-layout.ts'
import { hexagramSense } from '../../classics/hexagram-senses.ts'
import { noblesOf } from '../../classics/nobles.ts'
import { spiritsOfCast } from '../../classics/spirits.ts'
import { readLine } from '../../classics/zhouyi-lines.ts'
import { hexagramOf, trigramNamed, trigrams, type Lines } from '../../classics/zhouyi.ts'
import { readQuestion } from '../../questions/question.ts'
import { answerHexagram } from './answer.ts'
import { halvesOf, judge } from './body-and-use.ts'
import { readBodyAndUse, readForReference } from './reading.ts'

/** Sets up a cast of 梅花易数 with its related hexagrams, and explains it. */

function drawn(lines: Lines, moving?: number): MeihuaHexagram {
  const line = (at: number) => ({ type: lines[at] ? 'yang' : 'yin', dong: at === moving }) as const
  return {
    fullName: hexagramOf(lines).name,
    palace: `${layOut(lines).palace}宫`,
    yao1: line(0),
    yao2: line(1),
    yao3: line(2),
    yao4: line(3),
    yao5: line(4),
    yao6: line(5),
  }
}

/** What the classic says of a hexagram, and of one of its lines. */
function interpret(lines: Lines, position?: number): MeihuaInterpretation {
  const { number, name, short, judgement, image, lineTexts } = hexagramOf(lines)
  const { above, below } = halvesOf(lines)
  const own = position === undefined ? undefined : readLine(lines, position)
  const ofLine = own && [
    { label: '小象', text: own.image },
    { label: '爻意', text: own.plain },
  ]
  return {
    hexName: name,
    yicuojin: '',
    yijing: {
      fullName: name,
      shortName: short,
      guaText: judgement,
      modernStructureLine: `上${above}${trigramNamed(above).image} 下${below}${trigramNamed(below).image}`,
      structureLine: `${above}上${below}下`,
      groupedMeanings: [
        ...(ofLine ? [{ key: 'line', items: ofLine }] : []),
        {
          key: 'hexagram',
          items: [
            { label: '大象', text: image },
            { label: '卦意', text: `${hexagramSense(number)}。` },
          ],
        },
      ],
    },
    movingLines:
      position === undefined
        ? []
        : [{ index: position + 1, label: lineTexts[position]!.name, text: lineTexts[position]!.text }],
  }
}

/**
 * 策 of a cast: its lines count 36 and 24, the trigrams by their place, and the moving half stands in the thousands
 * with the number of the moving line.
 */
export function countOf({ lines, moving }: HexagramCast): number {
  const numberOf = (trigram: string) => trigrams.findIndex(({ name }) => name === trigram) + 1
  const { above, below } = halvesOf(lines)
  const isUpper = moving[0]! >= 3
  const [use, body] = (isUpper ? [above, below] : [below, above]).map(numberOf) as [number, number]
  const line = moving[0]! + 1
  const sticks = lines.reduce((sum, isYang) => sum + (isYang ? 36 : 24), 0)
  const shifted = isUpper ? 10 * sticks * line + sticks * use : 10 * sticks * use + sticks * line
  return shifted + sticks + body + use + line
}

/** 贵人 and the few others that stand up to practice, seen from the day and the month of the cast. */
function spirits(pillars: FourPillars): string {
  const others = spiritsOfCast(['日禄', '驿马', '桃花', '天喜'], pillars)
  return [{ name: '贵人', at: noblesOf(pillars.day[0]!) }, ...others]
    .map(({ name, at }) => name + at)
    .join(' ')
}

/** "大寒第3天" */
function termDay(moment: Moment): string {
  const { name, at } = termAt(moment)
  const startOfDay = (ms: number) => Math.floor(ms / 86_400_000)
  const begun = at + (moment.sunAhead ?? 0) * 60_000
  return `${name}第${startOfDay(clockMs(moment)) - startOfDay(begun) + 1}天`
}

export function setUp(cast: HexagramCast, moment: Moment, matter: string): MeihuaResultAnswer {
  const { lines, moving } = cast
  const [position] = moving as [number]
  const { changed, nuclear, opposite, reversed } = relatedLines(cast)
  const pillars = fourPillars(moment)
  const monthBranch = pillars.month[1]!
  const judgement = judge(cast, monthBranch)
  const read = { cast, judgement, moment, monthBranch, matter }
  const { judgement: guaciText, lineTexts } = hexagramOf(lines)
  const [upperTiYongLabel, lowerTiYongLabel] = judgement.isBodyAbove ? ['体卦', '用卦'] : ['用卦', '体卦']
  const answer = answerHexagram(read)
  const reference = readForReference(read, answer)
  const isSilent = readQuestion(matter)?.isBeyondCharts
  return {
    answer,
    dateDisplay: `${solarText(moment)} ${twoDigits(moment.hour)}:${twoDigits(moment.minute)}`,
    lunarDate: lunarDayText(lunarDateAt(moment)),
    jieqiDisplay: termDay(moment),
    yearGZ: pillars.year,
    monthGZ: pillars.month,
    dayGZ: pillars.day,
    hourGZ: pillars.hour,
    kongwang: {
      year: voidBranches(pillars.year),
      month: voidBranches(pillars.month),
      day: voidBranches(pillars.day),
      hour: voidBranches(pillars.hour),
    },
    cegui: { ce: String(countOf(cast)), gui: '' },
    shensha: spirits(pillars),
    benGua: drawn(lines, position),
    huGua: drawn(nuclear),
    bianGua: drawn(changed),
    cuoGua: drawn(opposite),
    zongGua: drawn(reversed),
    guaciText,
    yaociList: lineTexts.map(({ name, text }) => `${name}：${text}`),
    tiYongJiedu: readBodyAndUse(read),
    cankaoJiedu: isSilent ? { ...reference, sections: [] } : reference,
    upperTiYongLabel,
    lowerTiYongLabel,
    interpretations: {
      ben: interpret(lines, position),
      hu: interpret(nuclear),
      bian: interpret(changed),
      cuo: interpret(opposite),
      zong: interpret(reversed),
    },
    jinkueDifen: hourBranch(moment.hour),
    primaryYicuojinDuanyu: '',
  }
}
