import { defineComponent } from 'vue'
import { pages } from '@/host/pages'
import { privateState } from '@/mixins/private-state'

/** Whoever came with a question taps sooner, and his page must not queue behind others. */
const quietMs = 4000
const touches = ['pointerdown', 'scroll', 'keydown'] as const

const workOf = privateState(() => ({
  wanted: [] as string[],
  timer: undefined as ReturnType<typeof setTimeout> | undefined,
  rest: () => {},
}))

/**
 * Fetches large pages ahead while nobody touches the home page: one after each quiet while, so that a touch has at most one
 * to wait for.
 */
export const fetchAhead = defineComponent({
  onShow() {
    const work = workOf(this)
    work.rest = () => {
      clearTimeout(work.timer)
      work.timer = setTimeout(() => {
        const url = work.wanted.shift()
        if (!url) return
        pages.prepare(url)
        work.rest()
      }, quietMs)
    }
    for (const touch of touches) addEventListener(touch, work.rest, { capture: true, passive: true })
    work.rest()
  },
  onHide() {
    this.stopFetchingAhead()
  },
  onUnload() {
    this.stopFetchingAhead()
  },
  methods: {
    fetchWhenQuiet(url: string): void {
      const work = workOf(this)
      if (work.wanted.includes(url)) return
      work.wanted.push(url)
      work.rest()
    },
    stopFetchingAhead(): void {
      const work = workOf(this)
      clearTimeout(work.timer)
      for (const touch of touches) removeEventListener(touch, work.rest, { capture: true })
    },
  },
})
