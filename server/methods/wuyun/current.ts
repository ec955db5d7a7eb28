import type { WuyunCurrent } from '../../../contracts/wuyun.ts'
import type { SolarDate } from '../../calendar/moment.ts'
import { meetingOf, movementAt, qiStepAt, qiStepsOf } from './steps.ts'
import { evenWeather, stepCare, yearWeather } from './texts.ts'
import { movementText, qiText, yearAt } from './year.ts'

/** The qi of a day: its year, its steps, and what they ask of people. */
export function currentQi(date: SolarDate): WuyunCurrent {
  const year = yearAt(date)
  const movement = movementAt(year, date)
  const steps = qiStepsOf(year)
  const now = qiStepAt(date)
  const step = steps[now]!
  const meeting = meetingOf(step)
  const { focus, tea, food } = stepCare[step.guest.element]!
  return {
    analysis: {
      ganzhi: year.pillar,
      fortune: { text: movementText(year) },
      climatic: {
        celestial: { name: qiText(year.celestial) },
        terrestrial: { name: qiText(year.terrestrial) },
      },
      relation: { relations: year.relations },
      currentHostFortune: { element: movement.host },
      currentGuestFortune: { text: movement.guest },
      currentHostQi: { name: qiText(step.host) },
      currentGuestQi: { name: qiText(step.guest) },
      currentOverlay: { relation: meeting.relation, isGood: meeting.isGood },
    },
    fortuneStepName: movement.name,
    qiStepName: step.name,
    enhanced: {
      yunZheng: year.character,
      fortuneDetail: year.isEven ? evenWeather : yearWeather[year.prevailing]!,
      qiStepHealth: { focus, tea, food },
      overlayJudgment: {
        text: `客气${qiText(step.guest)}，主气${qiText(step.host)}：${meeting.reason}`,
        advice: meeting.advice,
      },
    },
    qiStepTable: steps.map((each, at) => {
      const { relation, isGood, reason, advice } = meetingOf(each)
      const care = stepCare[each.guest.element]!
      return {
        step: each.name,
        hostQi: qiText(each.host),
        guestQi: qiText(each.guest),
        relation,
        relationClass: isGood ? 'rel-good' : 'rel-bad',
        isCurrent: at === now,
        relationExplain: `${each.span}，${reason}`,
        relationAdvice: advice,
        focus: care.focus,
        tea: care.tea,
        guestCaution: care.caution,
      }
    }),
  }
}
