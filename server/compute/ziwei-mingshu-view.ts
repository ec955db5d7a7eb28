import { asRecord, record, text } from '../../contracts/read.ts'
import type { ZiweiDestinyBook } from '../../contracts/ziwei/destiny-book.ts'
import { bornOn } from '../../contracts/ziwei/chart.ts'
import { buildZiweiLifeBook } from '../../contracts/ziwei/life-book.ts'
import type { Compute } from '../frame/call.ts'
import { readZiweiBoard } from '../methods/ziwei/board.ts'
import { knowledgeOf } from '../methods/ziwei/knowledge.ts'
import { readRunningPalaces } from '../methods/ziwei/running-palaces.ts'
import { sayingsOf } from '../methods/ziwei/sayings.ts'

/** The life book of a chart that a page hands over: the same builder, over all readings at once. */
export const compute: Compute = ({ payload }): ZiweiDestinyBook => {
  const chart = asRecord(payload, 'payload')
  const [center, profile] = [record(chart, 'center', {}), record(chart, 'calculationProfile', {})]
  const board = readZiweiBoard(chart.palaces, profile.algorithm ?? record(chart, 'config', {}).algorithm)
  const running = readRunningPalaces(board, chart.horoscope)
  const { palaceDuanyu, classical, yunxian, heluoJifa } = sayingsOf(board, running)
  const person = {
    clientName: text(chart, 'clientName', ''),
    sex: text(chart, 'sex', ''),
    birthDate: text(chart, 'birthDate', ''),
    hourZhi: text(chart, 'hourZhi', ''),
    palaces: board.palaces,
  }
  return {
    ...person,
    center,
    horoscope: record(chart, 'horoscope', {}),
    calculationProfile: profile,
    chapters: buildZiweiLifeBook({
      ...knowledgeOf(board, running),
      ...person,
      birthDate: bornOn(person.birthDate, profile),
      center,
      classicalDuanyuData: classical,
      batchPalaceDuanyuMap: palaceDuanyu,
      batchYunxianDuanyu: yunxian,
      batchHeluoJifa: heluoJifa,
    }),
  }
}
