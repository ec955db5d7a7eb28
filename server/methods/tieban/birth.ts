import type { JsonRecord } from '../../../contracts/read.ts'
import { sundialAhead } from '../../calendar/clock-time.ts'
import { addMinutes, readMoment, readSunAhead, type Moment } from '../../calendar/moment.ts'
import { pillarsBySun, type FourPillars, type Sect } from '../../calendar/pillars.ts'
import { Refusal, badField } from '../../frame/call.ts'

interface TiebanBirth {
  moment: Moment
  /** By Beijing's clock, where a sundial or a clock abroad showed the moment. */
  standard: Moment
  sect: Sect
  pillars: FourPillars
}

/** The page has already taken off summer time, or gone by the sun. */
export function readBirth(parts: unknown, { timeOption, cityLongitude, zoneAhead }: JsonRecord): TiebanBirth {
  if (!Array.isArray(parts) || !Number.isInteger(parts[0])) throw new Refusal('出生时间缺失，请返回重新填写')
  const [year, month, day, hour, minute] = parts as unknown[]
  const moment = readMoment({ year, month, day, hour, minute }, '出生时间')
  const isBySun = timeOption === 'true' && typeof cityLongitude === 'number'
  if (isBySun && !(Math.abs(cityLongitude) <= 180)) throw badField('出生地经度', '须在-180至180之间')
  const ahead = isBySun ? Math.round(sundialAhead(moment, cityLongitude)) : readSunAhead(zoneAhead)
  const standard = addMinutes(moment, -ahead)
  const sect = timeOption === 'early' ? 2 : 1
  return { moment, standard, sect, pillars: pillarsBySun(standard, moment, sect) }
}
