import { emptyBaziAnswer } from '@contracts/bazi/chart'
import { readHeluoResult, type HeluoResult } from '@contracts/bazi/heluo'
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { useFake } from '@/host/capability'
import { scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { http } from '@/host/http'
import type { AssistPage } from '../props'
import HeluoModule from './heluo.vue'

const period = (startAge: number, guaShort: string, source: string) => ({
  startAge,
  period: `${startAge}-${startAge + 8}岁`,
  guaName: `${guaShort}卦`,
  guaShort,
  source,
  yaoName: '初爻',
  yaoType: '阳爻',
  yaoPos: 0,
  luck: '吉',
  luckLevel: 'good',
  yijing: `${guaShort}的爻辞`,
  liunianList: [{ age: startAge, yearGanZhi: '丙午', guaName: '年卦', guaShort: '年', yijing: '年卦的辞' }],
})

const reading = (changes: object = {}): HeluoResult =>
  readHeluoResult({
    xiantian: { name: '地雷复', lines: [1, 0, 0, 0, 0, 0], xiangyi: '雷在地中', yijing: '亨' },
    houtian: { name: '坤为地', lines: [0, 0, 0, 0, 0, 0] },
    yuantang: { name: '初爻', yaoType: '阳爻' },
    xtYuantang: 0,
    ...changes,
  })

function open(heluoResult: HeluoResult, ...answers: ScriptedAnswer[]) {
  useFake(http, scriptedHttp(...answers))
  const page = reactive({
    ...emptyBaziAnswer(),
    heluoResult,
    selectBaziTime: vi.fn(),
  }) as unknown as AssistPage
  const view = mount(HeluoModule, { props: { page } })
  const tap = (label: string) =>
    view
      .findAll('button')
      .find((button) => button.text().includes(label))!
      .trigger('click')
  return { view, tap }
}

const verses = (names: string[]): ScriptedAnswer => {
  const entries = names.map((name) => [name, { yicuojinByLine: { 1: `${name}初爻之诗` } }])
  return { body: { success: true, data: { references: Object.fromEntries(entries) } } }
}

test('an answer that lacks a hexagram shows no verse at all, until a retry brings them', async () => {
  const { view, tap } = open(reading(), verses(['地雷复']), verses(['地雷复', '坤为地']))
  await tap('先天卦')
  await flushPromises()
  expect(view.text()).toContain('一撮金资料加载失败')
  expect(view.text()).not.toContain('初爻之诗')
  await tap('点击重试')
  await flushPromises()
  expect(view.text()).toContain('地雷复初爻之诗')
  // Its 元堂 is unknown, so no line has a verse.
  await tap('后天卦')
  expect(view.text()).toContain('元堂：()')
  expect(view.text()).not.toContain('坤为地初爻之诗')
})

test('another period closes the open one with its year', async () => {
  const dayunList = [period(1, '复', '先天卦'), period(10, '坤', '后天卦')]
  const { view, tap } = open(reading({ dayunList }), verses([]))
  await tap('复·初爻')
  await tap('1岁 丙午')
  expect(view.text()).toMatch(/复的爻辞.*年卦的辞/)
  await tap('坤·初爻')
  expect(view.text()).toContain('坤的爻辞')
  expect(view.text()).not.toMatch(/复的爻辞|年卦的辞/)
})

test('a day is shown within its month only', () => {
  const gua = (guaShort: string) => ({ guaName: guaShort, guaShort, lines: [1, 1, 1, 1, 1, 1] })
  const shown = (timing: object) => {
    const matched = { matchedDayun: period(1, '复', '先天卦'), matchedLiuri: gua('日'), ...timing }
    return open(reading({ timing: matched }), verses([])).view.text()
  }
  expect(shown({})).not.toContain('流日卦')
  expect(shown({ matchedLiuyue: gua('月') })).toContain('流日卦')
})

test('somebody who outlived all periods is told so', () => {
  const shown = (matchedDayun: object | null) =>
    open(
      reading({ dayunList: [period(90, '坤', '后天卦')], timing: { matchedDayun } }),
      verses([]),
    ).view.text()
  expect(shown(null)).toMatch(/当前运势.*走完/)
  expect(shown(period(90, '坤', '后天卦'))).not.toContain('走完')
})

test('a period that couldn’t be chosen says so right below its row', async () => {
  const daYun = [{ startYear: 2020, endYear: 2029, gan: '庚', zhi: '辰' }]
  const page = reactive({
    ...emptyBaziAnswer(),
    daYun,
    heluoResult: reading(),
    baziError: '',
    retryBazi: vi.fn(),
  })
  useFake(http, scriptedHttp(verses([])))
  const view = mount(HeluoModule, { props: { page: page as unknown as AssistPage } })
  Object.assign(page, { baziError: '没有连上网络', baziErrorAt: 'dayun' })
  await flushPromises()
  await view.find('.luck-row + *').trigger('click')
  expect(view.find('.luck-row + *').text()).toContain('没有连上网络')
  expect(page.retryBazi).toHaveBeenCalledOnce()
})
