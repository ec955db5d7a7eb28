import { beforeEach, expect, test, vi } from 'vitest'
import type { Component, ComponentPublicInstance } from 'vue'
import { cardIds } from '@contracts/cards'
import type { JsonRecord } from '@contracts/read'
import { useFake } from '@/host/capability'
import { scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http, type HttpRequest } from '@/host/http'
import { pages, type OpenPage } from '@/host/pages'
import { pageFiles } from '@/page-files'
import { filled } from '../../scripts/filled-pages'
import type { Call, Compute } from '../../server/frame/call'
import { readShownReading } from '../../server/methods/jinkue/page'
import { openDeviceAt, signInAs } from '../../tests/support/device'
import { openPage } from '../../tests/support/open-page'

// Somebody types another question on a chart, and the network is gone. What was said to the former one must be nowhere:
// not on the page, not in what is shared, not in what the AI is told.

const computes = import.meta.glob<{ compute: Compute }>(['../../server/compute/*.ts', '!**/*.test.ts'])

let isOnline = true

async function answer({ url, body }: HttpRequest): Promise<ScriptedAnswer> {
  const load = computes[`../../server/compute/${url.split('/').at(-1)}.ts`]
  if (!isOnline) throw new Error('The network is gone')
  // 金口诀 alone asks for its answer apart from the chart.
  if (url.endsWith('/jinkue-practical-assist'))
    return { body: { code: 0, data: { jieshuoData: readShownReading(body as JsonRecord) } } }
  if (!load) return { status: 404, body: { success: false, msg: '' } }
  const data = await (await load()).compute(body as JsonRecord, {} as Call)
  return { body: { success: true, data: JSON.parse(JSON.stringify(data)) as unknown } }
}

beforeEach(() => {
  isOnline = true
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(http, scriptedHttp(answer))
  useFake(feedback, { toast: () => {}, hideLoading: () => {} })
  vi.spyOn(pages, 'open').mockImplementation(() => {})
  vi.spyOn(pages, 'prepare').mockImplementation(() => {})
})

type Page = ComponentPublicInstance & {
  getAiPanData(): { answer?: { verdict: string } | null; verdict?: { summary: string } } | null
  shareState(): JsonRecord
}

const tarotCards = cardIds.tarot
  .slice(0, 3)
  .map((id, at) => ({ id, isReversed: false, positionName: '过去现在未来'.slice(2 * at, 2 * at + 2) }))
const tarot = `pages/tarot-result/tarot-result?spreadId=three&question=搬家好吗&cards=${encodeURIComponent(JSON.stringify(tarotCards))}`

test.each([
  ['pages/meihua-result/meihua-result', 'onMatterInput'],
  ['pages/liuren-result/liuren-result', 'onMatterInput'],
  ['pages/liuyao-result/liuyao-result', 'onOccupyInput'],
  ['pages/jinkue-result/jinkue-result', 'onMatterInput'],
  ['pages/qimen-result/qimen-result', 'onMatterInput'],
  ['pages/qimen-chuantong-result/qimen-chuantong-result', 'onMatterInput'],
  ['pages/geomancy-result/geomancy-result', 'onMatterInput'],
  [tarot, 'onQuestionInput'],
])('%s says nothing to another question than the one that stands there', async (address, typing) => {
  const [route = '', query = ''] = (address.includes('?') ? address : filled(address)).split('?')
  const options = Object.fromEntries(query.split('&').map((each) => each.split('=') as [string, string]))
  const shown = { id: 1, route, options, vm: null } as unknown as OpenPage
  vi.spyOn(pages, 'of').mockImplementation(() => shown)
  vi.spyOn(pages, 'top').mockImplementation(() => shown)
  const { default: page } = await pageFiles[`./${route}.vue`]!()
  const { vm, wrapper } = openPage<Page>(page as Component, options)
  Object.assign(shown, { vm })
  const type = (question: string) =>
    void (vm as unknown as Record<string, (text: string) => void>)[typing]!(question)
  const said = () => {
    const { answer, verdict } = vm.getAiPanData() ?? {}
    return answer?.verdict || verdict?.summary || ''
  }
  const all = () => wrapper.text() + JSON.stringify([vm.shareState(), vm.getAiPanData()])

  await vi.waitFor(() => expect(said()).not.toBe(''), 10_000)
  type('钥匙找得回来吗')
  await vi.waitFor(() => expect(said()).toMatch(/找/), 10_000)
  const former = said()
  expect(wrapper.text()).toContain(former)

  isOnline = false
  type('明天会不会下雨')
  await vm.$nextTick()
  expect(all()).not.toContain(former)
  // Until the failure is told, where the answer would stand.
  await vi.waitFor(() => expect(wrapper.find('.answer-failed').exists()).toBe(true), 10_000)
  expect(all()).not.toContain(former)
})
