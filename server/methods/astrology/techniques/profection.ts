import { zodiacSigns, type AstrologyTechniqueAnswer } from '../../../../contracts/astrology.ts'
import type { Figure } from '../figure.ts'
import { clockText } from '../../../calendar/local-time.ts'
import { nameOf, signAt } from '../zodiac.ts'
import { rulerOf } from './dignities.ts'

/** Each year of a life belongs to the next sign from the ascendant on, and to its ruler. */
export function profection(birth: Figure, at: Date): AstrologyTechniqueAnswer {
  const { instant, zone } = birth.setting
  const born = clockText(zone, instant)
  const now = clockText(zone, at)
  const [year, month, day] = born.slice(0, 10).split('-').map(Number) as [number, number, number]
  const hadBirthday = now.slice(5) >= born.slice(5)
  const age = Number(now.slice(0, 4)) - year - (hadBirthday ? 0 : 1)
  // Whoever was born on February 29 has his birthday on March 1 in a common year.
  const birthday = (years: number) =>
    new Date(Date.UTC(year + years, month - 1, day)).toISOString().slice(0, 10)
  return {
    label: '小限',
    summary: '从上升星座起一年一宫，十二年一圈；那一宫的主星是当年的年主星。',
    periods: Array.from({ length: 12 }, (_, ahead) => {
      const years = age + ahead
      const sign = (signAt(birth.ascendant) + years) % 12
      const house = (years % 12) + 1
      return {
        label: `${years}岁`,
        value: `第${house}宫 · ${zodiacSigns[sign]}`,
        house,
        sign,
        detail: `年主星 ${nameOf(rulerOf(sign))}`,
        start: birthday(years),
        end: birthday(years + 1),
        active: ahead === 0,
      }
    }),
  }
}
