import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import type { BaziBasic } from '@contracts/bazi/chart'
import type { LunduanResult } from '@contracts/bazi/lunduan'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { http, type HttpRequest } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import { bumpAccountEpoch } from '@/utils/storage/safe-storage'
import BaziLunduanAnalysis from './bazi-lunduan-analysis.vue'
import JudgementTab, { type JudgementPage } from './judgement-tab.vue'

const basic = { yearGan: '己', monthGan: '丁', dayGan: '丙', dayZhi: '寅', timeGan: '庚' } as BaziBasic
const result: LunduanResult = {
  overview: { dayGan: '丙', dayZhi: '寅', wealthLevel: { level: '中' } },
  yingqiCombo: { candidates: [] },
}
const view = {
  baseInfo: { wealthLevel: { level: '中' } },
  proShenQiang: {},
  proGeju: {},
  proXiJi: {},
  guoSanguan: {},
  dayunListComputed: [],
  yearlyCardsComputed: [],
  narrativeSections: [],
  dayunTagDescriptions: {},
  bottomKeyYears: [],
  allItems: [
    { domain: 'overview', subCategory: 'trend', text: '日主偏旺' },
    { domain: 'wealth', subCategory: 'source', text: '手艺换来收入' },
  ],
}
const refusal = { status: 500, body: { success: false, code: 1 } }
const good = (data: object): ScriptedAnswer => ({ body: { success: true, code: 0, data } })

/** The portraits are answered by the function; the statements always come. */
async function open(viewMode: 'portrait' | 'reference', portrait: (url: string) => ScriptedAnswer) {
  const server = scriptedHttp(({ url }: HttpRequest) =>
    url.includes('/compute/calendar') ? good(view) : portrait(url),
  )
  useFake(http, server)
  const mounted = mount(BaziLunduanAnalysis, {
    props: { viewMode, basic, lunduanResult: result, referenceYear: 2026 },
  })
  await flushPromises()
  return { mounted, sent: server.sent }
}

beforeEach(() => {
  useFake(storage, memoryStorage())
  bumpAccountEpoch()
})

const portraits = (url: string) =>
  url.includes('dayPillar')
    ? good({ dayPillar: '丙寅', xingge: '热心' })
    : good({ yearPillar: { image: '伤官', zuye: '家道有变' } })

test('one portrait that fails leaves the rest, and one tap brings it', async () => {
  let isDown = true
  const { mounted } = await open('portrait', (url) =>
    isDown && url.includes('four-pillars') ? refusal : portraits(url),
  )
  expect(mounted.text()).toContain('部分命理画像加载失败')
  expect(mounted.text()).toContain('财富 · 中')
  expect(mounted.text()).toContain('热心')
  isDown = false
  await mounted.get('.notice-bar').trigger('click')
  await flushPromises()
  expect(mounted.text()).toContain('家道有变')
  expect(mounted.text()).not.toContain('部分命理画像加载失败')
})

test('a portrait that was seen shows without a network', async () => {
  await open('portrait', portraits)
  const { mounted } = await open('portrait', () => refusal)
  expect(mounted.text()).toContain('热心')
})

test.each([
  ['12:00', ''],
  [undefined, '庚'],
])('with an hour assumed as %s the books are asked of the hour’s stem "%s"', async (assumedTime, hourGan) => {
  const server = scriptedHttp(({ url }: HttpRequest) => portraits(url))
  useFake(http, server)
  mount(JudgementTab, {
    props: { page: { basic, assumedTime, lunduanResult: result, currentYear: 2026 } as JudgementPage },
    global: { stubs: { LunduanV3: { template: '<div><slot name="portrait" :quiet="false" /></div>' } } },
  })
  await flushPromises()
  expect(server.sent.find(({ url }) => url.includes('four-pillars'))?.body).toMatchObject({ hourGan })
})

test('the references ask for no portrait and send no estimates', async () => {
  const { mounted, sent } = await open('reference', portraits)
  expect(sent).toHaveLength(1)
  expect(sent[0]!.body).toMatchObject({
    data: { overview: { dayGan: '丙', dayZhi: '寅' } },
    currentYear: 2026,
  })
  expect(JSON.stringify(sent[0]!.body)).not.toMatch(/wealthLevel|yingqiCombo/)
  expect(result.overview.wealthLevel).toBeDefined()
  expect(mounted.text()).toContain('日主偏旺')
})

test('a tap on a group leads to the first field of life that has something to say', async () => {
  const { mounted } = await open('reference', portraits)
  const scrollTo = vi.spyOn(pages, 'scrollTo').mockImplementation(() => {})
  await mounted
    .findAll('[role=tab]')
    .find((tab) => tab.text().startsWith('事业财富'))!
    .trigger('click')
  await flushPromises()
  expect(scrollTo.mock.lastCall?.[0]).toMatchObject({ selector: '#domain-wealth' })
  expect(mounted.get('#domain-wealth').text()).toContain('手艺换来收入')
})
