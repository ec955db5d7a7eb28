import type { JsonRecord } from '../../../contracts/read.ts'
import { inner, joined, labelled, records, texts, words } from '../fields.ts'

/** A number by its pairs, one line a star: "六煞（38、29）：情绪 · 人际 · 感情。…". The whole number is nobody's business. */

const listAt = (chart: JsonRecord, path: string): unknown[] => {
  const list = inner(chart, path)
  return Array.isArray(list) ? list : []
}

export function tellNumber(chart: JsonRecord): string[] {
  const stars = texts(chart, 'resultsShen')
  const [kinds, pairs, owners] = ['resultsShenType', 'groups', 'groupsShen'].map((path) =>
    listAt(chart, path),
  )
  const told = listAt(chart, 'results')
  const { luck, name, meaning } = Object.fromEntries(
    ['luck', 'name', 'meaning'].map((field) => [field, words(chart, `shuli.data.${field}`)]),
  )
  return [
    joined([words(chart, 'carrierName'), words(chart, 'carrierNotes')], '：'),
    ...stars.map((star, at) => {
      const own = pairs!.filter((_, index) => owners![index] === star).join('、')
      const said = Array.isArray(told[at]) ? told[at].join('；') : ''
      return `${star}${own && `（${own}）`}：${joined([String(kinds![at] ?? ''), said], '。')}`
    }),
    labelled('收尾', words(chart, 'summary.endComment')),
    labelled('数理', joined([luck, name, meaning], '，')),
    ...texts(chart, 'results1'),
    labelled(
      '各组得分',
      records(chart, 'scoring.breakdown')
        .map((each) => `${words(each, 'pair')}${words(each, 'star')}${words(each, 'score')}`)
        .join('、'),
    ),
  ]
}
