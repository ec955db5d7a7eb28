import type { Context } from 'hono'
import type { Database } from 'better-sqlite3'
import type { MemberStats, MergeSummary, RecordIdMapping } from '../../contracts/account/account.ts'
import type { OutsideServices } from './outside.ts'
import type { Tokens } from './tokens.ts'

/** The person behind a request. */
export interface Viewer {
  id: number
  isAgent: boolean
  isAdmin: boolean
  /** When this login proved the user's phone by a code, in ms. */
  phoneProvedAt: number | null
}

/**
 * What a handler gets: the checked outside of a request. `Names` are those that its path has to name, `Fields` what pages
 * send: nothing has looked at their values yet.
 */
export interface Call<Names extends string = never, Fields = Record<string, unknown>> {
  /** The JSON body, {} when there is none. Unknown members are to be ignored: the app sends stray ones. */
  body: { [Name in keyof Fields]?: unknown }
  /** The body as it was sent, for what isn't JSON. */
  sent: Uint8Array<ArrayBuffer>
  query: Record<string, string>
  /** Path parameters, decoded. */
  params: Record<Names, string>
  /** Null for a guest, and for an expired token on compute paths and public routes. */
  viewer: Viewer | null
  /** The viewer; throws the 401 refusal for a guest. */
  user(): Viewer
  db: Database
  tokens: Tokens
  outside: OutsideServices
  /** The server's clock in ms. */
  now(): number
  /** Where the client is, for limits. Families and whole companies share one. */
  address: string
  /** The account, or a guest's address: whose work this is. */
  client: string
  /** Long work awaits this every few milliseconds, so that others are served in between. */
  pause(): Promise<void>
  header(name: string): string
  /** For whoever runs the server. Never names, phones or what somebody asked. */
  log(line: string): void
  /** For files and other answers that aren't JSON. */
  raw: Context
}

/** An answer that says no, with a sentence for the user. Nothing is logged as a failure. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly status = 400,
    readonly code = status,
    readonly data: unknown = undefined,
  ) {
    super(message)
    this.name = 'Refusal'
  }
}

/** Refuses a bad field of the input by its name. */
export const badField = (name: string, why = '不正确') => new Refusal(`${name}${why}`)

/** For a method whose rule nobody here knows: better none than an invented chart. */
export const notOpenYet = (method: string) => new Refusal(`${method}算法完善中，暂未开放`)

/** A body that goes out as it stands, without the usual envelope. */
export class PlainAnswer {
  constructor(
    readonly body: unknown,
    readonly status = 200,
  ) {}
}

type Answer = unknown

export type Handler<Names extends string = string> = (call: Call<Names>) => Answer | Promise<Answer>

/** "id" and "token" of "/share/:id/token/:token". */
type NamesIn<Path extends string> = Path extends `${string}:${infer Name}/${infer Rest}`
  ? Name | NamesIn<Rest>
  : Path extends `${string}:${infer Name}`
    ? Name
    : never

export interface Route {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  /** Below /api, with parameters as in "/share/:id/token". */
  path: string
  handle: Handler
  /** Bytes that the body may have, 256 KB when absent. */
  bodyLimit?: number
  /** Reads a form with a large file itself, piece by piece, and limits it. */
  isStreamed?: boolean
  /** The same for everybody: an expired login is no reason to refuse, since the app asks without renewing it. */
  isPublic?: boolean
  /** Does the same as `handle` where there is only the question. */
  compute?: Chart
}

/** What a chart is computed from. There is nothing else to go by: it has a thread of its own, without the database. */
export type Question = Pick<Call, 'body' | 'query' | 'now'>

export type Chart = (question: Question) => Answer | Promise<Answer>

const route =
  (method: Route['method']) =>
  <Path extends string>(path: Path, handle: Handler<NamesIn<Path>>, more: Partial<Route> = {}): Route => ({
    method,
    path,
    handle,
    ...more,
  })

/** A file of server/rest exports its area's routes as `routes`. Answers leave as {code: 0, msg: "", data}. */
export const get = route('GET')
export const post = route('POST')
export const put = route('PUT')
export const patch = route('PATCH')
export const del = route('DELETE')

/** A route that only computes, for anybody. It runs like the types of server/compute. */
export const chart = (method: 'GET' | 'POST', path: string, compute: Chart): Route => ({
  method,
  path,
  compute,
  handle: compute,
  isPublic: true,
})

/**
 * A file server/compute/<type>.ts exports `compute`. What it returns leaves as {success: true, data}; a Refusal,
 * or an unreadable field, as {success: false, msg} with a 4xx status.
 */
export type Compute = (input: Record<string, unknown>, call: Pick<Call, 'now'>) => Answer | Promise<Answer>

/** For a type with several actions, each under its name: which one the input wants. */
export function actionIn<Actions extends object>(
  { action }: Record<string, unknown>,
  actions: Actions,
  label = '占法',
): keyof Actions {
  if (typeof action !== 'string' || !Object.hasOwn(actions, action)) throw badField(label)
  return action as keyof Actions
}

export type AccountCounts = MergeSummary & MemberStats

/**
 * What areas do for the accounts. A file of server/rest may also export these; each is called with all the areas
 * that have it, the first two inside one transaction.
 */
export interface AccountHooks {
  /**
   * Moves every row of one account to another. Areas with history records, cases or notes answer where each of them
   * is now, also where its id stayed, and the history ids that only a case still names: devices stop synchronising
   * at the first one they can't find.
   */
  onAccountMerge?: (db: Database, fromUserId: number, toUserId: number) => RecordIdMapping[] | void
  /** Deletes what the account leaves behind. Rows that refer to the user with ON DELETE CASCADE go by themselves. */
  onAccountErase?: (db: Database, userId: number) => void
  /** How much of its own things the area keeps for somebody: the lengths of the lists that he can open. */
  countForAccount?: (db: Database, userId: number) => Partial<AccountCounts>
}
