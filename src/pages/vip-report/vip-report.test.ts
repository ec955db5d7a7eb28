import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { safeSet } from '@/utils/storage/safe-storage'
import { openPage } from '../../../tests/support/open-page'
import VipReportPage from './vip-report.vue'

const report = {
  meta: { name: '周晓岚', text: '', contentVersion: '1' },
  boardCount: 1,
  cardCount: 1,
  recordId: 7,
  boards: [{ id: 'self', sectionId: 'self', sectionTitle: '自我', readingMode: 'original', cards: [] }],
}

let asked: string[] = []
let answer: { status: number; body: object }
const logIn = (id: number) => {
  safeSet('userInfo', { id })
  safeSet('access_token', `token of ${id}`)
}
beforeEach(() => {
  asked = []
  answer = { status: 200, body: { code: 0, msg: '', data: report } }
  useFake(storage, memoryStorage())
  useFake(feedback, { toast: () => {} })
  useFake(
    http,
    scriptedHttp(({ url }) => {
      asked.push(url.replace(/.*\/api/, ''))
      return answer
    }),
  )
  logIn(1)
})

const open = (query = {}) => openPage<InstanceType<typeof VipReportPage>>(VipReportPage, query)

test('a report is asked for once, however often the page is shown', async () => {
  safeSet('vipReportForm', { name: '周晓岚' })
  const { vm, run } = open()
  run('onShow')
  await flushPromises()
  run('onShow')
  expect(vm.report?.meta.name).toBe('周晓岚')
  expect(asked).toEqual(['/vip-report/generate'])
})

test('the next user of the phone sees nothing of it, nor does his login take over the birth', async () => {
  safeSet('vipReportForm', { name: '周晓岚' })
  const { vm, run } = open()
  await flushPromises()
  logIn(2)
  run('onShow')
  expect(vm.report).toBeNull()
  expect(open().vm.errMsg).toBe('未获取到出生信息，请返回重新填写')
  expect(asked).toHaveLength(1)
})

test('a lost connection can be tried again, a report that is gone can’t', async () => {
  answer = { status: 500, body: { code: 500, msg: '服务器忙' } }
  const { vm, wrapper } = open({ id: '7' })
  await flushPromises()
  expect(wrapper.text()).toContain('重试')
  answer = { status: 404, body: { code: 404, msg: '报告不存在或已删除' } }
  await vm.load()
  expect(wrapper.text()).toContain('报告不存在或已删除')
  expect(wrapper.text()).not.toContain('重试')
})
