import type { ChartRequests, ChartType } from '@contracts/chart-requests'
import { defineComponent, type ComponentInternalInstance, type DefineComponent } from 'vue'
import { readTiangangChart } from '@contracts/tiangang'
import { readXunwuChart } from '@contracts/xunwu'
import { computeChart, type ChartOptions, type ChartReader } from '@/services/charts/chart-compute'
import { failureText } from '@/services/charts/failure-text'
import { privateState } from './private-state'

interface RemoteChartOptions extends ChartOptions {
  /** Leaves the shown chart until the new one is there, or for good when that fails: nobody asked for the change. */
  steady?: boolean
}

/**
 * Makes the mixin of a page that shows one chart of the server. `makeRemoteChartMixin('xunwu', 'loadXunwuChart', read)`
 * gives the page `xunwuChart`, `xunwuLoading` and `xunwuError`, and the methods `loadXunwuChart` and
 * `cancelXunwuChart`, all of them typed. A newer request, a cancel or the page's end supersedes a request; its answer
 * then changes nothing.
 */
export function makeRemoteChartMixin<Type extends ChartType, Loader extends `load${string}`, Chart>(
  type: Type,
  loader: Loader,
  read: ChartReader<Chart>,
): RemoteChartMixin<Type, Loader, Chart> {
  const requestOf = privateState(() => ({ current: null as RunningRequest<Chart> | null }))

  function load(
    this: Page,
    parameters: ChartRequests[Type],
    { steady, ...options }: RemoteChartOptions = {},
  ): Promise<Chart | null> {
    const shown = steady ? (Reflect.get(this, `${type}Chart`) as Chart | null) : null
    const show = (chart: Chart | null, error: string, loading: boolean) =>
      Object.assign(this, { [`${type}Chart`]: chart, [`${type}Error`]: error, [`${type}Loading`]: loading })
    const own = requestOf(this)
    const key = JSON.stringify(parameters)
    if (own.current?.key === key && !options.noCache) return own.current.answer

    const ask = async () => {
      let chart: Chart | null = null
      let message = ''
      try {
        chart = await computeChart(type, parameters, { silent: true, loading: !shown, ...options, read })
      } catch (error) {
        message = failureText(error, '排盘需要联网，请检查网络后重试')
      }
      if (own.current !== request) return null
      own.current = null
      show(chart ?? shown, message, false)
      return chart
    }
    show(shown, '', true)
    const request: RunningRequest<Chart> = { key, answer: ask() }
    own.current = request
    return request.answer
  }

  function supersede(this: Page): void {
    requestOf(this).current = null
  }

  const mixin = defineComponent({
    data: () => ({ [`${type}Chart`]: null, [`${type}Loading`]: false, [`${type}Error`]: '' }),
    onUnload: supersede,
    beforeUnmount: supersede,
    methods: {
      [loader]: load,
      [loader.replace('load', 'cancel')](this: Page) {
        supersede.call(this)
        Object.assign(this, { [`${type}Loading`]: false })
      },
    },
  })
  return mixin as unknown as RemoteChartMixin<Type, Loader, Chart>
}

interface Page {
  $: ComponentInternalInstance
}

interface RunningRequest<Chart> {
  key: string
  answer: Promise<Chart | null>
}

type None = Record<never, never>

type RemoteChartMixin<Type extends ChartType, Loader extends string, Chart> = DefineComponent<
  None,
  None,
  { [Name in `${Type}Chart`]: Chart | null } & { [Name in `${Type}Loading`]: boolean } & {
    [Name in `${Type}Error`]: string
  },
  None,
  {
    /** Null when the request failed or was superseded; never rejects. */
    [Name in Loader]: (parameters: ChartRequests[Type], options?: RemoteChartOptions) => Promise<Chart | null>
  } & { [Name in CancelName<Loader>]: () => void }
>

type CancelName<Loader extends string> = Loader extends `load${infer Chart}` ? `cancel${Chart}` : never

export const xunwuChartMixin = makeRemoteChartMixin('xunwu', 'loadXunwuChart', readXunwuChart)
export const tiangangChartMixin = makeRemoteChartMixin('tiangang', 'loadTiangangChart', readTiangangChart)
