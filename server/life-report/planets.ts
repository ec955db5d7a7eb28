import type { VipReportBlock, VipReportCard } from '../../contracts/life-report.ts'
import { isoDate, twoDigits } from '../calendar/moment.ts'
import { say } from '../classics/listener.ts'
import { castChart } from '../methods/astrology/cast.ts'
import { inSigns } from '../methods/astrology/readings/words/in-signs.ts'
import { bodies, signAt } from '../methods/astrology/zodiac.ts'
import { longitudeOf } from '../methods/bazi/sky.ts'
import { starSigns } from '../methods/bazi/star-signs.ts'
import { card, detail } from './cards.ts'
import { listenerOf, type Person } from './person.ts'

interface Entry {
  title: string
  text: string
  evidence: string[]
}

/** What the planets add to sun, moon and ascendant: the strongest in sight, the others folded. */
export function planetCards(person: Person): (VipReportCard | undefined)[] {
  const [leader, ...others] = natalEntries(person)
  const open = leader && card(leader.title, leader.text, leader.evidence)
  return [open, basis(leader ? others : signEntries(person))]
}

function basis(entries: Entry[]): VipReportCard | undefined {
  const items = entries.map(({ title, text, evidence }) => [
    { t: title, b: true },
    ...text.split('\n').flatMap((line) => [{ br: true }, { t: line }]),
    { br: true },
    { t: evidence.join('；'), em: true },
  ])
  return items.length ? detail('星盘依据', { type: 'list', items } satisfies VipReportBlock) : undefined
}

/** As the page 星盘 reads the same birth; nothing without the minute and the place, on which the houses hang. */
function natalEntries({ cast: { birth }, place, isMinuteKnown }: Person): Entry[] {
  if (!place || !isMinuteKnown) return []
  const {
    sections = [],
    placements = [],
    relationships = [],
  } = castChart({
    date: isoDate(birth),
    time: `${twoDigits(birth.hour)}:${twoDigits(birth.minute)}`,
    // Beijing's clock, from which the hour of summer time has been taken already.
    timezone: 'Etc/GMT-8',
    latitude: String(place.latitude),
    longitude: String(place.longitude),
    place: 'custom',
    placeLabel: '',
    occurrence: 'earlier',
    houseSystem: 'placidus',
    chartType: 'natal',
    aspectMode: 'major',
  }).interpretation
  return [...sections, ...placements, ...relationships].map(({ title = '', text = '', evidence = [] }) => ({
    title,
    text,
    evidence,
  }))
}

/** Without an hour only those that stayed in one sign all day. */
function signEntries(person: Person): Entry[] {
  const { birth, pillars } = person.cast
  const moments = pillars.hour
    ? [birth]
    : [
        { ...birth, hour: 0, minute: 0 },
        { ...birth, hour: 23, minute: 59 },
      ]
  return bodies.slice(2, 7).flatMap(({ body, name }) => {
    const [sign, ...changed] = new Set(moments.map((moment) => signAt(longitudeOf(body, moment))))
    if (changed.length) return []
    const where = `${name}在${starSigns[sign!]!.name}`
    return {
      title: where,
      text: say({ ...listenerOf(person), hearsWholeLife: true }, inSigns[body]![sign!]!),
      evidence: [`出生时${where}`],
    }
  })
}
