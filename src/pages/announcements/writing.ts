import type { Announcement } from '@contracts/community/announcement'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { unsavedWork } from '@/mixins/unsaved-work'
import { failureText } from '@/services/charts/failure-text'
import { dropDraft, findDraft, keepDraft } from '@/utils/storage/form-drafts'
import { captureSession } from '@/utils/storage/safe-storage'
import { callBoard, saveAnnouncement } from './board-calls'
import { draftOf, formToSend, isChanged, type AnnouncementDraft } from './drafts'

const draftTarget = 'announcements'

/**
 * Writes, changes and deletes announcements. Neither a closed editor nor a closed app forgets anything: whoever opens
 * the same announcement again, or a new one, goes on where he stopped.
 */
export const writing = defineComponent({
  mixins: [unsavedWork],
  data: () => ({
    editorOpen: false,
    /** In the editor, or there last. */
    draft: null as AnnouncementDraft | null,
    /** Closed with changes. */
    drafts: [] as AnnouncementDraft[],
    saving: false,
  }),
  computed: {
    unsavedDrafts(): AnnouncementDraft[] {
      const isOpen = this.editorOpen && this.draft && isChanged(this.draft)
      return isOpen ? [...this.drafts, this.draft!] : this.drafts
    },
  },
  watch: {
    unsavedDrafts: {
      deep: true,
      handler(drafts: AnnouncementDraft[]) {
        const { account } = captureSession()
        if (drafts.length) keepDraft(draftTarget, account, { start: '', form: { drafts } })
        else dropDraft(draftTarget, account)
      },
    },
  },
  onLoad() {
    this.restoreDrafts()
  },
  methods: {
    /** The page's own: the board has changed. */
    onBoardChanged(): void {},
    openEditor(announcement: Announcement | null) {
      const id = announcement?.id ?? null
      const kept = this.drafts.find((draft) => draft.id === id)
      if (kept) feedback.toast('已恢复上次未提交的内容')
      this.draft = kept ?? draftOf(announcement)
      this.drafts = this.drafts.filter((draft) => draft.id !== id)
      this.editorOpen = true
    },
    closeEditor() {
      this.editorOpen = false
      if (this.draft && isChanged(this.draft)) this.drafts.push(this.draft)
    },
    restoreDrafts() {
      const kept = findDraft<{ drafts: AnnouncementDraft[] }>(draftTarget, captureSession().account)
      Object.assign(this, { editorOpen: false, draft: null, drafts: kept?.form.drafts ?? [] })
    },
    forgetDrafts() {
      this.drafts = []
      dropDraft(draftTarget, captureSession().account)
    },
    async saveDraft() {
      const { draft } = this
      if (!draft || this.saving) return
      if (!draft.title.trim() || !draft.content.trim()) return feedback.toast('请填写标题和正文')
      await this.changeBoard(() => saveAnnouncement(draft.id, formToSend(draft)), draft.id)
    },
    async removeAnnouncement(id: number) {
      if (this.saving) return
      const { confirm } = await feedback.modal({
        title: '删除公告',
        content: '删除后用户将无法查看，确认删除？',
        confirmColor: 'var(--color-danger)',
      })
      if (confirm) await this.changeBoard(() => callBoard(`/${id}`, 'DELETE'), id)
    },
    async changeBoard(change: () => Promise<unknown>, id: number | null) {
      this.saving = true
      try {
        await change()
        this.editorOpen = false
        this.drafts = this.drafts.filter((draft) => draft.id !== id)
        this.onBoardChanged()
      } catch (error) {
        feedback.toast(failureText(error))
      }
      this.saving = false
    },
  },
})
