import { smartSync } from '@/services/records/history-sync-service'
import { syncNotes } from '@/services/notes/notes-sync'
import { useUserStore } from '@/stores/user'
import { listLiveNotes, saveNote } from '@/utils/notes/notes-store'
import { getHistoryRecords, saveHistoryRecord, updateHistoryRecord } from '@/utils/records/history-storage'
import { currentAccountId } from '@/utils/storage/safe-storage'

/** What somebody writes on his phone, without the pages around it. Each line is written once and never taken back. */

const key = 'baziHistory'

// It follows who signs in in another tab.
useUserStore()

interface Cast {
  id: number
  matter: string
  aiChatHistory?: { role: string; content: string }[]
}

const casts = () => getHistoryRecords<Cast>(key)

/** Two tabs cast at different moments: people have one pair of hands. */
let lastId = 0

let editor: { id: string; seen: string } | undefined

export const diary = {
  signIn(user: { id: number; accessToken: string; refreshToken: string }) {
    useUserStore().logout()
    useUserStore().login({ ...user, userInfo: { id: user.id } })
  },
  account: currentAccountId,
  /** Like the next two, it answers whether the line is called saved. */
  cast(line: string): boolean {
    const id = (lastId = Math.max(Date.now(), lastId + 1))
    return saveHistoryRecord(key, { id, matter: line, createTime: id })
  },
  ask(line: string): boolean {
    const all = casts()
    const cast = all[line.length % all.length]
    const aiChatHistory = [...(cast?.aiChatHistory ?? []), { role: 'user', content: line }]
    return updateHistoryRecord(key, (each) => each.id === cast?.id, { aiChatHistory })
  },
  note: (line: string): boolean => saveNote({ content: line }) !== null,
  /** Goes on in one note, as the editor does whenever somebody stops for a moment. */
  type(text: string): boolean {
    const note = saveNote({ id: editor?.id, content: text, expectedContent: editor?.seen })
    if (note) editor = { id: note.id, seen: note.content }
    return note !== null
  },
  lines: (): string[] => [
    ...casts().flatMap(({ matter, aiChatHistory = [] }) => [
      matter,
      ...aiChatHistory.map((each) => each.content),
    ]),
    ...listLiveNotes().map(({ content }) => content),
  ],
  async synchronise(): Promise<boolean> {
    const { success } = await smartSync()
    return success && (await syncNotes().then(Boolean, () => false))
  },
}
