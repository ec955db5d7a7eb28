import type { CastTime } from '@contracts/calendar'
import type { QimenSchoolPreparation } from '@contracts/qimen/schools'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { leansOn } from '@/mixins/leans-on'
import { privateState } from '@/mixins/private-state'
import { qimenJobRunnerMixin } from '@/mixins/qimen/jobs'
import { fetchLayersAhead } from '@/mixins/qimen/layer'
import { momentFields, qimenStepping } from '@/mixins/qimen/stepping'
import { failureText } from '@/services/charts/failure-text'
import { boardRequestOf, fetchKeptQimenChart } from '@/services/methods/qimen'
import { reportBug } from '@/utils/app/crash-reporter'
import { momentText } from '@/utils/dates/dates'
import { qimenHistoryKeyOf, yinPlate } from '@/utils/methods/qimen-cast'
import { emptyChartInfo, emptyOuterLabels, type QimenPalace } from '@/utils/methods/qimen-chart'
import type { QimenCast } from './cast'
import { record } from './record'

interface Wanted {
  moment: CastTime
  customJu: string
}

const wantedOf = privateState(() => ({ chart: null as Wanted | null }))

const chartKey = ({ moment, customJu }: Wanted) => momentText(moment) + customJu

interface ChartPage {
  generatePaipan(moment: CastTime): Promise<unknown>
}

/**
 * The main chart. Moment, board and facts change together, once the answer is there: whatever hangs on the chart
 * follows them, and nothing shows two moments at once.
 */
export const chart = defineComponent({
  mixins: [
    ...leansOn(record),
    qimenJobRunnerMixin,
    qimenStepping<ChartPage>((page, moment) => page.generatePaipan(moment)),
  ],
  data: () => ({
    panMode: '时盘',
    /** The ju that the chart on the page was cast with; empty for that of its moment. */
    customJu: '',
    qiJu: 'zhirun',
    ...yinPlate(),
    /** How 鸣法 or 茅山 came to the ju. */
    school: null as QimenSchoolPreparation | null,
    fromBazi: false,
    /** Cast for the birth of somebody among the user's people. */
    fromGroup: false,
    chartInfo: emptyChartInfo(),
    palaces: [] as QimenPalace[],
    sihai: {} as Record<string, string>,
    /** On the flying star in the centre. */
    koujue: '',
    outerLabels: emptyOuterLabels(),
    /** Why the last cast failed. */
    chartError: '',
  }),
  computed: {
    hasChart(): boolean {
      return this.palaces.length > 0
    },
    /** The chart of a life, whatever is asked about it. */
    isOfBirth(): boolean {
      return this.panMode === '命盘' || this.fromBazi || this.fromGroup
    },
    /** A life plate is called by its person. */
    matterHint(): string | undefined {
      return this.isOfBirth ? '可填命主姓名' : undefined
    },
    isChartFailed(): boolean {
      return 'mainChart' in this.guishenFailures
    },
  },
  methods: {
    /** Takes over what was cast and asks for its chart. */
    beginCast(cast: QimenCast): Promise<unknown> {
      const { matter, gender, consultMode, panMode, qiJu, fromBazi, fromGroup, customJu } = cast
      const { panType, schoolType, jiGong, anGan, feiGongMode } = cast
      Object.assign(this, { matter, gender, consultMode, panMode, qiJu, fromBazi, fromGroup, customJu })
      Object.assign(this, { panType, schoolType, jiGong, anGan, feiGongMode })
      // The page's address may have named the record, and so its list.
      if (this.historyRecordId === '') this.historyStorageKey = qimenHistoryKeyOf(cast)
      this.setMoment(cast)
      return this.generatePaipan(cast, customJu)
    },
    /** Without a chosen ju the moment has its own. Only the newest call comes onto the page. */
    generatePaipan(time: CastTime, customJu = ''): Promise<unknown> {
      const { panMode } = this
      // A whole cast may come along with it.
      const { year, month, day, hour, minute, sunAhead, zoneAhead } = time
      const moment = { year, month, day, hour, minute, sunAhead, zoneAhead }
      const wanted = wantedOf(this)
      wanted.chart = { moment, customJu }
      return this.runGuishenJob(
        'mainChart',
        async (isCurrent, options) => {
          try {
            const request = this.plateRequest(moment, { customJu, panMode })
            const { chartInfo, palaces, outerLabels, sihai, koujue, school } = await fetchKeptQimenChart(
              request,
              options,
            )
            const cast = { ...momentFields(moment), customJu, qiJu: request.qiJu }
            const next = { ...cast, chartInfo, palaces, outerLabels, sihai, koujue, school }
            if (isCurrent()) await fetchLayersAhead(this, { ...next, moment, hasChart: true })
            if (!isCurrent()) return
            const from = chartKey(this)
            Object.assign(this, next)
            // Record, case and readings belong to the chart before.
            if (chartKey(this) !== from) this.changeRecord(from, chartKey(this))
            this.keepJu(`${chartInfo.yinYangDun}${chartInfo.juNum}局`)
          } catch (error) {
            if (isCurrent()) {
              this.chartError = failureText(error)
              // Without a board the page says so at length, where the toast would lie.
              if (this.hasChart) feedback.toast(reportBug(error) ? this.chartError : '排盘失败')
            }
            throw error
          }
        },
        { key: () => JSON.stringify(wanted.chart), ownStatus: true },
      )
    },
    /** For a board of the page's own school. */
    plateRequest(moment: CastTime, chosen: { customJu?: string; panMode?: string } = {}) {
      return boardRequestOf(this, moment, chosen)
    },
    retryPaipan(): void {
      void this.retryGuishen('mainChart')
    },
  },
})
