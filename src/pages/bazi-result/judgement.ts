import type { LunduanV3Result } from '@contracts/bazi/lunduan'
import { defineComponent } from 'vue'
import { pages } from '@/host/pages'
import type { ReadingView } from './components/judgement/lunduan-v3.vue'
import { readings } from './readings'

/** What the page does for the frame of its judgement. */
export const judgement = defineComponent({
  mixins: [readings],
  data: () => ({
    /** No other page lies above this one. */
    isShown: false,
    readingView: 'overview' as ReadingView,
    /** What the frame shows, for the AI page. */
    frameReading: null as LunduanV3Result | null,
  }),
  onShow() {
    this.isShown = true
  },
  onHide() {
    this.isShown = false
  },
  methods: {
    onReadingViewChange(view: ReadingView): void {
      if (view === this.readingView) return
      this.readingView = view
      this.loadMissingLunduan()
      pages.scrollTo({ selector: '#bazi-reading-start' }, pages.of(this))
    },
    onReadingResolved(reading: LunduanV3Result | null): void {
      this.frameReading = reading
      if (reading) this.loadMissingLunduan()
    },
    /** It comes with the chart; what failed then may come now that the frame has its own reading. */
    loadMissingLunduan(): void {
      if (this.lunduanState === 'failed') void this.loadLunduan(true)
    },
  },
})
