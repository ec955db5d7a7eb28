import { text } from '../../contracts/read.ts'
import type { Database } from 'better-sqlite3'
import { stopPushes } from '../accounts/push-devices.ts'
import { badField, post, type Call } from '../frame/call.ts'
import { countTry } from '../frame/tries.ts'

/** What the app tells about itself: where to push to, and which of its features are used. */

function shortText(body: Call['body'], name: string): string {
  const value = text(body, name).trim()
  if (!value || value.length > 200) throw badField(name)
  return value
}

function registerPush(call: Call) {
  const { body, viewer, db, client, header, now } = call
  const [cid, platform] = [shortText(body, 'cid'), shortText(body, 'platform')]
  // Each start of the app comes here, and a whole company may share an address: only new phones count.
  if (!db.prepare('SELECT 1 FROM push_devices WHERE cid = ?').get(cid))
    countTry(
      call,
      [{ subject: `new push devices of ${client}`, most: 100, withinMinutes: 60 }],
      '登记过于频繁，请稍后再试',
    )
  db.prepare(
    'INSERT OR REPLACE INTO push_devices (cid, user_id, platform, updated_at, device) VALUES (?, ?, ?, ?, ?)',
  ).run(cid, viewer?.id ?? null, platform, now(), header('x-device-id').slice(0, 200) || null)
}

/** The app sends an event again when it doesn't know whether the first try arrived. */
function keepProductEvent(call: Call) {
  const { id } = call.user()
  const [eventId, tool, event] = ['eventId', 'tool', 'event'].map((name) => shortText(call.body, name))
  call.db
    .prepare(
      'INSERT OR IGNORE INTO product_events (user_id, event_id, tool, event, created_at) VALUES (?, ?, ?, ?, ?)',
    )
    .run(id, eventId, tool, event, Date.now())
}

export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void => {
  // Its logins end with the account.
  stopPushes(db, fromUserId)
  db.prepare('UPDATE OR IGNORE product_events SET user_id = ? WHERE user_id = ?').run(toUserId, fromUserId)
}

export const routes = [post('/app/push/register', registerPush), post('/product-events', keepProductEvent)]
