import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { syncAllToServer } from '@/services/records/history-sync-service'
import {
  askWithTalk,
  downloadExportFile,
  exportErrorMessage,
  exportFileName,
  showExportDelivery,
  type PendingExportFile,
} from '@/services/api/file-export'
import { failureText } from '@/services/charts/failure-text'
import { logWithSource } from '@/utils/logger'
import type { RecordRemap } from '@/utils/records/record-content'
import { captureSession, isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'
import { recordList, type VisibleGroup } from './record-list'
import { recordKey, type RecordRow } from './record-rows'

const timeoutMs = 60_000
const failedText = '导出失败，请稍后重试'

const log = (level: 'warn' | 'error', ...words: unknown[]) => logWithSource(level, 'pages/history', ...words)

/** Ticks casts, of which the server makes a report. */
export const exporting = defineComponent({
  mixins: [recordList],
  data: () => ({
    selecting: false,
    /** Keys of rows: they outlast a new reading of the lists. */
    selected: new Set<string>(),
    exporting: false,
    pendingFile: null as PendingExportFile | null,
  }),
  computed: {
    selectedItems(): RecordRow[] {
      return this.historyList.filter(({ key }) => this.selected.has(key))
    },
    allVisibleSelected(): boolean {
      return this.isEverySelected(this.visibleItems)
    },
  },
  methods: {
    isEverySelected(rows: readonly RecordRow[]): boolean {
      return rows.length > 0 && rows.every(({ key }) => this.selected.has(key))
    },
    setSelected(rows: readonly RecordRow[], isSelected: boolean) {
      for (const { key } of rows)
        if (isSelected) this.selected.add(key)
        else this.selected.delete(key)
    },
    toggle(rows: readonly RecordRow[]) {
      this.setSelected(rows, !this.isEverySelected(rows))
    },
    toggleGroup({ rows }: VisibleGroup) {
      this.toggle(rows)
    },
    startSelect() {
      this.selected.clear()
      this.setSelected(this.visibleItems, true)
      this.selecting = true
    },
    cancelSelect() {
      this.selecting = false
      this.selected.clear()
    },
    /** The server gives some casts another id when it hears of them first. */
    followRenumbered(records: readonly RecordRemap[]) {
      for (const { type, oldId, newId } of records)
        if (this.selected.delete(recordKey(type, oldId))) this.selected.add(recordKey(type, newId))
    },
    async exportSelected() {
      if (this.exporting) return
      if (!this.selectedItems.length) return feedback.toast('请先勾选要导出的记录')
      const session = captureSession()
      const wanted = await askWithTalk(this.selectedItems.some(({ hasAi }) => hasAi))
      if (!wanted || !isSessionCurrent(session) || this.exporting) return
      this.exporting = true
      this.pendingFile = null
      feedback.showLoading({ title: '正在生成报告', mask: true })
      try {
        await this.exportAs(session, wanted.talk)
      } catch (error) {
        log('error', '[history] 导出失败:', error)
        feedback.toast(failureText(error, failedText))
      }
      feedback.hideLoading()
      this.exporting = false
    },
    async exportAs(session: SessionToken, talk: 0 | 1) {
      const ids = new Set(this.selectedItems.map(({ record }) => String(record.id)))
      const uploaded = await syncAllToServer(session, { ids }).catch((error: Error) => error)
      if (uploaded instanceof Error || !uploaded.success)
        log('warn', '[history] 导出前补传失败，按云端已有记录导出:', uploaded)
      if (!isSessionCurrent(session)) return
      const result = await downloadExportFile({
        endpoint: `${exportEndpoint(this.selectedItems)}&talk=${talk}`,
        fileName: exportFileName('Quelvan排盘-排盘记录', 'html'),
        mime: 'text/html',
        timeout: timeoutMs,
      })
      if (!isSessionCurrent(session)) return
      if (!result.ok) {
        feedback.toast({ title: exportErrorMessage(result, failedText), durationMs: 2500 })
        return
      }
      this.pendingFile = showExportDelivery(result, '报告')
      this.cancelSelect()
    },
  },
})

/** With the type, where there is only one: another tool's cast may have the same id. */
function exportEndpoint(rows: readonly RecordRow[]): string {
  const ids = new Set(rows.map(({ record }) => encodeURIComponent(String(record.id))))
  const [type, ...others] = new Set(rows.map(({ entry }) => entry.type))
  const ofType = type && !others.length ? `&type=${encodeURIComponent(type)}` : ''
  return `/paipan/export?direct=1&ids=${[...ids].join(',')}${ofType}`
}
