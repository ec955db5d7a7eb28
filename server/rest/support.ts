import type { Database } from 'better-sqlite3'
import type {
  AgentSupportUnread,
  SupportConversation,
  SupportConversations,
  SupportMessage,
  SupportMessages,
  SupportSide,
  SupportStatus,
  SupportUnread,
} from '../../contracts/account/support.ts'
import { personOf } from '../accounts/users.ts'
import { answerOnce } from '../frame/answer-once.ts'
import { Refusal, badField, get, post, type Call } from '../frame/call.ts'
import { filledIn, wholeIn } from '../frame/fields.ts'
import { uploadedPath } from '../frame/uploads.ts'

interface Conversation {
  id: number
  user_id: number
  status: SupportStatus
}

interface MessageRow {
  id: number
  sender: SupportSide
  type: 'text' | 'image'
  content: string
  created_at: number
}

const messageOf = ({ id, sender, type, content, created_at }: MessageRow): SupportMessage => ({
  id,
  createdAt: new Date(created_at).toISOString(),
  senderType: sender,
  type,
  content,
})

function agent({ user }: Call) {
  const viewer = user()
  if (!viewer.isAgent) throw new Refusal('当前账号不是客服', 403)
  return viewer
}

const ownConversation = ({ db, user }: Call) =>
  db.prepare('SELECT * FROM support_conversations WHERE user_id = ?').get(user().id) as
    | Conversation
    | undefined

function namedConversation(call: Call<'id'>): Conversation {
  agent(call)
  const found = call.db
    .prepare('SELECT * FROM support_conversations WHERE id = ?')
    .get(Number(call.params.id)) as Conversation | undefined
  if (!found) throw new Refusal('会话不存在', 404)
  return found
}

/**
 * One stretch of the conversation, oldest first: the newest lines, the newest before a line, or the oldest after
 * one. The newest after it would leave a gap when more are waiting than fit into an answer.
 */
function messagesIn({ db, query }: Call, conversationId: number): MessageRow[] {
  const limit = wholeIn(query, 'limit', '条数', 1, 100) ?? 50
  const idIn = (name: string) => wholeIn(query, name, '消息编号', 0, Number.MAX_SAFE_INTEGER)
  const after = idIn('afterId') ?? undefined
  const rows = (where: string, id: number) =>
    db
      .prepare(`SELECT * FROM support_messages WHERE conversation_id = ? AND id ${where} LIMIT ?`)
      .all(conversationId, id, limit) as MessageRow[]
  if (after !== undefined) return rows('> ? ORDER BY id', after)
  return rows('< ? ORDER BY id DESC', idIn('beforeId') || Number.MAX_SAFE_INTEGER).reverse()
}

/** Whoever gets to see lines has read everything up to the last of them. */
function readMessages(call: Call, conversation: Conversation, reader: SupportSide): SupportMessages {
  const { db } = call
  const { id, status } = conversation
  const list = messagesIn(call, id)
  if (list.length)
    db.prepare(
      `UPDATE support_messages SET is_read = 1
       WHERE conversation_id = ? AND sender = ? AND id <= ? AND is_read = 0`,
    ).run(id, reader === 'agent' ? 'user' : 'agent', list.at(-1)!.id)
  const older = db.prepare('SELECT 1 FROM support_messages WHERE conversation_id = ? AND id < ? LIMIT 1')
  return {
    conversationId: id,
    status,
    ...(reader === 'agent' && { user: personOf(db, conversation.user_id) }),
    list: list.map(messageOf),
    hasMore: list[0] !== undefined && older.get(id, list[0].id) !== undefined,
  }
}

function addMessage(call: Call, conversationId: number, sender: SupportSide): SupportMessage {
  const { db, body, now } = call
  const { type } = body
  if (type !== 'text' && type !== 'image') throw badField('消息类型')
  const text = filledIn(body, 'content', '消息内容', 2000)
  const content = type === 'text' ? text : uploadedPath(db, text, call.user().id)
  if (!content) throw new Refusal('图片不存在，请重新上传')
  const row: Omit<MessageRow, 'id'> & { conversation_id: number } = {
    conversation_id: conversationId,
    sender,
    type,
    content,
    created_at: now(),
  }
  const { lastInsertRowid } = db
    .prepare(
      `INSERT INTO support_messages (conversation_id, sender, type, content, created_at)
       VALUES (@conversation_id, @sender, @type, @content, @created_at)`,
    )
    .run(row)
  return messageOf({ ...row, id: Number(lastInsertRowid) })
}

function getOwnMessages(call: Call): SupportMessages {
  const conversation = ownConversation(call)
  return conversation
    ? readMessages(call, conversation, 'user')
    : { status: 'open', list: [], hasMore: false }
}

/** The first line begins the conversation, and each one opens it again. */
const addOwnMessage = (call: Call): SupportMessage =>
  call.db.transaction(() => {
    const id = call.db
      .prepare(
        `INSERT INTO support_conversations (user_id) VALUES (?)
         ON CONFLICT (user_id) DO UPDATE SET status = 'open' RETURNING id`,
      )
      .pluck()
      .get(call.user().id) as number
    return addMessage(call, id, 'user')
  })()

const unreadOfUsers = `(SELECT count(*) FROM support_messages
  WHERE conversation_id = support_conversations.id AND sender = 'user' AND is_read = 0)`

function getConversations(call: Call): SupportConversations {
  agent(call)
  const { db, query } = call
  const status = query.status === 'closed' ? 'closed' : 'open'
  const page = wholeIn(query, 'page', '页码', 1, 1_000_000) ?? 1
  const pageSize = wholeIn(query, 'pageSize', '每页条数', 1, 100) ?? 30
  const rows = db
    .prepare(
      `SELECT support_conversations.id, user_id, status, ${unreadOfUsers} AS unread,
         sender, type, content, created_at
       FROM support_conversations JOIN support_messages ON support_messages.id =
         (SELECT max(id) FROM support_messages WHERE conversation_id = support_conversations.id)
       WHERE status = ? ORDER BY unread > 0 DESC, support_messages.id DESC LIMIT ? OFFSET ?`,
    )
    .all(status, pageSize, (page - 1) * pageSize) as (Conversation & MessageRow & { unread: number })[]
  return {
    list: rows.map((row): SupportConversation => ({
      id: row.id,
      status: row.status,
      user: personOf(db, row.user_id),
      lastMessageAt: new Date(row.created_at).toISOString(),
      lastSender: row.sender,
      lastMessagePreview: row.type === 'image' ? '[图片]' : [...row.content].slice(0, 50).join(''),
      agentUnread: row.unread,
    })),
    total: db
      .prepare('SELECT count(*) FROM support_conversations WHERE status = ?')
      .pluck()
      .get(status) as number,
  }
}

function closeConversation(call: Call<'id'>): null {
  const { id } = namedConversation(call)
  const { changes } = call.db
    .prepare(`UPDATE support_conversations SET status = 'closed' WHERE id = ? AND ${unreadOfUsers} = 0`)
    .run(id)
  if (!changes) throw new Refusal('用户有新消息未读，请先查看')
  return null
}

/** The newest line is one of the other side: a colleague's reply is no news. */
function getOwnUnread({ db, user }: Call): SupportUnread {
  return db
    .prepare(
      `SELECT count(*) FILTER (WHERE is_read = 0) AS unread, coalesce(max(support_messages.id), 0) AS latestId
       FROM support_messages JOIN support_conversations ON support_conversations.id = conversation_id
       WHERE user_id = ? AND sender = 'agent'`,
    )
    .get(user().id) as SupportUnread
}

function getAgentUnread(call: Call): AgentSupportUnread {
  agent(call)
  return call.db
    .prepare(
      `SELECT count(DISTINCT conversation_id) AS conversations, count(*) AS messages,
         (SELECT coalesce(max(id), 0) FROM support_messages WHERE sender = 'user') AS latestId
       FROM support_messages WHERE sender = 'user' AND is_read = 0`,
    )
    .get() as AgentSupportUnread
}

export function onAccountMerge(db: Database, fromUserId: number, toUserId: number): void {
  const [from, to] = [fromUserId, toUserId].map(
    (id) =>
      db.prepare('SELECT * FROM support_conversations WHERE user_id = ?').get(id) as Conversation | undefined,
  )
  if (!from) return
  if (!to) {
    db.prepare('UPDATE support_conversations SET user_id = ? WHERE id = ?').run(toUserId, from.id)
    return
  }
  db.prepare('UPDATE support_messages SET conversation_id = ? WHERE conversation_id = ?').run(to.id, from.id)
  if (from.status === 'open')
    db.prepare("UPDATE support_conversations SET status = 'open' WHERE id = ?").run(to.id)
  db.prepare('DELETE FROM support_conversations WHERE id = ?').run(from.id)
}

/** What an agent has sent belongs to whoever asked. */
export const onAccountErase = (db: Database, userId: number): void => {
  db.prepare(
    `UPDATE uploads SET user_id = NULL WHERE user_id = ? AND '/api/uploads/' || name IN
     (SELECT content FROM support_messages WHERE sender = 'agent' AND type = 'image')`,
  ).run(userId)
}

const ofConversation = '/support/agent/conversations/:id'

export const routes = [
  get('/support/messages', getOwnMessages),
  post('/support/messages', (call) => answerOnce(call, () => addOwnMessage(call))),
  get('/support/unread', getOwnUnread),
  get('/support/agent/me', ({ user }) => ({ isAgent: user().isAgent })),
  get('/support/agent/unread', getAgentUnread),
  get('/support/agent/conversations', getConversations),
  get(`${ofConversation}/messages`, (call) => readMessages(call, namedConversation(call), 'agent')),
  post(`${ofConversation}/messages`, (call) => {
    const { id } = namedConversation(call)
    return answerOnce(call, () => addMessage(call, id, 'agent'))
  }),
  post(`${ofConversation}/close`, closeConversation),
]
