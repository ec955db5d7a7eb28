import type { Database } from 'better-sqlite3'
import {
  watchHistoryLength,
  watchTextLength,
  type WatchMessage,
  type WatchPulseReply,
} from '../../contracts/app/watch.ts'
import { refuseForbiddenWords } from '../accounts/forbidden-words.ts'
import { personOf } from '../accounts/users.ts'
import { answerOnce } from '../frame/answer-once.ts'
import { readAppSetting } from '../frame/app-settings.ts'
import { Refusal, badField, post, type Call } from '../frame/call.ts'
import { filledIn, wholeIn } from '../frame/fields.ts'
import { countTry } from '../frame/tries.ts'

/** Three pulses of a page. Whoever has been silent for longer has lost the network, or his phone is off. */
const silenceMs = 12_000

/** When each viewer was last heard of, the longest silent first. */
const heardAt = new Map<string, number>()
/** The viewers in each room. */
const viewersIn = new Map<string, Set<string>>()

const roomIn = ({ body }: Call): string =>
  `${filledIn(body, 'tool', '工具', 20)}|${filledIn(body, 'sig', '盘面', 200)}`

/** One device in one room. */
function viewerIn({ body }: Call, room: string): string {
  const { viewerId } = body
  if (typeof viewerId !== 'string' || !/^[\w-]{8,40}$/.test(viewerId)) throw badField('访客编号')
  return `${viewerId}|${room}`
}

function removeViewer(viewer: string): void {
  const room = viewer.slice(viewer.indexOf('|') + 1)
  const viewers = viewersIn.get(room)
  heardAt.delete(viewer)
  viewers?.delete(viewer)
  if (!viewers?.size) viewersIn.delete(room)
}

/** Answers how many are in the room with him. */
function countViewer(viewer: string, room: string, now: number): number {
  for (const [other, at] of heardAt) {
    if (at > now - silenceMs) break
    removeViewer(other)
  }
  heardAt.delete(viewer)
  heardAt.set(viewer, now)
  const viewers = viewersIn.get(room) ?? new Set()
  viewersIn.set(room, viewers.add(viewer))
  return viewers.size
}

interface MessageRow {
  id: number
  user_id: number
  text: string
}

const messageOf = (db: Database, { id, user_id, text }: MessageRow, readerId?: number): WatchMessage => ({
  id: String(id),
  nick: personOf(db, user_id).nickName,
  text,
  mine: user_id === readerId,
})

/** Tells the server that somebody still looks, and him what is new. */
function pulse(call: Call): WatchPulseReply {
  const { db, body, viewer } = call
  const { enabled, sendEnabled } = readAppSetting(db, 'watchRoom')
  const room = roomIn(call)
  const device = viewerIn(call, room)
  const after = wholeIn(body, 'after', '位置', 0, Number.MAX_SAFE_INTEGER) ?? 0
  if (!enabled) return { enabled, sendEnabled, count: 0, cursor: after, messages: [] }
  const rows = db
    .prepare(
      `SELECT id, user_id, text FROM watch_messages WHERE room = ? AND id >= ? ORDER BY id DESC LIMIT ?`,
    )
    .all(room, after, watchHistoryLength) as MessageRow[]
  const newest = db.prepare('SELECT coalesce(max(id), 0) FROM watch_messages').pluck().get() as number
  return {
    enabled,
    sendEnabled,
    count: countViewer(device, room, call.now()),
    // The next line has this id or a higher one.
    cursor: newest + 1,
    messages: rows.reverse().map((row) => messageOf(db, row, viewer?.id)),
  }
}

function addMessage(call: Call): WatchMessage {
  const { db, body } = call
  const { id: userId } = call.user()
  const { enabled, sendEnabled } = readAppSetting(db, 'watchRoom')
  if (!enabled || !sendEnabled) throw new Refusal('弹幕暂未开放')
  const room = roomIn(call)
  const text = filledIn(body, 'text', '弹幕', watchTextLength).replace(/\s+/g, ' ')
  refuseForbiddenWords(db, '弹幕', text, 'text')
  const subject = `watch messages of ${userId}`
  countTry(call, [{ subject, most: 10, withinMinutes: 1 }], '发得太快了，请稍后再发')
  const { lastInsertRowid } = db
    .prepare('INSERT INTO watch_messages (room, user_id, text, created_at) VALUES (?, ?, ?, ?)')
    .run(room, userId, text, call.now())
  // Nobody gets to see older ones.
  db.prepare(
    `DELETE FROM watch_messages WHERE room = @room AND id <=
       (SELECT id FROM watch_messages WHERE room = @room ORDER BY id DESC LIMIT 1 OFFSET @kept)`,
  ).run({ room, kept: watchHistoryLength })
  return messageOf(db, { id: Number(lastInsertRowid), user_id: userId, text }, userId)
}

function leave(call: Call): null {
  removeViewer(viewerIn(call, roomIn(call)))
  return null
}

export function onAccountMerge(db: Database, fromUserId: number, toUserId: number): void {
  db.prepare('UPDATE watch_messages SET user_id = ? WHERE user_id = ?').run(toUserId, fromUserId)
}

export const routes = [
  post('/watch/pulse', pulse),
  post('/watch/danmaku', (call) => answerOnce(call, () => addMessage(call))),
  post('/watch/leave', leave),
]
