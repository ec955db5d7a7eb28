import type { AstrologyTechniqueAnswer } from '../../../../contracts/astrology.ts'
import { Body } from 'astronomy-engine'
import { mod } from '../../../calendar/ganzhi.ts'
import { aspectsBetween, orbs } from '../aspects.ts'
import type { Cast } from '../cast.ts'
import { housesOf, nodesAt, planetsAt, skyOver, type Figure } from '../figure.ts'
import { anglesBelow } from '../houses.ts'
import { clockText } from '../../../calendar/local-time.ts'
import { longitudeAt } from '../positions.ts'
import type { Setting } from '../setting.ts'
import { degreesText } from '../zodiac.ts'

/** The days after a birth taken for longer times of the life. */

export const daysInYear = 365.2422

interface Progress {
  /** The sky that stands for the target moment. */
  instant: Date
  /** Days of the life for one of that sky. */
  daysForOne: number
  /** How far the sun has gone since the birth, 0 to 360. */
  arc: number
}

/** One day after the birth for so many days of the life. */
export function progressOf(birth: Setting, target: Setting, daysForOne: number): Progress {
  const born = birth.instant.getTime()
  const instant = new Date(born + (target.instant.getTime() - born) / daysForOne)
  return {
    instant,
    daysForOne,
    arc: mod(longitudeAt(Body.Sun, instant) - longitudeAt(Body.Sun, birth.instant), 360),
  }
}

/** That sky round the birth's wheel. Its midheaven goes with the sun, and its houses follow at the birth's latitude. */
export function progressedCast(birth: Setting, target: Setting, daysForOne: number): Cast {
  const chart = skyOver(birth)
  const progress = progressOf(birth, target, daysForOne)
  const { instant, arc } = progress
  const angles = anglesBelow(mod(chart.midheaven + arc, 360), instant, birth.latitude)
  const figure: Figure = {
    setting: target,
    instant,
    planets: planetsAt(instant),
    nodes: nodesAt(instant),
    ascendant: angles.ascendant,
    midheaven: angles.midheaven,
    houses: housesOf(birth.houseSystem, angles),
  }
  return castRound(chart, figure, progress)
}

/** A ring that was led on from the birth, with what it touches there. */
export function castRound(chart: Figure, figure: Figure, { instant, daysForOne, arc }: Progress): Cast {
  return {
    chart,
    daysForOne,
    overlay: { figure, orbs: orbs.progressions },
    summary: '外圈由出生后的天空推进而来，走得很慢，所以只看一度以内的接触。',
    techniques: {
      progress: {
        label: '推进',
        rows: [
          { label: '对应的天空', value: clockText(chart.setting.zone, instant), detail: '出生地时间' },
          { label: '太阳走过', value: degreesText(arc) },
        ],
      },
      contacts: contactsOf(chart, figure),
    },
  }
}

function contactsOf(chart: Figure, figure: Figure): AstrologyTechniqueAnswer {
  const contacts = aspectsBetween(chart, figure, orbs.progressions, 'extended')
  return {
    label: '与本命的接触',
    summary: contacts.length ? '' : '目前没有一度以内的接触。',
    rows: contacts.map(({ firstLabel, secondLabel, label, orb }) => ({
      label: `推进${secondLabel} ${label} 本命${firstLabel}`,
      value: degreesText(orb),
    })),
  }
}
