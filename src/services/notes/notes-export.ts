import {
  downloadExportFile,
  exportErrorMessage,
  exportFileName,
  type ExportDelivery,
} from '@/services/api/file-export'
import { hasOpenConflict, requireNotesLogin } from '@/utils/notes/notes-store'
import { captureNotesSession } from './notes-api'
import { importLocalNotes } from './notes-import'
import { syncNotes } from './notes-sync'

/**
 * The server makes a PDF of all live notes, or of one, with the talk about them if it is wanted. It can print only what it
 * has, so everything goes up first. Nothing for a guest, who is led to the login. Rejects with a sentence for the user.
 */
export async function exportNotesPdf({
  talk,
  noteId,
}: {
  talk: 0 | 1
  noteId?: string
}): Promise<ExportDelivery | undefined> {
  if (!requireNotesLogin()) return undefined
  const { isCurrent } = captureNotesSession()
  const guarded = async <T>(step: Promise<T>): Promise<T> => {
    const value = await step.catch((error: Error) => error)
    if (!isCurrent()) throw new Error('账号已切换，请重新导出')
    if (value instanceof Error) throw value
    return value
  }
  // A single note is an account's already.
  if (!noteId && !(await guarded(importLocalNotes()))) throw new Error('请先确认导入，避免导出遗漏本机备忘')
  const state = await guarded(syncNotes())
  const isWanted = ({ id }: { id: string }) => !noteId || id === noteId
  if (state.pending.some(isWanted) || hasOpenConflict({ notes: state.notes.filter(isWanted) }))
    throw new Error('请先处理同步或冲突副本再导出')
  const result = await guarded(
    downloadExportFile({
      endpoint: `/notes/export?format=pdf&direct=1&talk=${talk}${noteId ? `&noteId=${encodeURIComponent(noteId)}` : ''}`,
      fileName: exportFileName(noteId ? '灵感备忘-单条' : '灵感备忘'),
    }),
  )
  if (!result.ok) throw new Error(exportErrorMessage(result, '导出失败，请稍后重试'))
  return result
}
