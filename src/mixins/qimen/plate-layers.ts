import type { MinuteDate } from '@contracts/calendar'
import type { ChartType } from '@contracts/chart-requests'
import { defineComponent, type DefineComponent } from 'vue'
import type { PartState } from '@/mixins/part-state'
import { qimenLayer } from '@/mixins/qimen/layer'
import type { ChartReader } from '@/services/charts/chart-compute'
import type { QimenChartInfo } from '@/utils/methods/qimen-chart'
import type { plates } from './plates'

type Page = PartState<typeof plates>

interface ShownPlate {
  chartInfo: QimenChartInfo
  moment: MinuteDate
}

/** The plates that are read each for itself; null while one isn't on the page. */
const plateKinds = [
  { key: 'main', title: '本盘', find: (page: Page): ShownPlate | null => (page.hasChart ? page : null) },
  { key: 'mingpan', title: '命盘', find: (page: Page) => (page.showMingpan ? page.mingpanData : null) },
  { key: 'shipan', title: '时盘', find: (page: Page) => (page.showShiPan ? page.shiPanData : null) },
  { key: 'hecan', title: '合参盘', find: (page: Page) => (page.showHecanPan ? page.hecanPanData : null) },
] as const

export type PlateKey = (typeof plateKinds)[number]['key']

export interface PlateReading<Answer> {
  key: PlateKey
  title: string
  answer: Answer
}

export interface PlateReadings<Answer> {
  answers: PlateReading<Answer>[]
  isLoading: boolean
  isFailed: boolean
  retry: () => void
}

interface PlateLayerOptions<Name extends string, Host, Answer> {
  /** Of the computed value that holds the answers. */
  name: Name
  type: ChartType
  /** What to ask of a plate; null while the reading is closed. */
  request: (page: Host, plate: ShownPlate, key: PlateKey) => object | null
  read: ChartReader<Answer>
}

type None = Record<never, never>

/** The same question about each plate on the page. The answers follow their plates, and come and go with them. */
export function plateLayers<Name extends string, Host, Answer>({
  name,
  type,
  request,
  read,
}: PlateLayerOptions<Name, Host, Answer>): DefineComponent<
  None,
  None,
  { [Field in Name]: PlateReadings<Answer> },
  None,
  None
> {
  // The plate comes first in the name: by it a shared chart leaves other people's plates out.
  const layers = plateKinds.map((kind) => ({ ...kind, field: `${kind.key}:${name}` }))
  return defineComponent({
    mixins: layers.map(({ key, field, find }) =>
      qimenLayer({
        name: field,
        type,
        request(page: Page & Host) {
          const plate = find(page)
          return plate && request(page, plate, key)
        },
        read: (answer): Answer | null => read(answer),
        empty: (): Answer | null => null,
        ownStatus: true,
      }),
    ),
    computed: {
      [name](): PlateReadings<Answer> {
        const page = this as unknown as Page & Record<string, Answer | null>
        return {
          answers: layers.flatMap(({ key, title, field }) => {
            const answer = page[field]
            return answer ? [{ key, title, answer }] : []
          }),
          isLoading: layers.some(({ field }) => field in page.guishenPending),
          isFailed: layers.some(({ field }) => field in page.guishenFailures),
          retry: () => void page.retryGuishen(...layers.map(({ field }) => field)),
        }
      },
    },
  }) as never
}
