import type { JsonRecord } from '@contracts/read'
import type { YuzhishuReading } from '@contracts/yuzhishu'
import { defineComponent } from 'vue'
import type { PageQuery } from '@/host/pages'
import { ownRecord } from '@/mixins/own-record'
import { incompleteAddress, remoteResult } from '@/mixins/remote-result'
import { fetchYuzhishuReading } from '@/services/methods/yuzhishu'
import { decodeUriText } from '@/utils/charts/route-params'
import { isValidYuzhishuCast, yuzhishuHistoryKey } from '@/utils/methods/yuzhishu'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { aheadKept } from '@/utils/dates/cast-time'

/** What the page shows beside the reading: a record, or what its address says. */
interface CastOnPage {
  record: JsonRecord
}

interface ReadingPage extends CastOnPage {
  historyRecordId: string | number
  takeRecord(id: unknown): void
  findOwnRecord(): HistoryRecord | undefined
}

const castFields = ['first', 'second', 'line', 'method', 'castDate', 'castTime'] as const

const castIn = (query: PageQuery): JsonRecord => ({
  method: 'manual',
  ...Object.fromEntries(
    [...castFields, 'sunAhead', 'zoneAhead', 'matter']
      .map((name) => [name, decodeUriText(query[name])])
      .filter(([, value]) => value !== ''),
  ),
})

async function askForReading(page: ReadingPage, query: PageQuery): Promise<YuzhishuReading> {
  page.record = castIn(query)
  const id = decodeUriText(query.historyId)
  if (id && page.historyRecordId === '') page.takeRecord(id)
  page.record = page.findOwnRecord() ?? page.record
  if (isValidYuzhishuCast(page.record)) return fetchYuzhishuReading(page.record)
  throw incompleteAddress('起卦参数不完整，\n请返回录入三轮红钱位置。')
}

/** The cast on the page with its reading, and the user's record of it. */
export const reading = defineComponent({
  mixins: [
    ownRecord<CastOnPage>({
      key: yuzhishuHistoryKey,
      isOwn: ({ record }, kept) =>
        castFields.every((name) => String(record[name] ?? '') === String(kept[name] ?? '')),
    }),
    remoteResult(askForReading),
  ],
  data: () => ({ record: {} as JsonRecord }),
  computed: {
    matter(): string {
      return String(this.record.matter ?? '')
    },
    method(): 'random' | 'manual' {
      return this.record.method === 'random' ? 'random' : 'manual'
    },
    /** By how much its clock is ahead. */
    ahead(): ReturnType<typeof aheadKept> {
      return aheadKept(this.record)
    },
    dateStr(): string {
      const { dateStr, castDate = '', castTime = '' } = this.record
      return String(dateStr || `${castDate} ${castTime}`).trim()
    },
  },
})
