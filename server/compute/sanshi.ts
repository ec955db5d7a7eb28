import { text } from '../../contracts/read.ts'
import type { SanshiAnswer } from '../../contracts/sanshi.ts'
import { readMoment, readSunAhead } from '../calendar/moment.ts'
import type { Compute } from '../frame/call.ts'
import { sanshiAnswer } from '../methods/sanshi/answer.ts'

/** 三式合一: one moment by 奇门遁甲 and by 大六壬. */
export const compute: Compute = (input): SanshiAnswer =>
  sanshiAnswer(readMoment(input, '起局时间'), text(input, 'question', ''), readSunAhead(input.sunAhead))
