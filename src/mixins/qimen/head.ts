import {
  emptyDateHeader,
  emptyYuejiang,
  readQimenDateHeader,
  readQimenYuejiang,
} from '@contracts/qimen/layers'
import type { MinuteDate } from '@contracts/calendar'
import { defineComponent } from 'vue'
import { leansOn } from '@/mixins/leans-on'
import { qimenLayer } from '@/mixins/qimen/layer'
import type { PartState } from '@/mixins/part-state'
import { generalsRequest, headerRequest } from '@/services/methods/qimen'
import { twoDigits } from '@/utils/util'
import { chart } from './chart'

type Chart = PartState<typeof chart>

/** "2024年3月05日 9时07分" */
export const formatDateStr = ({ year, month, day, hour, minute }: MinuteDate): string =>
  `${year}年${month}月${twoDigits(day)}日 ${hour}时${twoDigits(minute)}分`

/** What the calendar says of the chart's moment. */
export const head = defineComponent({
  mixins: [
    ...leansOn(chart),
    qimenLayer({
      name: 'qimenDateDisplay',
      type: 'qimen-calendar',
      request: ({ hasChart, moment }: Chart) => (hasChart ? headerRequest(moment) : null),
      read: readQimenDateHeader,
      empty: emptyDateHeader,
    }),
    // The general of the month stands at the head of the page, whether or not the ring is on.
    qimenLayer({
      name: 'yuejiangDisplay',
      type: 'qimen-yuejiang',
      request: ({ hasChart, chartInfo, moment }: Chart) =>
        hasChart ? generalsRequest(chartInfo, moment) : null,
      read: readQimenYuejiang,
      empty: emptyYuejiang,
    }),
  ],
  // The AI, case and share pages read it by this name.
  data: () => ({
    dateStr: '',
    /** 祛魅: the almanac's truth about the day. */
    showQuji: false,
  }),
  watch: {
    qimenDateDisplay: {
      immediate: true,
      handler() {
        this.dateStr = this.qimenDateDisplay.dateStr || formatDateStr(this.moment)
      },
    },
  },
  methods: {
    onOpenQuji(): void {
      this.showQuji = true
    },
    onCloseQuji(): void {
      this.showQuji = false
    },
  },
})
