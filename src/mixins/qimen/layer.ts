import type { ChartRequests, ChartType } from '@contracts/chart-requests'
import { defineComponent, type DefineComponent } from 'vue'
import { computeChart, type ChartReader } from '@/services/charts/chart-compute'
import { pause } from '@/utils/pause'
import { privateState } from '../private-state'
import { qimenJobRunnerMixin } from './jobs'

interface LayerOptions<Name extends string, Type extends ChartType, Page, Answer> {
  /** Of the page's field that holds the answer, and of the job. */
  name: Name
  /** The compute type, where schools have their own by the page. */
  type: Type | ((page: Page) => Type)
  /** What the page wants to know now; null while the layer is off. */
  request: (page: Page) => ChartRequests[Type] | null
  read: ChartReader<Answer>
  /** What the field holds while there is no answer. */
  empty: () => Answer
  /** The layer has a status line of its own, from `guishenPending[name]` and `guishenFailures[name]`. */
  ownStatus?: boolean
  /** The old answer stays until the new one is there: for switches whose effect would blink else. */
  steady?: boolean
}

type None = Record<never, never>

/** Asks ahead what a layer will want of the page's next state. */
const aheadOf = privateState(() => [] as ((next: object) => Promise<unknown>)[])

/** Longer than this nobody waits for the layers. */
const aheadMs = 250

/**
 * For a page that is about to show another chart: fetches what its layers will ask once it holds these fields. Chart and
 * layers then change in one picture, where the layers would blink else.
 */
export async function fetchLayersAhead(page: Parameters<typeof aheadOf>[0], fields: object): Promise<void> {
  // Assigned, they would land on the page itself.
  const next: object = Object.create(page, Object.getOwnPropertyDescriptors(fields))
  await Promise.race([Promise.allSettled(aheadOf(page).map((ask) => ask(next))), pause(aheadMs)])
}

/**
 * Makes the mixin of something that the server says of the chart on the page, and that follows it by itself: whenever
 * what `request` answers has changed, the old answer goes and the new one is asked for. Hiding the page drops a running
 * question, showing it asks again; `retryGuishen(name)` repeats a failed one.
 *
 *   qimenLayer({
 *     name: 'liurenGuishen',
 *     type: 'qimen-guishen',
 *     request: (page: Chart) => page.showLiurenGuishen ? { action: 'display', … } : null,
 *     read: readQimenGuishen,
 *     empty: emptyGuishen,
 *   })
 */
export function qimenLayer<Name extends string, Type extends ChartType, Page, Answer>({
  name,
  type,
  request,
  read,
  empty,
  ownStatus,
  steady,
}: LayerOptions<Name, Type, Page, Answer>): DefineComponent<
  None,
  None,
  { [Field in Name]: Answer },
  None,
  None
> {
  return defineComponent({
    mixins: [qimenJobRunnerMixin],
    data: () => ({ [name]: empty() }),
    created() {
      const typeIn = (page: unknown) => (typeof type === 'string' ? type : type(page as Page))
      const keyIn = (page: unknown) => JSON.stringify(request(page as Page))
      const keyOf = () => keyIn(this)
      const show = (answer: Answer) => Object.assign(this, { [name]: answer })
      const ask = (key: string) => {
        if (key === 'null') {
          this.cancelGuishenJob(name)
          show(empty())
          return
        }
        void this.runGuishenJob(
          name,
          async (isCurrent, options) => {
            try {
              const answer = await computeChart(typeIn(this), JSON.parse(key) as ChartRequests[Type], {
                ...options,
                read,
              })
              if (isCurrent()) show(answer)
            } catch (error) {
              if (isCurrent()) show(empty())
              throw error
            }
          },
          { key: keyOf, clear: () => steady || show(empty()), ownStatus },
        )
      }
      this.$watch(keyOf, ask, { immediate: true })
      aheadOf(this).push(async (next) => {
        const key = keyIn(next)
        if (key !== 'null' && key !== keyOf())
          await computeChart(typeIn(next), JSON.parse(key) as ChartRequests[Type], {
            silent: true,
            once: true,
            read,
          })
      })
    },
  }) as unknown as DefineComponent<None, None, { [Field in Name]: Answer }, None, None>
}
