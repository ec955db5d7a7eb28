import {
  jieyouDisplayVersion,
  type JieyouLiuyaoDisplay,
  type JieyouPanBundle,
  type JieyouPanDisplay,
  type JieyouQimenPlateDisplay,
} from '@contracts/jieyou'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { lateAnswers } from '@/mixins/late-answers'
import { failureText } from '@/services/charts/failure-text'
import { fetchJieyouPans, JieyouRefusal } from '@/services/readings/jieyou'

const hasNinePalaces = (plate: JieyouQimenPlateDisplay | null) => plate?.palaces.length === 9

/** A plate with a hole in it would be read wrongly: better none at all. */
const isWhole = ({ pans, natalQimen }: JieyouPanBundle, display: JieyouPanDisplay): boolean =>
  display.version === jieyouDisplayVersion &&
  (!pans.qimen || hasNinePalaces(display.qimen)) &&
  (!natalQimen || hasNinePalaces(display.natal))

/** All charts of a question, as they were stored when it was asked. */
export const board = defineComponent({
  mixins: [lateAnswers],
  data: () => ({
    recordId: 0,
    bundle: null as JieyouPanBundle | null,
    loading: false,
    loadError: '',
    isMissing: false,
  }),
  computed: {
    savedDisplay(): JieyouPanDisplay | null {
      const { bundle } = this
      return bundle?.display && isWhole(bundle, bundle.display) ? bundle.display : null
    },
    savedDisplayError(): string {
      const isGood = this.savedDisplay?.errors.length === 0
      return !this.bundle || isGood ? '' : '已存盘显示资料加载失败，请重试'
    },
    liuyaoDisplay(): JieyouLiuyaoDisplay | null {
      const display = this.bundle?.liuyaoDisplay
      return display?.yaoDisplay.length === 6 ? display : null
    },
  },
  methods: {
    async loadPans(): Promise<void> {
      if (!this.recordId || this.loading) return
      const isWanted = this.expectAnswer('pans')
      this.loading = true
      this.loadError = ''
      try {
        const bundle = await fetchJieyouPans(this.recordId)
        if (isWanted()) this.bundle = Object.freeze(bundle)
      } catch (error) {
        if (!isWanted()) return
        this.isMissing = error instanceof JieyouRefusal && error.isMissing
        this.loadError = failureText(error, '加载失败')
        // A board that can be read stays: it never changes.
        if (this.bundle) feedback.toast(this.loadError)
      } finally {
        if (isWanted()) this.loading = false
      }
    },
  },
})
