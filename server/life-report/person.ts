import type { VipReportForm } from '../../contracts/life-report.ts'
import { lunarAge } from '../calendar/lunar-date.ts'
import { isoDate, type Moment } from '../calendar/moment.ts'
import { firstWorkingAge, type Listener } from '../classics/listener.ts'
import { castBazi, type BaziCast } from '../methods/bazi/cast.ts'
import { judge } from '../methods/judgement/judge.ts'
import {
  isChild as isChildAt,
  isRetired as isRetiredAt,
  lastWorkingAge,
  type Judged,
} from '../methods/judgement/judged.ts'
import { statementsOn, type Statement } from '../methods/judgement/themes.ts'
import { castZiwei, type ZiweiCast } from '../methods/ziwei/cast.ts'
import { birthOf } from './birth.ts'

/** Whom a report is about, with the charts that its themes read. */
export interface Person {
  name: string
  isMale: boolean
  /** Full years, give or take one. */
  age: number
  /** The clock was an hour ahead for the summer and has been put back. */
  isSummerTime: boolean
  cast: BaziCast
  judged: Judged
  statements: Statement[]
  /** Older apps tell the double hour alone. */
  isMinuteKnown: boolean
  /** Of birth; null when unknown. */
  place: { latitude: number; longitude: number } | null
  /** Null without an hour. */
  stars: ZiweiCast | null
  /** Answers of the questionnaire; nothing for what was left open. */
  context: Partial<Record<string, string>>
}

export function personOf(form: VipReportForm, now: Moment): Person {
  const { name, latitude, longitude, lifeContext } = form
  const isMale = form.gender === 'male'
  const { birth, isHourKnown, isSummerTime } = birthOf(form)
  const cast = castBazi(birth, isMale ? 1 : 2, 1, !isHourKnown, now)
  const judged = judge({
    pillars: cast.pillars,
    isMale,
    periods: cast.luck?.daYun,
    nowYear: cast.thisYear,
    birthYear: cast.lunar.year,
  })
  return {
    name,
    isMale,
    cast,
    judged,
    age: Math.max(0, lunarAge(cast.lunar, cast.thisYear) - 1),
    isSummerTime,
    isMinuteKnown: form.hour !== null,
    place: latitude !== null && longitude !== null ? { latitude, longitude } : null,
    statements: statementsOn(judged),
    stars: isHourKnown
      ? castZiwei({
          birthDate: isoDate(birth),
          birthHour: birth.hour,
          birthMinute: birth.minute,
          sex: isMale ? 1 : 0,
        })
      : null,
    context: Object.fromEntries(Object.entries(lifeContext).filter(([, answer]) => answer)),
  }
}

/**
 * Who reads the report, so many years from now. By what he says of himself: a man of 64 who still has a post hears of it,
 * and a student of 20 of his exams.
 */
export function listenerOf({ age, context }: Pick<Person, 'age' | 'context'>, yearsAhead = 0): Listener {
  const then = { age: age + yearsAhead, context }
  const counted = then.age + 1
  if (isRetired(then)) return { ages: [Math.max(counted, lastWorkingAge + 1)] }
  const isLearning = then.age < 22 && (context.careerStage ?? 'student') === 'student'
  return isLearning
    ? { ages: [Math.min(counted, firstWorkingAge - 1)], isStudent: true }
    : { ages: [Math.min(Math.max(counted, firstWorkingAge), lastWorkingAge)] }
}

/** Who has left work needs no advice on posts and partners. Some say that they still work. */
export const isRetired = ({ age, context: { careerStage } }: Pick<Person, 'age' | 'context'>): boolean =>
  careerStage ? careerStage === 'retired' || age >= 70 : isRetiredAt(age + 1)

/** The judgement counts the year of birth too. */
export const isChild = ({ age }: Pick<Person, 'age'>): boolean => isChildAt(age + 1)
