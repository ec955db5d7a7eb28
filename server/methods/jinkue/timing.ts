import type { Answer, QuestionKind } from '../../../contracts/answer.ts'
import type { JinkueTiming } from '../../../contracts/jinkue.ts'
import { boundBranch, combinedStem, trines } from '../../calendar/branch-relations.ts'
import { pillarAt, pillarPosition } from '../../calendar/ganzhi.ts'
import { addDays, nearDateText, type Moment } from '../../calendar/moment.ts'
import { nextHour, type When } from '../../questions/when.ts'
import { isVoid, type Lesson, type Places } from './lesson.ts'

/** 应期: when the matter comes about, in five ways. All of them wait for what joins the general. */

const wonders = ['甲戊庚', '乙丙丁', '壬癸辛']

/** 出旬: the next day that opens a decade. What is void counts again from then on. */
export function nextDecade(day: string): { head: string; days: number } {
  const position = pillarPosition(day)
  const days = 10 - (position % 10)
  return { head: pillarAt(position + days), days }
}

/** Days until the next day of a sign. Today's own sign comes round again later. */
function daysUntil(day: string, sign: string, earliest: number): number {
  const today = pillarPosition(day)
  let days = earliest
  // All sixty days have passed by then, whatever the sign is.
  while (days < earliest + 60 && !pillarAt(today + days).includes(sign)) days++
  return days
}

/**
 * Near matters count in days, far ones in months and years. A whole pillar comes round only in hours and days. The day is
 * named by its pillar too: a cast after 23:00 belongs to the next date, and a record is read again weeks later.
 */
const whenText = (sign: string, days: number, pillar: string): string =>
  `近应${sign}日（${sign === pillar ? '' : `${pillar}，`}占日后第${days}天），` +
  (sign.length > 1 ? `更近应${sign}时` : `远应${sign}月、${sign}年`)

interface Timing extends JinkueTiming {
  /** The stem, branch or pillar that is waited for. */
  sign: string
  days: number
}

/** The way that weighs most comes first. `soonest` is the first day that counts. */
function waysOf(day: string, { 干, 神, 将, 方 }: Places, soonest: number): Timing[] {
  // A void general counts again when the decade is over.
  const earliest = isVoid(day, 将) ? Math.max(nextDecade(day).days, soonest) : soonest
  const timing = (method: string, sign: string, note: string): Timing => {
    const days = daysUntil(day, sign, earliest)
    return { method, note, sign, days, result: whenText(sign, days, pillarAt(pillarPosition(day) + days)) }
  }
  /** Groups of which the lesson has all but one member. */
  const awaited = (method: string, groups: readonly string[], present: readonly string[]): Timing[] =>
    groups.flatMap((group) => {
      const [sign, ...more] = [...group].filter((member) => !present.includes(member))
      if (!sign || more.length) return []
      const had = [...group].filter((member) => member !== sign).join('、')
      return [timing(method, sign, `课中已有${had}，只等${sign}来凑成${group}`)]
    })
  const [bound, combined] = [boundBranch(将.branch), combinedStem(将.stem)]
  return [
    ...awaited('三合待一', trines, [神.branch, 将.branch, 方.branch]),
    timing('六合', bound, `将神${将.branch}与${bound}六合`),
    ...awaited('三奇待一', wonders, [干.stem, 神.stem, 将.stem]),
    timing('干合', combined, `将干${将.stem}与${combined}相合`),
    timing('天地合德', combined + bound, `将神${将.stem}${将.branch}，干支俱合于${combined}${bound}`),
  ]
}

const told = ({ method, note, result }: Timing): JinkueTiming => ({ method, note, result })

export const timingsOf = (day: string, places: Places): JinkueTiming[] => waysOf(day, places, 1).map(told)

/** Who hears that it takes its time doesn't expect it tomorrow, and who gets well soon doesn't wait for weeks. */
const slowDays = 3
const quickDays = 7

const arrivals: QuestionKind[] = ['行人', '消息']
/** What doesn't come about has no time, and an illness that gets better soon none that is far. */
const isInTime = ({ kind, grade }: Pick<Answer, 'kind' | 'grade'>, { days }: Timing) =>
  grade >= 0 && (kind !== '疾病' || grade === 0 || days <= quickDays)

export interface AnswerTimes {
  /** The one time of the answer. */
  when?: When
  /** The first way tells the same, the others name no date of their own. */
  ways: JinkueTiming[]
}

export function timesBeside(
  { day, at, places }: Pick<Lesson, 'day' | 'at' | 'places'>,
  asked: Pick<Answer, 'grade' | 'kind'> & { asksHour: boolean },
): AnswerTimes {
  const [first, ...others] = waysOf(day, places, asked.grade ? 1 : slowDays).filter((way) =>
    isInTime(asked, way),
  )
  // "Soon" is a matter of hours, and of today people ask the hour. Without the clock of the cast nobody knows it.
  const isByHour = asked.asksHour || (arrivals.includes(asked.kind) && asked.grade > 0)
  if (!first || (asked.asksHour && !at)) return { ways: [] }
  const when = isByHour && at ? nextHour([first.sign], at) : dayOf(first, day, at)
  return {
    when,
    ways: [
      { method: first.method, note: first.note, result: when.text },
      ...others.map(({ method, note, sign }) => ({
        method,
        note,
        result: `其次看${sign}${isByHour ? '时' : '日'}`,
      })),
    ],
  }
}

/** "6月10日（甲子）前后" */
function dayOf({ days }: Timing, day: string, at: Moment | undefined): When {
  const pillar = pillarAt(pillarPosition(day) + days)
  if (!at) return { text: `${pillar}日前后（占日后第${days}天）`, days }
  // From 23:00 on the pillar is that of the next date.
  const date = addDays(at, days + (at.hour === 23 ? 1 : 0))
  return { text: `${nearDateText(date, at)}（${pillar}）前后`, days }
}
