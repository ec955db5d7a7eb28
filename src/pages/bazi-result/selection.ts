import { defineComponent } from 'vue'
import type { BaziSelection } from '@contracts/bazi/chart'
import { castOf, request } from './request'

/** The years belong to a luck period and the months to a year; a new one begins with what is current in it. */
function selectionAfter(selection: BaziSelection, kind: keyof BaziSelection, index: number): BaziSelection {
  const chosen: BaziSelection = { ...selection }
  chosen[kind] = index
  const { dayun, liunian, liuyue, liuri } = chosen
  if (kind === 'dayun') return { dayun, liuri }
  if (kind === 'liunian') return { dayun, liunian, liuri }
  return { dayun, liunian, liuyue, liuri }
}

/** Shows another luck period, year, month or day beside the pillars. */
export const selection = defineComponent({
  mixins: [request],
  methods: {
    async selectBaziTime(kind: keyof BaziSelection, index: number): Promise<void> {
      const cast = castOf(this)
      if (this.baziLoading || !cast.request) return
      const chosen = selectionAfter(cast.selection, kind, index)
      await this.askBazi('chart', {
        request: { ...cast.request, selection: chosen },
        show: (answer) => {
          cast.selection = chosen
          this.showChart(answer)
        },
        again: () => this.selectBaziTime(kind, index),
        failure: '时间切换失败，请重试',
        at: kind,
      })
    },
  },
})
