import type { TiangangChart } from '../../../contracts/tiangang.ts'
import { branches, branchFrom, hourBranch } from '../../calendar/ganzhi.ts'
import { lunarDateAt, lunarDayText } from '../../calendar/lunar-date.ts'
import type { Moment } from '../../calendar/moment.ts'
import { monthGeneral } from '../../calendar/month-general.ts'
import { fourPillars } from '../../calendar/pillars.ts'
import { tiangang } from '../../calendar/quick-formulas.ts'
import { groupOf } from '../qiazhi/palm.ts'
import { matterSections, verdicts } from './verdicts.ts'

const groups = ['四孟', '四仲', '四季']

/** From "a/b/c" for 孟, 仲 and 季 to a text for each branch that has one. */
function byBranch(says: string): Record<string, string> {
  const texts = says.split('/')
  return Object.fromEntries(
    branches
      .map((branch) => [branch, texts[groups.indexOf(groupOf(branch))] ?? ''])
      .filter(([, text]) => text),
  ) as Record<string, string>
}

const sections = matterSections.map(({ title, items }) => ({
  title,
  items: items.map(({ type, says }) => ({ type, results: byBranch(says), alt: {} })),
}))

/** When somebody who leaves now comes back: the hour is put on the day's branch, and 天罡 stands on the answer. */
const returnHour = (hour: string, dayBranch: string) =>
  branchFrom(dayBranch, branches.indexOf('辰') - branches.indexOf(hour))

/** 天罡 of a moment: general verdict and matters. Items without a text for its branch are left out. */
export function tiangangChart(moment: Moment): TiangangChart {
  const hour = hourBranch(moment.hour)
  const at = tiangang(monthGeneral(moment).branch, hour)
  const returns = `${returnHour(hour, fourPillars(moment).day[1]!)}时`
  const { title, poem, going, staying, meeting, asking } = verdicts[at]!
  return {
    lunarDate: lunarDayText(lunarDateAt(moment)),
    currentHour: `${hour}时`,
    tiangangResult: at,
    zonglunData: {
      title,
      poem,
      aspects: [
        { label: '出门', text: going },
        { label: '守候', text: staying },
        { label: '见人', text: meeting },
        { label: '求事', text: asking },
      ],
    },
    sections: sections.map(({ title, items }, index) => ({
      title,
      items: [
        ...items.filter(({ results }) => results[at]),
        ...(index === 1 ? [{ type: '现在出门几时回', results: { [at]: returns }, alt: {} }] : []),
      ],
    })),
  }
}
