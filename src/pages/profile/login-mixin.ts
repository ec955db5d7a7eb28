import { readLoginResult, type LoginResult } from '@contracts/account/account'
import { defineComponent } from 'vue'
import { events } from '@/host/events'
import { feedback } from '@/host/feedback'
import { oauth } from '@/host/oauth'
import { pages } from '@/host/pages'
import { apiClient } from '@/services/api/cloud-adapter'
import { failureText } from '@/services/charts/failure-text'
import { useUserStore, type UserInfo } from '@/stores/user'
import { takeAutoOpenLogin, takeRefusedUrl } from '@/utils/account/login-gate'
import { reportBug } from '@/utils/app/crash-reporter'
import { captureSession, isSessionCurrent, safeSet } from '@/utils/storage/safe-storage'
import type { PhoneLogin } from './components/login-panel.vue'
import { memberFigures } from './member-figures'

const longToast = (title: string) => feedback.toast({ title, durationMs: 2500 })

/** Logging in and out. The whole app does it here: whatever needs a login leads to this page. */
export const profileLoginMixin = defineComponent({
  mixins: [memberFigures],
  data: () => ({
    showLoginPanel: false,
    showSetPwdPanel: false,
    showBindPhone: false,
    inviteCodeInput: '',
  }),
  computed: {
    userInfo: (): UserInfo | null => useUserStore().userInfo,
    hasUserInfo: (): boolean => useUserStore().isLoggedIn,
    userId: () => useUserStore().userInfo?.id ?? '',
    /** On another tab. A legal text above the login doesn't count. */
    isElsewhere: (): boolean => !pages.stack()[0]?.route.startsWith('pages/profile/'),
    isLoginFinished(): boolean {
      return this.hasUserInfo && !this.showLoginPanel && !this.showSetPwdPanel && !this.showBindPhone
    },
  },
  watch: {
    // At once: a login that follows may open a panel of its own.
    userId: { flush: 'sync', handler: 'onUserChanged' },
    isLoginFinished: 'goOn',
    isElsewhere: 'forgetRefused',
  },
  onLoad() {
    events.on('auth:expired', this.onLoginExpired)
  },
  onShow() {
    if (takeAutoOpenLogin() && !this.hasUserInfo) void this.loginWithWechat()
    this.loadFigures()
  },
  onUnload() {
    events.off('auth:expired', this.onLoginExpired)
  },
  methods: {
    onUserChanged() {
      this.forgetFigures()
      this.showSetPwdPanel = this.showBindPhone = false
    },
    /** He has changed his mind, and must not be surprised by it after a later login. */
    forgetRefused() {
      if (this.isElsewhere) takeRefusedUrl()
    },
    /** Back to what he wanted when he was asked to log in. */
    goOn() {
      const url = this.isLoginFinished && takeRefusedUrl()
      if (url) pages.open(url)
    },
    onLoginExpired() {
      longToast('登录已失效，请重新登录')
    },
    loadFigures() {
      if (!this.hasUserInfo) return
      void useUserStore().fetchUserInfo()
      void this.loadMemberInfo()
      void this.loadStats()
    },

    async loginWithWechat() {
      if (!oauth.available()) return this.loginWithPhone()
      const { confirm, cancel } = await feedback.modal({
        title: '微信登录',
        content:
          '即将调起系统默认微信授权登录。如手机装有多个微信，请先在系统设置中将目标微信设为默认，或改用手机号登录。',
        confirmText: '继续授权',
        cancelText: '手机登录',
      })
      if (confirm) await this.doWechatAuth()
      // The back key and navigation close the question too: that is no wish to log in.
      else if (cancel) this.loginWithPhone()
    },
    async doWechatAuth() {
      let code: string
      try {
        code = (await oauth.authorize('weixin')).code
      } catch (error) {
        reportBug(error)
        return this.offerOtherLogin()
      }
      feedback.showLoading({ title: '登录中...', mask: true })
      const inviteCode = this.inviteCodeInput
      const { result } = await apiClient.callFunction({
        name: 'user',
        data: { action: 'login', data: { code, ...(inviteCode && { inviteCode }) } },
      })
      feedback.hideLoading()
      if (!result.success) return longToast(result.msg || '登录失败，请重试')
      const login = this.signIn(result.data, '微信用户')
      if (!login) return
      feedback.toast({ title: '登录成功', icon: 'success' })
      if (login.isNew && !login.userInfo.phone) this.showBindPhone = true
    },
    async offerOtherLogin() {
      const { confirm, cancel } = await feedback.modal({
        title: '微信授权未完成',
        content: '如你安装了多个微信，系统可能调起了非目标微信。可重试，或改用手机号登录。',
        confirmText: '手机登录',
        cancelText: '重试微信',
      })
      if (confirm) this.loginWithPhone()
      // Closed without an answer, it must not ask again for ever.
      else if (cancel) await this.doWechatAuth()
    },
    loginWithPhone() {
      this.showLoginPanel = true
    },

    /** Null when the login couldn't be kept; the user then knows why. */
    signIn(data: unknown, nameless: string): LoginResult | null {
      try {
        const login = readLoginResult(data)
        login.userInfo.nickName ||= nameless
        useUserStore().login({ ...login, userInfo: { ...login.userInfo } })
        this.showLoginPanel = false
        this.loadFigures()
        return login
      } catch (error) {
        longToast(failureText(error))
        return null
      }
    },
    async applyLoginResult({ data, phone, firstPassword }: PhoneLogin) {
      const login = this.signIn(data, `用户${phone.slice(7)}`)
      if (!login) return
      feedback.toast({ title: login.isNew ? '注册成功' : '登录成功', icon: 'success' })
      safeSet('lastLoginPhone', phone)
      safeSet('lastLoginHasPwd', login.userInfo.hasPassword)
      if (firstPassword) await this.autoSetPassword(firstPassword)
      else if (!login.userInfo.hasPassword) this.showSetPwdPanel = true
    },
    async autoSetPassword(password: string) {
      const session = captureSession()
      const { result } = await apiClient.callFunction({
        name: 'user',
        data: { action: 'setPassword', data: { password } },
      })
      if (!isSessionCurrent(session)) return
      if (result.success) {
        this.onPasswordSet()
        longToast('密码已生效，下次可直接密码登录')
      } else {
        this.showSetPwdPanel = true
        longToast(result.msg || '密码未生效，请重新设置')
      }
    },
    onPasswordSet() {
      this.showSetPwdPanel = false
      useUserStore().setUserInfo({ hasPassword: true })
      safeSet('lastLoginHasPwd', true)
    },

    async logout() {
      const { confirm } = await feedback.modal({ title: '退出登录', content: '确认退出当前账号吗？' })
      if (!confirm) return
      // The server forgets the login too; a failure doesn't keep anybody here.
      void apiClient.callServerAPI('/auth/logout')
      useUserStore().logout()
      feedback.toast('已退出登录')
    },
  },
})
