import { defineComponent } from 'vue'
import { events } from '@/host/events'
import { feedback } from '@/host/feedback'
import { pageFailureText } from '@/services/charts/failure-text'
import { smartSync } from '@/services/records/history-sync-service'
import { claimLocalData, localClaimStatus } from '@/services/records/local-data-claim'
import type { RecordRemap } from '@/utils/records/record-content'
import { captureSession, isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'
import { exporting } from './exporting'

/** Brings the lists in step with the user's other devices, and with what this one kept from before the login. */
export const syncing = defineComponent({
  mixins: [exporting],
  data: () => ({
    syncing: false,
    /** What the user should know of the last synchronisation, "" when all is well. */
    syncMessage: '',
    /** The device holds casts that belong to nobody yet. */
    legacyAvailable: false,
  }),
  onLoad() {
    events.on('account-records-imported', this.onRecordsChanged)
    events.on('history-records-remapped', this.onRecordsChanged)
    events.on('records-in-step', this.onInStep)
  },
  onUnload() {
    events.off('account-records-imported', this.onRecordsChanged)
    events.off('history-records-remapped', this.onRecordsChanged)
    events.off('records-in-step', this.onInStep)
  },
  methods: {
    /** The page says what it reads anew. */
    reload() {},
    refreshClaim() {
      this.legacyAvailable = localClaimStatus().available
    },
    onRecordsChanged({ session, records = [] }: { session: SessionToken; records?: RecordRemap[] }) {
      if (!isSessionCurrent(session)) return
      this.followRenumbered(records)
      this.refreshClaim()
      this.reload()
    },
    /** The app goes on trying by itself. */
    onInStep() {
      this.syncMessage = ''
    },
    async trySyncFromServer() {
      const session = captureSession()
      this.syncing = true
      let message = ''
      try {
        const { success, reason, uploadResult } = await smartSync()
        if (!success && reason !== 'not_logged_in')
          message = uploadResult?.refusal || '记录同步未完成，原记录仍保留，点击重试'
      } catch (error) {
        message = pageFailureText(error, '记录同步未完成，点击重试')
      }
      if (!isSessionCurrent(session)) return
      this.syncing = false
      this.syncMessage = message
    },
    async recoverLegacyData() {
      const session = captureSession()
      const { confirm } = await feedback.modal({
        title: '确认旧资料归属',
        content:
          '仅在这些旧资料属于你本人时恢复到当前账号。本机若曾由多人使用，请勿认领他人的记录。历史、AI 对话和案例会保留，已有记录不会删除；其他账号无法读取认领后的资料。',
        confirmText: '属于本人',
        cancelText: '暂不恢复',
      })
      if (!confirm || !isSessionCurrent(session)) return
      const { success } = claimLocalData()
      this.refreshClaim()
      if (!success) return feedback.toast('恢复未完成，原资料仍保留，请稍后重试')
      this.reload()
      feedback.toast('旧资料已恢复到当前账号')
      void this.trySyncFromServer()
    },
  },
})
