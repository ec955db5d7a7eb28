import { Body, MakeTime, Search } from 'astronomy-engine'
import type { AstrologyChartRequest } from '../../../../contracts/astrology.ts'
import { mod } from '../../../calendar/ganzhi.ts'
import type { Cast } from '../cast.ts'
import { skyOver } from '../figure.ts'
import { clockText } from '../../../calendar/local-time.ts'
import { longitudeAt } from '../positions.ts'
import { settingOf, targetOf } from '../setting.ts'
import { angleTo, nameOf } from '../zodiac.ts'

/** Degrees a day on average, and by how many days the true moment may miss the average one. */
const paces = {
  [Body.Sun]: { perDay: 0.98565, slackDays: 4 },
  [Body.Moon]: { perDay: 13.1764, slackDays: 2 },
}

type Returning = keyof typeof paces

/** When sun or moon next stands at a longitude, from a moment on. */
function nextReturn(body: Returning, longitude: number, from: Date): Date {
  const { perDay, slackDays } = paces[body]
  const start = MakeTime(from)
  const wait = mod(longitude - longitudeAt(body, from), 360) / perDay
  // The average moment may be a round too early, just after a return.
  for (const days of [wait, wait + 360 / perDay]) {
    const found = Search(
      ({ date }) => angleTo(longitude, longitudeAt(body, date)),
      start.AddDays(days - slackDays),
      start.AddDays(days + slackDays),
      { dt_tolerance_seconds: 0.1 },
    )
    if (found && found.date >= from) return found.date
  }
  throw new Error(`${body} doesn't come back to ${longitude} after ${from.toISOString()}`)
}

/** The sky of that moment over the target's place. */
export function returnCast(request: AstrologyChartRequest, body: Returning): Cast {
  const { instant: born } = settingOf(request)
  const target = targetOf(request)
  const longitude = longitudeAt(body, born)
  const instant = nextReturn(body, longitude, target.instant)
  const next = nextReturn(body, longitude, new Date(instant.getTime() + 86_400_000))
  const name = nameOf(body)
  return {
    chart: skyOver({ ...target, instant, skippedTo: undefined }),
    summary: `${name}回到出生时的位置，这一刻的天空说的是到下一次返照为止的事。`,
    techniques: {
      returns: {
        label: `${name}返照`,
        rows: [
          { label: '这一次', value: clockText(target.zone, instant), detail: '目标地点的时间', active: true },
          { label: '下一次', value: clockText(target.zone, next) },
        ],
      },
    },
  }
}
