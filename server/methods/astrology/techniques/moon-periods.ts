import type { AstrologyTechniqueAnswer } from '../../../../contracts/astrology.ts'
import { longitudeOf, type Figure } from '../figure.ts'
import { degreesText } from '../zodiac.ts'
import { isWithin, reignRow, reignsFrom, yearMs } from './reigns.ts'

/** The Indian periods: the moon's lodge at birth says who rules first, and how much of his time is over. */

const lodges = '娄胃昴毕觜参井鬼柳星张翼轸角亢氐房心尾箕斗女虚危室壁奎'
const lodgeWidth = 360 / 27

const lords = [
  ['计都', 7],
  ['金星', 20],
  ['太阳', 6],
  ['月亮', 10],
  ['火星', 7],
  ['罗睺', 18],
  ['木星', 16],
  ['土星', 19],
  ['水星', 17],
].map(([lord, years]) => ({ lord: lord as string, years: years as number }))
const roundYears = 120

const lordsFrom = (at: number) => [...lords.slice(at), ...lords.slice(0, at)]

interface MoonLodge {
  name: string
  /** Its lord, by the place in the round. */
  lord: number
  /** Years of the lord that are left at birth. */
  yearsLeft: number
}

/** For a longitude that counts from the Indian zero. */
export function lodgeOf(moon: number): MoonLodge {
  const at = Math.floor(moon / lodgeWidth)
  const lord = at % 9
  return {
    name: lodges[at]!,
    lord,
    yearsLeft: lords[lord]!.years * (1 - (moon % lodgeWidth) / lodgeWidth),
  }
}

export function moonPeriods(birth: Figure, at: Date): Record<string, AstrologyTechniqueAnswer> {
  const { instant, zone } = birth.setting
  const moon = longitudeOf(birth, 'Moon')
  const { name, lord, yearsLeft } = lodgeOf(moon)
  const first = lords[lord]!
  const begun = instant.getTime() - (first.years - yearsLeft) * yearMs
  const round = Math.floor((at.getTime() - begun) / (roundYears * yearMs))
  const reigns = reignsFrom(new Date(begun + round * roundYears * yearMs), lordsFrom(lord))
  const current = reigns.find((reign) => isWithin(reign, at))!
  const parts = reignsFrom(
    current.start,
    lordsFrom(lords.findIndex((each) => each.lord === current.lord)).map((part) => ({
      lord: part.lord,
      years: (current.years * part.years) / roundYears,
    })),
  )
  return {
    lodge: {
      label: '月宿',
      rows: [
        { label: '月亮所在', value: `${name}宿`, detail: `${degreesText(moon % lodgeWidth)} / 13°20′` },
        { label: '宿主', value: first.lord, detail: `出生时还剩${yearsLeft.toFixed(2)}年` },
      ],
    },
    periods: {
      label: '大运',
      summary: '从月宿的主星开始，一百二十年一轮。',
      periods: reigns.map((reign) =>
        // The first one was under way at birth.
        reign.start < instant
          ? {
              ...reignRow({ ...reign, start: instant }, reign.lord, at, zone),
              value: `余${yearsLeft.toFixed(2)}年`,
            }
          : { ...reignRow(reign, reign.lord, at, zone), value: `${reign.years}年` },
      ),
    },
    parts: {
      label: `${current.lord}大运中的小运`,
      periods: parts
        .filter(({ end }) => end > instant)
        // As with the periods, the first one was under way at birth.
        .map((part) =>
          reignRow({ ...part, start: part.start < instant ? instant : part.start }, part.lord, at, zone),
        ),
    },
  }
}
