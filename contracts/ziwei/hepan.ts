import { asRecord, record, type JsonRecord } from '../read.ts'
import { askedRelation, type Relation } from '../relation.ts'
import { figure, many, maybe, members, oneOf, words, yes, type Of } from '../shape.ts'

/** Two Ziwei charts side by side: the compute type "ziwei-hepan". */

/** The chart on the screen. */
export interface ZiweiHepanPerson {
  name: string
  gender: '男' | '女'
  /** The day that the chart counts, "1990-05-12". */
  solarDate: string
  /** 0 to 11; 12 for the hour before midnight that belongs to its day. */
  timeIndex: number
  /** The chart's `originalInput`. */
  input?: JsonRecord
  configOptions: JsonRecord
}

export interface ZiweiHepanRequest {
  a: ZiweiHepanPerson
  /** His birth is told by the clock, in Beijing time. */
  b: {
    name: string
    gender: '男' | '女'
    solarDate: string
    hour: number
    minute: number
    configOptions: JsonRecord
    fixLeap: boolean
    astroType: string
  }
  refDate: string
  relation: Relation
}

const dimension = members({
  key: words,
  name: words,
  /** 0 to 100 */
  score: figure,
  items: many(members({ tone: oneOf('good', 'bad', ''), text: words })),
})
export type ZiweiHepanDimension = Of<typeof dimension>

const person = members({
  name: words,
  /** The palace that stands for people like the other one: 夫妻宫 for a couple, 交友宫 for friends. */
  fuqi: members({
    palace: words,
    branch: words,
    stars: many(words),
    /** It is empty, and the stars are those of the palace opposite. */
    borrowed: yes,
    /** Without traits and timing for two who are no couple. */
    notes: many(members({ star: words, summary: words, traits: words, timing: words })),
  }),
})
export type ZiweiHepanSide = Of<typeof person>

const result = members({
  /** As what they were compared. Older servers don't say it. */
  relation: (value): Relation | null => askedRelation({ relation: value }),
  level: members({
    /** 0 to 5 */
    stars: figure,
    label: words,
    desc: words,
  }),
  score: figure,
  /** No source tells such types: always null. */
  yuanfen: maybe(members({ name: words, desc: words })),
  dimensions: many(dimension),
  persons: members({ a: person, b: person }),
  advice: many(words),
  disclaimer: words,
})
export type ZiweiHepanResult = Of<typeof result>

export function readZiweiHepan(answer: unknown): ZiweiHepanResult {
  record(asRecord(answer), 'level')
  return result(answer)
}
