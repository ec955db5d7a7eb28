import type { AstrologyTechniqueRow } from '../../../../contracts/astrology.ts'
import { clockText } from '../../../calendar/local-time.ts'
import { daysInYear } from './progression.ts'

/** Times of a life that planets rule one after the other. */

export const yearMs = daysInYear * 86_400_000

interface Reign<Lord> {
  lord: Lord
  years: number
  start: Date
  end: Date
}

export function reignsFrom<Lord>(start: Date, lords: { lord: Lord; years: number }[]): Reign<Lord>[] {
  let at = start.getTime()
  return lords.map(({ lord, years }) => {
    const begin = new Date(at)
    at += years * yearMs
    return { lord, years, start: begin, end: new Date(at) }
  })
}

export const isWithin = ({ start, end }: { start: Date; end: Date }, at: Date): boolean =>
  start <= at && at < end

export const dayText = (zone: string, at: Date): string => clockText(zone, at).slice(0, 10)

export const reignRow = (
  reign: Reign<unknown>,
  label: string,
  at: Date,
  zone: string,
): Partial<AstrologyTechniqueRow> => ({
  label,
  start: dayText(zone, reign.start),
  end: dayText(zone, reign.end),
  active: isWithin(reign, at),
})
