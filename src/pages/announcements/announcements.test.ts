import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openPage } from '../../../tests/support/open-page'
import { tap as tapOn } from '../../../tests/support/tap'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { apiClient } from '@/services/api/cloud-adapter'
import { safeSet } from '@/utils/storage/safe-storage'
import AnnouncementsPage from './announcements.vue'

const toast = vi.fn()
let isOnline: boolean
let sent: { path: string; method: string; body: Record<string, unknown> }[]

/** Forty announcements, the newest first. */
const board = Array.from({ length: 40 }, (_, at) => ({
  id: 40 - at,
  title: `第${40 - at}号`,
  content: '正文',
}))

function answerTo(path: string): unknown {
  if (path.endsWith('/meta')) return { enabled: true, canPublish: true }
  const query = new URLSearchParams(path.split('?')[1])
  const size = Number(query.get('pageSize'))
  const from = (Number(query.get('page')) - 1) * size
  return { list: board.slice(from, from + size), total: board.length }
}

beforeEach(() => {
  isOnline = true
  sent = []
  toast.mockReset()
  useFake(feedback, { toast, modal: async () => ({ confirm: false, cancel: true }) })
  vi.spyOn(apiClient, 'callServerAPI').mockImplementation(async (path, body = {}, method = 'POST') => {
    if (method !== 'GET') sent.push({ path, method, body: body as Record<string, unknown> })
    const result = isOnline
      ? { code: 0, success: true, msg: '', data: answerTo(path) }
      : { code: -1, success: false, msg: '网络请求失败', data: {} }
    return { result }
  })
})
afterEach(() => {
  vi.restoreAllMocks()
  document.body.innerHTML = ''
})

async function open() {
  const { wrapper, run, vm } = openPage(AnnouncementsPage)
  await flushPromises()
  // Sheets stand outside the page.
  const tap = async (words: string) => {
    const buttons = [...wrapper.element.querySelectorAll('button'), ...document.querySelectorAll('button')]
    const button = buttons.find(
      (each) => each.textContent!.includes(words) || each.getAttribute('aria-label') === words,
    )!
    await tapOn(button)
  }
  const titles = () => wrapper.findAll('.announcement h2').map((each) => each.text())
  return { wrapper, run, vm, tap, titles }
}

const titleField = () => document.querySelector<HTMLInputElement>('[placeholder="公告标题"]')!

test('what a writer typed survives a closed sheet and a save that failed', async () => {
  const { tap, vm } = await open()
  await tap('发布')
  for (const field of document.querySelectorAll<HTMLInputElement>('.announcement-editor .form-field')) {
    field.value = '写了很久'
    field.dispatchEvent(new Event('input'))
  }
  await tap('关闭')
  expect(vm.$options.methods!.hasUnsavedWork.call(vm)).toBe(true)
  await tap('发布')
  expect(titleField().value).toBe('写了很久')
  isOnline = false
  await tap('保存并发布')
  expect(toast).toHaveBeenLastCalledWith('网络请求失败')
  expect(titleField().value).toBe('写了很久')
  isOnline = true
  await tap('保存并发布')
  // The first try may have arrived all the same.
  expect(sent).toHaveLength(2)
  expect(sent[1]!.body.formKey).toBe(sent[0]!.body.formKey)
  expect(titleField()).toBeNull()
})

test('a typed comment waits on the phone until its reader gives it up', async () => {
  safeSet('access_token', 'token')
  const field = () => document.querySelector<HTMLTextAreaElement>('[placeholder="写下你的评论…"]')!
  const begin = async () => {
    const page = await open()
    await page.tap('评论，0 条评论')
    return page
  }
  const first = await begin()
  field().value = '想了很久'
  field().dispatchEvent(new Event('input'))
  await flushPromises()
  first.wrapper.unmount()
  const second = await begin()
  expect(field().value).toBe('想了很久')
  second.vm.$options.methods!.onWorkGivenUp.call(second.vm)
  second.wrapper.unmount()
  await begin()
  expect(field().value).toBe('')
})

test('a long board stays long when it is seen again, and stands without a network', async () => {
  const { run, tap, titles } = await open()
  await tap('加载更多')
  expect(titles()).toHaveLength(30)
  run('onShow')
  await flushPromises()
  expect(titles()).toHaveLength(30)
  isOnline = false
  run('onShow')
  await flushPromises()
  expect(titles()).toHaveLength(30)
  isOnline = true
  await tap('没有显示出来，点此重试')
  expect(new Set(titles()).size).toBe(40)
})

test('a guest is led to the login before he likes anything', async () => {
  safeSet('access_token', '')
  const { tap } = await open()
  await tap('点赞，0 次点赞')
  expect(toast).toHaveBeenLastCalledWith('登录后即可点赞、评论和收藏')
  expect(sent).toEqual([])
})
