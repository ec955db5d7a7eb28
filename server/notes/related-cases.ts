import type { Database } from 'better-sqlite3'
import type { NoteAiSource } from '../../contracts/records/note-ai.ts'

interface CaseRow {
  id: number
  type_name: string
  matter: string
  judgment: string
  feedback: string
}

const mostCases = 3

/** Among the newest, by the beginnings of their texts: whoever has thousands doesn't wait for them all. */
const mostSearched = 1000
const mostLetters = 300

/** Pairs of signs that two texts must share before they count as being about one thing. */
const leastShared = 2

/** Words that say nothing about the matter. */
const commonPairs = new Set(
  '今天 明天 昨天 什么 怎么 如何 是否 可以 可能 一个 这个 那个 我们 他们 自己 没有 不是 就是 还是 因为 所以 如果 但是 需要 想要 时候'.split(
    ' ',
  ),
)

/** Chinese has no blanks between words, but most words have two signs. */
function pairsOf(text: string): Set<string> {
  const pairs = new Set<string>()
  for (const run of text.match(/\p{Script=Han}+/gu) ?? [])
    for (let at = 0; at + 1 < run.length; at += 1) {
      const pair = run.slice(at, at + 2)
      if (!commonPairs.has(pair)) pairs.add(pair)
    }
  return pairs
}

const beginningsOf = ({ matter, judgment, feedback }: CaseRow): string =>
  [matter, judgment, feedback].map((words) => words.slice(0, mostLetters)).join(' ')

/** The user's own cases about the same thing, those with the most in common first. */
export function relatedCases(db: Database, userId: number, text: string): NoteAiSource[] {
  const wanted = pairsOf(text.slice(0, 50_000))
  const cases = db
    .prepare(
      'SELECT id, type_name, matter, judgment, feedback FROM cases WHERE user_id = ? ORDER BY saved_at DESC LIMIT ?',
    )
    .all(userId, mostSearched) as CaseRow[]
  return cases
    .map((row) => ({
      row,
      shared: [...pairsOf(beginningsOf(row))].filter((pair) => wanted.has(pair)).length,
    }))
    .filter(({ shared }) => shared >= leastShared)
    .sort((a, b) => b.shared - a.shared)
    .slice(0, mostCases)
    .map(({ row }) => ({
      id: String(row.id),
      name: [row.type_name, row.matter || '未填写事项'].filter(Boolean).join(' · '),
      sourceStatus: row.feedback ? '已反馈' : '待反馈',
      lessons: [row.judgment && `断语：${row.judgment}`, row.feedback && `反馈：${row.feedback}`].filter(
        Boolean,
      ),
    }))
}
