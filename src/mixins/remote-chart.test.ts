import { mount } from '@vue/test-utils'
import { defineComponent } from 'vue'
import { beforeEach, expect, test } from 'vitest'
import { asRecord, text } from '@contracts/read'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { makeRemoteChartMixin } from './remote-chart'

const readPlace = (answer: unknown) => ({ place: text(asRecord(answer), 'place') })

/** A page that asks where a lost thing is. */
const LostThing = defineComponent({
  mixins: [makeRemoteChartMixin('xunwu', 'loadXunwuChart', readPlace)],
  template: `
    <p v-if="xunwuLoading">正在寻找…</p>
    <button v-else-if="xunwuError" @click="loadXunwuChart({ thing: '钥匙' })">{{ xunwuError }}</button>
    <p v-else>{{ xunwuChart?.place }}</p>`,
})

let answers: ((answer: ScriptedAnswer) => void)[]
const found = (place: unknown): ScriptedAnswer => ({ body: { success: true, data: { place } } })
const settled = () => new Promise((done) => setTimeout(done))

beforeEach(() => {
  answers = []
  useFake(storage, memoryStorage())
  useFake(
    http,
    scriptedHttp(() => new Promise((answer) => answers.push(answer))),
  )
})

test('the page shows the answer to its latest question', async () => {
  const page = mount(LostThing)
  const keys = page.vm.loadXunwuChart({ thing: '钥匙' } as never)
  expect(page.vm.loadXunwuChart({ thing: '钥匙' } as never)).toBe(keys)
  const purse = page.vm.loadXunwuChart({ thing: '钱包' } as never)
  answers[0]!(found('东'))
  expect(await keys).toBeNull()
  expect(page.text()).toBe('正在寻找…')
  answers[1]!(found('西'))
  expect(await purse).toEqual({ place: '西' })
  await settled()
  expect(page.text()).toBe('西')
  expect(answers).toHaveLength(2)
})

test('a failure shows its reason on the page, and a cancelled question shows nothing', async () => {
  const page = mount(LostThing)
  void page.vm.loadXunwuChart({ thing: '钥匙' } as never)
  answers[0]!(found(undefined))
  await settled()
  expect(page.text()).toBe('排盘结果不完整，请重试')
  await page.get('button').trigger('click')
  page.vm.cancelXunwuChart()
  answers[1]!(found('东'))
  await settled()
  expect(page.text()).toBe('')
})

test('a refresh that nobody asked for leaves what is being read, also when it fails', async () => {
  const page = mount(LostThing)
  void page.vm.loadXunwuChart({ minute: 1 } as never)
  answers[0]!(found('东'))
  await settled()
  void page.vm.loadXunwuChart({ minute: 2 } as never, { steady: true })
  expect(page.vm.xunwuChart).toEqual({ place: '东' })
  answers[1]!(found(undefined))
  await settled()
  expect(page.vm).toMatchObject({ xunwuChart: { place: '东' }, xunwuError: '排盘结果不完整，请重试' })
})
