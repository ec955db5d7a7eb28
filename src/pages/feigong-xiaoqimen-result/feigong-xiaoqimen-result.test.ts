import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test } from 'vitest'
import type { ComponentPublicInstance } from 'vue'
import { useFake } from '@/host/capability'
import { http } from '@/host/http'
import type { shareMixin } from '@/mixins/share'
import { storeResultParams } from '@/utils/charts/result-params'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import page from './feigong-xiaoqimen-result.vue'

const sign = (name: string, jixi: string) => ({ name, dizhi: '午', jixi, duanyu: `${name}之断` })

const palaces = [4, 9, 2, 3, 5, 7, 8, 1, 6].map((gong) => ({
  id: gong,
  cornerDizhi: '',
  bottomDizhi: '',
  bamenText: '休',
  doorColor: '#000000',
  stemList: [{ char: '辛', color: '#000000' }],
  raw: {
    gong,
    gongName: `第${gong}宫`,
    wuxing: '火',
    tiangan: ['辛'],
    bamen: { name: '休', duanyu: '宜静' },
    yuanshen: [sign('青龙', '黄')],
    tianxing: [sign('破', '黑')],
    isDayGanGong: gong === 9,
    isQinglongGong: gong === 9,
    isMingGong: gong === 5,
  },
}))
const chart = {
  chartData: {
    shiDizhi: '巳',
    dayGanZhi: '辛巳',
    qinglongGong: 9,
    qinglongGua: '离',
    mingGong: { gong: 5 },
  },
  outerRing: { 午: { ys: '青龙', ysJixi: '黄', tx: '破', txJixi: '黑' } },
  displayPalaces: palaces,
}

let asked: unknown[]

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  asked = []
  const server = serveQimen()
  const request: typeof server.request = (call) => {
    if (!call.url.endsWith('feigong-xiaoqimen')) return server.request(call)
    asked.push(call.body)
    return Promise.resolve({ status: 200, headers: {}, body: { success: true, data: chart } })
  }
  useFake(http, { ...server, request })
})

test('each fact of a board stands beside its own label, and a palace tells what falls into it', async () => {
  const moment = { year: 2026, month: 9, day: 4, hour: 10, minute: 5 }
  const paramsKey = storeResultParams('feigong_xiaoqimen_result_params', { ...moment, shiDizhi: '巳' })
  const { wrapper, vm } = openPage<InstanceType<typeof shareMixin>>(page, { paramsKey })
  await flushPromises()
  expect(vm.shareState()).toMatchObject({
    ju: '辛巳日 巳时 · 青龙离9宫',
    palaces: Array.from({ length: 9 }, () => ({ door: '休', stemSky: '辛' })),
  })
  const facts = wrapper.findAll('.info-table').at(-1)!.text().replace(/\s/g, '')
  expect(facts).toBe('时支巳时日柱辛巳命宫中五青龙离9宫')
  expect(wrapper.find('.plain-board .top:nth-child(2)').text()).toBe('青龙破')
  await wrapper.findAll('.small-palace')[1]!.trigger('click')
  const sheet = document.body.textContent + wrapper.text()
  for (const words of ['第9宫 · 火', '青龙落宫', '当日天干辛所在宫']) expect(sheet).toContain(words)
})

test('a cast that is no longer kept asks for nothing and offers no further try', async () => {
  const { wrapper } = openPage<ComponentPublicInstance>(page, { paramsKey: 'gone' })
  await flushPromises()
  expect(wrapper.text()).toBe('排盘参数已失效，请返回重新起盘')
  expect(asked).toEqual([])
})
