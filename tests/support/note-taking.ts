import type { ServerNote } from '@contracts/records/notes'
import { expect } from 'vitest'
import type { ApiServer } from './api-server'
import type { Act, Device, Life } from './two-devices'
import type { World } from './world'

/** Writes notes, each text only once, and deletes and restores them. */
export const noteTaking =
  (server: ApiServer) =>
  ({ pick, newText }: World): Life => {
    const memory = {
      written: new Set<string>(),
      /** Replaced or deleted for good by somebody who had it before his eyes. */
      given: new Set<string>(),
      deleted: new Set<string>(),
      /** On one device, while another may just have deleted them again. */
      restored: new Set<string>(),
    }
    /** What is open in the editor: the note and the text that the user saw last. */
    const editors = new Map<Device, { id: string; seen: string } | null>()

    /** Null when the phone refused it: then the text still stands in the editor. */
    function write({ notes }: Device, editor?: { id: string; seen: string }) {
      const content = newText('note')
      const note = notes.saveNote({ id: editor?.id, content, expectedContent: editor?.seen })
      if (!note) return null
      memory.written.add(content)
      if (editor) memory.given.add(editor.seen)
      return { id: note.id, seen: note.content }
    }

    const acts: Record<string, Act> = {
      writeNote: (device) => write(device),
      openNote(device) {
        const note = pick([null, ...device.notes.listLiveNotes()])
        editors.set(device, note && { id: note.id, seen: note.content })
      },
      typeNote(device) {
        const editor = editors.get(device)
        if (!editor || !device.notes.loadNotesState().notes.some(({ id }) => id === editor.id)) return
        // Trashed elsewhere: the editor goes on with a new note.
        editors.set(device, write(device, editor) ?? write(device) ?? editor)
      },
      pinNote({ notes }) {
        const note = pick([null, ...notes.listLiveNotes()])
        if (note) notes.toggleNotePinned(note.id)
      },
      deleteNote({ notes }) {
        const note = pick([null, ...notes.listLiveNotes()])
        if (note && notes.deleteNote(note.id)) memory.deleted.add(note.content)
      },
      restoreNote({ notes, browser }) {
        const note = pick([null, ...notes.listTrashedNotes()])
        if (!note || !notes.restoreNote(note.id)) return
        memory.restored.add(note.content)
        // The other tab may show another text of it.
        if (browser) memory.restored.add(note.id)
      },
      purgeNote({ notes, browser }) {
        // Nobody deletes in one tab for good what he is just writing in the other.
        if (browser && browser.disk.capacity < Infinity) return
        const note = pick([null, null, ...notes.listTrashedNotes()])
        if (note && notes.purgeNote(note.id)) memory.given.add(note.content)
      },
    }

    async function verify(devices: Device[], token: string) {
      const { data } = await server.as(token).get('/notes/changes?after=0')
      const kept = byId(data.notes)
      for (const { notes } of devices) expect(byId(notes.loadNotesState().notes)).toEqual(kept)

      const present = kept.filter(({ purged }) => !purged).map(({ content }) => content)
      expect(present.toSorted(), 'a text stands there twice').toEqual([...new Set(present)].toSorted())
      const missing = [...memory.written].filter((text) => !memory.given.has(text) && !present.includes(text))
      expect(missing, 'somebody’s last words are missing').toEqual([])
      const live = kept.filter(({ deletedAt, purged }) => !purged && !deletedAt)
      const discarded = kept.filter(
        ({ content, deletedAt, purged }) => deletedAt && !purged && !memory.deleted.has(content),
      )
      expect(discarded, 'what nobody deleted is in the trash').toEqual([])
      const isRestored = ({ id, content }: ServerNote) =>
        [id, content].some((each) => memory.restored.has(each))
      const back = live.filter((note) => memory.deleted.has(note.content) && !isRestored(note))
      expect(back, 'what was deleted is back').toEqual([])
    }

    return { memory, acts, verify }
  }

const byId = (notes: ServerNote[]) =>
  notes.map((note) => ({ ...note, conflict: undefined })).toSorted((a, b) => (a.id < b.id ? -1 : 1))
