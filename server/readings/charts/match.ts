import { isRecord, type JsonRecord } from '../../../contracts/read.ts'
import { inner, joined, labelled, texts, words } from '../fields.ts'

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

export function matchVerdict(chart: JsonRecord): string {
  const { finalResult: final, oldResult: old } = chart
  const score = words(final, 'finalScore') || words(old, 'totalScore')
  return joined(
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
}

export function tellMatch(chart: JsonRecord): string[] {
  const persons = Array.isArray(chart.persons) ? chart.persons : []
  return [
    ...persons.map((person, at) => `${'甲乙'[at]}方（${words(person, 'gender')}）八字：${pillarsOf(person)}`),
    ...itemsIn(chart.oldResult).map((item) =>
      labelled(
        words(item, 'name'),
        joined([item.pass === true ? '合' : '不合', words(item, 'detail')], '，'),
      ),
    ),
    ...itemsIn(chart.newResult).map((item) =>
      labelled(
        words(item, 'name'),
        joined([`${words(item, 'score')}分`, words(item, 'label'), words(item, 'details')], '，'),
      ),
    ),
  ]
}
