import {
  calendarRevision,
  calendarVersion,
  methodReaders,
  readCalendarAnswer,
  type BatchTask,
  type CalendarAction,
  type CalendarAnswers,
  type CalendarMethods,
  type CalendarRequests,
  type CalendarSource,
  type CastTime,
  type InputFields,
  type LunarMonth,
  type MinuteDate,
  type MomentInfo,
  type Pillars,
} from '@contracts/calendar'
import { isRecord } from '@contracts/read'
import { addMinutes } from '@/utils/dates/dates'
import { deviceTimeZone } from '@/utils/dates/device-clock'
import { copyJson } from '@/utils/json'
import type { CalendarYear } from '@/utils/dates/lunar-wheels'
import { captureSession, isSessionCurrent, safeGet, safeSet } from '@/utils/storage/safe-storage'
import { computeBaseUrl } from '@/services/api/api-base'
import { ComputeError, computeApi } from '@/services/api/compute-api'
import { isBug } from '@/utils/app/crash-reporter'

/**
 * Lunar dates, pillars, solar terms and the almanac, all of which the server computes. Answers are the same for
 * everybody and never change, so they are kept, also over a restart; equal requests under way share one call.
 */

const timeoutMs = 12_000
const maxAnswers = 128
/** Characters of all kept answers. The stored copy has a few more, below its own cap. */
const maxCacheSize = 480 * 1024
const storedKey = 'calendar-results-v2'
const storedMaxSize = 500 * 1024
const writeDelayMs = 1000
/** What changed last in answers that devices keep: another name here, and they ask anew. */
const keptRules = 'gods-and-terms-of-2027'
const maxBatchTasks = 64

export type CalendarRequest<Action extends CalendarAction> = { action: Action } & CalendarRequests[Action]

/** Rejects with a `ComputeError`. The answer is the caller's own. */
export async function requestCalendar<Action extends CalendarAction>(
  request: CalendarRequest<Action>,
): Promise<CalendarAnswers[Action]> {
  loadStoredAnswers()
  const sent = { ...request, timeZone: deviceTimeZone() }
  // Wherever the device is: days and moments are named as Beijing's clocks show them.
  const key = JSON.stringify([calendarRevision, keptRules, computeBaseUrl(), request])
  const known = answers.get(key)
  if (known !== undefined)
    try {
      return readCalendarAnswer(request.action, copyJson(known), request)
    } catch {
      // An older version of the app wrote it.
      dropAnswer(key)
    }
  let asked = underWay.get(key) as Promise<CalendarAnswers[Action]> | undefined
  if (!asked) {
    asked = ask(request, sent).finally(() => underWay.delete(key))
    underWay.set(key, asked)
    if (!passing.has(request.action))
      asked.then(
        (answer) => keepAnswer(key, answer),
        () => {},
      )
  }
  return copyJson(
    await asked.catch((error: ComputeError) => {
      const earlier = error.business || isBug(error) ? undefined : answerOfEarlierHour(key)
      if (earlier === undefined) throw error
      return readCalendarAnswer(request.action, earlier, request)
    }),
  )
}

/** A month is asked for anew each hour, in case its days off were announced. Without a network the last answer will do. */
function answerOfEarlierHour(key: string): unknown {
  const [lasting, clock] = key.split(',"clock":')
  return clock && [...answers].findLast(([other]) => other.startsWith(`${lasting},"clock":`))?.[1]
}

const underWay = new Map<string, Promise<unknown>>()

/**
 * In the store these would drive out all others: the home page asks each minute and keeps its last answer itself, and
 * a judgement is as long as a hundred days. It also belongs to one person, while the store serves all accounts.
 */
const passing = new Set<CalendarAction>(['home', 'lunduanView'])

async function ask<Action extends CalendarAction>(
  request: CalendarRequest<Action>,
  sent: object,
): Promise<CalendarAnswers[Action]> {
  const body = { ...sent, version: calendarVersion, cacheRevision: calendarRevision }
  const send = () => computeApi.request('calendar', body, { timeout: timeoutMs })
  const session = captureSession()
  const answer = await send().catch((error) => {
    // The calendar belongs to nobody: what a login or logout interrupted is simply asked for again.
    if (isSessionCurrent(session)) throw error
    return send()
  })
  return readOrRefuse(() => readCalendarAnswer(request.action, answer, request))
}

function readOrRefuse<T>(read: () => T): T {
  try {
    return read()
  } catch (error) {
    if (isBug(error)) throw error
    throw new ComputeError('日期资料响应不完整，请重试', { detail: String(error) })
  }
}

type DatedAction = {
  [A in CalendarAction]: CalendarRequests[A] extends { date: unknown } ? A : never
}[CalendarAction]

/** The same for the actions that ask about a date. */
export function requestCalendarAction<Action extends DatedAction>(
  action: Action,
  date: CalendarRequests[Action]['date'],
  ...[more]: object extends Omit<CalendarRequests[Action], 'date'>
    ? [more?: Omit<CalendarRequests[Action], 'date'>]
    : [more: Omit<CalendarRequests[Action], 'date'>]
): Promise<CalendarAnswers[Action]> {
  return requestCalendar({ action, date, ...more } as unknown as CalendarRequest<Action>)
}

/** What stands at the head of a chart. Whatever follows the solar terms comes from standard time. */
export async function requestMomentInfo(
  { sunAhead, ...moment }: CastTime,
  { dateOnly = false } = {},
): Promise<MomentInfo> {
  const info = await requestCalendarAction('info', moment, { dateOnly })
  if (!sunAhead) return info
  const standard = addMinutes(moment, -sunAhead)
  const { sizhu, jieqiRangeDisplay, yuejiang } = await requestCalendarAction('info', standard)
  return {
    ...info,
    jieqiRangeDisplay,
    yuejiang,
    sizhu: { ...info.sizhu, year: sizhu.year, month: sizhu.month },
  }
}

/** What a sundial or a clock abroad showed decides the day and the hour. Year and month begin everywhere at once. */
export async function pillarsOfCast(time: CastTime): Promise<Pillars> {
  const pillarsAt = ({ year, month, day, hour, minute }: MinuteDate) =>
    calendarSource.getSizhu(year, month, day, hour, minute)
  const [pillars, ofTerms] = await Promise.all([
    pillarsAt(time),
    time.sunAhead ? pillarsAt(addMinutes(time, -time.sunAhead)) : null,
  ])
  return ofTerms ? { ...pillars, year: ofTerms.year, month: ofTerms.month } : pillars
}

export const fetchInputFields = (year: number, hour: number): Promise<InputFields> =>
  requestCalendar({ action: 'inputFields', year, hour })

export const getLunarYearMonths = (lunarYear: number): Promise<LunarMonth[]> =>
  requestCalendar({ action: 'lunarYear', lunarYear })

/** All that date pickers need to know of a lunar year. */
export async function fetchLunarYear(year: number): Promise<CalendarYear> {
  const [months, firstDay] = await Promise.all([
    getLunarYearMonths(year),
    findSolarByLunar(year, 1, 1, false),
  ])
  if (!firstDay) throw new ComputeError('日期资料响应不完整，请重试')
  return { year, firstDay, months }
}

export { daysOfMonth, lunarDayLabel } from '@/utils/dates/dates'

// ---- Single methods, sent together ----

interface QueuedCall {
  task: BatchTask
  done: (result: unknown) => void
  fail: (error: unknown) => void
}

let queue: QueuedCall[] = []

/** Calls made in one turn of the script leave as one request. */
function callCalendarMethod(task: BatchTask): Promise<unknown> {
  return new Promise((done, fail) => {
    if (!queue.length) queueMicrotask(flushQueue)
    queue.push({ task, done, fail })
  })
}

function flushQueue(): void {
  const calls = queue
  queue = []
  for (let start = 0; start < calls.length; start += maxBatchTasks)
    void sendBatch(calls.slice(start, start + maxBatchTasks))
}

async function sendBatch(calls: QueuedCall[]): Promise<void> {
  try {
    const { results } = await requestCalendar({ action: 'batch', tasks: calls.map(({ task }) => task) })
    calls.forEach(({ done }, place) => done(results[place]))
  } catch (error) {
    for (const { fail } of calls) fail(error)
  }
}

type Asked<Methods> = {
  [M in keyof Methods]: Methods[M] extends (...args: infer Args) => infer Result
    ? (...args: Args) => Promise<Result>
    : never
}

function methodsOf<Source extends CalendarSource>(source: Source): Asked<CalendarMethods[Source]> {
  const methods = Object.entries<(value: unknown) => unknown>(methodReaders[source]).map(([method, read]) => [
    method,
    async (...args: unknown[]) => {
      const result = await callCalendarMethod({ source, method, args })
      return readOrRefuse(() => read(result))
    },
  ])
  return Object.fromEntries(methods)
}

export const calendarSource = methodsOf('calendar')
export const cnlunarSource = methodsOf('cnlunar')
export const { pickerSolarToLunar, getLunarDays, findSolarByLunar, formatLunarConfirmText } =
  methodsOf('picker')

// ---- Kept answers, the oldest first ----

const answers = new Map<string, unknown>()
/** Length of the JSON text that the entries make as a list: two brackets, and a comma less than entries. */
const emptySize = 1
let cacheSize = emptySize
let storedAnswersLoaded = false
let writeTimer: ReturnType<typeof setTimeout> | undefined

const entrySize = (key: string, answer: unknown) => JSON.stringify([key, answer]).length + ','.length

function loadStoredAnswers(): void {
  if (storedAnswersLoaded) return
  storedAnswersLoaded = true
  const stored = safeGet<unknown>(storedKey)
  if (!isRecord(stored) || stored.version !== calendarVersion || !Array.isArray(stored.entries)) return
  for (const entry of stored.entries.slice(-maxAnswers))
    if (Array.isArray(entry) && typeof entry[0] === 'string' && entry[1] !== undefined)
      putAnswer(entry[0], entry[1])
}

function dropAnswer(key: string): void {
  if (!answers.has(key)) return
  cacheSize -= entrySize(key, answers.get(key))
  answers.delete(key)
}

function putAnswer(key: string, answer: unknown): boolean {
  const size = entrySize(key, answer)
  if (emptySize + size > maxCacheSize) return false
  dropAnswer(key)
  answers.set(key, answer)
  cacheSize += size
  for (const oldest of answers.keys()) {
    if (answers.size <= maxAnswers && cacheSize <= maxCacheSize) break
    dropAnswer(oldest)
  }
  return true
}

/** The whole cache is written at once, so turning a wheel must not write it for each answer. */
function keepAnswer(key: string, answer: unknown): void {
  if (!putAnswer(key, answer)) return
  writeTimer ??= setTimeout(() => {
    writeTimer = undefined
    safeSet(storedKey, { version: calendarVersion, entries: [...answers] }, { maxSize: storedMaxSize })
  }, writeDelayMs)
}
