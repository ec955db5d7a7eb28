import type { FortuneGroupCard, WuyunFortuneData } from '../../../contracts/fortune.ts'
import { readSolarDate, type SolarDate } from '../../calendar/moment.ts'
import { compareWith } from '../wuyun/constitution.ts'
import { meetingOf, qiStepAt, qiStepsOf } from '../wuyun/steps.ts'
import { stepCare } from '../wuyun/texts.ts'
import { yearAt } from '../wuyun/year.ts'
import { section } from './section.ts'

const numbersIn = (text: string): number[] => (text.match(/\d+/g) ?? []).map(Number)

/** Some of them are sentences and some are words. */
const listed = (texts: string[] = []): string => texts.join('；').replaceAll('。；', '；')

/** They say nothing of whoever else is looked at. */
const ofPerson = ['wuyun-self', 'wuyun-care']

/** The six qi take turns every two months, and a summary is kept for longer: what it says of them is told anew. */
function ofToday(summary: WuyunFortuneData, today: SolarDate): WuyunFortuneData {
  const wuyunYear = yearAt(today)
  const step = qiStepsOf(wuyunYear)[qiStepAt(today)]!
  if (summary.qiStep === step.name || !summary.ganzhi.startsWith(wuyunYear.pillar)) return summary
  const { focus, tea } = stepCare[step.guest.element]!
  const [year, month, day] = numbersIn(summary.birthDateText)
  return {
    ...summary,
    qiStep: step.name,
    overlay: meetingOf(step).relation,
    compare: year ? compareWith(readSolarDate({ year, month, day }), today) : summary.compare,
    enhanced: summary.enhanced && { ...summary.enhanced, qiStepFocus: focus, qiStepTea: tea },
  }
}

/** What somebody kept of his 五运六气, in the order in which one asks: the year, these weeks, himself, what to do. */
export function wuyunGroup(summary: WuyunFortuneData, today: SolarDate, birth: SolarDate): FortuneGroupCard {
  const { ganzhi, fortune, celestial, terrestrial, innate, ...current } = ofToday(summary, today)
  const { qiStep, overlay, compare, enhanced } = current
  // A summary stays until its owner makes a new one, and the steps of a former year say nothing about today.
  const isOld = !ganzhi.startsWith(yearAt(today).pillar)
  const sentence = (parts: string[], between = '，') => parts.filter(Boolean).join(between)
  const sections = [
    section(
      'wuyun-year',
      '岁气',
      isOld ? '往年' : '',
      [
        '',
        sentence([
          ganzhi && `${ganzhi}年`,
          fortune,
          celestial && `司天${celestial}`,
          terrestrial && `在泉${terrestrial}`,
        ]),
      ],
      ['气候', enhanced?.climate ?? ''],
      ['提示', isOld ? '这是往年的资料，可到“五运六气”重新保存今年的。' : ''],
    ),
    section(
      'wuyun-step',
      '当令',
      '',
      ['', isOld ? '' : sentence([qiStep, overlay, enhanced?.qiStepFocus ?? ''])],
      ['茶饮', isOld ? '' : (enhanced?.qiStepTea ?? '')],
    ),
    section(
      'wuyun-self',
      '体质',
      compare?.riskLevel ? `风险${compare.riskLevel}` : '',
      ['', sentence([innate?.primaryName ?? '', innate?.secondaryName ?? ''], '，兼')],
      ['留意', listed(compare?.warnings)],
      ['有利', listed(compare?.benefits)],
    ),
    section(
      'wuyun-care',
      '调养',
      '',
      ['', listed(compare?.suggestions)],
      ['饮食', listed(enhanced?.diet)],
      ['避免', listed(enhanced?.caution)],
    ),
  ]
  const [year, month, day] = numbersIn(summary.birthDateText)
  const isOfBirth = !year || (year === birth.year && month === birth.month && day === birth.day)
  return {
    key: 'wuyun',
    title: isOfBirth && summary.memberName ? `五运六气 · ${summary.memberName}` : '五运六气',
    featured: null,
    sections: sections.filter(({ key, data }) => data.body !== '' && (isOfBirth || !ofPerson.includes(key))),
  }
}
