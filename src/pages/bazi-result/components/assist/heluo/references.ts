import type { HeluoResult } from '@contracts/bazi/heluo'
import { readHexagramReferences, type HexagramReference } from '@contracts/hexagram-reference'
import { defineComponent } from 'vue'
import { lateAnswers } from '@/mixins/late-answers'
import { computeChart } from '@/services/charts/chart-compute'
import { reportBug } from '@/utils/app/crash-reporter'
import { assistTabProps } from '../props'

/** Every hexagram of a reading, each once and in one order, so that equal readings ask the same question. */
function hexagramNames(result: HeluoResult | null): string[] {
  if (!result) return []
  const { xiantian, houtian, dayunList, timing } = result
  const names = [
    xiantian.name,
    houtian.name,
    ...dayunList.flatMap(({ guaName, liunianList }) => [guaName, ...liunianList.map((year) => year.guaName)]),
    ...[...timing.allLiuyueGua, ...timing.allLiuriGua].map(({ guaName }) => guaName),
  ]
  return [...new Set(names.filter(Boolean))].sort()
}

/** The verses of 一撮金 for the lines that the module shows. They come all together or not at all. */
export const references = defineComponent({
  mixins: [lateAnswers],
  props: assistTabProps,
  data: () => ({
    hexReferences: {} as Record<string, HexagramReference>,
    hexReferenceLoading: false,
    hexReferenceError: false,
  }),
  computed: {
    hexReferenceNamesKey(): string {
      return JSON.stringify(hexagramNames(this.page.heluoResult))
    },
  },
  watch: {
    hexReferenceNamesKey: {
      handler() {
        void this.loadHexReferences()
      },
      immediate: true,
    },
  },
  beforeUnmount() {
    this.dropAnswers()
  },
  methods: {
    async retryHexReferences(): Promise<void> {
      if (!this.hexReferenceLoading) await this.loadHexReferences(true)
    },
    async loadHexReferences(noCache = false): Promise<void> {
      const isWanted = this.expectAnswer('references')
      const names: string[] = JSON.parse(this.hexReferenceNamesKey)
      this.hexReferences = {}
      this.hexReferenceError = false
      this.hexReferenceLoading = names.length > 0
      if (!names.length) return
      try {
        const found = await computeChart(
          'hexagram-reference',
          { names, scope: 'yicuojin' },
          { silent: true, loading: false, noCache, read: readHexagramReferences(names) },
        )
        if (isWanted()) this.hexReferences = found
      } catch (error) {
        reportBug(error)
        if (isWanted()) this.hexReferenceError = true
      }
      if (isWanted()) this.hexReferenceLoading = false
    },
    /** By full name and by position, 0 at the bottom. */
    getYcjDuanyu(name: string, position: number | null): string {
      if (position === null || !Object.hasOwn(this.hexReferences, name)) return ''
      return this.hexReferences[name]!.yicuojinByLine[position + 1] ?? ''
    },
  },
})
