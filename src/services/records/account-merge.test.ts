// @vitest-environment node
import { createPinia, setActivePinia } from 'pinia'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { memoryStorage } from '@/host/fakes'
import { useUserStore } from '@/stores/user'
import {
  getHistoryRecords,
  removeHistoryRecords,
  saveHistoryRecord,
  updateHistoryRecord,
} from '@/utils/records/history-storage'
import { eraseAccountData, safeGet, safeSet } from '@/utils/storage/safe-storage'
import { mergeAccounts } from '../../../server/accounts/merge'
import { loadAreas } from '../../../server/frame/registry'
import { startApiServer, type ApiServer } from '../../../tests/support/api-server'
import { openDeviceAt } from '../../../tests/support/device'
import { claimLocalData, localClaimStatus } from './account-merge'
import { smartSync } from './history-sync-service'

let server: ApiServer
type User = ReturnType<ApiServer['newUser']>

beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())
beforeEach(() => {
  vi.useRealTimers()
  openDeviceAt(server.url)
  setActivePinia(createPinia())
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

const signIn = (user: User) => useUserStore().login({ ...user, userInfo: { id: user.id } })

const matters = (key = 'qimenHistory') => getHistoryRecords(key).map(({ matter }) => matter)

const castId = 1_700_000_000_000

test('after two accounts were joined the device hands over what only it had, once, and every link holds', async () => {
  const [old, kept] = [server.newUser(), server.newUser()]
  const ofKept = server.as(kept.accessToken)
  const record = (matter: string) => ({ id: castId, type: 'qimen', data: { id: castId, matter } })
  await ofKept.post('/paipan/history-sync', { records: [record('乙')] })

  signIn(old)
  for (const [at, matter] of ['甲', '丙', '丁'].entries())
    saveHistoryRecord('qimenHistory', { id: castId + at, matter })
  await smartSync()
  await server.as(old.accessToken).del(`/paipan/history-sync/${castId + 1}?type=qimen`)
  saveHistoryRecord('qimenHistory', { id: castId + 3, matter: '未上传' })
  safeSet('qimenCaseList', [
    { id: 5, matter: '甲案', historyRecordId: castId },
    { id: 6, matter: '旧案', historyRecordId: 12345 },
  ])
  // Several schools keep their cases in one list.
  saveHistoryRecord('maoshanQimenHistory', { id: castId, matter: '茅山' })
  safeSet('qimenChuantongCaseList', [{ id: 7, historyRecordId: castId }])
  safeSet('case_reminders', [{ id: 'r', caseId: 5, caseType: 'qimen', title: '甲案' }])
  safeSet('qimenAiChatMap', { [`record:${castId}`]: { history: [1], savedCaseId: 5 } })
  safeSet('personalSettings', { school: '旧', font: '大' })

  // This device is signed in to the kept account while another phone joins the two.
  signIn(kept)
  expect(await smartSync()).toMatchObject({ success: true })
  expect(matters()).toEqual(['乙'])
  mergeAccounts(server.db, await loadAreas(), old.id, kept.id)
  vi.setSystemTime(Date.now() + 60_000)
  safeSet('personalSettings', { school: '新' })
  expect(await smartSync()).toMatchObject({ success: true })

  const own = getHistoryRecords('qimenHistory')
  expect(matters().sort()).toEqual(['丁', '乙', '未上传', '甲'])
  const { id } = own.find(({ matter }) => matter === '甲')!
  const cases = safeGet<Record<string, unknown>[]>('qimenCaseList', [])
  const [linked, unlinked] = ['甲案', '旧案'].map((name) => cases.find(({ matter }) => matter === name))
  expect(linked).toMatchObject({ historyRecordId: id })
  expect(unlinked).not.toHaveProperty('historyRecordId')
  const [ofSchool] = getHistoryRecords('maoshanQimenHistory')
  expect(safeGet('qimenChuantongCaseList')).toMatchObject([{ historyRecordId: ofSchool!.id }])
  expect(safeGet('case_reminders')).toMatchObject([{ caseId: linked!.id }])
  expect(safeGet('qimenAiChatMap')).toMatchObject({
    [`record:${id}`]: { history: [1], savedCaseId: linked!.id },
  })
  expect(safeGet('personalSettings')).toEqual({ school: '新', font: '大' })

  expect(await smartSync()).toMatchObject({ success: true, restored: 0 })
  expect(getHistoryRecords('qimenHistory')).toEqual(own)
  expect((await ofKept.get('/paipan/history-sync')).data.records.qimen).toHaveLength(4)
})

test('what was changed and deleted without a network counts after the account was joined to another elsewhere', async () => {
  const [old, kept] = [server.newUser(), server.newUser()]
  const isCalled = (name: string) => (record: object) => (record as { name?: string }).name === name
  const upload = (user: User, sender: string, data: object, revision?: number) =>
    server.as(user.accessToken).post('/paipan/history-sync', {
      sender,
      records: [{ id: castId + 1, type: 'qimen', data, revision }],
    })
  await upload(kept, 'tablet', { name: '别人' })

  signIn(old)
  for (const [at, name] of ['删去', '改过', '又写', '留着'].entries())
    saveHistoryRecord('qimenHistory', { id: castId + at, name, matter: '旧' })
  await smartSync()
  const { revision } = (await server.as(old.accessToken).get('/paipan/history-sync')).data
  const elsewhere = (at: number, data: object) =>
    server.as(old.accessToken).post('/paipan/history-sync', {
      sender: 'tablet',
      records: [{ id: castId + at, type: 'qimen', data, revision }],
    })
  // Nothing of this goes out before the accounts are joined.
  removeHistoryRecords('qimenHistory', isCalled('删去'))
  removeHistoryRecords('qimenHistory', isCalled('又写'))
  updateHistoryRecord('qimenHistory', isCalled('改过'), { matter: '新' })
  useUserStore().logout()
  await elsewhere(1, { name: '改过', matter: '旧', feedback: '应了' })
  await elsewhere(2, { name: '又写', matter: '旧', feedback: '没应' })
  mergeAccounts(server.db, await loadAreas(), old.id, kept.id)

  signIn(kept)
  expect(await smartSync()).toMatchObject({ success: true })
  expect(await smartSync()).toMatchObject({ success: true })
  const present = getHistoryRecords('qimenHistory')
  expect(present.map(({ name }) => name).sort()).toEqual(['别人', '又写', '改过', '留着'].sort())
  expect(present.find(isCalled('改过'))).toMatchObject({ matter: '新', feedback: '应了' })
  const { data } = await server.as(kept.accessToken).get('/paipan/history-sync')
  expect(data.records.qimen).toHaveLength(4)
})

test('what a guest cast belongs to the first account that claims it, and so does what he adds later', async () => {
  const [user, other] = [server.newUser(), server.newUser()]
  const asGuest = (id: number, matter: string) => {
    useUserStore().logout()
    saveHistoryRecord('qimenHistory', { id: castId + id, matter })
  }
  asGuest(1, '甲')
  signIn(user)
  expect(matters()).toEqual([])
  expect(localClaimStatus()).toEqual({ available: true, retry: false })
  expect(claimLocalData()).toMatchObject({ success: true })
  expect(matters()).toEqual(['甲'])
  await smartSync()
  removeHistoryRecords('qimenHistory', () => true)
  await smartSync()

  asGuest(2, '乙')
  signIn(other)
  expect(localClaimStatus().available).toBe(false)
  expect(claimLocalData()).toEqual({ success: false, reason: 'already_claimed' })
  expect(matters()).toEqual([])

  signIn(user)
  expect(claimLocalData()).toMatchObject({ success: true, importedKeys: 1 })
  expect(await smartSync()).toMatchObject({ success: true })
  // The deleted cast came along, and the server knew better.
  expect(matters()).toEqual(['乙'])
  expect(localClaimStatus().available).toBe(false)
})

test('a deleted account leaves nothing of what it took over, and what a guest cast since', () => {
  const user = server.newUser()
  saveHistoryRecord('qimenHistory', { id: castId, matter: '甲' })
  signIn(user)
  saveHistoryRecord('qimenHistory', { id: castId + 1, matter: '乙' })
  expect(claimLocalData()).toMatchObject({ success: true })
  useUserStore().logout()
  saveHistoryRecord('qimenHistory', { id: castId + 2, matter: '丙' })
  eraseAccountData(String(user.id))
  expect(matters()).toEqual(['丙'])
})

test('what a guest adds after his account was joined to another belongs to that one', async () => {
  const [old, kept] = [server.newUser(), server.newUser()]
  const asGuest = (id: number, matter: string) => {
    useUserStore().logout()
    saveHistoryRecord('qimenHistory', { id: castId + id, matter })
  }
  asGuest(1, '甲')
  signIn(old)
  claimLocalData()
  saveHistoryRecord('qimenHistory', { id: castId + 3, matter: '丙' })
  asGuest(4, '丁')
  mergeAccounts(server.db, await loadAreas(), old.id, kept.id)
  signIn(kept)
  await smartSync()
  expect(matters()).toEqual(['丙', '甲'])
  expect(claimLocalData()).toMatchObject({ success: true })
  expect(localClaimStatus().available).toBe(false)
  asGuest(2, '乙')
  signIn(kept)
  expect(claimLocalData()).toMatchObject({ success: true, importedKeys: 1 })
  expect(matters().sort()).toEqual(['丁', '丙', '乙', '甲'])
})

test('a guest’s list that is claimed once more brings back no old name of a cast', async () => {
  const list = 'dadingshu_history'
  const asGuest = (id: string, subject: string) => {
    useUserStore().logout()
    saveHistoryRecord(list, { id: `${castId}_${id}`, subject })
  }
  const user = server.newUser()
  const claim = async () => {
    signIn(user)
    expect(claimLocalData()).toMatchObject({ success: true })
    expect(await smartSync()).toMatchObject({ success: true })
  }
  asGuest('a', '王女士')
  await claim()
  updateHistoryRecord(list, () => true, { subject: '王女士，次子', hasCase: true })
  await smartSync()
  asGuest('b', '李先生')
  await claim()
  const subjects = getHistoryRecords(list).map(({ subject }) => subject)
  expect(subjects.sort()).toEqual(['李先生', '王女士，次子'])
})

test('on a full device a claimed list that can’t be cleared is still there', () => {
  const room = { capacity: Infinity }
  const kept = memoryStorage()
  openDeviceAt(server.url, {
    ...kept,
    set(key, text) {
      const others = kept.keys().filter((each) => each !== key)
      const used = others.reduce((sum, each) => sum + kept.size(each), text.length)
      if (used > room.capacity) throw new DOMException('full', 'QuotaExceededError')
      kept.set(key, text)
    },
  })
  saveHistoryRecord('qimenHistory', { id: castId, matter: '甲'.repeat(50) })
  signIn(server.newUser())
  claimLocalData()
  room.capacity = kept.keys().reduce((sum, each) => sum + kept.size(each), 10)
  expect(removeHistoryRecords('qimenHistory', () => true)).toBeNull()
  expect(matters()).toEqual(['甲'.repeat(50)])
})
