import {
  readCombinedNames,
  readXuanzi,
  type NamingCandidate,
  type NamingCombineRequest,
  type XuanziPosition,
} from '@contracts/naming/proposals'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { computeChart } from '@/services/charts/chart-compute'
import { privateState } from '@/mixins/private-state'
import { pageFailureText } from '@/services/charts/failure-text'
import { reportBug } from '@/utils/app/crash-reporter'
import { naming } from './naming'

export type PickPosition = XuanziPosition['key']

const pageSize = 30
/** Quick taps make one request. */
const combineAfterMs = 350

const timerOf = privateState(() => ({ combine: undefined as ReturnType<typeof setTimeout> | undefined }))

/** Characters that parents pick for the two places of a given name, and the names that come of them. */
export const picking = defineComponent({
  mixins: [naming],
  data: () => ({
    xuanziPositions: [] as XuanziPosition[],
    xuanziLoading: false,
    xuanziError: false,
    xuanziPos: 'ming2' as PickPosition,
    xuanziMax: 20,
    picked: { ming2: [], ming3: [] } as Record<PickPosition, string[]>,
    combinedNames: [] as NamingCandidate[],
    combinedExpanded: '',
    /** The first character by which the list is narrowed; "" for all. */
    combinedFilter: '',
    combinedLimit: pageSize,
    combining: false,
  }),
  computed: {
    combinedFiltered(): NamingCandidate[] {
      const { combinedNames, combinedFilter } = this
      return combinedFilter ? combinedNames.filter(({ chars }) => chars[0] === combinedFilter) : combinedNames
    },
    combinedShown(): NamingCandidate[] {
      return this.combinedFiltered.slice(0, this.combinedLimit)
    },
    combinedMore(): string {
      const rest = this.combinedFiltered.length - this.combinedLimit
      return rest > 0 ? `再显示 ${Math.min(pageSize, rest)} 个（还有 ${rest} 个）` : ''
    },
  },
  onUnload() {
    clearTimeout(timerOf(this).combine)
  },
  methods: {
    async loadXuanzi(): Promise<void> {
      if (this.xuanziLoading || !this.person) return
      this.xuanziLoading = true
      this.xuanziError = false
      try {
        const { positions, maxPick } = await computeChart(
          'naming',
          { action: 'xuanzi', ...this.person },
          { loading: false, read: readXuanzi },
        )
        this.xuanziPositions = positions
        if (maxPick) this.xuanziMax = maxPick
      } catch (error) {
        reportBug(error)
        this.xuanziError = true
      }
      this.xuanziLoading = false
    },
    togglePick(position: PickPosition, char: string): void {
      const chars = this.picked[position]
      const isPicked = chars.includes(char)
      if (!isPicked && chars.length >= this.xuanziMax)
        return feedback.toast(`每个位置最多选${this.xuanziMax}个字`)
      const next = isPicked ? chars.filter((each) => each !== char) : [...chars, char]
      this.setPicked({ ...this.picked, [position]: next })
    },
    clearPicked(): void {
      this.setPicked({ ming2: [], ming3: [] })
    },
    setPicked(picked: Record<PickPosition, string[]>): void {
      this.picked = picked
      if (!picked.ming2.includes(this.combinedFilter)) this.combinedFilter = ''
      this.combinedLimit = pageSize
      const timer = timerOf(this)
      clearTimeout(timer.combine)
      if (picked.ming2.length) {
        timer.combine = setTimeout(() => void this.doCombine(), combineAfterMs)
        return
      }
      this.dropAnswers('combine')
      Object.assign(this, { combinedNames: [], combinedExpanded: '', combining: false })
    },
    async doCombine(): Promise<void> {
      if (!this.person || !this.picked.ming2.length) return
      const isWanted = this.expectAnswer('combine')
      const request: NamingCombineRequest = { action: 'combine', ...this.person, ...this.picked }
      this.combining = true
      try {
        const names = await computeChart('naming', request, { loading: false, read: readCombinedNames })
        if (!isWanted()) return
        this.combinedNames = names
        if (!names.some(({ name }) => name === this.combinedExpanded)) this.combinedExpanded = ''
      } catch (error) {
        if (!isWanted()) return
        feedback.toast(pageFailureText(error, '组合失败，请重试'))
      }
      this.combining = false
    },
    filterCombined(char: string): void {
      this.combinedFilter = char
      this.combinedLimit = pageSize
    },
    expandCombined(name: string): void {
      this.combinedExpanded = name === this.combinedExpanded ? '' : name
    },
    showMoreCombined(): void {
      this.combinedLimit += pageSize
    },
    scrollToCombined(): void {
      if (this.combinedNames.length)
        pages.scrollTo({ selector: '.combined-names', smooth: true }, pages.of(this))
    },
  },
})
