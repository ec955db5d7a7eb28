import type { Moment } from '../../calendar/moment.ts'
import { pillarsBySun } from '../../calendar/pillars.ts'
import { castFlying, type FlyingPlate, type FlyingSettings } from './flying-plate.ts'
import { juOf, type JuMethod } from './ju.ts'
import { castPlate, type Plate } from './rotating-plate.ts'
import { kePillar, readJu, turnedBy, type MomentPlate } from './yin-plate.ts'

/** 转盘 and 飞盘 of a moment, by the ju of a traditional method or by a chosen one. */

export interface TraditionalSettings extends Omit<FlyingSettings, 'isYang' | 'ju' | 'pillar'> {
  plate: 'zhuanpan' | 'feipan'
  method: JuMethod
  /** "阳遁三局": replaces that of the method. */
  customJu?: string
  /** 刻盘: ten minutes of the hour turn it. */
  isKe?: boolean
  /** The clock's time, where the moment is what a sundial showed. */
  standard?: Moment
}

export interface TraditionalPlate extends MomentPlate {
  plate: TraditionalSettings['plate']
  /** Only on the flying plate. */
  earthGods?: Record<number, string>
}

export function castTraditional(moment: Moment, settings: TraditionalSettings): TraditionalPlate {
  const { plate, method, customJu, isKe, standard = moment, ...options } = settings
  const pillars = pillarsBySun(standard, moment)
  const { isYang, ju } = readJu(customJu) ?? juOf(moment, method, standard)
  const ke = isKe ? kePillar(moment, pillars.hour[0]!) : undefined
  const pillar = ke ?? pillars.hour
  const asked = { ...options, isYang, ju, pillar }
  const cast: Plate | FlyingPlate =
    plate === 'feipan' ? castFlying(asked) : withTravellingStar(castPlate(asked))
  return { ...cast, plate, isYang, ju, pillars, ke, ...turnedBy(pillar) }
}

/** These schools write 禽 beside the star of the palace in which it lodges: 芮禽. */
function withTravellingStar(cast: Plate): Plate {
  const host = cast.palaces.find(({ heaven }) => heaven.length > 1)
  const palaces = cast.palaces.map((palace) =>
    palace === host ? { ...palace, star: `${palace.star}禽` } : palace,
  )
  return { ...cast, palaces }
}
