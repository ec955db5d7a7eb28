import type { FilterPill } from '@/components/form/filter-pills.vue'
import type { InspirationNote } from '@/utils/notes/notes-store'

/** What the list shows of a note, and which notes it shows. */

const titleLength = 32
const shownBefore = 8

const linesOf = (content: string) => content.trim().split(/\r?\n/)

const titleLengthOf = (content: string) => Math.min(titleLength, linesOf(content)[0]!.length)

export const titleOf = ({ content }: InspirationNote): string =>
  content.trim().slice(0, titleLengthOf(content)) || '新备忘'

/** What follows the title. */
export function previewOf({ content }: InspirationNote, search = ''): string {
  const rest = content.trim().slice(titleLengthOf(content)).replace(/\s+/g, ' ').trim()
  // While somebody searches, it begins shortly before what was found.
  const at = search.trim() ? rest.toLowerCase().indexOf(search.trim().toLowerCase()) : -1
  return at > shownBefore ? `…${rest.slice(at - shownBefore)}` : rest
}

export const flagsOf = ({ conflict, pending, aiCount }: InspirationNote, isDue: boolean): string =>
  [isDue && '提醒到期', conflict && '冲突待核对', pending && '待同步', aiCount && `AI ${aiCount}`]
    .filter(Boolean)
    .join(' · ')

export type NoteFilter = 'all' | 'due' | 'linked' | 'ai'

export interface NoteMarks {
  /** Notes of cases that the user wanted to be reminded of by now. */
  due: ReadonlySet<string>
  /** Notes of any case. */
  linked: ReadonlySet<string>
}

export const filterPills = ({ due }: NoteMarks): FilterPill[] => [
  { value: 'all', label: '全部' },
  { value: 'due', label: '提醒', count: due.size },
  { value: 'linked', label: '案例' },
  { value: 'ai', label: 'AI 拓展' },
]

export function filterNotes(
  notes: readonly InspirationNote[],
  search: string,
  filter: NoteFilter,
  { due, linked }: NoteMarks,
): InspirationNote[] {
  const wanted = search.trim().toLowerCase()
  const accepts = {
    all: () => true,
    due: ({ id }: InspirationNote) => due.has(id),
    linked: ({ id }: InspirationNote) => linked.has(id),
    ai: ({ aiCount }: InspirationNote) => aiCount > 0,
  }[filter]
  return notes.filter((note) => accepts(note) && note.content.toLowerCase().includes(wanted))
}

export interface NoteSection {
  title: string
  notes: InspirationNote[]
}

export const sectionsOf = (notes: readonly InspirationNote[], isSearching: boolean): NoteSection[] =>
  [
    { title: '置顶备忘', notes: notes.filter(({ pinned }) => pinned) },
    { title: isSearching ? '搜索结果' : '最近记录', notes: notes.filter(({ pinned }) => !pinned) },
  ].filter((section) => section.notes.length)

const begin = '随手记下想法，之后再慢慢整理。'

/** What an empty list says, and its hint. */
export function emptyWords(isSearching: boolean, filter: NoteFilter): [text: string, hint: string] {
  if (isSearching) return ['没有找到匹配的备忘', '试试更短的关键词，或查看全部备忘。']
  if (filter === 'due') return ['目前没有到期提醒', begin]
  if (filter === 'linked') return ['还没有关联案例', '保存排盘案例后，事项与反馈会汇集到这里。']
  return ['从一个小小的念头开始', begin]
}
