import { expect } from 'vitest'
import { historyEntryOfKey } from '@/utils/records/history-registry'
import type { HistoryRecord } from '@/utils/records/history-storage'
import type { ApiServer } from './api-server'
import type { Act, Device, Life } from './two-devices'
import type { World } from './world'

/** The last list's records have text ids, which the server replaces. */
const keys = ['baziHistory', 'qimenHistory', 'dadingshu_history'] as const

/** A cast as its user knows it. Ids may change; what he wrote may not. */
interface Cast {
  written: Set<unknown>
  /** Texts that somebody replaced after he had read them: they may never be back. */
  outdated: Set<unknown>
  lines: Set<unknown>
  /** What each deletion hit. */
  deletions: Set<unknown>[]
}

const linesOf = ({ aiChatHistory }: HistoryRecord): unknown[] =>
  ((aiChatHistory ?? []) as { content: string }[]).map(({ content }) => content)

/** Casts charts, writes down what they are about, talks to the AI about them, and deletes them. */
export const casting =
  (server: ApiServer) =>
  ({ random, pick, newText, newMoment }: World): Life => {
    const memory = { casts: new Map<unknown, Cast>() }

    const delete_ = (record: HistoryRecord) => {
      const { outdated, deletions } = memory.casts.get(record.cast)!
      deletions.push(new Set([record.matter, record.feedback, ...linesOf(record), ...outdated]))
    }

    /** Works on any record of the device. */
    const onRecord =
      (act: (history: Device['history'], key: string, record: HistoryRecord, cast: Cast) => void): Act =>
      ({ history }) => {
        const all = keys.flatMap((key) => history.getHistoryRecords(key).map((record) => ({ key, record })))
        if (!all.length) return
        const { key, record } = pick(all)
        act(history, key, record, memory.casts.get(record.cast)!)
      }

    const isSame = (record: HistoryRecord) => (each: HistoryRecord) => each.id === record.id

    const write = (name: string): Act =>
      onRecord((history, key, record, { written, outdated }) => {
        const text = newText(name)
        if (!history.updateHistoryRecord(key, isSame(record), { [name]: text })) return
        written.add(text)
        if (record[name]) outdated.add(record[name])
      })

    function cast(device: Device) {
      const time = newMoment(device.browser ?? device)
      const key = pick(keys)
      const id = key === 'dadingshu_history' ? `${time}_${Math.floor(random() * 1e9)}` : time
      const record = { id, cast: newText('cast'), matter: newText('matter'), createTime: time }
      if (!device.history.saveHistoryRecord(key, record)) return
      const written = new Set([record.matter])
      memory.casts.set(record.cast, { written, outdated: new Set(), lines: new Set(), deletions: [] })
    }

    const acts: Record<string, Act> = {
      cast,
      castAgain: cast,
      castOnceMore: cast,
      nameMatter: write('matter'),
      judge: write('feedback'),
      askAi: onRecord((history, key, record, { written, lines }) => {
        const content = newText('line')
        const aiChatHistory = [...((record.aiChatHistory ?? []) as object[]), { role: 'user', content }]
        if (!history.updateHistoryRecord(key, isSame(record), { aiChatHistory })) return
        written.add(content)
        lines.add(content)
      }),
      deleteCast: onRecord((history, key, record) => {
        if (history.removeHistoryRecords(key, isSame(record))) delete_(record)
      }),
      clearList({ history }) {
        if (random() < 0.2) history.removeHistoryRecords(pick(keys), () => true)?.forEach(delete_)
      },
    }

    async function verify(devices: Device[], token: string) {
      const { data } = await server.as(token).get('/paipan/history-sync')
      const kept = contentOf((key) => data.records[historyEntryOfKey(key)!.type] ?? [])
      for (const { history } of devices) expect(contentOf(history.getHistoryRecords)).toEqual(kept)

      const records = Object.values(kept).flat()
      const present = new Map(records.map((record) => [record.cast, record]))
      expect(present.size, 'a cast stands there twice').toBe(records.length)
      for (const [name, { deletions, written, outdated, lines }] of memory.casts) {
        const record = present.get(name)
        if (!record) expect(deletions.length, `${name} is missing`).toBeGreaterThan(0)
        // A phone may never have heard that the server has the cast: after a joining nothing tells it to be the deleted one.
        for (const hit of record && !record._accountMergeOrigin ? deletions : []) {
          const news = [...written].filter((text) => !hit.has(text))
          expect(news.length, `${name} was deleted and is back`).toBeGreaterThan(0)
        }
        // Who works on a deleted cast brings back what he has of it. The server forgets what is deleted.
        if (!record || deletions.length) continue
        for (const field of ['matter', 'feedback'])
          expect(outdated.has(record[field]), `${name} has an old ${field}`).toBe(false)
        expect(new Set(linesOf(record)), `the chat of ${name}`).toEqual(lines)
      }
    }

    return { memory, acts, verify }
  }

const contentOf = (read: (key: string) => HistoryRecord[]): Record<string, HistoryRecord[]> =>
  Object.fromEntries(keys.map((key) => [key, read(key).toSorted((a, b) => Number(a.id) - Number(b.id))]))
