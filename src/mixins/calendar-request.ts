import { defineComponent, type ComponentInternalInstance } from 'vue'
import { feedback } from '@/host/feedback'
import { networkState } from '@/services/api/network-guard'
import { askWithRetry } from '@/services/charts/chart-compute'
import { failureText } from '@/services/charts/failure-text'
import { privateState } from './private-state'

/**
 * Calendar data arrive late, out of order, or when the page has gone. This mixin shows that a page is waiting, offers
 * a retry after a failure, tries again by itself when the connection is back, and drops the answers that nobody wants
 * any more:
 *
 *   methods: {
 *     onNextDay() {
 *       this.day = dayAfter(this.day)
 *       void this.calendarTask('day', async (wait) => {
 *         this.almanac = await wait(requestCalendarAction('day', this.day, { showReligious: false }))
 *       })
 *     },
 *   }
 *
 * A newer task with the same key ends the older one at its next `wait`. `CalendarStatus` draws the line above the page.
 */

/** A page or component with the mixin. */
export interface CalendarPage {
  $: ComponentInternalInstance
  calendarLoading: boolean
  calendarError: string
}

export interface CalendarTicket {
  key: string
  version: number
}

/** Also names the page's flag that says whether the picker is open. */
export interface PickerTicket extends CalendarTicket {
  visibility: string
}

/** Waits for an answer, and ends the task there when a newer one has begun or the page has gone. */
export type CalendarWait = <Answer>(answer: Promise<Answer>) => Promise<Answer>

class CalendarSuperseded extends Error {}

/** What a page's tasks know of each other. */
interface CalendarWork {
  lastTask: number
  active: number
  retry: (() => Promise<unknown>) | null
  versions: Map<string, number>
  pickers: Map<string, PickerTicket>
  disposed: boolean
}

const workOf = privateState<CalendarWork>(() => ({
  lastTask: 0,
  active: 0,
  retry: null,
  versions: new Map(),
  pickers: new Map(),
  disposed: false,
}))

/**
 * Runs a task and shows how it goes. Never rejects: null when the task failed or was superseded. Only the newest
 * task of a page may show its failure. A silent one doesn't count as loading.
 */
export async function runCalendarTask<Result>(
  page: CalendarPage,
  task: () => Result | Promise<Result>,
  { silent = false } = {},
): Promise<Result | null> {
  const work = workOf(page)
  const number = ++work.lastTask
  const count = (change: number) => {
    if (silent) return
    work.active += change
    page.calendarLoading = work.active > 0
  }
  count(1)
  page.calendarError = ''
  try {
    return await task()
  } catch (error) {
    if (error instanceof CalendarSuperseded || work.disposed || number !== work.lastTask) return null
    page.calendarError = failureText(error, '日期资料暂时无法加载，请联网后重试')
    work.retry = () => runCalendarTask(page, task)
    feedback.hideLoading()
    return null
  } finally {
    count(-1)
  }
}

/** Every ticket handed out before for the same key is superseded. */
export function beginCalendarRequest(page: Pick<CalendarPage, '$'>, key: string): CalendarTicket {
  const { versions } = workOf(page)
  const version = (versions.get(key) ?? 0) + 1
  versions.set(key, version)
  return { key, version }
}

/** Gives the answer while the ticket is the newest of its key; after that even a failure is of no interest. */
export async function awaitCalendarRequest<Answer>(
  page: Pick<CalendarPage, '$'>,
  ticket: CalendarTicket,
  answer: Promise<Answer>,
): Promise<Answer> {
  const work = workOf(page)
  const isWanted = () => !work.disposed && work.versions.get(ticket.key) === ticket.version
  try {
    const value = await answer
    if (isWanted()) return value
  } catch (error) {
    if (isWanted()) throw error
  }
  throw new CalendarSuperseded('Calendar request superseded')
}

function tellFailure(error: unknown): null {
  const words = failureText(error)
  if (words) feedback.toast(words)
  return null
}

const pickerVisibility = (pickerId: string) =>
  pickerId === 'mp' ? 'showMingpanDatePicker' : 'showHecanDatePicker'

export const calendarRequestMixin = defineComponent({
  data: () => ({ calendarLoading: false, calendarError: '' }),
  created() {
    this.$watch(
      () => networkState.online,
      (online) => online && this.calendarError && this.retryCalendar(),
    )
  },
  onUnload() {
    workOf(this).disposed = true
  },
  beforeUnmount() {
    workOf(this).disposed = true
  },
  methods: {
    /** Runs a task whose waits end when a newer one with the same key begins. */
    calendarTask<Result>(
      key: string,
      task: (wait: CalendarWait) => Promise<Result>,
      options?: { silent?: boolean },
    ): Promise<Result | null> {
      return runCalendarTask(
        this,
        () => {
          const ticket = beginCalendarRequest(this, key)
          return task((answer) => awaitCalendarRequest(this, ticket, answer))
        },
        options,
      )
    },
    /**
     * For a tap that leads to a chart. It never begins again by itself: by then somebody may be reading another page, and
     * the chart would open over it. A failure asks whether to try again.
     */
    castTask<Result>(task: (wait: CalendarWait) => Promise<Result>): Promise<Result | null> {
      const run = async () => {
        const ticket = beginCalendarRequest(this, 'cast')
        try {
          return await task((answer) => awaitCalendarRequest(this, ticket, answer))
        } catch (error) {
          if (error instanceof CalendarSuperseded) return null
          throw error
        }
      }
      return runCalendarTask(this, () => askWithRetry(run).catch(tellFailure))
    },
    retryCalendar(): void {
      void workOf(this).retry?.()
    },
    /** For a picker that opens: work left over from its last opening is dropped. */
    invalidateCalendarPicker(pickerId: string): CalendarTicket {
      return beginCalendarRequest(this, `picker:${pickerId}`)
    },
    calendarPickerBusy(pickerId: string): boolean {
      return workOf(this).pickers.has(pickerId)
    },
    async calendarPickerTask<Result>(
      pickerId: string,
      task: (ticket: PickerTicket) => Promise<Result>,
    ): Promise<Result | null> {
      const { pickers } = workOf(this)
      const ticket = {
        ...this.invalidateCalendarPicker(pickerId),
        visibility: pickerVisibility(pickerId),
      }
      pickers.set(pickerId, ticket)
      const result = await runCalendarTask(this, () => task(ticket))
      if (pickers.get(pickerId) === ticket) pickers.delete(pickerId)
      return result
    },
    async calendarPickerWait<Answer>(ticket: PickerTicket, answer: Promise<Answer>): Promise<Answer> {
      const value = await awaitCalendarRequest(this, ticket, answer)
      if (Reflect.get(this, ticket.visibility) === false)
        throw new CalendarSuperseded('Calendar picker closed')
      return value
    },
  },
})
