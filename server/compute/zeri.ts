import { isRecord, text } from '../../contracts/read.ts'
import type { ZeriAction } from '../../contracts/zeri.ts'
import { Refusal, type Compute } from '../frame/call.ts'
import { momentAt, readMoment, readSolarDate, type SolarDate } from '../calendar/moment.ts'
import { zeriMeta } from '../methods/date-selection/events.ts'
import { luckyMonths } from '../methods/date-selection/marriage-months.ts'
import { partyBornAt, partyOf } from '../methods/date-selection/matching.ts'
import { luckyMonth } from '../methods/date-selection/month.ts'
import { searchDays } from '../methods/date-selection/search.ts'

const beijingMs = 8 * 3_600_000

const actions = new Map<unknown, (input: Record<string, unknown>, today: SolarDate) => unknown>(
  Object.entries({
    meta: zeriMeta,
    luckyMonths: (input) =>
      luckyMonths(
        isRecord(input.birthClock)
          ? partyBornAt(readMoment(input.birthClock), text(input, 'birthPlace', ''))
          : partyOf(readSolarDate(input, '女方生日')),
      ),
    search: ({ params }, today) => ({ results: searchDays(params, today) }),
    calendar: (input, today) => ({ days: luckyMonth(input, today) }),
  } satisfies Record<ZeriAction, (input: Record<string, unknown>, today: SolarDate) => unknown>),
)

/** 择日: lucky days for an undertaking. */
export const compute: Compute = (input, call) => {
  const answer = actions.get(input.action)
  if (!answer) throw new Refusal('暂不支持该择日查询')
  return answer(input, momentAt(call.now() + beijingMs))
}
