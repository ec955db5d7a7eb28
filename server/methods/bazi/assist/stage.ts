import type { BaziAssistReadings } from '../../../../contracts/bazi/assist.ts'
import { lunarAge } from '../../../calendar/lunar-date.ts'
import { stageNoteAt } from '../../judgement/reading.ts'
import type { BaziCast } from '../cast.ts'

/** Most methods speak of a whole life: says which part of it to a child and to the old. */
export const compute = ({ lunar, thisYear }: BaziCast): Partial<BaziAssistReadings> => ({
  stageNote: stageNoteAt(lunarAge(lunar, thisYear)).join(''),
})
