import { emptyBaziAnswer } from '@contracts/bazi/chart'
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { decodeQuery, pages } from '@/host/pages'
import AssistTab from './assist-tab.vue'
import type { AssistPage } from './props'

const yearOf = (year: number) => ({
  year,
  age: year - 1989,
  yunqiNum: '3',
  liunianName: '龙德',
  yunqiGuaci: `${year}年的运气`,
  liunianGuaci: '平安',
})

const open = (state: Partial<AssistPage>) => {
  const page = {
    ...emptyBaziAnswer(),
    shenshuResult: null,
    vsLingshuResult: null,
    vsXingzuoResult: null,
    tuiyunData: { ...yearOf(2026), lunarMonth: 4, lunarDay: 12 },
    onAssistModuleChange: vi.fn(),
    goToMatch: vi.fn(),
    ...state,
  } as unknown as AssistPage
  const view = mount(AssistTab, { props: { page } })
  const tap = (label: string) =>
    view
      .findAll('button')
      .find((button) => button.text().includes(label))!
      .trigger('click')
  return { page, view, tap }
}

test('only another method is asked for, and the match is none', async () => {
  const { page, view, tap } = open({ assistModule: 'tuiyun' })
  await tap('推运占')
  await tap('双人匹配')
  expect(page.onAssistModuleChange).not.toHaveBeenCalled()
  expect(page.goToMatch).toHaveBeenCalledOnce()
  await tap('生命灵数')
  expect(page.onAssistModuleChange).toHaveBeenCalledWith('lingshu')
  expect(view.find('[aria-pressed=true]').text()).toBe('推运占')
})

test('five years stand in place of this one, with the opened year told below its row', () => {
  const years = { assistModule: 'tuiyun', showTuiyunYears: true, tuiyunDetailIndex: 1 }
  const { view } = open({ ...years, tuiyunYearsList: [2027, 2028, 2029].map(yearOf) })
  expect(view.text()).not.toContain('2026年的运气')
  expect(view.text()).toContain('2028年的运气')
  expect(view.text()).not.toContain('2029年的运气')
  expect(open({ ...years, tuiyunYearsList: [] }).view.text()).not.toMatch(/年的运气|关闭/)
})

test('a woman reads what the star says to women', () => {
  const duanyu = { male: '男命之断', female: '女命之断', advice: '早睡' }
  const reading = {
    genderText: '女',
    age: 37,
    birthNayin: '路旁土',
    liunianNayin: '天河水',
    liunianZhuyun: '水运',
    tianAnalysis: '',
    diAnalysis: '',
    zongheAnalysis: '',
    star: { name: '计都', luckText: '凶', wuxing: '土', duanyu },
    enriched: {
      alias: { alias: '豹尾' },
      gejue: '',
      xiangxi: null,
      action: '躲',
      duxingText: '',
      huajieText: '',
    },
  }
  const { view } = open({ assistModule: 'jiuxing', gender: 'female', jiuxingResult: reading })
  expect(view.text()).toContain('计都「豹尾」 (凶)')
  expect(view.text()).toContain('女命之断')
  expect(view.text()).not.toContain('男命之断')
  expect(view.text()).not.toMatch(/歌诀|古籍原文|躲星指南|串宫/)
})

test('生肖神数 opens with its reading as soon as that has come, without the long verdicts', async () => {
  const toast = vi.fn()
  useFake(feedback, { toast })
  const opened = vi.spyOn(pages, 'open').mockImplementation(() => {})
  await open({ assistModule: 'lingshu', shenshuState: 'waiting' }).tap('生肖神数')
  expect(toast.mock.calls).toEqual([['生肖神数数据计算中，请稍后再试']])
  expect(opened).not.toHaveBeenCalled()

  const shenshuResult = { gua: '水火既济', duanyu: ['一'] }
  await open({ assistModule: 'lingshu', gender: 'female', shenshuResult }).tap('生肖神数')
  const [path, query] = String(opened.mock.calls[0]![0]).split('?data=')
  expect(path).toBe('/pages/shenshu/shenshu-result')
  expect(JSON.parse(decodeQuery(query))).toEqual({
    guaResult: { gua: '水火既济' },
    gender: 2,
    method: 'renshi',
  })
})
