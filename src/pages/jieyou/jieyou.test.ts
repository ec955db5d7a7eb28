import { createPinia, setActivePinia } from 'pinia'
import type { ComponentPublicInstance } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http, type HttpRequest } from '@/host/http'
import { useUserStore } from '@/stores/user'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import jieyou from './jieyou.vue'

type Page = ComponentPublicInstance<
  object,
  object,
  {
    question: string
    gender: string
    records: object[]
    mainMode: string
    switchMode(mode: string): void
    startCast(): Promise<void>
  }
>

const record = { id: 7, question: '离婚还是不离', status: 'pending', castTime: '2027-01-31T09:05' }

beforeEach(() => {
  setActivePinia(createPinia())
  openDeviceAt('http://localhost')
  signInAs(1)
})

test('the next user of the phone finds neither the question nor the records of the one before', async () => {
  let list: object[] = [record]
  const answer = ({ url }: HttpRequest) => ({
    body: {
      code: 0,
      msg: '',
      data: url.includes('settings') ? { enabled: true } : { list, total: list.length },
    },
  })
  useFake(http, scriptedHttp(answer))
  const { vm, run, wrapper } = openPage<Page>(jieyou)
  vm.question = '离婚还是不离'
  vm.switchMode('records')
  await vi.waitFor(() => expect(wrapper.text()).toContain('离婚还是不离'))

  run('onHide')
  signInAs(2)
  list = []
  run('onShow')
  await vm.$nextTick()
  expect(wrapper.text()).not.toContain('离婚还是不离')
  expect(vm.question).toBe('')
})

test('what was typed outlives a change of mode and a closed app, and is nobody else’s', async () => {
  useFake(http, scriptedHttp({ body: { code: 0, msg: '', data: { enabled: true, list: [], total: 0 } } }))
  const nameIn = ({ wrapper }: ReturnType<typeof openPage<Page>>) =>
    wrapper.find<HTMLInputElement>('.report-desk input').element.value
  const openReports = async ({ vm }: ReturnType<typeof openPage<Page>>) => {
    vm.switchMode('ask')
    vm.switchMode('vip')
    await vm.$nextTick()
  }
  const first = openPage<Page>(jieyou)
  first.vm.question = '离婚还是不离'
  await openReports(first)
  await first.wrapper.find('.report-desk input').setValue('周晓岚')
  await openReports(first)
  expect(nameIn(first)).toBe('周晓岚')

  const again = openPage<Page>(jieyou)
  await openReports(again)
  expect([again.vm.question, nameIn(again)]).toEqual(['离婚还是不离', '周晓岚'])

  signInAs(2)
  again.run('onShow')
  await again.vm.$nextTick()
  expect([again.vm.question, nameIn(again)]).toEqual(['', ''])
})

test('a question whose answer got lost stays, and is sent again as the same', async () => {
  const sent: Record<string, unknown>[] = []
  const server = scriptedHttp(({ url, body }: HttpRequest) => {
    if (!url.endsWith('/jieyou/cast')) return { body: { code: 0, msg: '', data: { enabled: true } } }
    sent.push(body as Record<string, unknown>)
    return new Error('the network went away')
  })
  useFake(http, server)
  const { vm } = openPage<Page>(jieyou)
  vm.question = '这笔钱还能要回来吗'
  await vm.$nextTick()
  await vm.startCast()
  await vm.startCast()
  expect(vm.question).toBe('这笔钱还能要回来吗')
  expect(sent).toHaveLength(2)
  expect(sent[1]!.formKey).toBe(sent[0]!.formKey)
})

test('a woman who fills in her profile while the tab is open asks as a woman, unless she has begun a question', async () => {
  useFake(http, scriptedHttp({ body: { code: 0, msg: '', data: { enabled: true } } }))
  const { vm } = openPage<Page>(jieyou)
  expect(vm.gender).toBe('男')
  useUserStore().setUserInfo({ gender: 2 })
  await vm.$nextTick()
  expect(vm.gender).toBe('女')
  vm.question = '他什么时候回来'
  useUserStore().setUserInfo({ gender: 1 })
  await vm.$nextTick()
  expect(vm.gender).toBe('女')
})
