import { defineComponent } from 'vue'
import { privateState } from './private-state'

const tickMs = 5000

const currentMinute = () => Math.floor(Date.now() / 60_000)

const timerOf = privateState(() => ({ tick: undefined as ReturnType<typeof setInterval> | undefined }))

/** The page's own method, which puts its inputs on the current time. */
const refreshOf = (page: object): (() => void) | undefined => {
  const refresh: unknown = Reflect.get(page, 'autoTimeRefresh')
  return typeof refresh === 'function' ? () => refresh.call(page) : undefined
}

/**
 * Keeps a page that casts for "now" on the current minute. The page has a method `autoTimeRefresh`; it calls
 * `pauseAutoTimeRefresh` when the user chooses a time himself, and `resumeAutoTimeRefresh` when he returns to now.
 */
export const autoTimeRefreshMixin = defineComponent({
  data: () => ({ autoTimePaused: false }),
  onShow() {
    if (!this.autoTimePaused) refreshOf(this)?.()
    this.startAutoTimeRefresh()
  },
  onHide() {
    this.stopAutoTimeRefresh()
  },
  onUnload() {
    this.stopAutoTimeRefresh()
  },
  methods: {
    startAutoTimeRefresh(): void {
      this.stopAutoTimeRefresh()
      const refresh = refreshOf(this)
      if (this.autoTimePaused || !refresh) return
      let shown = currentMinute()
      timerOf(this).tick = setInterval(() => {
        const current = currentMinute()
        if (current === shown) return
        shown = current
        refresh()
      }, tickMs)
    },
    stopAutoTimeRefresh(): void {
      clearInterval(timerOf(this).tick)
    },
    pauseAutoTimeRefresh(): void {
      this.autoTimePaused = true
      this.stopAutoTimeRefresh()
    },
    resumeAutoTimeRefresh(): void {
      this.autoTimePaused = false
      refreshOf(this)?.()
      this.startAutoTimeRefresh()
    },
  },
})
