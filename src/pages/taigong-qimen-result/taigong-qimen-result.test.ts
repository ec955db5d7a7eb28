import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test } from 'vitest'
import { useFake } from '@/host/capability'
import { http } from '@/host/http'
import type { shareMixin } from '@/mixins/share'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import page from './taigong-qimen-result.vue'

const palaces = [4, 9, 2, 3, 5, 7, 8, 1, 6].map((id) => ({
  id,
  gongName: `${id}`,
  bashen: '符',
  jiuxing: '蓬',
  bamen: '休',
  bamenJixi: '吉',
  dizhi: '子',
  isMing: id === 1,
  isYun: id === 9,
  isCenter: id === 5,
}))
const view = {
  keGan: '己',
  keDizhi: '丑',
  mingGong: '坎',
  mingDizhi: '子',
  mingWuxing: '水',
  yunGong: '离',
  yunDizhi: '午',
  yunWuxing: '火',
  wuxingRel: '克',
  wuxingRelDesc: '命克运',
  palaces,
  shierGongList: [],
  shierGongMap: { 巳: '运气', 子: '命' },
  duanyuList: [{ title: '命宫', content: '休门在命' }],
}

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  const server = serveQimen()
  const request: typeof server.request = (call) =>
    call.url.endsWith('taigong-view')
      ? Promise.resolve({ status: 200, headers: {}, body: { success: true, data: view } })
      : server.request(call)
  useFake(http, { ...server, request })
})

test('a board shows where 命 and 运 stand, its twelve palaces around it and what is said of it', async () => {
  const moment = { year: '2026', month: '9', day: '4', hour: '10', minute: '5' }
  const { wrapper, vm } = openPage<InstanceType<typeof shareMixin>>(page, { ...moment, level: 'day-hour' })
  await flushPromises()
  const facts = wrapper.findAll('.info-table').at(-1)!.text().replace(/\s/g, '')
  expect(facts).toBe('层级日命时运刻柱己丑命宫坎（子）运宫离（午）五行命水克运火命克运')
  const cells = wrapper.findAll('.plain-palace').map((cell) => cell.text())
  expect(cells.map((text) => /[命运]/.exec(text)?.[0] ?? '').join()).toBe(',运,,,,,,命,')
  expect(wrapper.findAll('.plain-rim.top').map((mark) => mark.text())).toEqual(['运气', '', ''])
  expect(wrapper.text()).toContain('休门在命')
  expect(vm.shareState()).toMatchObject({
    palaces: { length: 9 },
    interpretations: [{ label: '命宫', content: '休门在命' }],
  })
})
