import type { ZiweiCastInput, ZiweiChartView, ZiweiPalace, ZiweiRecastInput } from '@contracts/ziwei/chart'
import { defineComponent } from 'vue'
import type { PageQuery } from '@/host/pages'
import { lateAnswers } from '@/mixins/late-answers'
import { ownRecord } from '@/mixins/own-record'
import { privateState } from '@/mixins/private-state'
import { failureText } from '@/services/charts/failure-text'
import { momentText, readDate } from '@/utils/dates/dates'
import { genderBit } from '@/utils/people/genders'
import { equalZiweiFields, ziweiHistoryKey, ziweiRecordOf } from '@/utils/methods/ziwei-payloads'
import { keepHistoryRecord } from '@/utils/records/history-storage'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import { findChart, type FoundChart } from './payload'

const noChart = () => ({
  clientName: '',
  sex: '' as '男' | '女' | '',
  /** The day that the chart counts. */
  birthDate: '',
  hourZhi: '',
  center: {} as Partial<ZiweiChartView['center']>,
  palaces: [] as ZiweiPalace[],
  horoscope: null as ZiweiChartView['horoscope'],
  calculationProfile: null as ZiweiChartView['calculationProfile'],
  /** All of the answer; the members above are what the AI and share pages know by name. */
  chartSnapshot: null as ZiweiChartView | null,
})

type Chart = ReturnType<typeof noChart>

const openedOf = privateState(() => ({
  session: captureSession(),
  query: {} as PageQuery,
  /** Once the page has left it for another hour. */
  firstRecord: '' as string | number,
}))

/** As the casting page writes it; '' for a birth of which only the double hour is known. */
function birthTimeOf({ originalInput }: ZiweiChartView['input']): string {
  const { birthDate, birthHour: hour, birthMinute: minute } = (originalInput ?? {}) as Partial<ZiweiCastInput>
  const day = readDate(birthDate ?? '')
  return day && hour !== undefined ? momentText({ ...day, hour, minute: minute ?? 0 }) : ''
}

/** The chart on the page, and the user's record of it. */
export const chart = defineComponent({
  mixins: [
    lateAnswers,
    ownRecord<Chart>({
      key: ziweiHistoryKey,
      isOwn: ({ clientName, sex, birthDate, chartSnapshot }, record) =>
        record.birthDate === birthDate &&
        record.sex === sex &&
        (record.clientName ?? '') === clientName &&
        record.hourIndex === chartSnapshot?.input.hourIndex &&
        record.strategyKey === JSON.stringify(chartSnapshot?.config),
    }),
  ],
  data: () => ({
    ...noChart(),
    selectedPalaceIndex: 0,
    /** A chart is on its way. */
    chartLoading: false,
    chartError: '',
    /** There is no such chart, or it was somebody else's: trying again won't help. */
    isGone: false,
  }),
  onLoad(query) {
    openedOf(this).query = query
  },
  onShow() {
    if (isSessionCurrent(openedOf(this).session)) return
    this.dropAnswers()
    const chartError = '账号已切换，请返回重新选择命盘'
    Object.assign(this, noChart(), { chartError, isGone: true, chartLoading: false })
    this.takeRecord('')
  },
  methods: {
    /** Asks for a chart unless one is on its way. Null when nobody waits for it any more. */
    async askChart<Answer>(ask: () => Promise<Answer>): Promise<Answer | null> {
      const isWanted = this.expectAnswer('chart')
      this.chartLoading = true
      try {
        const answer = await ask()
        return isWanted() && isSessionCurrent(openedOf(this).session) ? answer : null
      } finally {
        if (isWanted()) this.chartLoading = false
      }
    },
    async retryChart(): Promise<void> {
      if (this.chartLoading || this.isGone) return
      this.chartError = ''
      try {
        const found = await this.askChart(async () => {
          const chart = await findChart(openedOf(this).query)
          this.isGone = !chart
          if (!chart) throw new Error('命盘数据不存在，请返回重新起盘')
          return chart
        })
        if (!found) return
        this.showChart(found)
        this.findOwnRecord()
      } catch (error) {
        this.chartError = failureText(error, '请联网后重试')
      }
    },
    showChart({ clientName, sex, view }: FoundChart): void {
      // Nothing of an answer is changed in place. Frozen, its thousands of members cost Vue nothing.
      for (const member of [view, ...Object.values(view)]) Object.freeze(member)
      const { center, palaces, horoscope, calculationProfile, input } = view
      const isFirst = !this.chartSnapshot
      Object.assign(this, { clientName, sex, center, palaces, horoscope, calculationProfile })
      Object.assign(this, { birthDate: input.birthDate, hourZhi: input.hourZhi, chartSnapshot: view })
      if (isFirst) this.selectedPalaceIndex = palaces.find(({ isSoulPalace }) => isSoulPalace)?.index ?? 0
    },
    /** What was judged and asked of one hour says nothing of the next. */
    leaveHour(): void {
      openedOf(this).firstRecord ||= this.historyRecordId
      this.leaveRecord()
    },
    /**
     * Whoever judges an hour that he stepped to, or asks about it, has found it: else its case and its talk would belong
     * to no cast that could be opened again. Hours that are merely tried get no record.
     */
    recordHour(): void {
      const { clientName, sex, birthDate, hourZhi, chartSnapshot } = this
      if (!chartSnapshot || !sex || this.findOwnRecord() || !openedOf(this).firstRecord) return
      const payload = { clientName, sex, birthDate, hourZhi, iztro: chartSnapshot }
      const record = ziweiRecordOf(payload, birthTimeOf(chartSnapshot.input))
      const kept = keepHistoryRecord(ziweiHistoryKey, record, equalZiweiFields)
      if (kept) this.takeRecord(kept.id)
    },
    selectPalace(index: number): void {
      this.selectedPalaceIndex = index
    },
    /** From which every further chart of the person is cast. */
    birthInput(): ZiweiRecastInput {
      const { input, config } = this.chartSnapshot!
      const { birthDate, hourIndex, horoscopeDate, horoscopeHourIndex } = input
      const known = {
        birthDate,
        birthdayType: 'solar',
        hourIndex: hourIndex ?? undefined,
        configOptions: config,
      }
      return {
        ...((input.originalInput ?? known) as ZiweiRecastInput),
        clientName: this.clientName,
        sex: genderBit(this.sex),
        horoscopeDate,
        horoscopeHourIndex: horoscopeHourIndex ?? undefined,
      }
    },
  },
})
