import { beforeEach, expect, test, vi } from 'vitest'
import type { Component, ComponentPublicInstance } from 'vue'
import { cardIds } from '@contracts/cards'
import type { JsonRecord } from '@contracts/read'
import type { HistoryType } from '@contracts/records/history-sync'
import { useFake } from '@/host/capability'
import { scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http, type HttpRequest } from '@/host/http'
import { pages, type OpenPage } from '@/host/pages'
import { pageFiles } from '@/page-files'
import { caseRegistry, readCases } from '@/utils/cases/case-registry'
import { pendingCaseSaveKey, type PendingCaseSave } from '@/utils/cases/case-flow'
import { findCastOfCase } from '@/utils/cases/chart-of-case'
import { historyListsOfCases } from '@/utils/cases/case-matching'
import { chartOpenerOf } from '@/utils/charts/case-reopen'
import { buildRecordReopenUrl, pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { asSavedRecord } from '@/utils/records/saved-records'
import { storeResultParams } from '@/utils/charts/result-params'
import { visitUrl } from '@/utils/charts/visit'
import { historyEntryOfType, historyRegistry } from '@/utils/records/history-registry'
import { getHistoryRecords, keepHistoryRecord, removeHistoryRecords } from '@/utils/records/history-storage'
import { safeGet, safeRemove, safeSet } from '@/utils/storage/safe-storage'
import type { Call, Compute } from '../../server/frame/call'
import { orderForChart } from '../../server/readings/order'
import { openDeviceAt, signInAs } from '../../tests/support/device'
import { wuxingAnswer } from '../../tests/support/no-rule-answers'
import { openPage } from '../../tests/support/open-page'
import { chartKeyOf, takeChart } from './ai-chat/intake'

// Whoever sees clients one after the other casts for two of them in one minute, and the second question is often typed
// only on the chart. All methods are asked the same: whose case is saved, and whose talk goes on?

// They look for each other on the disk, which a browser's modules can't.
vi.mock('../../server/frame/modules.ts', () => ({ loadModules: async () => [] }))

const computes = import.meta.glob<{ compute: Compute }>(['../../server/compute/*.ts', '!**/*.test.ts'])

let unanswered = 0

async function answer(request: HttpRequest): Promise<ScriptedAnswer> {
  unanswered += 1
  return answerOf(request).finally(() => (unanswered -= 1))
}

async function answerOf({ url, body }: HttpRequest): Promise<ScriptedAnswer> {
  const type = url.split('/').at(-1)!
  if (type === 'wuxing-ke') return { body: { success: true, data: wuxingAnswer } }
  const load = computes[`../../server/compute/${type}.ts`]
  if (!load) return { status: 404, body: { success: false, msg: '' } }
  const data = await (await load()).compute(body as JsonRecord, {} as Call)
  return { body: { success: true, data: JSON.parse(JSON.stringify(data)) as unknown } }
}

let shown: OpenPage

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(http, scriptedHttp(answer))
  useFake(feedback, { toast: () => {}, hideLoading: () => {} })
  vi.spyOn(pages, 'open').mockImplementation(() => {})
  vi.spyOn(pages, 'prepare').mockImplementation(() => {})
  vi.spyOn(pages, 'of').mockImplementation(() => shown)
  vi.spyOn(pages, 'top').mockImplementation(() => shown)
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

// What the pages hold is checked where they are used.
// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Vm = ComponentPublicInstance & Record<string, any>

type Fill = (vm: Vm, words: string) => unknown

/** The page as the app has it, but for what it draws. */
async function openAt(url: string, panType: string, fill?: (vm: Vm) => unknown) {
  const [route, query] = url.slice(1).split('?') as [string, string]
  const { default: page } = await pageFiles[`./${route}.vue`]!()
  const options = Object.fromEntries(query.split('&').map((each) => each.split('=') as [string, string]))
  shown = { id: 1, route, options, vm: null } as unknown as OpenPage
  const { vm } = openPage<Vm>({ ...page, render: () => null } as Component, options)
  Object.assign(shown, { vm })
  await fill?.(vm)
  await vi.waitFor(() => {
    expect(takeChart(shown, panType)).not.toBeNull()
    expect(vm.calendarLoading).not.toBe(true)
  }, 10_000)
  const saveCase = vm.onSaveCase as (() => void) | undefined
  /** Null for a method without cases. */
  const askForCase = () => {
    safeRemove(pendingCaseSaveKey)
    saveCase?.()
    return safeGet<PendingCaseSave | null>(pendingCaseSaveKey, null)
  }
  return { talk: chartKeyOf(takeChart(shown, panType)!), askForCase }
}

const moment = { year: 2026, month: 6, day: 29, hour: 9, minute: 5 }
const timestamp = +new Date(2026, 5, 29, 9, 5)
const cast = { castDate: '2026-06-29', castTime: '09:05' }
const quick = { dateStr: '2026年6月29日 09:05', result: '子' }
const born = { birthDate: '1977-06-20', birthHour: 4, birthMinute: 0, sex: 1 }
const cardOf = (deck: 'tarot' | 'lenormand') => [
  { id: cardIds[deck][0], isReversed: false, positionName: '', positionDesc: '' },
]

const lines = {
  yaoList: ['⚊', '--', '--', '--', '--', '--'],
  yaoMark: ['', '', '', '', '', ''],
  timestamp,
  dateInfo: moment,
  solarDate: '2026年6月29日',
  lunarDate: '五月十五',
  kongWang: '申酉',
  ganZhi: { year: '丙午', month: '甲午', day: '甲戌', hour: '己巳' },
  liuShen: ['青龙', '朱雀', '勾陈', '螣蛇', '白虎', '玄武'],
}

/** Cast on their own page (see below), of two people, or by a rule that no server has. */
type OtherTypes =
  | 'divination'
  | 'haoma'
  | 'tiangang'
  | 'shenmiao'
  | 'personality'
  | 'mbti-match'
  | 'sukuyo-match'
  | 'dadingshu'
  | 'feigong'
  | 'shenshu'
  | 'taigong'

/** What both casts have in common, and the field in which a record names its client or his question. */
const recorded: Record<
  Exclude<HistoryType, OtherTypes>,
  [panType: string, called: string, record: JsonRecord]
> = {
  qimen: ['qimen', 'matter', { ...moment, panMode: '时盘', gender: '乾造' }],
  qimenChuantong: ['qimen-chuantong', 'matter', { ...moment, panType: 'feipan', gender: '乾造' }],
  maoshan: ['qimen-chuantong', 'matter', moment],
  ziwei: ['ziwei', 'clientName', { sex: '男', birthDate: '1977-06-20', originalInput: born }],
  jinkue: ['jinkue', 'matter', { timestamp, difen: '子', difenMode: 'select' }],
  meihua: ['meihua', 'matter', { timestamp, upperGua: 1, lowerGua: 2, dongYao: 3 }],
  liuren: ['liuren', 'matter', { params: 'year=2026&month=6&day=29&hour=9&minute=5&m=n' }],
  tarot: ['tarot', 'question', { spreadId: 'single', cards: cardOf('tarot') }],
  lenormand: ['lenormand', 'question', { spreadId: 'single', cards: cardOf('lenormand') }],
  yicuojin: ['yicuojin', 'matter', { inner: 1, outer: 2, moving: 3 }],
  tuting: ['tuting', 'matter', { birthDate: '1990-05-01', queryDate: '2026-06-29' }],
  wuxing: ['wuxing', 'matter', { methodType: 'current', ts: timestamp }],
  yapai: ['yapai', 'question', { codes: [1, 2, 3], levels: ['上上', '中平', '下下'] }],
  lingqijing: ['lingqijing', 'matter', { method: 'manual', upper: 1, middle: 2, lower: 3, ...cast }],
  geomancy: ['geomancy', 'matter', { topicKey: 'general', method: 'random', seed: 'a', ...cast }],
  yuzhishu: ['yuzhishu', 'matter', { first: 1, second: 2, line: 3, ...cast }],
  tieban: ['tieban', 'subject', { birthTime: '1990-05-01 08:30', gender: 'male' }],
  quming: ['quming', 'customerName', { timestamp, surname: '王', gender: 1, category: 'baby-boy' }],
  sukuyo: ['sukuyo', 'personName', { date: '1990-05-01' }],
  minggong: ['qiazhi', 'matter', quick],
  xiaoliuren: ['qiazhi', 'matter', quick],
  bazi: ['bazi', 'name', { timestamp, gender: 1, sect: 1 }],
  liuyao: ['liuyao', 'occupy', { rawData: lines }],
  mingfa: ['qimen-chuantong', 'matter', moment],
  mingpan: ['qimen', 'name', { ...moment, gender: '男' }],
  xunwu: ['xunwu', 'object', quick],
  mbti: ['mbti', 'name', { mbtiType: 'INTJ' }],
}

const oracles: Record<string, (vm: Vm) => void> = {
  shenmiao: (vm) => vm.setInput('inputNumber', '求财'),
  qiaolian: (vm) => vm.setInput('inputQuestion', '我本月的财运如何'),
  tuiyun: (vm) => vm.setInput('inputAge', '30'),
}

const firstWords = '张先生求财'

const ways: [name: string, panType: string, addressOf: (words: string, id: number) => string, fill?: Fill][] =
  [
    ...Object.entries(recorded).map(([type, [panType, called, record]]): (typeof ways)[number] => [
      type,
      panType,
      (words, id) => {
        const entry = historyEntryOfType(type)!
        const kept = keepHistoryRecord(entry.key, { ...record, id, [called]: words })!
        return buildRecordReopenUrl(asSavedRecord(entry, kept))!
      },
    ]),
    // Without records.
    [
      'a house',
      'qimen-shanxiang',
      (matter) => {
        const house = { degree: 165, year: 2004, matter }
        const paramsKey = storeResultParams('qimen_shanxiang_result_params', house)
        return pageUrlWithQuery('qimen-shanxiang-result/qimen-shanxiang-result', { paramsKey })
      },
    ],
    [
      'three boards',
      'sanshi',
      (question) => {
        const paramsKey = storeResultParams('sanshi_params', { ...moment, question })
        return pageUrlWithQuery('sanshi-result/sanshi-result', { paramsKey })
      },
    ],
    ['天罡占', 'tiangang', () => visitUrl('tiangang')],
    ['出行诀', 'chuxing', () => visitUrl('chuxing')],
    // Cast on their own page.
    [
      '号码易占',
      'haoma',
      () => '/pages/haoma/haoma?',
      (vm, words) => {
        vm.onNumberTyped(words ? '13812345678' : '13912345678')
        return vm.doAnalysis()
      },
    ],
    [
      '小六壬',
      'divination',
      (_words, id) => `/pages/divination/divination?type=xiaoliuren&timestamp=${timestamp + id}`,
    ],
  ]

test.each(ways)(
  '%s: two clients of one minute have a case and a talk each',
  async (_, panType, addressOf, fill) => {
    const address = addressOf(firstWords, 1)
    const openFirst = () => openAt(address, panType, (vm) => fill?.(vm, firstWords))
    const first = await openFirst()
    const saved = first.askForCase()
    const id = saved?.savedCaseId ?? 7
    if (saved) {
      const kept = readCases(saved.storageKey).find((each) => each.id === id)
      const words = { matter: firstWords, judgment: '成' }
      safeSet(saved.storageKey, [{ ...kept, ...saved.baseData, id, ...words }])
    }

    await new Promise((done) => setTimeout(done, 2))
    const second = await openAt(addressOf('', 2), panType, (vm) => fill?.(vm, ''))
    expect(second.talk).not.toBe(first.talk)
    const next = second.askForCase()
    expect(next?.caseDraft?.judgment).not.toBe('成')
    expect(next?.savedCaseId).not.toBe(id)

    const again = await openFirst()
    expect(again.talk).toBe(first.talk)
    expect(again.askForCase()?.savedCaseId).toBe(saved ? id : undefined)
  },
)

/** The whole chart in words. Some come in several answers. */
async function chartInWords(panType: string): Promise<string> {
  let request = ''
  await vi.waitFor(
    () => {
      const before = request
      request = orderForChart(panType, takeChart(shown, panType)!.panData).request
      expect(request).toContain('【盘面】')
      expect(request).toBe(before)
      expect(unanswered).toBe(0)
    },
    { timeout: 10_000, interval: 100 },
  )
  return request
}

/** Each opening is another cast. */
const ofOracles = Object.entries(oracles).map(([type, ask]): (typeof ways)[number] => [
  type,
  'divination',
  () => `/pages/divination/divination?type=${type}`,
  (vm) => {
    ask(vm)
    vm.startDivination()
    return vi.waitFor(() => expect(vm.shownResult).not.toBeNull())
  },
])

const listsOfCases = new Set<string>()

test.each([...ways, ...ofOracles])(
  '%s: a case opens the same chart once all records are cleared',
  async (_, panType, addressOf, fill) => {
    const first = await openAt(addressOf(firstWords, 1), panType, (vm) => fill?.(vm, firstWords))
    const asked = first.askForCase()
    if (!asked) return
    const { storageKey, baseData } = asked
    const id = asked.savedCaseId ?? 7
    const kept = readCases(storageKey).find((each) => each.id === id)
    safeSet(storageKey, [{ ...kept, ...baseData, id, matter: firstWords }])
    // Late in the evening tomorrow's first hour is tonight's. Seen from that day, it was the night before.
    const boardOf = (words: string) => words.slice(words.indexOf('【盘面】')).replace(/前夜 [\d:-]+，/, '')
    const board = boardOf(await chartInWords(panType))
    for (const { key } of historyRegistry) expect(removeHistoryRecords(key, () => true)).not.toBeNull()
    chartOpenerOf(storageKey, readCases(storageKey)[0]!)!()
    await openAt(vi.mocked(pages.open).mock.lastCall![0], panType)
    expect(boardOf(await chartInWords(panType))).toBe(board)
    for (const { key } of historyRegistry) expect(getHistoryRecords(key)).toEqual([])
    listsOfCases.add(storageKey)
  },
)

// No server has the rules by which these are cast.
const withoutRule = ['taigongQimenCaseList', 'feigongXiaoqimenCaseList', 'shenshuCaseList']

test.each(withoutRule)('%s: a case keeps its cast once all records are cleared', (caseKey) => {
  const { key } = historyListsOfCases(caseKey).at(-1)!
  const cast = keepHistoryRecord(key, { id: 5, ...moment, matter: firstWords })!
  safeSet(caseKey, [{ id: 7, historyRecordId: 5 }])
  removeHistoryRecords(key, () => true)
  expect(findCastOfCase(caseKey, readCases(caseKey)[0]!)).toMatchObject(cast)
  listsOfCases.add(caseKey)
})

test.each(['yudong', 'xuanguan'])('%s: a case shows its own result', async (type) => {
  const caseKey = `divinationCaseList_${type}`
  const resultData = { dizhi: '子', shixiang: '求财', guaCode: '', duanyu: '财在远方' }
  safeSet(caseKey, [{ id: 7, resultType: type, resultData }])
  chartOpenerOf(caseKey, readCases(caseKey)[0]!)!()
  await openAt(vi.mocked(pages.open).mock.lastCall![0], 'divination')
  expect(shown.vm).toMatchObject({ shownResult: resultData, savedCaseId: 7 })
  listsOfCases.add(caseKey)
})

test('no list of cases was left out', () => {
  expect([...listsOfCases].sort()).toEqual(caseRegistry.map(({ key }) => key).sort())
})

// 子, 辛, 乙未, 阳 or 3, between commas or in a line of its own: of what?
const nameless =
  /(?<=^|[，；])([甲乙丙丁戊己庚辛壬癸]?[子丑寅卯辰巳午未申酉戌亥]|[甲乙丙丁戊己庚辛壬癸阴阳]|\d+)(?=$|[，；])/gmu

test.each(ways)(
  '%s: the language model reads each sign with its name',
  async (_, panType, addressOf, fill) => {
    await openAt(addressOf(firstWords, 1), panType, (vm) => fill?.(vm, firstWords))
    const request = await chartInWords(panType)
    expect([...request.matchAll(nameless)].map(([sign]) => sign)).toEqual([])
  },
)
