import type { Calls } from '@contracts/calls'
import { isRecord } from '@contracts/read'
import { defineStore } from 'pinia'
import { computed, onScopeDispose, ref } from 'vue'
import { events } from '@/host/events'
import { clearToken, getRefreshToken, getToken, refreshAccessToken, setToken } from '@/services/api/tokens'
import { logWithSource } from '@/utils/logger'
import {
  bumpAccountEpoch,
  captureSession,
  currentAccountId,
  isSessionCurrent,
  recheckAccount,
  safeGet,
  safeRemove,
  safeSet,
} from '@/utils/storage/safe-storage'
import { sessionHooks } from '@/utils/account/session-hooks'
import { reportBug, standIn } from '@/utils/app/crash-reporter'

/** The user as the server sends it, stored whole. */
export interface UserInfo {
  id?: number | string
  userId?: number | string
  user_id?: number | string
  nickName?: string
  avatarUrl?: string
  phone?: string
  hasPassword?: boolean
  openid?: string
  mbtiType?: string
  inviteCode?: string
  invite_code?: string
  recordSourceIds?: (number | string)[]
  [field: string]: unknown
}

/** The data of a successful login's answer. */
export interface LoginResult {
  accessToken?: string
  refreshToken?: string
  userInfo?: UserInfo
  isNew?: boolean
  [field: string]: unknown
}

/** A token that ends sooner than this is renewed when the app starts. */
const renewAheadMs = 5 * 60_000

export const useUserStore = defineStore('user', () => {
  const userInfo = ref<UserInfo | null>(null)
  const isLoggedIn = ref(false)
  const token = ref('')
  const refreshToken = ref('')

  const displayName = computed(() => userInfo.value?.nickName || '易占用户')
  const avatarUrl = computed(() => userInfo.value?.avatarUrl || '')
  const openid = computed(() => userInfo.value?.openid || '')

  /** Each operation takes a number: an answer counts only while no later operation has begun. */
  let latestChange = 0

  const log = (message: string, error: unknown) => logWithSource('error', 'stores/user', message, error)

  function reloadTokens() {
    token.value = getToken()
    refreshToken.value = getRefreshToken()
  }

  /** Makes everything that still runs for the account give up. */
  function resetSync() {
    sessionHooks.resetNotesSync()
    sessionHooks.resetHistoryAutoSync()
    sessionHooks.clearPendingSync()
  }

  function forgetUser() {
    latestChange += 1
    userInfo.value = null
    isLoggedIn.value = false
    token.value = ''
    refreshToken.value = ''
    resetSync()
  }

  /** Answers whether the device could keep it. */
  function keepUser({ recordMergeSources: _, ...user }: UserInfo): boolean {
    // Former versions kept a row there for each record of a joined account; see services/records/joined-accounts.
    userInfo.value = user
    isLoggedIn.value = true
    return safeSet('userInfo', user)
  }

  /** Another tab of the browser logged in or out, or renewed the tokens. */
  function followOtherTab(key: string | null) {
    if (key && !['access_token', 'refresh_token', 'userInfo'].includes(key)) return
    const former = currentAccountId()
    const isReplaced = recheckAccount()
    if (isReplaced) events.emit('auth:cleared')
    // Renews nothing: on a phone whose clock is ahead two tabs would wake each other with ever new tokens.
    readStoredUser()
    if (isReplaced && former !== 'guest') events.emit('auth:left-elsewhere')
  }

  const listeners = {
    'auth:cleared': forgetUser,
    'auth:tokens': reloadTokens,
    'storage:outside': followOtherTab,
  }
  for (const [name, listener] of Object.entries(listeners)) events.on(name, listener)
  onScopeDispose(() => {
    for (const [name, listener] of Object.entries(listeners)) events.off(name, listener)
  })

  function readStoredUser() {
    latestChange += 1
    try {
      reloadTokens()
      if (token.value && !safeGet('access_token')) setToken(token.value, refreshToken.value)
      userInfo.value = (token.value && safeGet<UserInfo>('userInfo')) || null
      isLoggedIn.value = userInfo.value !== null
    } catch (error) {
      if (!reportBug(error)) log('[userStore] 恢复本地数据失败', error)
    }
  }

  function restoreFromStorage() {
    readStoredUser()
    if (token.value && refreshToken.value && expiresSoon(token.value)) void refreshAccessToken()
  }

  /** Throws a sentence for the user when the login can't be kept; then nobody is signed in. */
  function login(result: LoginResult) {
    forgetUser()
    bumpAccountEpoch()
    safeRemove('userInfo')
    if (!result.accessToken) return clearToken()
    const user = userIn(result)
    // Without an id the device would file his records under the guest, where the next account could claim them.
    if (!(user.id || user.userId || user.user_id)) return refuseLogin('登录失败，请重试')
    const areTokensKept = setToken(result.accessToken, result.refreshToken ?? '', { replace: true })
    if (!areTokensKept || !keepUser(user)) return refuseLogin('登录状态暂时无法保存，请重试')
    const session = captureSession()
    sessionHooks.runHistoryAutoSync({ force: true }).catch(reportBug)
    queueMicrotask(() => {
      if (isSessionCurrent(session)) sessionHooks.syncNotes().catch(reportBug)
    })
  }

  function refuseLogin(message: string): never {
    clearToken()
    safeRemove('userInfo')
    throw new Error(message)
  }

  function logout() {
    clearToken()
    safeRemove('userInfo')
  }

  /** The answer to a call, unless the account changed or a later operation began meanwhile. */
  async function callForUser<Action extends keyof Calls['user']>(
    action: Action,
    data: Calls['user'][Action],
  ): Promise<{ data: unknown } | null> {
    latestChange += 1
    const change = latestChange
    const session = captureSession()
    // A start needs no calls: their code comes with the first one.
    const api = await import('@/services/api/cloud-adapter').catch(standIn(null))
    if (!api) return null
    const { result } = await api.apiClient.callFunction({ name: 'user', data: { action, data } })
    return change === latestChange && isSessionCurrent(session) && result.code === 0 ? result : null
  }

  async function fetchUserInfo(): Promise<UserInfo | null> {
    const answer = await callForUser('getProfile', {})
    if (!answer || !isRecord(answer.data)) return null
    keepUser({ ...userInfo.value, ...answer.data })
    return answer.data
  }

  async function updateProfile(changes: Partial<UserInfo>): Promise<boolean> {
    if (!(await callForUser('updateProfile', { nick_name: changes.nickName }))) return false
    keepUser({ ...userInfo.value, ...changes })
    return true
  }

  function setUserInfo(changes: Partial<UserInfo>) {
    if (!changes || !Object.keys(changes).length) return
    latestChange += 1
    reloadTokens()
    if (token.value) keepUser({ ...userInfo.value, ...changes })
    else forgetUser()
  }

  return {
    userInfo,
    isLoggedIn,
    token,
    refreshToken,
    displayName,
    avatarUrl,
    openid,
    restoreFromStorage,
    login,
    logout,
    fetchUserInfo,
    updateProfile,
    setUserInfo,
    setToken: (access = '', refresh = '') => setToken(access, refresh),
  }
})

/** Some answers are the user himself, with the tokens beside his fields. Those don't belong into his record. */
function userIn(result: LoginResult): UserInfo {
  const user: UserInfo = { ...(result.userInfo ?? result) }
  for (const name of ['accessToken', 'refreshToken', 'isNew']) delete user[name]
  return user
}

/** False for a token that doesn't tell its end. */
function expiresSoon(token: string): boolean {
  try {
    const [, payload, signature] = token.split('.')
    if (!payload || !signature) return false
    const { exp } = JSON.parse(atob(payload.replace(/-/g, '+').replace(/_/g, '/'))) as { exp?: number }
    return exp !== undefined && exp * 1000 - Date.now() < renewAheadMs
  } catch {
    return false
  }
}
