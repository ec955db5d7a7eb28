import { mod } from '../../calendar/ganzhi.ts'
import {
  addDays,
  addMinutes,
  clockMs,
  monthDayText,
  weekdayText,
  type Moment,
  type SolarDate,
} from '../../calendar/moment.ts'
import { angleTo, bodies, signAt } from '../astrology/zodiac.ts'
import { aspects, longitudeOf, nextMoonQuarter } from './sky.ts'

/** The coming weeks of a sun sign, from what the sky does in them. */

/** `then` is for a week after it that has no quarter of its own. */
const quarters: [name: string, text: string, advice: string, then: string][] = [
  ['新月', '适合定个新打算', '写下一件想开始的事，当天就做一小步。', '开了头的事，每天做一点。'],
  ['上弦月', '有件事要拿主意', '放下一件不重要的事，力气留给最要紧的。', '照选好的路走，中途不换。'],
  [
    '满月',
    '事情见分晓，情绪也容易满',
    '做完的事和人一起庆祝，做不完的就放手。',
    '缓一缓，把上周的事想一想。',
  ],
  ['下弦月', '适合缓一缓、理一理', '把欠着的事清一清，早些休息。', '留出空来，下周好开新头。'],
]

/** What the sun of the birth meets, by planet: when it is easy, and when it is hard. */
const meetings: Record<string, [easy: string, hard: string]> = {
  太阳: ['精神足，容易被看见', '精力有起落，少和人较劲'],
  水星: ['说话有人听，要谈的事早点谈', '话容易说快，要紧的写下来'],
  金星: ['人缘好，适合约人见面', '容易心软，也容易多花钱'],
  火星: ['行动力强，一鼓作气', '火气大，走路运动多当心'],
  木星: ['有贵人和机会，放心去争取', '容易答应太多，留一点余地'],
  土星: ['踏实做事会得到认可', '事情压身，先顾身体'],
}

const passing = bodies.filter(({ name }) => name in meetings)
const steps = aspects.flatMap(({ angle, isHard }) =>
  (angle % 180 ? [angle, -angle] : [angle]).map((degrees) => ({ degrees, isHard })),
)

const startOf = (date: SolarDate): Moment => ({ ...date, hour: 0, minute: 0 })
/** What the moon comes to in a week. When it comes to two quarters, the new or the full moon is the greater one. */
function quarterWithin(from: Moment, next: Moment) {
  const first = nextMoonQuarter(from)
  const second = nextMoonQuarter(addMinutes(first.at, 24 * 60))
  const isWithin = ({ at }: typeof first) => clockMs(at) < clockMs(next)
  const told = isWithin(second) && second.quarter % 2 === 0 ? second : first
  return { ...told, hasQuarter: isWithin(told) }
}

export interface WeekAhead {
  dates: string
  description: string
  advice: string
}

/** `houseFields` says what each house means at that age. */
export function weeksAhead(sun: number, today: SolarDate, count: number, houseFields: string[]): WeekAhead[] {
  const edges = Array.from({ length: count + 1 }, (_, at) => startOf(addDays(today, at * 7)))
  const places = edges.map((edge) => passing.map(({ body }) => longitudeOf(body, edge)))
  const houseOf = (longitude: number) => mod(signAt(longitude) - signAt(sun), 12)

  return edges.slice(0, -1).map((from, week) => {
    const next = edges[week + 1]!
    const met = passing.flatMap(({ name }, at) => {
      const [before, after] = [places[week]![at]!, places[week + 1]![at]!]
      const step = steps.find(({ degrees }) => {
        const [first, last] = [angleTo(sun + degrees, before), angleTo(sun + degrees, after)]
        // Far from the aspect the difference jumps from 180 to -180.
        return first * last <= 0 && Math.abs(first - last) < 90
      })
      return step ? [`${name}${step.isHard ? '施压' : '相助'}：${meetings[name]![step.isHard ? 1 : 0]}`] : []
    })
    const { quarter, at, hasQuarter } = quarterWithin(from, next)
    const [moon, meaning, advice, then] = quarters[hasQuarter ? quarter : (quarter + 3) % 4]!
    const moonHouse = houseOf(longitudeOf(bodies[1].body, hasQuarter ? at : from))
    const lead = hasQuarter
      ? `${weekdayText(at)}${moon}，落在${houseFields[moonHouse]}：${meaning}。`
      : `${moon}之后，余势仍在${houseFields[moonHouse]}。`
    return {
      dates: `${monthDayText(from)}—${monthDayText(addDays(next, -1))}`,
      description:
        lead +
        (met.length
          ? `${met.join('；')}。`
          : `${week % 2 ? '这周没有大的变化，不必改安排' : '别的事照旧，按平常的步子走'}。`),
      advice: hasQuarter ? advice : then,
    }
  })
}
