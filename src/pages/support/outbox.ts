import { readSupportMessage, type SupportMessage } from '@contracts/account/support'
import { effectScope, reactive, watch } from 'vue'
import { apiClient } from '@/services/api/cloud-adapter'
import { reportBug } from '@/utils/app/crash-reporter'
import { newFormKey } from '@/utils/random-text'
import { dropDraft, findDraft, keepDraft } from '@/utils/storage/form-drafts'
import { captureSession, isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'

/**
 * What somebody wrote and the server doesn't have yet. It outlives the page, and the words outlive the app too: who
 * leaves while the network is down finds them again.
 */

export interface UnsentLine {
  key: string
  type: SupportMessage['type']
  /** The text, or the picture's address once it is uploaded. */
  content: string
  /** The picked picture on the device. */
  path: string
  /** The newest stored line when this one was written. */
  afterId: number
  hasFailed: boolean
}

export interface Outbox {
  /** The conversation's messages on the server. */
  path: string
  session: SessionToken
  draft: string
  lines: UnsentLine[]
}

const outboxes = new Map<string, Outbox>()
/** Lines arrive in the order in which they were written. */
let lastDelivery: Promise<unknown> = Promise.resolve()

/** The signed-in user's own: nobody finds another one's words. */
export function openOutbox(path: string): Outbox {
  const session = captureSession()
  const key = JSON.stringify([session, path])
  const outbox = outboxes.get(key) ?? reactive<Outbox>({ path, session, ...findKept(path, session) })
  if (!outboxes.has(key)) effectScope(true).run(() => watch(outbox, keep, { deep: true }))
  outboxes.set(key, outbox)
  return outbox
}

type Kept = Pick<Outbox, 'draft' | 'lines'>

const draftName = (path: string) => `support:${path}`

function findKept(path: string, { account }: SessionToken): Kept {
  const { draft = '', lines = [] } = findDraft<Kept>(draftName(path), account)?.form ?? {}
  return { draft, lines: lines.map((line) => ({ ...line, hasFailed: true })) }
}

/** Without pictures: a picked one can't be read any more after a restart. */
function keep({ path, session, draft, lines }: Outbox): void {
  if (!isSessionCurrent(session)) return
  const texts = lines.filter(({ type }) => type === 'text')
  const { account } = session
  if (draft || texts.length) keepDraft(draftName(path), account, { start: '', form: { draft, lines: texts } })
  else dropDraft(draftName(path), account)
}

export function addLine(outbox: Outbox, line: Omit<UnsentLine, 'key' | 'hasFailed'>): UnsentLine {
  outbox.lines.push({ ...line, key: newFormKey(), hasFailed: false })
  return outbox.lines.at(-1)!
}

export function dropLine(outbox: Outbox, { key }: UnsentLine): void {
  outbox.lines = outbox.lines.filter((each) => each.key !== key)
}

/** Answers the stored line. Rejects with a sentence for the user, and the line stays as one that has failed. */
export async function deliverLine(outbox: Outbox, line: UnsentLine): Promise<SupportMessage> {
  line.hasFailed = false
  const delivery = lastDelivery.then(() => deliver(outbox, line))
  lastDelivery = delivery.catch(reportBug)
  try {
    const stored = await delivery
    dropLine(outbox, line)
    return stored
  } catch (error) {
    line.hasFailed = true
    throw error
  }
}

async function deliver({ path, session }: Outbox, line: UnsentLine): Promise<SupportMessage> {
  if (line.path && !line.content) {
    const sent = await apiClient.uploadPicture(line.path)
    if ('msg' in sent) throw new Error(sent.msg)
    line.content = sent.url
  }
  const { type, content, key: formKey } = line
  const { result } = await apiClient.callServerAPI(path, { type, content, formKey }, 'POST', {
    expectedUserId: session.account,
    isCurrentSession: () => isSessionCurrent(session),
  })
  if (!result.success) throw new Error(result.msg || '发送失败')
  return readSupportMessage(result.data)
}

/** A line can have arrived although its answer got lost. Then it comes back among the new ones. */
export function dropArrived(outbox: Outbox, own: readonly SupportMessage[]): void {
  for (const { id, type, content } of own) {
    const arrived = outbox.lines.find(
      (line) => line.type === type && line.content === content && line.afterId < id,
    )
    if (arrived) dropLine(outbox, arrived)
  }
}
