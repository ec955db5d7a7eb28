import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { compute as yicuojin } from '../../../server/compute/yicuojin.ts'
import { compute as yizhan } from '../../../server/compute/yizhan.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import type { CastRecord } from '@/mixins/cast-records'
import { mergePageHooks } from '@/page-hooks'
import { getHistoryRecords } from '@/utils/records/history-storage'
import CharactersForm from './components/characters-form.vue'
import ShenmiaoForm from './components/shenmiao-form.vue'
import { verdictRows } from './verdict'

let asked: string[]
let failing: string
let questions: unknown[]

const plugins = { global: { plugins: [mergePageHooks] } }
const openForm = () => {
  const { vm } = mount(CharactersForm, plugins)
  Object.assign(vm, { matter: '问房子', characters: ['天', '地', '国'] })
  return vm
}
const settled = (vm: { readingLoading: boolean }) => vi.waitFor(() => expect(vm.readingLoading).toBe(false))
const records = (key = 'yicuojinHistory') => getHistoryRecords(key)

beforeEach(() => {
  asked = []
  questions = []
  failing = ''
  useFake(storage, memoryStorage())
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => {
      if (url.endsWith('/care')) return { body: { success: true, data: {} } }
      const { action } = body as { action: string }
      asked.push(action)
      if (action === failing) return { status: 400, body: { success: false, msg: '服务维护中' } }
      const compute = url.endsWith('/yizhan') ? yizhan : yicuojin
      return { body: { success: true, data: await compute(body as never, {} as never) } }
    }),
  )
  useFake(feedback, {
    toast: () => {},
    hideLoading: () => {},
    modal: async (question: unknown) => {
      questions.push(question)
      return { confirm: false } as never
    },
  })
})

test('a reading that failed half-way is kept once, when the retry succeeds', async () => {
  const vm = openForm()
  failing = 'chart'
  vm.submit()
  vm.submit()
  await settled(vm)
  expect([vm.readingError !== '', vm.result, records()]).toEqual([true, null, []])
  failing = ''
  vm.retryReading()
  await settled(vm)
  expect(asked).toEqual(['input', 'chart', 'input', 'chart'])
  expect(records()).toHaveLength(1)
  expect(records()[0]).toMatchObject({
    matter: '问房子',
    mode: '三字起卦',
    charA: '天',
    charB: '地',
    charC: '国',
    inner: 4,
    outer: 6,
    moving: 2,
    strokeC: 8,
    hexName: '水雷屯',
  })
})

test('what is typed meanwhile ends the reading, which leaves no record', async () => {
  const vm = openForm()
  vm.submit()
  vm.onYicuojinInput()
  expect(vm.readingLoading).toBe(false)
  await vi.waitFor(() => expect(asked).toEqual(['input']))
  await new Promise((done) => setTimeout(done))
  expect([vm.result, records()]).toEqual([null, []])
})

test('the button leaves with an answer, and is back with other words', async () => {
  const characters = mount(CharactersForm, plugins)
  await characters.setData({ characters: ['天', '地', '国'] })
  characters.vm.submit()
  const shenmiao = mount(ShenmiaoForm, plugins)
  await shenmiao.setData({ shenmiaoText: '天山' })
  shenmiao.vm.submitShenmiao()
  for (const form of [characters, shenmiao]) {
    await settled(form.vm)
    await form.vm.$nextTick()
    expect(form.find('.foot-bar').exists()).toBe(false)
    await form.find('input').setValue('人')
    expect(form.find('.foot-bar').exists()).toBe(true)
  }
})

test('a character without known strokes is named, and nothing is read', async () => {
  const vm = openForm()
  vm.characters = ['天', 'A', '国']
  vm.submit()
  await settled(vm)
  expect(questions).toMatchObject([{ title: '汉字未收录', content: '「A」未收录\n\n请更换为常用字' }])
  expect([vm.result, vm.readingError, records()]).toEqual([null, '', []])
})

test('an earlier cast is read again without a new record, and one without its trigrams isn’t made up', async () => {
  const vm = openForm()
  const record = { id: 1, storageKey: 'yicuojinHistory', charA: '山', charB: '水', charC: '人' } as CastRecord
  expect(vm.applyHistory(record)).toBe(false)
  expect([asked, vm.characters.join('')]).toEqual([[], '天地国'])
  expect(vm.applyHistory({ ...record, inner: 4, outer: 6, moving: 2 })).toBe(true)
  await settled(vm)
  expect([asked, vm.result?.hexName, vm.readCharacters, records()]).toEqual([
    ['chart'],
    '水雷屯',
    '山水人',
    [],
  ])
})

test('神妙占 keeps each sign, and opens an earlier one by its number, also when that is a text', async () => {
  const { vm } = mount(ShenmiaoForm, plugins)
  vm.shenmiaoText = '天山'
  vm.submitShenmiao()
  await settled(vm)
  expect(vm.shenmiaoResult?.text).toMatch(/^《周易》丰卦初九/)
  expect(records('shenmiaoHistory')).toMatchObject([{ number: 325, inputText: '天山' }])
  const again = mount(ShenmiaoForm, {
    ...plugins,
    props: { recent: { id: 3, number: '12', inputText: '日月' } },
  }).vm
  await settled(again)
  expect([again.shenmiaoText, again.shenmiaoResult?.number]).toEqual(['日月', 12])
  expect(records('shenmiaoHistory')).toHaveLength(1)
})

test('a verdict is told by sentences, its grade first', () => {
  expect(verdictRows('初吉后凶。中平之象；宜守').map(({ text }) => text)).toEqual([
    '【中平】',
    '初吉后凶',
    '中平之象',
    '宜守',
  ])
  expect(verdictRows('')).toEqual([])
})
