import {
  shortPalaceName,
  ziweiMutagens,
  type ZiweiDecadeView,
  type ZiweiScopeInfo,
  type ZiweiYear,
} from '@contracts/ziwei/chart'
import { defineComponent } from 'vue'
import type { ZiweiMoment } from '@/components/ziwei/moments'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { pageFailureText } from '@/services/charts/failure-text'
import { fetchZiweiView } from '@/services/methods/ziwei'
import { getForSession, keepForSession } from '@/utils/storage/session-notes'
import { board } from './board'

/**
 * Of the page on the screen, and of this session: whoever opens the chart again, or the app, finds it read for today.
 */
const shownMomentKey = 'ziwei_shown_moment'

interface ShownMoment {
  chart: string
  moment: ZiweiMoment
}

/** Before the palaces' names, as 大 stands for the decade: "年命". */
const scopeSigns: Record<ZiweiMoment['scope'], string> = {
  yearly: '年',
  monthly: '月',
  daily: '日',
  hourly: '时',
}

/** Reads the chart for another year, month, day or hour. Whose chart it is, and its record, stay. */
export const horoscope = defineComponent({
  mixins: [board],
  data: () => ({
    /** What was chosen last. Null: the chart is read for today. */
    activeScopeKey: null as ZiweiMoment['scope'] | null,
  }),
  computed: {
    /** The chosen moment, until somebody picks a decade. */
    activeScopeMeta(): ZiweiScopeInfo | null {
      if (!this.activeScopeKey || this.selectedDecadalIdx >= 0) return null
      return this.horoscope?.[this.activeScopeKey] ?? null
    },
    /** What runs over the board: seals and names are the chosen moment's own, the years those of its decade. */
    runningView(): ZiweiDecadeView | null {
      const { activeScopeKey: key, activeScopeMeta: scope, currentDecade } = this
      if (!key || !scope || !currentDecade) return currentDecade
      const nameOf = (states: { key: string; palaceName: string }[]) =>
        shortPalaceName(states.find((state) => state.key === key)?.palaceName ?? '').charAt(0)
      return {
        liuNianList: currentDecade.liuNianList,
        decadalMutagenMap: Object.fromEntries(scope.mutagen.map((star, at) => [star, ziweiMutagens[at]!])),
        daLabelMap: Object.fromEntries(
          this.palaces.map(({ index, scopeState }) => [index, scopeSigns[key] + nameOf(scopeState)]),
        ),
      }
    },
    /** The year for which the chart is read. After the twelfth decade there is none. */
    horoscopeYear(): ZiweiYear | null {
      const age = this.horoscope?.age?.nominalAge
      const years = this.chartSnapshot?.display.decadals.flatMap(({ liuNianList }) => liuNianList)
      return years?.find((each) => each.age === age) ?? null
    },
  },
  watch: {
    /** After a reload. */
    chartSnapshot(_, before) {
      const kept = before ? null : getForSession<ShownMoment>(shownMomentKey)
      if (kept?.chart === this.chartAddress()) void this.rebuildHoroscope(kept.moment)
    },
  },
  onUnload() {
    keepForSession(shownMomentKey, null)
  },
  methods: {
    chartAddress(): string {
      const { key, data } = pages.of(this)?.options ?? {}
      return key || data || ''
    },
    /** For today without a moment. */
    async rebuildHoroscope(moment: ZiweiMoment | null): Promise<void> {
      if (this.chartLoading || !this.chartSnapshot) return
      const { clientName, sex } = this
      const asked = { horoscopeDate: moment?.date, horoscopeHourIndex: moment?.hour }
      try {
        const view = await this.askChart(() => fetchZiweiView({ input: { ...this.birthInput(), ...asked } }))
        if (!view) return
        this.showChart({ clientName, sex, view })
        this.activeScopeKey = moment && moment.scope
        keepForSession(shownMomentKey, moment && { chart: this.chartAddress(), moment })
        // The decade of that day is open now.
        this.selectDecadal(-1)
      } catch (error) {
        feedback.toast(pageFailureText(error, '切换失败，请联网后重试'))
      }
    },
    resetHoroscopeNow(): void {
      void this.rebuildHoroscope(null)
    },
  },
})
