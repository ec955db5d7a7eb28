import {
  readAgentSupportUnread,
  readSupportUnread,
  type AgentSupportUnread,
} from '@contracts/account/support'
import { asRecord, flag } from '@contracts/read'
import { reactive } from 'vue'
import { events } from '@/host/events'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { apiClient } from '@/services/api/cloud-adapter'
import { customerServiceSettings } from './public-config'
import {
  captureSession,
  isSessionCurrent,
  storedUserId,
  type SessionToken,
} from '@/utils/storage/safe-storage'
import { registerSessionHooks } from '@/utils/account/session-hooks'
import { reportBug } from '@/utils/app/crash-reporter'

/**
 * What waits in the customer service: replies for a user, conversations for somebody who answers there. While the app
 * is in the foreground it asks every few seconds, and says so when there is something new.
 */

const pollMs = 8000

const nothing = { agent: false, unread: 0, conversations: 0, latestId: 0 }

/** What the last poll found. */
export const supportUnreadState = reactive({ ...nothing })

/** Whose state it is. */
let owner: SessionToken | null = null
/** The newest message that the user was told of, or that came while he was reading anyway. */
let announcedId = 0
let timer: ReturnType<typeof setInterval> | undefined
let isPolling = false
let isTelling = false

/** 0 when nobody is signed in. */
export const getCachedUserId = (): number => Number(storedUserId()) || 0

export const isSupportImEnabled = (): boolean =>
  customerServiceSettings.enabled && customerServiceSettings.imEnabled

export const isSupportAgent = (): boolean =>
  getCachedUserId() > 0 &&
  (customerServiceSettings.agentIds.includes(getCachedUserId()) ||
    (supportUnreadState.agent && isSessionCurrent(owner)))

const routeFor = (isAgent: boolean) => (isAgent ? '/pages/support/inbox' : '/pages/support/chat')

export const getSupportRoute = (): string => routeFor(isSupportAgent())

const ask = async (path: string) => (await apiClient.callServerAPI(path, {}, 'GET')).result

/** 0 when there is no answer. Nothing calls it yet. */
export async function fetchUserSupportUnread(): Promise<number> {
  if (!getCachedUserId()) return 0
  const { success, data } = await ask('/support/unread')
  return readSupportUnread(success ? data : {}).unread
}

/** Zeros for everybody who doesn't answer users. Nothing calls it yet. */
export async function fetchAgentSupportUnread(): Promise<AgentSupportUnread> {
  const result = isSupportAgent() ? await ask('/support/agent/unread') : undefined
  return readAgentSupportUnread(result?.success ? result.data : {})
}

export function startSupportUnreadPoller(): void {
  if (timer) return
  timer = setInterval(pollSupportUnread, pollMs)
  void pollSupportUnread()
}

export function stopSupportUnreadPoller(): void {
  clearInterval(timer)
  timer = undefined
}

function beginFor(session: SessionToken | null): void {
  owner = session
  announcedId = 0
  Object.assign(supportUnreadState, nothing)
}

/** Never rejects. A poll that fails leaves everything as it was. */
export async function pollSupportUnread(): Promise<void> {
  if (!getCachedUserId()) return beginFor(null)
  if (isPolling || !isSupportImEnabled()) return
  const session = captureSession()
  if (!isSessionCurrent(owner)) beginFor(session)
  isPolling = true
  try {
    await poll(session)
  } catch (error) {
    // The next one may understand its answer.
    reportBug(error)
  } finally {
    isPolling = false
  }
}

async function poll(session: SessionToken): Promise<void> {
  const me = await ask('/support/agent/me')
  if (!isSessionCurrent(session)) return
  const agent = me.success && flag(asRecord(me.data), 'isAgent', false)
  const { success, data } = await ask(agent ? '/support/agent/unread' : '/support/unread')
  if (!success || !isSessionCurrent(session)) return
  const { conversations, messages, latestId } = readAgentSupportUnread(data)
  const unread = agent ? messages : readSupportUnread(data).unread
  Object.assign(supportUnreadState, { agent, unread, conversations, latestId })
  events.emit('support-unread-change', { ...supportUnreadState })
  const isReading = pages.top()?.route.startsWith('pages/support/')
  if (unread > 0 && latestId > announcedId && !isReading) void tellOfNews(session)
  announcedId = Math.max(announcedId, latestId)
}

/** One word at a time: whoever leaves it open finds the later messages behind it as well. */
async function tellOfNews(session: SessionToken): Promise<void> {
  if (isTelling) return
  isTelling = true
  const { agent, unread, conversations } = supportUnreadState
  const { confirm } = await feedback.modal({
    // Also lines about money, which nobody had asked for.
    title: agent ? '收到用户新消息' : '客服发来消息',
    content: agent ? `${conversations} 个会话有未读消息` : `你有 ${unread} 条未读消息`,
    confirmText: '查看消息',
    cancelText: '稍后查看',
  })
  isTelling = false
  if (confirm && isSessionCurrent(session)) pages.open(routeFor(agent))
}

registerSessionHooks({ startSupportUnreadPoller, stopSupportUnreadPoller })
