import { readLunduanInput, type LunduanItem, type LunduanViewModel } from '../../../contracts/bazi/lunduan.ts'
import { asRecord, isRecord, number } from '../../../contracts/read.ts'
import type { LunduanView } from '../../../contracts/calendar.ts'
import { yearPillar } from '../../calendar/pillars.ts'
import { say } from '../../classics/listener.ts'
import { passingStarMarks } from '../bazi/star-marks.ts'
import { careerOf, wealthOf } from './estimates.ts'
import { headingOf } from './headings.ts'
import { judgeInput } from './judge.ts'
import { listenerIn, type Judged } from './judged.ts'
import { luckReadings, paces, yearStars } from './luck.ts'
import { statementsOn, type Statement } from './themes.ts'

/** All statements on a chart, sorted by fields of life (命书综述), and the years on which a star stands. */

const itemOf = (judged: Judged, statement: Statement): LunduanItem => {
  const { theme, subCategory, title, text, tone, timing, source, basis } = statement
  return {
    domain: theme,
    subCategory,
    heading: headingOf(judged, statement),
    title,
    text,
    source,
    basis,
    verdict: tone,
    timing: timing ?? '',
    actionAdvice: '',
  }
}

/** The twelve years from this one on, so that each branch comes once. */
function keyYears(judged: Judged): LunduanViewModel['bottomKeyYears'] {
  const { nowYear } = judged
  if (!nowYear) return []
  const years = Array.from({ length: 12 }, (_, away) => {
    const ganZhi = yearPillar(nowYear + away)
    return { year: nowYear + away, ganZhi, marks: passingStarMarks(judged, ganZhi) }
  })
  return yearStars
    .map(([type, label, meaning]) => {
      const marked = years.filter(({ marks }) => marks.includes(label))
      const branches = [...new Set(marked.map(({ ganZhi }) => ganZhi[1]!))].join('、')
      return {
        type,
        label,
        years: marked.map(({ year, ganZhi }) => ({
          year,
          ganZhi,
          reason: `${say(listenerIn(judged, year), meaning)}（${label}在${branches}）`,
        })),
      }
    })
    .filter((row) => row.years.length)
}

/**
 * Made anew from the chart that the judgement was made from: texts that a client sends never come back to a screen.
 * `data` is the kept judgement; the view of the statements alone leaves its estimates out.
 */
export function lunduanView(request: Record<string, unknown>): LunduanView {
  const data = asRecord(request.data, 'data')
  const judged = judgeInput({ ...readLunduanInput(data.input), nowYear: number(request, 'currentYear') })
  const overview = isRecord(data.overview) ? data.overview : {}
  const luck = luckReadings(judged)
  const view: LunduanViewModel = {
    baseInfo: {
      wealthLevel: overview.wealthLevel ? wealthOf(judged) : null,
      careerHeight: overview.careerHeight ? careerOf(judged) : null,
    },
    allItems: statementsOn(judged).map((statement) => itemOf(judged, statement)),
    bottomKeyYears: keyYears(judged),
    dayunListComputed: judged.periods.map(({ pillar, startYear, endYear, startAge, endAge }, at) => ({
      gan: pillar[0]!,
      zhi: pillar[1]!,
      startYear,
      endYear,
      startAge,
      endAge,
      tags: [{ name: luck[at]!.grade }],
    })),
    dayunTagDescriptions: Object.fromEntries(
      Object.entries(paces).map(([grade, pace]) => [grade, say(listenerIn(judged, judged.nowYear), pace)]),
    ),
  }
  // What no page shows stays empty; the app checks that it is there.
  const unseen = { proShenQiang: {}, proGeju: {}, proXiJi: {}, guoSanguan: {} }
  return { ...view, ...unseen, yearlyCardsComputed: [], narrativeSections: [] }
}
