import type { Database } from 'better-sqlite3'
import type { NoteAiSource } from '../../contracts/records/note-ai.ts'

interface CaseRow {
  id: number
  type_name: string
  matter: string
  judgment: string
  feedback: string
  date_str: string
}

const mostCases = 3

/** Among the newest: whoever has thousands doesn't wait for them all. */
const mostSearched = 1000
const mostOfPeople = 200

/** Of each text. Devices let nobody write more, and each answer keeps what it draws on. */
const mostLetters = 500

/** Literally as in the index, which answers it then: to read a thousand charts would hold others up. */
const personOfCase =
  "iif(json_valid(base_data), trim(coalesce(base_data ->> 'name', base_data ->> 'subject')), NULL)"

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

/** Stands where nobody was named. */
const nobody = '未知'

/**
 * The names that stand in a text. The longest are looked for first and taken out: whoever writes of 张三丰 hasn't named
 * 张三. A surname alone stands in too many words to name anybody.
 */
function namesIn(text: string, names: Iterable<string>): Set<string> {
  const isName = (name: string) => [...name].length > 1 && name !== nobody
  const found = new Set<string>()
  let rest = text
  for (const name of [...new Set(names)].filter(isName).sort((a, b) => b.length - a.length)) {
    // "Ann" isn't named in "planning".
    const parts = rest.split(/^\w+$/.test(name) ? new RegExp(`\\b${name}\\b`) : name)
    if (parts.length > 1) found.add(name)
    rest = parts.join('\n')
  }
  return found
}

/** A note that was written for a case begins with this line. */
const headOf = ({ type_name, date_str }: CaseRow) => `【${type_name}】${date_str}`.trim()

/**
 * The user's other cases of the people whom the text names, those with the most in common first. Cases of anybody else
 * are never among them, however alike: the answer goes to one client and would tell him about another.
 */
export function relatedCases(db: Database, userId: number, text: string): NoteAiSource[] {
  const searched = text.slice(0, 50_000)
  const wanted = pairsOf(searched)
  const lines = new Set(searched.split('\n').map((line) => line.trim()))
  const people = db
    .prepare(
      `SELECT rowid, ${personOfCase} AS name FROM cases WHERE user_id = ? ORDER BY saved_at DESC LIMIT ?`,
    )
    .all(userId, mostSearched) as { rowid: number; name: string | null }[]
  const named = namesIn(
    searched,
    people.flatMap(({ name }) => name ?? []),
  )
  const theirs = people.filter(({ name }) => named.has(name ?? '')).slice(0, mostOfPeople)
  const beginning = (name: string) => `substr(${name}, 1, ${mostLetters}) AS ${name}`
  const readCase = db.prepare(
    `SELECT id, type_name, date_str, ${['matter', 'judgment', 'feedback'].map(beginning).join()}
     FROM cases WHERE rowid = ?`,
  )
  return theirs
    .map(({ rowid }) => readCase.get(rowid) as CaseRow)
    .filter((row) => !lines.has(headOf(row)))
    .map((row) => ({
      row,
      shared: [...pairsOf([row.matter, row.judgment, row.feedback].join(' '))].filter((pair) =>
        wanted.has(pair),
      ).length,
    }))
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
