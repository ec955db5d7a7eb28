import {
  liuyaoDisplayVersion,
  type LiuyaoDateInfo,
  type LiuyaoDisplayAnswer,
  type LiuyaoHexReference,
  type LiuyaoSpirits,
} from '../../../contracts/liuyao.ts'
import { asRecord, isRecord, text } from '../../../contracts/read.ts'
import { clashBranch, voidBranches } from '../../calendar/ganzhi.ts'
import { lunarDateAt, lunarDayText } from '../../calendar/lunar-date.ts'
import { solarText, twoDigits, weekdayText } from '../../calendar/moment.ts'
import { termAt } from '../../calendar/solar-terms.ts'
import { noblesOf } from '../../classics/nobles.ts'
import { spiritOf } from '../../classics/spirits.ts'
import { hexagramSense } from '../../classics/hexagram-senses.ts'
import { readLine } from '../../classics/zhouyi-lines.ts'
import { hexagramOf, type Lines } from '../../classics/zhouyi.ts'
import { relatedLines } from '../../classics/hexagram-cast.ts'
import { buildBoard, spiritsOfLines } from './board.ts'
import { readCast, writeCast, writeLines, type LiuyaoCast } from './cast.ts'
import { hexagramsOf } from './chart.ts'

/** The four that 增删卜易 kept after forty years of trials, and 桃花, which people ask for. */
export const basicSpirits = ({ pillars: { month, day } }: LiuyaoCast): LiuyaoSpirits => [
  { name: '贵人', value: noblesOf(day[0]!) },
  { name: '禄神', value: spiritOf('日禄', day[0]!) },
  { name: '驿马', value: spiritOf('驿马', day[1]!) },
  { name: '天喜', value: spiritOf('天喜', month[1]!) },
  { name: '桃花', value: spiritOf('桃花', day[1]!) },
]

/** What the classic says of a hexagram and of those of its lines. */
function referenceOf(lines: Lines, positions: readonly number[]): LiuyaoHexReference {
  const { number, short, judgement, lineTexts, allMoving } = hexagramOf(lines)
  const ofLines = positions.map((position) => {
    const { name: label, text } = lineTexts[position]!
    return [position + 1, { label, text, plain: readLine(lines, position).plain }]
  })
  if (allMoving && positions.length === 6)
    ofLines.push([7, { label: allMoving.name, text: allMoving.text, plain: '' }])
  return {
    shortName: short,
    yijing: judgement,
    plain: `${hexagramSense(number)}。`,
    movingLinesByIndex: Object.fromEntries(ofLines),
  }
}

const genders: Record<string, 'male' | 'female'> = { male: 'male', 1: 'male', female: 'female', 2: 'female' }

export const genderOf = (value: unknown) => genders[String(value)] ?? ''

export function buildDisplay(payload: unknown): LiuyaoDisplayAnswer {
  const data = asRecord(payload)
  const cast = readCast(data)
  const { pillars, at } = cast
  const { main, changed, rows } = buildBoard(cast, pillars.day)
  const kept = (name: string) => text(data, name, '')
  const empty = voidBranches(pillars.day)
  const spirits = basicSpirits(cast)
  const spirit = (wanted: string) => spirits.find(({ name }) => name === wanted)!.value
  const hexagrams = hexagramsOf(cast)
  const names = spiritsOfLines(pillars.day[0]!).map(({ name }) => name)
  const when = {
    solarDate: kept('solarDate') || (at ? solarText(at) : ''),
    lunarDate: kept('lunarDate') || (at ? lunarDayText(lunarDateAt(at)) : ''),
    weekDay: kept('weekDay') || (at ? weekdayText(at).replace('星期', '周') : ''),
    currentHour: kept('currentHour') || (at ? twoDigits(at.hour) : ''),
    currentMinute: kept('currentMinute') || (at ? twoDigits(at.minute) : ''),
    yearGanZhi: pillars.year,
    monthGanZhi: pillars.month,
    dayGanZhi: pillars.day,
    hourGanZhi: pillars.hour,
  }
  const context = writeCast(cast)
  return {
    version: liuyaoDisplayVersion,
    shenshaCtx: context,
    display: {
      rawData: { ...data, ...when, ...hexagrams, liuShen: names, kongWang: empty, ganZhi: pillars },
      liuyaoRawForJieshuo: context,
      ...when,
      dateInfo: isRecord(data.dateInfo) ? (data.dateInfo as unknown as LiuyaoDateInfo) : null,
      jieQiInfo: at ? termAt(at).name : '',
      occupy: kept('occupy'),
      gender: genderOf(data.gender),
      method: kept('method'),
      ...hexagrams,
      benGuaGong: main.palace,
      bianGuaGong: changed.palace,
      guaXing: main.generation,
      yaoList: rows.map(({ yaoXiang }) => yaoXiang).toReversed(),
      yaoMark: writeLines(cast).yaoMark,
      liuShen: names,
      hasDongYao: cast.moving.length > 0,
      kongWang: empty,
      kongWangYear: pillars.year && voidBranches(pillars.year),
      kongWangMonth: voidBranches(pillars.month),
      kongWangDay: empty,
      kongWangHour: pillars.hour && voidBranches(pillars.hour),
      guaShen: main.body,
      guaShenYaoIndex: main.bodyAt[0] ?? -1,
      yiMa: spirit('驿马'),
      taoHua: spirit('桃花'),
      riLu: spirit('禄神'),
      reportMetadata: { yuePo: clashBranch(pillars.month[1]!), guiRen: spirit('贵人') },
      moreShenshaFallback: spirits,
      hexReferences: Object.fromEntries(
        [cast.lines, relatedLines(cast).changed].map((lines) => [
          hexagramOf(lines).name,
          referenceOf(lines, cast.moving),
        ]),
      ),
      yaoDisplay: rows,
    },
  }
}
