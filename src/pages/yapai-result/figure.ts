import { readYapaiHexagram, yapaiLevels } from '@contracts/yapai'
import { defineComponent } from 'vue'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { ownRecord } from '@/mixins/own-record'
import { makeRemoteResultMixin } from '@/mixins/remote-result'
import { yapaiHistoryKey } from '@/services/methods/yapai'
import { currentMinuteParts } from '@/utils/dates/dates'
import { castTimeOf } from '@/utils/records/cast-time'

interface Cast {
  /** Of the three results, first result first. */
  codes: number[]
  levels: string[]
  kaishus: number[]
  question: string
  /** "2024-03-05 08:05"; "" when the address doesn't say it. */
  time: string
}

/** Null when the address lacks one of the three results: nothing stands in for a draw that nobody made. */
export function readCast(query: PageQuery): Cast | null {
  const given = (letter: string) => ['1', '2', '3'].map((place) => decodeQuery(query[letter + place] ?? ''))
  const codes = given('c').map(Number)
  if (!codes.every((code) => yapaiLevels[code - 1])) return null
  return {
    codes,
    levels: given('l').map((level, at) => level || yapaiLevels[codes[at]! - 1]!),
    kaishus: given('k').map((count) => Number(count) || 0),
    question: decodeQuery(query.q ?? ''),
    time: decodeQuery(query.time ?? ''),
  }
}

const figureRecord = ownRecord<Cast>({
  key: yapaiHistoryKey,
  isOwn: ({ codes, kaishus, time }, record) =>
    record.time === time &&
    String(record.codes) === String(codes) &&
    String(record.kaishus) === String(kaishus),
})

const reading = makeRemoteResultMixin(
  'yapai',
  (query) => ({ action: 'hexagram', codes: readCast(query)?.codes ?? [] }),
  readYapaiHexagram,
)

/** The figure on the page, as it was cast then. */
export const figure = defineComponent({
  mixins: [figureRecord, reading],
  data: () => ({
    codes: [] as number[],
    levels: [] as string[],
    kaishus: [] as number[],
    question: '',
    time: '',
    paipanTime: currentMinuteParts(),
  }),
  methods: {
    showCast(cast: Cast): void {
      Object.assign(this, cast)
      const record = this.findOwnRecord()
      this.paipanTime = castTimeOf(record, cast.time)
      // What was typed since the page was opened is in the record, not in the address that a reload brings back.
      if (record) this.question = String(record.question ?? record.matter ?? '')
    },
    onQuestionInput(question: string): void {
      this.question = question
      this.keepWords(question, 'question', { matter: question })
    },
  },
})
