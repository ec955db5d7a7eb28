import type { DadingshuChart, DadingshuRequest } from '@contracts/dadingshu'
import { isRecord, text, type JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { ownRecord } from '@/mixins/own-record'
import { incompleteAddress, remoteResult } from '@/mixins/remote-result'
import { dadingshuHistoryKey, dadingshuStoreKey, fetchDadingshu } from '@/services/methods/dadingshu'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import { randomText } from '@/utils/random-text'
import { keepHistoryRecord } from '@/utils/records/history-storage'
import { safeGet } from '@/utils/storage/safe-storage'
import { genderSign } from '@/utils/people/genders'

/** From the address; what that lacks comes from the last cast. */
export function requestIn(query: PageQuery, stored: unknown): DadingshuRequest {
  const last = isRecord(stored) ? stored : {}
  const given = (name: string) => decodeQuery(query[name] ?? '')
  // A name or sex of the last cast belongs to its own birth.
  const person = given('birthTime')
    ? { birthTime: given('birthTime'), gender: given('gender'), subject: given('subject') }
    : {
        birthTime: text(last, 'birthTime', ''),
        gender: text(last, 'gender', ''),
        subject: text(last, 'subject', ''),
      }
  return { ...person, gender: genderSign(person.gender) }
}

interface ChartOnPage {
  request: DadingshuRequest | null
  historyRecordId: string | number
  hourNote: string
  takeRecord(id: unknown): void
  findOwnRecord(): unknown
}

async function askForChart(page: ChartOnPage, query: PageQuery): Promise<DadingshuChart> {
  const request = requestIn(query, safeGet(dadingshuStoreKey))
  if (!request.birthTime) throw incompleteAddress('缺少出生时间，请返回重新填写')
  page.request = request
  if (query.rid && page.historyRecordId === '') page.takeRecord(decodeQuery(query.rid))
  page.findOwnRecord()
  // In the words of the form, which knows who it was that didn't tell the hour.
  const last = safeGet<JsonRecord>(dadingshuStoreKey, {})
  if (page.hourNote && last.birthTime === request.birthTime && last.subject === request.subject)
    page.hourNote = text(last, 'hourNote', page.hourNote)
  return fetchDadingshu(request)
}

/** The chart on the page, and the user's record of it. */
export const chart = defineComponent({
  mixins: [
    ownRecord<ChartOnPage>({
      key: dadingshuHistoryKey,
      isOwn: ({ request }, record) =>
        (['birthTime', 'gender', 'subject'] as const).every(
          (name) => String(record[name] ?? '') === request?.[name],
        ),
    }),
    remoteResult(askForChart),
  ],
  data: () => ({ request: null as DadingshuRequest | null }),
  watch: {
    result() {
      // One that was deleted doesn't come back by a reload.
      if (!this.result || this.historyRecordId !== '' || this.findOwnRecord()) return
      const { request, hourNote, assumedTime } = this
      const record = {
        id: `${Date.now()}_${randomText(6)}`,
        ...request,
        hourNote,
        assumedTime,
        createTime: formatDateTimeMinute(),
      }
      this.takeRecord(keepHistoryRecord(dadingshuHistoryKey, record, ['birthTime', 'gender'])?.id)
    },
  },
  methods: {
    /** What the AI reads. Long lists are cut, since each of their entries is a text. */
    getAiPanData(): JsonRecord | null {
      if (!this.result) return null
      const { subject, input, birthMeta, duanyu } = this.result
      return {
        ...this.result,
        title: subject ? `大定数·${subject}` : '大定数',
        dateStr: birthMeta.text,
        gender: input.gender,
        sizhu: input.sizhu,
        duanyu: undefined,
        meanings: duanyu.meanings.slice(0, 30),
        duanming: duanyu.duanming.slice(0, 30),
        wuyinForce: duanyu.wuyinForce.slice(0, 20),
      }
    },
  },
})
