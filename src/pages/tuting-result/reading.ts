import { readTuting, type TutingReading } from '@contracts/tuting'
import { defineComponent } from 'vue'
import type { PageQuery } from '@/host/pages'
import { ownRecord } from '@/mixins/own-record'
import { incompleteAddress, makeRemoteResultMixin } from '@/mixins/remote-result'
import { decodeUriText } from '@/utils/charts/route-params'
import { tutingHistoryKey, tutingRequestOf, type TutingQuestion } from '@/utils/methods/tuting'
import type { HistoryRecord } from '@/utils/records/history-storage'

interface QuestionOnPage {
  matter: string
  question: TutingQuestion
}

interface ReadingPage extends QuestionOnPage {
  findOwnRecord(): HistoryRecord | undefined
}

const noQuestion = (): TutingQuestion => ({ surname: '', birthDate: '', birthTime: '12:00', queryDate: '' })

const questionFields = ['surname', 'birthDate', 'birthTime', 'queryDate'] as const

function requestOf(this: ReadingPage, query: PageQuery) {
  const question = noQuestion()
  for (const name of questionFields) question[name] = decodeUriText(query[name]) || question[name]
  if (query.dst === '1') question.dst = '1'
  question.sunAhead = Number(query.sunAhead) || undefined
  this.question = question
  this.matter = decodeUriText(query.matter)
  const record = this.findOwnRecord()
  // What was typed since the page was opened is in the record, not in the address that a reload brings back.
  if (record) this.matter = String(record.matter ?? '')
  if (!question.birthDate || !question.queryDate)
    throw incompleteAddress('缺少出生日期或占问日期，\n请返回重新起局')
  return tutingRequestOf(question)
}

/** The reading on the page, what was asked, and the user's record of it. */
export const reading = defineComponent({
  mixins: [
    ownRecord<QuestionOnPage>({
      key: tutingHistoryKey,
      // Twins have the same reading: what was asked tells them apart.
      isOwn: ({ matter, question }, record) =>
        matter === (record.matter ?? '') &&
        questionFields.every((name) => question[name] === (record[name] ?? '')),
    }),
    makeRemoteResultMixin<TutingReading, ReadingPage>('tuting', requestOf, readTuting),
  ],
  data: () => ({ matter: '', question: noQuestion() }),
  methods: {
    onMatterInput(matter: string): void {
      this.matter = matter
      this.keepWords(matter)
    },
  },
})
