import { isRecord, type JsonRecord } from '../../../contracts/read.ts'
import { inner, joined, records, texts, words } from '../fields.ts'
import { pairOf } from '../people.ts'

/** Two births side by side, rule by rule. */

const pillarsOf = (person: unknown): string =>
  joined(
    ['year', 'month', 'day', 'time'].map(
      (name) => words(person, `bazi.${name}Gan`) + words(person, `bazi.${name}Zhi`),
    ),
  )

const itemsIn = (result: unknown): JsonRecord[] => {
  const found = inner(result, 'dimensions')
  return isRecord(found) ? Object.values(found).filter(isRecord) : []
}

/** The page calls the two by their places; a model needs one name for each. */
function named(chart: JsonRecord, text: string): string {
  const { sides } = pairOf(chart)
  return sides.some((side) => side.length > 2)
    ? text
    : ['甲方', '乙方'].reduce((left, place, at) => left.replaceAll(place, sides[at] ?? place), text)
}

export function matchVerdict(chart: JsonRecord): string {
  const { finalResult: final, oldResult: old } = chart
  const score = words(final, 'finalScore') || words(old, 'totalScore')
  const said = joined(
    [
      joined([
        words(chart, 'matchName'),
        score && `${score}分`,
        words(final, 'label') || words(old, 'level'),
      ]),
      words(old, 'summary'),
      ...texts(old, 'advice'),
    ],
    '\n',
  )
  return named(chart, said)
}

const tellItem = (item: JsonRecord, grade: string, detail: string): string => {
  const name = words(item, 'name')
  return name && `${name}：${joined([grade, words(item, detail)], '，')}`
}

export function tellMatch(chart: JsonRecord): string[] {
  const { sides } = pairOf(chart)
  return [
    ...records(chart, 'persons').map((person, at) => `${sides[at] ?? ''}八字：${pillarsOf(person)}`),
    ...itemsIn(chart.oldResult).map((item) => tellItem(item, item.pass === true ? '合' : '不合', 'detail')),
    ...itemsIn(chart.newResult).map((item) =>
      tellItem(item, joined([`${words(item, 'score')}分`, words(item, 'label')]), 'details'),
    ),
  ].map((line) => named(chart, line))
}
