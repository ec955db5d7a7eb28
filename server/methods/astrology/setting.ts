import type { AstrologyChartRequest, AstrologyHouseSystem } from '../../../contracts/astrology.ts'
import { isNearShanghai } from '../../../contracts/places/city-table.ts'
import { chinaZone } from '../../calendar/birth-clock.ts'
import { Refusal } from '../../frame/call.ts'
import type { Place } from './houses.ts'
import { clockText, instantsOf, isZone } from '../../calendar/local-time.ts'

/** When and where a chart is cast, checked. */
export interface Setting extends Place {
  instant: Date
  zone: string
  placeLabel: string
  houseSystem: AstrologyHouseSystem
  /** What the clock showed when it had sprung over the asked time: "03:30". */
  skippedTo?: string
}

/** As requests send it, with numbers or with texts. */
interface AskedSetting {
  date: string
  time: string
  timezone: string
  latitude: string | number
  longitude: string | number
  placeLabel: string
  occurrence?: 'earlier' | 'later'
  houseSystem?: AstrologyHouseSystem
}

/** Refuses with a sentence what no chart can be cast for. */
export function settingOf(asked: AskedSetting): Setting {
  const { occurrence, placeLabel, houseSystem = 'placidus' } = asked
  const latitude = degrees(asked.latitude, 88.999, '纬度须在-88.999至88.999之间。')
  const longitude = degrees(asked.longitude, 180, '经度须在-180至180之间。')
  const isChina = asked.timezone === 'Asia/Shanghai'
  const year = Number.parseInt(asked.date, 10)
  const zone = isChina ? chinaZone(year, isNearShanghai({ latitude, longitude })) : asked.timezone
  const instants = momentsOf({ ...asked, timezone: zone })
  const instant = (occurrence === 'later' ? instants.at(-1) : instants[0])!
  const shown = clockText(zone, instant).slice(11)
  return {
    instant,
    zone,
    latitude,
    longitude,
    placeLabel,
    houseSystem,
    ...(shown !== asked.time && { skippedTo: shown }),
  }
}

/** The moment that is asked about, beside the birth. */
export function targetOf({ target }: AstrologyChartRequest): Setting {
  if (!target) throw new Refusal('请选择目标日期和地点。')
  return settingOf(target)
}

/** Birth and target of a chart that follows a life. */
export function lifeOf(request: AstrologyChartRequest): { birth: Setting; target: Setting } {
  const birth = settingOf(request)
  const target = targetOf(request)
  if (target.instant < birth.instant) throw new Refusal('目标日期须在出生之后。')
  return { birth, target }
}

/** The one moment, or the two, at which the clock of the zone showed the time. */
export function momentsOf({
  date,
  time,
  timezone,
}: Pick<AskedSetting, 'date' | 'time' | 'timezone'>): Date[] {
  if (!isDateTime(date, time)) throw new Refusal('请填写1900–2100年内的有效日期和时间。')
  if (!isZone(timezone)) throw new Refusal('没有这个时区，请填写如“Asia/Shanghai”的时区名称。')
  return instantsOf(timezone, date, time)
}

function isDateTime(date: string, time: string): boolean {
  const text = `${date}T${time}`
  if (!/^(19|20|21)\d\d-\d\d-\d\dT\d\d:\d\d$/.test(text) || date > '2100-12-31') return false
  const at = new Date(`${text}Z`)
  return !Number.isNaN(at.getTime()) && at.toISOString().startsWith(text)
}

function degrees(asked: string | number, limit: number, refusal: string): number {
  const value = typeof asked === 'string' && !asked.trim() ? NaN : Number(asked)
  if (!(Math.abs(value) <= limit)) throw new Refusal(refusal)
  return value
}
