import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { http, type HttpRequest } from '@/host/http'
import { storage } from '@/host/storage'
import { saveToolVisibility } from '@/utils/app/tool-visibility'
import { bumpAccountEpoch } from '@/utils/storage/safe-storage'
import { selection } from './selection'
import { stepping } from './stepping'

const Page = defineComponent({ mixins: [stepping, selection], render: () => null })

const chart = (more: object): ScriptedAnswer => ({
  body: { success: true, data: { version: 'bazi-result-v1', ...more } },
})

interface Asked {
  birth: number[]
  selection?: object
}

/** Answers charts by the hour of birth; the servers of the readings that follow have nothing to say. */
function serve(answer: (asked: Asked) => ScriptedAnswer | Promise<ScriptedAnswer>) {
  const server = scriptedHttp((request: HttpRequest) =>
    request.url.includes('bazi-result') ? answer(request.body as Asked) : { status: 404 },
  )
  useFake(http, server)
  return server
}

function openAt(birthClock: string) {
  const page = mount(Page).vm
  page.setBirth({ birthClock })
  return page
}

beforeEach(() => {
  useFake(storage, memoryStorage())
  bumpAccountEpoch()
})

test('of two quick steps the later hour is shown, whichever answer comes first', async () => {
  const answers = new Map<number, (answer: ScriptedAnswer) => void>()
  serve(({ birth }) => new Promise((answer) => answers.set(birth[3]!, answer)))
  const page = openAt('1990-05-06 08:30')
  page.setBirth({ dstAdjusted: true })
  page.onChangeShichen(1)
  page.onChangeShichen(1)
  await vi.waitFor(() => expect([...answers.keys()]).toEqual([10, 12]))
  answers.get(12)!(chart({ basic: { dayGan: '辛', timeZhi: '午' } }))
  answers.get(10)!(chart({ basic: { dayGan: '辛', timeZhi: '巳' } }))
  await vi.waitFor(() => expect(page.baziLoading).toBe(false))
  expect([page.birthTime, page.basic.timeZhi]).toEqual(['1990年5月6日 12时00分', '午'])
  // Nobody may take another hour off.
  expect(page.dstAdjusted).toBe(false)
})

test('an hour that can’t be cast leaves no other chart under its time', async () => {
  serve(({ birth }) =>
    birth[3] === 8
      ? chart({ basic: { dayGan: '辛' } })
      : { status: 400, body: { success: false, msg: '出生时间超出范围' } },
  )
  const page = openAt('1990-05-06 08:30')
  await page.initData()
  expect(page.hasChart).toBe(true)
  // As if the first chart had come from the device.
  page.offlineSnapshot = true
  page.onChangeShichen(1)
  await vi.waitFor(() => expect(page.baziError).toBe('出生时间超出范围'))
  expect([page.hasChart, page.offlineSnapshot]).toEqual([false, false])
})

test('a reading that the next hour doesn’t have goes with the hour before', async () => {
  serve(({ birth }) =>
    chart({ basic: { dayGan: '辛' }, ...(birth[3] === 8 ? { chengguResult: { poem: '此命推来' } } : {}) }),
  )
  const page = openAt('1990-05-06 08:30')
  await page.initData()
  expect(page.chengguResult?.poem).toBe('此命推来')
  page.onChangeShichen(1)
  await vi.waitFor(() => expect(page.baziLoading).toBe(false))
  expect(page.chengguResult).toBeNull()
})

test.each([
  ['isn’t asked for where the maker doesn’t offer it', false, 0],
  ['offers no retry where the server doesn’t have it', true, 1],
])('生肖神数 %s', async (_name, shenshu, calls) => {
  saveToolVisibility({ shenshu })
  const server = serve(() => chart({ basic: { dayGan: '辛', yearZhi: '午' } }))
  const page = openAt('1990-05-06 08:30')
  await page.initData()
  expect(page.shenshuState).toBe('missing')
  expect(server.sent.filter(({ url }) => url.includes('shenshu'))).toHaveLength(calls)
})

test('another luck period begins with its own current year and month', async () => {
  const { sent } = serve(() => chart({ basic: { dayGan: '辛' } }))
  const page = openAt('1990-05-06 08:30')
  await page.initData()
  await page.selectBaziTime('liunian', 3)
  await page.selectBaziTime('liuyue', 5)
  await page.selectBaziTime('liunian', 4)
  await page.selectBaziTime('dayun', 2)
  const charts = sent.filter(({ url }) => url.includes('bazi-result'))
  expect(charts.slice(1).map(({ body }) => (body as Asked).selection)).toEqual([
    { liunian: 3 },
    { liunian: 3, liuyue: 5 },
    { liunian: 4 },
    { dayun: 2 },
  ])
})
