import type { Database } from 'better-sqlite3'
import type { Call } from '../frame/call.ts'

/**
 * Whose messages a phone gets. Phones change hands, so each login and logout on one says so anew: a message must not
 * reach whoever holds it next.
 */

/** `userId` is null once nobody is logged in there. */
export function pushTo({ db, header }: Call, userId: number | null): void {
  db.prepare('UPDATE push_devices SET user_id = ? WHERE device = ?').run(userId, header('x-device-id'))
}

/** For an account whose logins were ended, perhaps all but that on one device. */
export function stopPushes(db: Database, userId: number, exceptDevice = ''): void {
  db.prepare('UPDATE push_devices SET user_id = NULL WHERE user_id = ? AND device IS NOT ?').run(
    userId,
    exceptDevice,
  )
}
