import type { MinuteDate } from './calendar.ts'
import { xiaoliurenPalace } from './qiazhi.ts'
import { asRecord, integer, record, text } from './read.ts'
import { figure, many, members, words, type Of } from './shape.ts'

/** The six quick oracles of one page: the compute type "yizhan" with an action for each of their questions. */

/** The clock of the moment. The server counts from it, also where the older lunar fields stand beside it. */
interface OfMinute {
  date?: MinuteDate
}

export interface YizhanRequests {
  shenmiaoInput: { input: string }
  shenmiao: { num: number }
  /** `dizhiIndex` counts from 子, 0. */
  yudong: { dizhiIndex: number; shixiang: string }
  xuanguan: { dizhiIndex: number; shixiang: string }
  /** `strokes`: what the user counted himself, by character. */
  qiaolianInput: { text: string; strokes?: Record<string, number> }
  qiaolianQuestion: { question: string }
  qiaolian: { number: number }
  xiaoliuren: OfMinute & { lunarMonth: number; lunarDay: number; hour: number }
  tuiyun: OfMinute & { age: number; lunarMonth: number; lunarDay: number }
}

/** Characters without a known count of strokes; while there are any, nothing is drawn. */
const missing = { missing: many(words) }

const shenmiaoInput = members({ ...missing, num: figure })
/** `detail` is the whole calculation. */
const qiaolianInput = members({ ...missing, number: figure, detail: words })

const sign = members({ number: figure, text: words, modern: words })
const figureOfMatter = members({ dizhi: words, guaCode: words, duanyu: words })

function readSign(answer: unknown): Of<typeof sign> {
  integer(asRecord(answer), 'number')
  return sign(answer)
}

const paipan = members({
  /** The lunar month and day. */
  month: figure,
  day: figure,
  /** The double hour, 1 to 12. */
  hour: figure,
  hourName: words,
  /** The hour's palace, which answers the question, and its verdict. */
  gongwei: words,
  duanyu: words,
  /** The palace that is marked. */
  tianGongName: words,
  monthGong: words,
  dayGong: words,
  hourGong: words,
  riJiaShiDuanyu: words,
  liushenDuanyu: words,
  liuqinDuanyu: words,
})
export type XiaoliurenChart = Of<typeof paipan>

const xiaoliuren = members({ paipan, gongwei: many(xiaoliurenPalace) })

function readXiaoliuren(answer: unknown): Of<typeof xiaoliuren> {
  text(record(asRecord(answer), 'paipan'), 'gongwei')
  return xiaoliuren(answer)
}

/** What has no known rule is empty. */
const tuiyun = members({
  age: figure,
  lunarMonth: figure,
  lunarDay: figure,
  yunqiNum: words,
  yunqiGuaci: words,
  liunianName: words,
  liunianGuaci: words,
})
/** Also of results as they were stored. */
export const tuiyunReading = tuiyun

export const yizhanReaders = {
  shenmiaoInput,
  shenmiao: readSign,
  yudong: figureOfMatter,
  xuanguan: figureOfMatter,
  qiaolianInput,
  qiaolianQuestion: qiaolianInput,
  qiaolian: readSign,
  xiaoliuren: readXiaoliuren,
  tuiyun,
}
export type YizhanAction = keyof typeof yizhanReaders
export type YizhanAnswers = { [Action in YizhanAction]: Of<(typeof yizhanReaders)[Action]> }

/** As stored with a cast: an older one may lack any of it. */
export const readXiaoliurenChart = paipan
export const readXiaoliurenPalaces = many(xiaoliurenPalace)
