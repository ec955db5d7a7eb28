import { record, type JsonRecord } from '../../contracts/read.ts'
import type { ZiweiSayings } from '../../contracts/ziwei/readings.ts'
import { chart } from '../frame/call.ts'
import { readZiweiBoard } from '../methods/ziwei/board.ts'
import { readRunningPalaces } from '../methods/ziwei/running-palaces.ts'
import { sayingsOf } from '../methods/ziwei/sayings.ts'

/** The sayings of all palaces of a chart that a page sends back. */
function palaceSayings(body: JsonRecord): ZiweiSayings {
  const board = readZiweiBoard(body.palaces, record(body, 'calculationProfile', {}).algorithm)
  return sayingsOf(board, readRunningPalaces(board, body.horoscope))
}

export const routes = [chart('POST', '/ziwei/batch-palace-duanyu', ({ body }) => palaceSayings(body))]
