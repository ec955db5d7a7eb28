import { defineComponent } from 'vue'
import { privateState } from '@/mixins/private-state'
import { fetchPublicSetting, settingPollMs } from '@/services/app/public-settings'
import { standIn } from '@/utils/app/crash-reporter'
import { getToolVisibility } from '@/utils/app/tool-visibility'

const watchOf = privateState(() => ({
  isAsking: false,
  poll: undefined as ReturnType<typeof setInterval> | undefined,
}))

/**
 * The page is there while the maker offers it. Once it is open only his clear no closes it: whoever has typed eight
 * births must not lose sight of them in a lift.
 */
export const opening = defineComponent({
  // Whoever saw its tile needn't wait for the same answer once more.
  data: () => ({ enabled: getToolVisibility().astrology === true, loading: true, status: '正在加载星盘…' }),
  onShow() {
    void this.checkVisibility()
    clearInterval(watchOf(this).poll)
    watchOf(this).poll = setInterval(() => void this.checkVisibility(), settingPollMs)
  },
  onHide() {
    clearInterval(watchOf(this).poll)
  },
  onUnload() {
    clearInterval(watchOf(this).poll)
  },
  methods: {
    async checkVisibility(): Promise<void> {
      const watch = watchOf(this)
      if (watch.isAsking) return
      watch.isAsking = true
      // A server in trouble says neither yes nor no.
      const switches = await fetchPublicSetting('settings/tool-visibility').catch(standIn(null))
      watch.isAsking = false
      this.loading = false
      if (switches) this.enabled = switches.astrology === true
      this.status = switches ? '星盘暂未开放，请稍后再来。' : '网络连接失败，请重新加载。'
    },
  },
})
