import { defineComponent } from 'vue'
import type { ChartOptions } from '@/services/charts/chart-compute'
import { failureText } from '@/services/charts/failure-text'
import { privateState } from '../private-state'

/**
 * Background work of a chart page, by name: layers, plates beside the chart, readings. A job's result counts only for
 * the state of the page that it was begun for, its key. A newer start under the same name replaces it; what the page's
 * hide interrupts begins again with its show, if the key is still the same.
 *
 *   void this.runGuishenJob('doKePan', async (isCurrent, options) => {
 *     const plate = await fetchQimenChart(moment, options)
 *     if (isCurrent()) this.kePanData = plate
 *   }, { key: () => this.guishenPageKey, clear: () => (this.kePanData = null) })
 */

/** Asks `isCurrent` after each wait, writes nothing when it says no, and throws when the work failed. */
export type GuishenJobRun = (isCurrent: () => boolean, options: ChartOptions) => Promise<unknown>

export interface GuishenJobOptions {
  /** What the result depends on, as a text. */
  key?: () => string
  /** Whether it is still wanted. */
  enabled?: () => boolean
  /** Takes the former result away as soon as the job starts. */
  clear?: () => void
  /** Asks the server even if the answer is known. */
  noCache?: boolean
  /** Has a status line of its own: the page's common one leaves it out. */
  ownStatus?: boolean
}

export interface GuishenJob {
  id: string
  key: string
  run: GuishenJobRun
  options: GuishenJobOptions
  promise: Promise<unknown>
  /** Why it failed, for the user; "" where nothing can be said. */
  failure?: string
}

const stateOf = privateState(() => ({
  running: new Map<string, GuishenJob>(),
  paused: [] as GuishenJob[],
  isHidden: false,
  isClosed: false,
}))

const keyNow = ({ options }: Pick<GuishenJob, 'options'>) => options.key?.() ?? ''

const isCommon = ({ options }: GuishenJob) => !options.ownStatus

export const qimenJobRunnerMixin = defineComponent({
  data: () => ({
    guishenPending: {} as Record<string, GuishenJob>,
    guishenFailures: {} as Record<string, GuishenJob>,
  }),
  computed: {
    guishenLoading(): boolean {
      return Object.values(this.guishenPending).some(isCommon)
    },
    guishenError(): boolean {
      return Object.values(this.guishenFailures).some(isCommon)
    },
  },
  onShow() {
    const state = stateOf(this)
    state.isHidden = false
    for (const job of state.paused.splice(0))
      if (job.key === keyNow(job)) void this.runGuishenJob(job.id, job.run, job.options)
  },
  onHide() {
    this.pauseGuishenJobs()
  },
  onUnload() {
    this.endGuishenJobs()
  },
  beforeUnmount() {
    this.endGuishenJobs()
  },
  methods: {
    /** Never rejects. An equal job that is running already is shared. */
    runGuishenJob(id: string, run: GuishenJobRun, options: GuishenJobOptions = {}): Promise<unknown> {
      const state = stateOf(this)
      const key = keyNow({ options })
      const running = state.running.get(id)
      if (running?.key === key && !options.noCache) return running.promise
      this.cancelGuishenJob(id)
      if (state.isHidden || state.isClosed) return Promise.resolve()

      const isCurrent = () =>
        state.running.get(id) === job && job.key === keyNow(job) && (options.enabled?.() ?? true)
      const work = async () => {
        // Whoever starts it may first finish what he is about.
        await Promise.resolve()
        try {
          if (isCurrent()) return await run(isCurrent, { silent: true, noCache: Boolean(options.noCache) })
        } catch (error) {
          const failure = failureText(error, '')
          if (isCurrent()) this.guishenFailures[id] = Object.assign(job, { failure })
        } finally {
          if (state.running.get(id) === job) {
            state.running.delete(id)
            delete this.guishenPending[id]
          }
        }
      }
      const job: GuishenJob = { id, key, run, options, promise: Promise.resolve() }
      state.running.set(id, job)
      this.guishenPending[id] = job
      options.clear?.()
      return (job.promise = work())
    },
    cancelGuishenJob(id: string): void {
      const state = stateOf(this)
      state.running.delete(id)
      state.paused = state.paused.filter((job) => job.id !== id)
      delete this.guishenPending[id]
      delete this.guishenFailures[id]
    },
    /** For work that needs the result of another job: settles with it, or at once when none runs. */
    whenGuishenJobEnds(id: string): Promise<unknown> {
      return stateOf(this).running.get(id)?.promise ?? Promise.resolve()
    },
    pauseGuishenJobs(): void {
      const state = stateOf(this)
      state.isHidden = true
      state.paused = [...state.running.values()]
      state.running.clear()
      this.guishenPending = {}
    },
    endGuishenJobs(): void {
      stateOf(this).isClosed = true
      this.pauseGuishenJobs()
    },
    /** Runs again what failed: the jobs of these names, or all that share the common status line. */
    async retryGuishen(...ids: string[]): Promise<void> {
      const failed = Object.values(this.guishenFailures).filter((job) =>
        ids.length ? ids.includes(job.id) : isCommon(job),
      )
      await Promise.all(
        failed.map((job) => {
          if (job.key === keyNow(job))
            return this.runGuishenJob(job.id, job.run, { ...job.options, noCache: true })
          return this.cancelGuishenJob(job.id)
        }),
      )
    },
  },
})
