import type { MeihuaHexagram, MeihuaHexagramKey, MeihuaInterpretation } from '@contracts/meihua'
import { defineComponent } from 'vue'
import type { ReadingRow } from '@/components/chart/reading-table.vue'
import { reading } from './reading'

export interface HexagramTab {
  key: MeihuaHexagramKey
  title: string
  hexagram: MeihuaHexagram
}

/** What the classic says of a hexagram, row by row. */
export function readingRows({ hexName, yicuojin, yijing, movingLines }: MeihuaInterpretation): ReadingRow[] {
  if (!yijing) return []
  const { shortName, guaText, groupedMeanings } = yijing
  return [
    ...(guaText ? [{ label: '卦辞原文', value: `${shortName}：${guaText}` }] : []),
    ...movingLines.map(({ label, text }) => ({ label, value: text })),
    ...groupedMeanings.flatMap(({ items }) => items.map(({ label, text }) => ({ label, value: text }))),
    ...(yicuojin ? [{ label: '一撮金', value: `（${hexName}）${yicuojin}` }] : []),
  ]
}

/** Which of the related hexagrams are shown, and whose texts stand below them. */
export const chosenHexagram = defineComponent({
  mixins: [reading],
  data: () => ({
    activeResultGuaKey: 'ben' as MeihuaHexagramKey,
    /** 错卦 and 综卦 too. */
    showAllGua: false,
  }),
  computed: {
    resultGuaTabs(): HexagramTab[] {
      const { benGua, huGua, bianGua, cuoGua, zongGua, showAllGua } = this
      const tabs: HexagramTab[] = [
        { key: 'ben', title: '本卦', hexagram: benGua },
        { key: 'hu', title: '互卦', hexagram: huGua },
        { key: 'bian', title: '变卦', hexagram: bianGua },
        { key: 'cuo', title: '错卦', hexagram: cuoGua },
        { key: 'zong', title: '综卦', hexagram: zongGua },
      ]
      return tabs.slice(0, showAllGua ? 5 : 3).filter(({ hexagram }) => hexagram.fullName)
    },
    activeInterpretation(): MeihuaInterpretation | undefined {
      return this.interpretations[this.activeResultGuaKey]
    },
    activeYijingUnifiedRows(): ReadingRow[] {
      return this.activeInterpretation ? readingRows(this.activeInterpretation) : []
    },
  },
  methods: {
    selectResultGua(key: MeihuaHexagramKey): void {
      if (this.resultGuaTabs.some((tab) => tab.key === key)) this.activeResultGuaKey = key
    },
    toggleExpandGua(): void {
      this.showAllGua = !this.showAllGua
      if (!this.resultGuaTabs.some(({ key }) => key === this.activeResultGuaKey))
        this.activeResultGuaKey = 'ben'
    },
  },
})
