import {
  baziResultVersion,
  type BaziAnswer,
  type BaziPairAnswer,
  type BaziSelection,
  type BaziTuiyunAnswer,
} from '../../contracts/bazi/chart.ts'
import { isRecord } from '../../contracts/read.ts'
import { assistMethod, assistReadings } from '../methods/bazi/assist.ts'
import { castBazi, type BaziCast } from '../methods/bazi/cast.ts'
import { baziChart } from '../methods/bazi/chart.ts'
import {
  addMinutes,
  firstYear,
  lastYear,
  readMoment,
  readSolarDate,
  readSunAhead,
  readWhole,
  type Moment,
} from '../calendar/moment.ts'
import { Refusal, type Compute } from '../frame/call.ts'

type Input = Record<string, unknown>

/** [year, month, day, hour, minute] */
function readClock(value: unknown, label: string): Moment {
  if (!Array.isArray(value)) throw new Refusal(`${label}缺失或格式不正确`)
  const [year, month, day, hour, minute] = value as unknown[]
  return readMoment({ year, month, day, hour, minute }, label)
}

const readGender = (value: unknown) => readWhole(value ?? 1, '性别', 0, 2)

/** Positions of the chart on screen; the lists bring them into their length. */
function readSelection(value: unknown): BaziSelection {
  if (!isRecord(value)) return {}
  const labels = { dayun: '大运', liunian: '流年', liuyue: '流月', liuri: '流日' }
  return Object.fromEntries(
    Object.entries(labels)
      .filter(([kind]) => value[kind] !== undefined && value[kind] !== null)
      .map(([kind, label]) => [kind, readWhole(value[kind], `所选${label}`, 0, 1000)]),
  )
}

function castOf(input: Input): BaziCast {
  const sunAhead = readSunAhead(input.sunAhead)
  return castBazi(
    addMinutes(readClock(input.birth, '出生时间'), -sunAhead),
    readGender(input.gender),
    readWhole(input.sect ?? 1, '子时流派', 1, 2) as 1 | 2,
    input.unknownHour === true,
    readClock(input.now, '当前时间'),
    readSelection(input.selection),
    sunAhead,
  )
}

/** Only the date of the other person is known. */
function castOpponent({ opponent, now }: Input): BaziCast {
  if (!isRecord(opponent)) throw new Refusal('对方资料缺失')
  const { birthYear: year, birthMonth: month, birthDay: day, gender } = opponent
  const birth = { ...readSolarDate({ year, month, day }, '对方出生日期'), hour: 12, minute: 0 }
  return castBazi(birth, readGender(gender), 1, true, readClock(now, '当前时间'))
}

function pairAnswer(input: Input): BaziPairAnswer {
  const method = assistMethod(String(input.target))
  if (!method?.pair) throw new Refusal('暂不支持该项对比')
  return { version: baziResultVersion, ...method.pair(castOf(input), castOpponent(input)) }
}

function tuiyunAnswer(input: Input): BaziTuiyunAnswer {
  const years = assistMethod('tuiyun')?.years
  if (!years) throw new Refusal('暂不支持推运查询')
  const startYear = readWhole(input.startYear, '起始年份', firstYear, lastYear)
  return { version: baziResultVersion, ...years(castOf(input), startYear) }
}

export const compute: Compute = (input): BaziAnswer => {
  if (input.action === 'pair') return pairAnswer(input)
  if (input.action === 'tuiyun') return tuiyunAnswer(input)
  if (input.action !== undefined) throw new Refusal('暂不支持该八字查询')
  const cast = castOf(input)
  return { version: baziResultVersion, ...baziChart(cast), ...assistReadings(cast) }
}
