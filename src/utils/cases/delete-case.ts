import { typeOfCases } from '@contracts/records/history-sync'
import { feedback } from '@/host/feedback'
import { reportBug } from '@/utils/app/crash-reporter'
import { logWithSource } from '@/utils/logger'
import { deleteAndTell } from '@/utils/records/history-sync-hook'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import { resolveMergedCaseId } from './case-flow'
import { unlinkCaseNote } from './case-note-links'
import { caseEntryOfKey, readCases, writeCases } from './case-registry'

export const goneText = '案例不存在或已删除'

/** Asks first, then takes the case away with its note and its reminders. True when it is gone. */
export async function askToDeleteCase(storageKey: string, id: number | string): Promise<boolean> {
  const session = captureSession()
  const { confirm } = await feedback.modal({
    title: '删除案例',
    content: '确定删除该案例吗？它的提醒也会删除，不可恢复。灵感备忘里的那条会进回收站',
    confirmText: '删除',
    confirmColor: 'var(--color-danger)',
  })
  // Somebody else may have logged in while the question stood.
  if (!confirm || !isSessionCurrent(session)) return false
  // The server may have renumbered it meanwhile.
  const tool = caseEntryOfKey(storageKey)?.type ?? ''
  const caseId = resolveMergedCaseId(storageKey, tool, id)
  const cases = readCases(storageKey)
  const others = cases.filter((each) => String(each.id) !== String(caseId))
  if (others.length === cases.length) {
    feedback.toast(goneText)
    return false
  }
  const write = () => writeCases(storageKey, others, session)
  if (!deleteAndTell(typeOfCases(tool), [String(caseId)], write)) {
    feedback.toast('删除失败，请稍后重试')
    return false
  }
  try {
    unlinkCaseNote(storageKey, caseId)
  } catch (error) {
    if (!reportBug(error)) logWithSource('warn', 'utils/delete-case', '灵感备忘解绑失败:', error)
  }
  feedback.toast({ title: '已删除', icon: 'success' })
  return true
}
