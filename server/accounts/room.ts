import type { Database } from 'better-sqlite3'
import { Refusal } from '../frame/call.ts'

/**
 * What one account may have. Thirty busy years don't lead there, and a program that makes more within minutes holds
 * nobody else up. Casts, notes and cases that find no room stay on the phone, whose pages say that they weren't sent.
 */
const kinds = {
  // Deleted ones count too: their rows stay, for devices that still have a copy.
  casts: {
    most: 100_000,
    refusal: '账号里的排盘记录已满，新的只留在这台设备上',
    from: 'history_records WHERE user_id = ?',
  },
  notes: { most: 50_000, refusal: '账号里的备忘已满，新的只留在这台设备上', from: 'notes WHERE user_id = ?' },
  cases: { most: 20_000, refusal: '账号里的案例已满', from: 'cases WHERE user_id = ?' },
  groups: { most: 200, refusal: '群组已满200个，请先删除不需要的', from: 'member_groups WHERE user_id = ?' },
  members: {
    most: 20_000,
    refusal: '成员已满20000人，请先删除不需要的',
    from: 'group_members WHERE group_id IN (SELECT id FROM member_groups WHERE user_id = ?)',
  },
}

/** Call the answer before each new one: it takes the room, and says whether there was any. */
export function roomLeft(db: Database, userId: number, kind: keyof typeof kinds): () => boolean {
  const { most, from } = kinds[kind]
  let count: number | undefined
  return () => {
    count ??= db.prepare(`SELECT count(*) FROM ${from}`).pluck().get(userId) as number
    if (count >= most) return false
    count += 1
    return true
  }
}

/** The same for what its user made: the first that finds no room is refused. */
export function roomFor(db: Database, userId: number, kind: keyof typeof kinds): () => void {
  const takeRoom = roomLeft(db, userId, kind)
  return () => {
    if (!takeRoom()) throw new Refusal(kinds[kind].refusal)
  }
}
