import { lunarAge } from '../../../calendar/lunar-date.ts'
import { stageNoteAt } from '../../judgement/reading.ts'
import type { ToldReadings } from '../assist.ts'
import type { BaziCast } from '../cast.ts'

/** Most methods speak of a whole life: says which part of it to a child and to the old. */
export const compute = ({ lunar, thisYear }: BaziCast): ToldReadings => ({
  stageNote: stageNoteAt(lunarAge(lunar, thisYear)).join(''),
})
