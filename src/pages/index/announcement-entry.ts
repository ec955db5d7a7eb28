import { readAnnouncementsMeta } from '@contracts/app/announcements-meta'
import { defineComponent } from 'vue'
import { privateState } from '@/mixins/private-state'
import { fetchPublicSetting, settingPollMs } from '@/services/app/public-settings'
import { standIn } from '@/utils/app/crash-reporter'

const workOf = privateState(() => ({
  isShown: false,
  lastRequest: 0,
  timer: undefined as ReturnType<typeof setInterval> | undefined,
}))

/** Whether there is a board of announcements, kept up to date while the page is shown. Without an answer it stays as it was. */
export const announcementEntryMixin = defineComponent({
  data: () => ({ announcementEnabled: false }),
  onShow() {
    const work = workOf(this)
    work.isShown = true
    void this.refreshAnnouncementEntry()
    clearInterval(work.timer)
    work.timer = setInterval(() => void this.refreshAnnouncementEntry(), settingPollMs)
  },
  onHide() {
    this.stopAnnouncementEntry()
  },
  onUnload() {
    this.stopAnnouncementEntry()
  },
  methods: {
    async refreshAnnouncementEntry(): Promise<void> {
      const work = workOf(this)
      if (!work.isShown) return
      const request = ++work.lastRequest
      const meta = await fetchPublicSetting('announcements/meta').catch(standIn(null))
      if (meta && request === work.lastRequest) this.announcementEnabled = readAnnouncementsMeta(meta).enabled
    },
    stopAnnouncementEntry(): void {
      const work = workOf(this)
      work.isShown = false
      work.lastRequest += 1
      clearInterval(work.timer)
    },
  },
})
