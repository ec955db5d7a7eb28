import type { JsonRecord } from '@contracts/read'
import type { SukuyoChart, SukuyoMansion, SukuyoRingCell } from '@contracts/sukuyo'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import type { PageQuery } from '@/host/pages'
import { decodeQuery } from '@/host/query'
import { newDay } from '@/mixins/new-day'
import { lateAnswers } from '@/mixins/late-answers'
import { ownRecord } from '@/mixins/own-record'
import { failureText, pageFailureText } from '@/services/charts/failure-text'
import { requestSukuyoChart, requestSukuyoMansions } from '@/services/methods/sukuyo'
import { saveSukuyoRecord, sukuyoHistoryKey } from '@/utils/methods/sukuyo-records'

interface Asked {
  date: string
  name: string
}

/** The chart of one birth date, and the lodge that is looked at. */
export const chart = defineComponent({
  mixins: [
    lateAnswers,
    newDay,
    ownRecord<Asked>({
      key: sukuyoHistoryKey,
      isOwn: ({ date, name }, record) => record.date === date && record.personName === name,
    }),
  ],
  data: () => ({
    date: '',
    name: '',
    /** A new cast, which is kept once it is there. */
    shouldSave: false,
    chart: null as SukuyoChart | null,
    error: '',
    activeMansion: null as SukuyoMansion | null,
  }),
  methods: {
    readQuery(query: PageQuery): void {
      if (query.recordId) {
        this.takeRecord(decodeQuery(query.recordId))
        const record = this.findKnownRecord()
        this.date = String(record?.date ?? '')
        this.name = String(record?.personName ?? '')
      } else {
        this.date = decodeQuery(query.date)
        this.name = decodeQuery(query.name)
        this.shouldSave = query.save === '1'
      }
    },
    onNewDay(): void {
      if (this.chart) void this.load()
    },
    async load(): Promise<void> {
      this.error = ''
      try {
        const chart = await requestSukuyoChart({ date: this.date, name: this.name })
        this.chart = chart
        if (!this.shouldSave) return
        this.shouldSave = false
        this.takeRecord(saveSukuyoRecord(chart).id)
      } catch (error) {
        this.error = failureText(error, '排盘失败，请稍后重试')
      }
    },
    async openCell({ index }: SukuyoRingCell): Promise<void> {
      const isWanted = this.expectAnswer('mansion')
      try {
        const { mansions } = await requestSukuyoMansions()
        if (isWanted()) this.activeMansion = mansions[index] ?? null
      } catch (error) {
        if (isWanted()) feedback.toast(pageFailureText(error, '加载失败，请重试'))
      }
    },
    getAiPanData(): JsonRecord | null {
      if (!this.chart) return null
      const { person, today, ring, reading, calendar } = this.chart
      const { date, name } = this
      return {
        // By its birth date the server knows a person, whose name it then keeps from the model.
        input: { date, name, birthDate: date },
        title: `宿曜 · ${person.mansion.full}`,
        dateStr: date,
        lunarDate: person.lunarText,
        mansion: person.mansion,
        ring: ring.map((cell) => `${cell.role}：${cell.name}宿`),
        today,
        reading: reading.sections.map(({ title, text }) => `${title}：${text}`),
        calendar: calendar.map((day) => `${day.date} ${day.mansion}宿 ${day.personal.role}日`),
      }
    },
  },
})
