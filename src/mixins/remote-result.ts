import type { ChartRequests, ChartType } from '@contracts/chart-requests'
import { defineComponent } from 'vue'
import type { PageQuery } from '@/host/pages'
import { ComputeError } from '@/services/api/compute-api'
import { computeChart, type ChartReader } from '@/services/charts/chart-compute'
import { failureText } from '@/services/charts/failure-text'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import { lateAnswers } from './late-answers'
import { privateState } from './private-state'

/** Said no by the server, in a sentence for the user: the same question gets the same answer. */
export const isRefusal = ({ business = false, statusCode = 0 }: Partial<ComputeError>): boolean =>
  business && [400, 403, 404, 422].includes(statusCode)

/** For a page to throw whose address lacks something: only the way back helps. */
export const incompleteAddress = (message: string): ComputeError =>
  new ComputeError(message, { business: true, statusCode: 400 })

/**
 * For a result page that asks the server for one thing when it loads, in a way of its own. The page shows `result`, or
 * through the block `RemoteResult` that it waits or why there is none.
 */
export function remoteResult<Answer, Page = unknown>(ask: (page: Page, query: PageQuery) => Promise<Answer>) {
  const openedOf = privateState(() => ({ session: captureSession(), query: {} as PageQuery }))
  return defineComponent({
    mixins: [lateAnswers],
    data: () => ({
      result: null as Answer | null,
      resultLoading: false,
      resultError: '',
      /** Asking again won't help. */
      isResultRefused: false,
    }),
    onLoad(query) {
      openedOf(this).query = { ...query }
      void this.fetchResult(query)
    },
    onShow() {
      const opened = openedOf(this)
      if (isSessionCurrent(opened.session)) return
      opened.session = captureSession()
      this.result = null
      void this.retryRemoteResult()
    },
    methods: {
      async fetchResult(query: PageQuery = {}): Promise<void> {
        const { session } = openedOf(this)
        const isNewest = this.expectAnswer('result')
        const isWanted = () => isNewest() && isSessionCurrent(session)
        Object.assign(this, { resultLoading: true, resultError: '', isResultRefused: false })
        try {
          const result = await ask(this as Page, query)
          if (isWanted()) Object.assign(this, { result })
        } catch (error) {
          if (!isWanted()) return
          this.resultError = failureText(error, '结果加载失败，请重试')
          this.isResultRefused = isRefusal(error as ComputeError)
        } finally {
          if (isWanted()) this.resultLoading = false
        }
      },
      /** Another question was typed: `rest` is the result without what speaks of the former one. */
      async askAnew(rest: Answer): Promise<void> {
        Object.assign(this, { result: rest, resultLoading: true, resultError: '' })
        if (await this.typingPauses('result')) await this.retryRemoteResult()
      },
      retryRemoteResult(): Promise<void> {
        return this.fetchResult(openedOf(this).query)
      },
    },
  })
}

/** The same for a compute type. `paramsFromQuery` has the page as `this`; what it throws is told to the user. */
export const makeRemoteResultMixin = <Answer, Page = unknown, Type extends ChartType = ChartType>(
  type: Type,
  paramsFromQuery: (this: Page, query: PageQuery) => ChartRequests[Type],
  read: ChartReader<Answer>,
) =>
  remoteResult<Answer, Page>((page, query) =>
    computeChart(type, paramsFromQuery.call(page, query), {
      silent: true,
      noCache: true,
      unreadable: '结果数据不完整，请重试',
      read,
    }),
  )
