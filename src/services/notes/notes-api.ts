import { currentNotesAccount } from '@/utils/notes/notes-store'
import { callServerAPI, type HttpMethod } from '@/services/api/rest-client'

/** Calls below "/notes". They belong to an account and end with its session. */

const timeoutMs = 60_000

let epoch = 0

/** Whatever still runs for the notes gives up. */
export function endNotesSession(): void {
  epoch += 1
}

export interface NotesSession {
  account: string
  isCurrent(): boolean
}

/** Who is signed in now. Ask it after each wait. */
export function captureNotesSession(): NotesSession {
  const [account, begun] = [currentNotesAccount(), epoch]
  return { account, isCurrent: () => epoch === begun && currentNotesAccount() === account }
}

/** What the server refused, with its reason for the user. */
export class NotesRefusal extends Error {
  constructor(
    message: string,
    readonly code: number,
    readonly data: unknown,
  ) {
    super(message)
    this.name = 'NotesRefusal'
  }
}

/** Answers the data. Rejects with a sentence for the user; what the server refused, with a `NotesRefusal`. */
export async function callNotesApi(
  path: string,
  body: object = {},
  method: HttpMethod = 'GET',
  account = currentNotesAccount(),
): Promise<unknown> {
  const session = captureNotesSession()
  if (account === 'guest' || account !== session.account) throw new Error('请先登录')
  const { result } = await callServerAPI(`/notes${path}`, body, method, {
    timeout: timeoutMs,
    expectedUserId: account,
    isCurrentSession: session.isCurrent,
  })
  if (!session.isCurrent()) throw new Error('账号已切换，请重新打开')
  if (result.code !== 0) throw new NotesRefusal(result.msg || '备忘请求失败', result.code, result.data)
  return result.data
}
