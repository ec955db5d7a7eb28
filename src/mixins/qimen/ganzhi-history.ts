import { emptyGanzhiHistory, readGanzhiHistory } from '@contracts/qimen/layers'
import { defineComponent } from 'vue'
import { leansOn } from '@/mixins/leans-on'
import type { PartState } from '@/mixins/part-state'
import { qimenLayer } from './layer'
import { rings } from './rings'

const toggle = defineComponent({
  mixins: leansOn(rings),
  data: () => ({ showGanzhiHistory: false }),
  methods: {
    onToggleGanzhiHistory(): void {
      this.showGanzhiHistory = !this.showGanzhiHistory
    },
  },
})

type Page = PartState<typeof toggle>

/** 干支历: the years and months whose branch lies in a palace. */
export const ganzhiHistory = defineComponent({
  mixins: [
    toggle,
    qimenLayer({
      name: 'ganzhiHistory',
      type: 'qimen-ganzhi-history',
      request(page: Page) {
        if (!page.showGanzhiHistory || !page.hasChart) return null
        const { currentYear, chartInfo } = page
        return {
          action: 'display',
          palaces: page.palaces.map(({ id }) => ({ id })),
          // For a birth the years of its life count, up to now.
          ...(page.isOfBirth
            ? { currentYear: new Date().getFullYear(), fromYear: currentYear }
            : { currentYear }),
          currentMonthGanZhi: chartInfo.monthGan + chartInfo.monthZhi,
        }
      },
      read: readGanzhiHistory,
      empty: emptyGanzhiHistory,
      ownStatus: true,
    }),
  ],
})
