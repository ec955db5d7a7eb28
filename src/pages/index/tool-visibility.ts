import { readToolVisibility } from '@contracts/account/visibility'
import { defineComponent } from 'vue'
import { network } from '@/host/network'
import { privateState } from '@/mixins/private-state'
import { getToolVisibility, saveToolVisibility } from '@/utils/app/tool-visibility'
import { createLogger } from '@/utils/logger'
import { fetchPublicSetting, settingPollMs } from '@/services/app/public-settings'
import { reportBug } from '@/utils/app/crash-reporter'
import { allFeatures, filterVisibleTools, type Tool } from '@/utils/app/tools'
import { fetchAhead } from './fetch-ahead'

const log = createLogger('index/tool-visibility')
/** After the first and the second failure. */
const retryMs = [1000, 2000]
const warningMs = 5000

const workOf = privateState(() => ({
  isShown: false,
  isAsking: false,
  /** One loss of the connection is told once. */
  hasWarned: false,
  poll: undefined as ReturnType<typeof setInterval> | undefined,
  warning: undefined as ReturnType<typeof setTimeout> | undefined,
}))

/** Which tools the maker offers. What he said last holds from the first frame on: no tile should move under a finger. */
export const toolSwitches = defineComponent({
  mixins: [fetchAhead],
  data: () => ({
    toolVisibility: getToolVisibility(),
    /** The server has just said that the star chart is on. Until then its tile only keeps its place. */
    isAstrologyConfirmed: false,
    /** Nor will it soon: then the other tools take that place. */
    isAstrologyOut: network.type() === 'none',
    networkWarning: false,
  }),
  computed: {
    features(): Tool[] {
      const shown = filterVisibleTools(allFeatures, this.toolVisibility)
      return this.isAstrologyOut ? shown.filter(({ id }) => id !== 'astrology') : shown
    },
  },
  onShow() {
    const work = workOf(this)
    work.isShown = true
    void this.loadToolVisibility()
    clearInterval(work.poll)
    work.poll = setInterval(() => void this.loadToolVisibility(), settingPollMs)
  },
  onHide() {
    this.stopToolSwitches()
  },
  onUnload() {
    this.stopToolSwitches()
  },
  methods: {
    async loadToolVisibility(attempt = 0): Promise<void> {
      const work = workOf(this)
      if (!work.isShown || work.isAsking) return
      work.isAsking = true
      try {
        const answer = await fetchPublicSetting('settings/tool-visibility')
        this.isAstrologyConfirmed = answer?.astrology === true
        this.isAstrologyOut = !this.isAstrologyConfirmed
        // The largest page, and it begins with a chart.
        if (this.isAstrologyConfirmed) this.fetchWhenQuiet('/pages/astrology/astrology')
        if (!answer) return
        this.toolVisibility = readToolVisibility(answer)
        saveToolVisibility(this.toolVisibility)
        this.networkWarning = work.hasWarned = false
      } catch (error) {
        this.isAstrologyConfirmed = false
        if (attempt >= retryMs.length || network.type() === 'none') this.isAstrologyOut = true
        if (!reportBug(error)) log.warn('加载工具显示配置失败，使用默认/缓存配置', error)
        if (attempt < retryMs.length)
          setTimeout(() => void this.loadToolVisibility(attempt + 1), retryMs[attempt])
        else if (!work.hasWarned) this.warnOfNetwork()
      } finally {
        work.isAsking = false
      }
    },
    warnOfNetwork(): void {
      const work = workOf(this)
      work.hasWarned = this.networkWarning = true
      clearTimeout(work.warning)
      work.warning = setTimeout(() => (this.networkWarning = false), warningMs)
    },
    stopToolSwitches(): void {
      const work = workOf(this)
      work.isShown = false
      clearInterval(work.poll)
    },
  },
})
