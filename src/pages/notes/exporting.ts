import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { askWithTalk, showExportDelivery, type PendingExportFile } from '@/services/api/file-export'
import { failureText } from '@/services/charts/failure-text'
import { exportNotesPdf } from '@/services/notes/notes-export'
import { currentNotesAccount } from '@/utils/notes/notes-store'

/** Makes a PDF of one note or of all; `PdfSaveBar` shows what still needs a tap. */
export const exporting = defineComponent({
  data: () => ({
    exporting: false,
    pendingPdf: null as PendingExportFile | null,
  }),
  methods: {
    async exportPdf(hasTalk: boolean, noteId?: string) {
      if (this.exporting) return
      this.exporting = true
      this.pendingPdf = null
      const account = currentNotesAccount()
      const wanted = await askWithTalk(hasTalk)
      if (wanted && currentNotesAccount() === account) {
        feedback.showLoading({ title: '正在生成 PDF', mask: true })
        try {
          const result = await exportNotesPdf({ ...wanted, noteId })
          if (result) this.pendingPdf = showExportDelivery(result)
        } catch (error) {
          feedback.toast(failureText(error))
        }
        feedback.hideLoading()
      }
      this.exporting = false
    },
  },
})
