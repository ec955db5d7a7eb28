import { isRecord, type JsonRecord } from '../../../contracts/read.ts'
import { genderIfTold } from '../../../contracts/records/gender.ts'
import { pillarPosition } from '../../calendar/ganzhi.ts'
import { beijingNow } from '../../calendar/moment.ts'
import { pillarYear } from '../../calendar/pillars.ts'
import { judge } from '../../methods/judgement/judge.ts'
import { readingOf } from '../../methods/judgement/reading.ts'
import { joined, labelled, records, texts, words } from '../fields.ts'

/** Four pillars with their judgement, whichever tab of the page the question was asked from. */

const columns = ['year', 'month', 'day', 'time'] as const
const columnNames = { year: '年', month: '月', day: '日', time: '时' }

function pillarsOf(chart: JsonRecord) {
  const [year, month, day, hour] = ['year', 'month', 'day', 'hour'].map((name) =>
    words(chart, `sizhu.${name}`),
  )
  const isWhole = [year, month, day].every((pillar) => pillarPosition(pillar ?? '') >= 0)
  return isWhole
    ? { year: year!, month: month!, day: day!, hour: pillarPosition(hour!) < 0 ? '' : hour! }
    : null
}

/** Null for a chart without its pillars. */
function readingFor(chart: JsonRecord) {
  const pillars = pillarsOf(chart)
  if (!pillars) return null
  const periods = records(chart, 'daYunList').map((each) => {
    const [startYear, startAge] = [Number(words(each, 'startYear')), Number(words(each, 'startAge'))]
    const [endYear, endAge] = [Number(words(each, 'endYear')), startAge + 9]
    return {
      pillar: words(each, 'ganZhi'),
      startYear,
      endYear,
      startAge,
      endAge,
      isTongxian: false,
      isCurrent: false,
    }
  })
  const nowYear = pillarYear(beijingNow())
  const [first] = periods
  return readingOf(
    judge({
      pillars,
      isMale: genderIfTold(chart.gender) !== '女',
      nowYear,
      periods: periods.map((each) => ({
        ...each,
        isCurrent: each.startYear <= nowYear && nowYear <= each.endYear,
      })),
      // Ages count from one.
      birthYear: first ? first.startYear - first.startAge + 1 : 0,
    }),
  )
}

export function baziVerdict(chart: JsonRecord): string {
  const reading = readingFor(chart)
  return reading ? joined([...reading.summary, reading.currentYunLine], '\n') : ''
}

/** What each pillar has: "年 路旁土、病、天乙贵人". */
const tellColumn = (chart: JsonRecord, column: (typeof columns)[number]): string =>
  labelled(
    `${columnNames[column]}柱`,
    joined(
      [
        words(chart, `shiShen.${column}.ganSimple`),
        labelled(
          '藏干',
          records(chart, `hiddenGan.${column}`)
            .map((each) => words(each, 'gan') + words(each, 'shiShenSimple'))
            .join('、'),
        ),
        words(chart, `naYin.${column}`),
        words(chart, `changSheng.${column}`),
        labelled('神煞', texts(chart, `shenSha.${column}`).join('、')),
      ],
      ' ',
    ),
  )

/** Statements on each field of life: more of them say the same of lesser signs. */
const perField = 3

export function tellBazi(chart: JsonRecord): string[] {
  const reading = readingFor(chart)
  const { sizhu } = chart
  const pillars = isRecord(sizhu)
    ? joined(['year', 'month', 'day', 'hour'].map((name) => words(sizhu, name)))
    : ''
  const own = [
    labelled('四柱', pillars),
    words(chart, 'castNote'),
    ...columns.map((column) => tellColumn(chart, column)),
    labelled('日柱空亡', words(chart, 'kongWang.day')),
  ]
  if (!reading) return own
  const { strength, geju, special, yongshen } = reading.judgement
  return [
    ...own,
    labelled('旺衰', joined([strength.level, ...strength.basis], '；')),
    labelled('格局', joined([special?.name, geju.name, ...geju.ok, ...geju.bad], '；')),
    labelled('用神', joined([yongshen.yong, ...yongshen.basis], '；')),
    labelled(
      '大运',
      reading.dayun
        .map(({ pillar, startYear, endYear, grade }) => `${startYear}-${endYear}${pillar}${grade}`)
        .join('、'),
    ),
    ...reading.liunian.map(({ year, pillar, grade, focus }) => `${year}年${pillar}：${grade}，${focus}`),
    ...reading.sections
      .filter(({ items, key }) => items.length > 0 && !key.startsWith('classic'))
      .map(({ title, items }) =>
        labelled(
          title,
          items
            .slice(0, perField)
            .map(({ text }) => text)
            .join(''),
        ),
      ),
  ]
}
