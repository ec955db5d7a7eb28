import { noteOf } from '@/utils/people/birth'
import { mount } from '@vue/test-utils'
import { SolarTime } from 'tyme4ts'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, type Component, type ComponentPublicInstance } from 'vue'
import type { BaziBasic } from '@contracts/bazi/chart'
import type { MinuteDate } from '@contracts/calendar'
import type { QimenDayunResult } from '@contracts/qimen/luck-cycles'
import { casting as lingqijing } from '@/components/lingqijing/casting'
import { casting as geomancy } from '@/pages/geomancy/casting'
import { casting as yuzhishu } from '@/pages/yuzhishu/casting'
import { yuzhishuHistoryKey } from '@/utils/methods/yuzhishu'
import QimenMingpanCard from '@/components/qimen/qimen-mingpan-card.vue'
import QimenShipanCard from '@/components/qimen/qimen-shipan-card.vue'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { pages, type PageQuery } from '@/host/pages'
import { buildRecordReopenUrl } from '@/utils/charts/record-reopen'
import { asSavedRecord } from '@/utils/records/saved-records'
import type { QimenChartInfo } from '@/utils/methods/qimen-chart'
import { historyEntryOfKey, historyEntryOfType } from '@/utils/records/history-registry'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { safeSet } from '@/utils/storage/safe-storage'
import type { Call, Compute } from '../../../server/frame/call'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { picked, type BirthMethod } from '../../../tests/support/picked'
import { isSundial } from './cast-time'
import { addMinutes, momentText } from './dates'

/**
 * One cast, wherever it comes again: the pages with all that they do, but without their pictures, and the server's own
 * answers. Pillars are held against a second library.
 */

const computes = import.meta.glob<{ compute: Compute }>(['../../../server/compute/*.ts', '!**/*.test.ts'])
const pageFiles = import.meta.glob<{ default: Component }>('../../pages/*/*.vue')

// They look for each other on the disk, which a browser's modules can't, and none of them casts anything.
vi.mock('../../../server/methods/bazi/assist.ts', () => ({ assistReadings: () => ({}) }))

const urls = { last: '' }

// They bring nearly the whole app along, for which the first test would have to wait.
beforeAll(async () => {
  const names = ['bazi', 'jinkue', 'liuren', 'qimen', 'qimen-chuantong', 'ziwei']
  await Promise.all(
    ['qiazhi', 'sanshi-result', ...names, ...names.map((name) => `${name}-result`)].map(pageNamed),
  )
}, 120_000)

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  vi.spyOn(pages, 'open').mockImplementation((url) => void (urls.last = url))
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => {
      const load = computes[`../../../server/compute/${url.split('/').at(-1)}.ts`]
      if (!load) return { status: 404, body: { success: false, msg: '' } }
      const answer = await (await load()).compute(body as Record<string, unknown>, {} as Call)
      return { body: { success: true, data: JSON.parse(JSON.stringify(answer)) as unknown } }
    }),
  )
})
afterEach(() => void vi.restoreAllMocks())

// What the pages hold is checked where they are used.
// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Page = ComponentPublicInstance & Record<string, any>

const pageNamed = async (name: string) => (await pageFiles[`../../pages/${name}/${name}.vue`]!()).default

/** The page of an address such as "/pages/qimen/qimen?matter=1". */
async function open(url: string): Promise<Page> {
  const [route = '', search = ''] = url.replace('/pages/', '').split('?')
  const query = Object.fromEntries(search.split('&').map((pair) => pair.split('='))) as PageQuery
  const page = await pageNamed(route.split('/')[0]!)
  return openPage<Page>({ ...(page as object), render: () => null }, query).vm
}

const until = (isThere: () => unknown) => vi.waitFor(() => expect(isThere()).toBeTruthy(), { timeout: 8000 })

async function openShown(url: string, isThere: (vm: Page) => unknown): Promise<Page> {
  const vm = await open(url)
  await until(() => isThere(vm))
  return vm
}

/** What a form opens when its button is tapped. */
async function cast(
  route: string,
  fill: (vm: Page) => void,
  tap: (vm: Page) => Promise<void>,
): Promise<string> {
  const vm = await open(`/pages/${route}/${route}`)
  fill(vm)
  urls.last = ''
  await tap(vm)
  expect(urls.last, route).not.toBe('')
  return urls.last
}

const reopened = (key: string) =>
  buildRecordReopenUrl(asSavedRecord(historyEntryOfKey(key)!, getHistoryRecords(key)[0]!))!

const linkOf = ({ methodLinks }: Page, icon: string): string => {
  const { url } = methodLinks.find((link: { icon: string }) => link.icon === icon)
  return typeof url === 'function' ? url() : url
}

type Signs = Pick<QimenChartInfo, `${'year' | 'month' | 'day' | 'hour'}${'Gan' | 'Zhi'}` | 'ju'>

const pillarsIn = (info: Omit<Signs, 'ju'>) =>
  [
    info.yearGan + info.yearZhi,
    info.monthGan + info.monthZhi,
    info.dayGan + info.dayZhi,
    info.hourGan + info.hourZhi,
  ].join(' ')
const pillarsOfBirth = (basic: BaziBasic) =>
  pillarsIn({ ...basic, hourGan: basic.timeGan, hourZhi: basic.timeZhi })
const boardOf = ({ chartInfo }: { chartInfo: Signs }) => `${pillarsIn(chartInfo)} ${chartInfo.ju}`
const luckOf = (cycles: QimenDayunResult['dayunList']) =>
  cycles.map(({ pillar, startYear }) => startYear + pillar).join()

interface Place {
  name: string
  longitude: number
}
const [urumqi, kashgar, harbin] = [
  { name: '乌鲁木齐市', longitude: 87.6168 },
  { name: '喀什市', longitude: 75.9894 },
  { name: '哈尔滨市', longitude: 126.535 },
] as const

/** Year and month by the clock, day and hour by the sun. A term counts from its nearest minute on. */
function pillarsOf(clock: MinuteDate, sun: MinuteDate): string {
  const signs = ({ year, month, day, hour, minute }: MinuteDate) =>
    SolarTime.fromYmdHms(year, month, day, hour, minute, 29)
      .getLunarHour()
      .getEightChar()
      .toString()
      .split(' ')
  return [...signs(clock).slice(0, 2), ...signs(sun).slice(2)].join(' ')
}

interface Case {
  clock: MinuteDate
  /** Null by the clock. */
  place: Place | null
  isMale: boolean
}

async function expectOneChart({ clock, place, isMale }: Case): Promise<void> {
  const what = `${momentText(clock)} ${place?.name ?? '按钟表'} ${isMale ? '男' : '女'}`
  const chart = (vm: Page) => vm.hasChart
  const fillQuestion = (vm: Page) => {
    vm.onCastAt(clock)
    if (place) vm.onCastCity(place)
    vm.castBySun(place !== null)
    vm.gender = isMale ? 'male' : 'female'
  }
  /** As if the moment were the birth of somebody who was picked. */
  const fillMember = (vm: Page) => {
    fillQuestion(vm)
    vm.memberBirth = vm.castAtText
  }
  const fillBirth = (vm: Page) => {
    vm.setMoment(clock, momentText(clock))
    vm.selectedCity = place
    vm.fillBirthForm({
      gender: isMale ? 'male' : 'female',
      timeOption: place ? 'true' : 'beijing',
      dstNoAdjust: true,
    })
  }

  // 阴盘奇门 itself, its AI page and its record.
  const own = await openShown(await cast('qimen', fillQuestion, (vm) => vm.doPaipan()), chart)
  const board = boardOf(own as never)
  const pillars = pillarsOf(clock, addMinutes(clock, own.sunAhead))
  expect(board.split(' ').slice(0, 4).join(' '), what).toBe(pillars)
  const told: Record<string, string> = {}
  const again = await openShown(reopened('qimenHistory'), chart)
  told.记录 = boardOf(again as never)

  // 八字, and from there 奇门.
  const bazi = await openShown(await cast('bazi', fillBirth, (vm) => vm.cast()), (vm) => vm.basic.yearGan)
  expect(pillarsOfBirth(bazi.basic), `八字 ${what}`).toBe(pillars)
  const luck = luckOf(bazi.daYun)
  const lucks: Record<string, string> = {}
  const life = await openShown(linkOf(bazi, 'qimen'), chart)
  told.八字 = boardOf(life as never)
  life.showDayun = true
  await until(() => life.dayunList.length)
  lucks.八字 = luckOf(life.dayunList)

  // 紫微 with its card, and its record with the same.
  const stars = new Set<string>()
  const ziweiUrls = {
    紫微: () => cast('ziwei', fillBirth, (vm) => vm.startPaiPan()),
    紫微记录: () => reopened('ziwei_history'),
  }
  for (const [name, urlOf] of Object.entries(ziweiUrls)) {
    const ziwei = await openShown(await urlOf(), (vm) => vm.palaces.length)
    stars.add(JSON.stringify([ziwei.center, ziwei.palaces]))
    const card = mount(QimenMingpanCard, { props: { gender: isMale ? '男' : '女', ...ziwei.mingPanBirth } })
    const cardPage = card.vm as unknown as Page
    await until(() => cardPage.luck)
    told[name] = boardOf(cardPage.mingPanData)
    lucks[name] = luckOf(cardPage.luck.dayunList)
  }
  expect(stars.size, `紫微 ${what}`).toBe(1)

  // 传统奇门: its link, its 合参盘 and the form of its 命盘.
  const traditional = await openShown(await cast('qimen-chuantong', fillMember, (vm) => vm.doPaipan()), chart)
  expect(pillarsIn(traditional.chartInfo), `传统奇门 ${what}`).toBe(pillars)
  told.传统奇门 = boardOf((await openShown(linkOf(traditional, 'qimen'), chart)) as never)
  again.onHecanSelectCase(getHistoryRecords('qimenHistory')[0])
  traditional.onHecanSelectCase(getHistoryRecords('qimenChuantongHistory')[0])
  traditional.onMingpanCast(traditional.mingpanForm)
  await until(() => again.hecanPanData && traditional.hecanPanData && traditional.mingpanData)
  told.合参盘 = boardOf(again.hecanPanData)
  const beside = [traditional.hecanPanData, traditional.mingpanData].map(boardOf)
  expect(beside, `传统奇门 ${what}`).toEqual([boardOf(traditional as never), boardOf(traditional as never)])

  // A 命盘 beside another chart, as the AI hears of it.
  again.onMingpanCast({ ...own.moment, gender: isMale ? '男' : '女', memberName: '' })
  await until(() => again.mingpanData)
  await again.prepareLuckForAi()
  const { mingpan } = again.buildHecanPanes()
  told.AI = boardOf(mingpan)
  lucks.AI = luckOf(mingpan.dayun)

  // 大六壬 and 金口诀, with their cards and links.
  const liuren = await openShown(await cast('liuren', fillQuestion, (vm) => vm.startPaipan()), chart)
  const jinkue = await openShown(
    await cast('jinkue', fillQuestion, (vm) => vm.startPaipan()),
    (vm) => vm.keshiReady,
  )
  const times = [
    ['大六壬', liuren.shiPanTimestamp, liuren.sunAhead],
    ['金口诀', jinkue.timestamp + jinkue.clockShift, jinkue.sunAhead],
  ] as const
  for (const [name, timestamp, sunAhead] of times) {
    const { vm } = mount(QimenShipanCard, { props: { timestamp, sunAhead } })
    await until(() => vm.shiPanData)
    told[name] = boardOf(vm.shiPanData!)
  }
  expect(pillarsIn(liuren.sizhu), `大六壬 ${what}`).toBe(pillars)
  for (const from of [traditional, liuren]) {
    const both = await openShown(linkOf(from, 'sanshi'), (vm) => vm.plate && vm.sanshiChart)
    expect(boardOf(both.plate), `三式合一 ${what}`).toBe(boardOf(traditional as never))
    expect(both.sanshiChart.sanshi.qimen.ju, `三式合一 ${what}`).toContain(`${both.plate.chartInfo.juNum}局`)
  }
  const lessons = [jinkue, ...[own, liuren].map((vm) => linkOf(vm, 'jinkue'))]
  for (const lesson of lessons) {
    const vm = typeof lesson === 'string' ? await openShown(lesson, (each) => each.keshiReady) : lesson
    expect(vm.pillarsText, `金口诀 ${what}`).toBe(pillars)
  }
  const palm = await openShown(linkOf(own, 'qiazhi'), (vm) => vm.momentInfo)
  expect(Object.values(palm.sizhu).join(' '), `命宫占 ${what}`).toBe(pillars)
  const records: [string, (vm: Page) => string][] = [
    ['baziHistory', ({ basic }) => basic.yearGan && pillarsOfBirth(basic)],
    ['qimenChuantongHistory', ({ hasChart, chartInfo }) => hasChart && pillarsIn(chartInfo)],
    ['liurenRecords', ({ hasChart, sizhu }) => hasChart && pillarsIn(sizhu)],
    ['jinkueHistory', ({ keshiReady, pillarsText }) => keshiReady && pillarsText],
    ['minggongHistory', ({ momentInfo, sizhu }) => momentInfo && Object.values(sizhu).join(' ')],
  ]
  await until(() => getHistoryRecords('minggongHistory').length)
  for (const [key, read] of records) {
    const vm = await openShown(reopened(key), read)
    expect(read(vm), `${key} ${what}`).toBe(pillars)
  }
  const form = await open(linkOf(jinkue, 'qimen'))
  await form.doPaipan()
  told.金口诀的链接 = boardOf((await openShown(urls.last, chart)) as never)

  expect(told, what).toEqual(Object.fromEntries(Object.keys(told).map((name) => [name, board])))
  expect(lucks, what).toEqual(Object.fromEntries(Object.keys(lucks).map((name) => [name, luck])))
}

const at = (year: number, month: number, day: number, hour: number, minute: number) => ({
  year,
  month,
  day,
  hour,
  minute,
})
const cases: [string, Case][] = [
  ['35 minutes after 立春 by the clock', { clock: at(1990, 2, 4, 10, 40), place: urumqi, isMale: true }],
  ['before 惊蛰 by the clock', { clock: at(2024, 3, 5, 13, 0), place: kashgar, isMale: false }],
  ['after 夏至', { clock: at(2026, 6, 21, 16, 30), place: urumqi, isMale: true }],
  ['the last hour of a day', { clock: at(2010, 12, 7, 22, 50), place: harbin, isMale: false }],
  ['by the clock', { clock: at(2026, 2, 4, 4, 2), place: null, isMale: true }],
]
test.each(cases)('%s, one cast has one chart on all pages', (_, each) => expectOneChart(each))

// 立春 came at 20:46 on the clocks of New York, when it was 9:46 in Beijing.
test.each([
  [30, '丙午'],
  [50, '丁未'],
])(
  'at 20:%i in New York a question is of the year %s, wherever its chart comes again',
  async (minute, year) => {
    const clock = at(2027, 2, 3, 20, minute)
    const device = vi.spyOn(Date.prototype, 'getTimezoneOffset')
    const joined = (vm: Page, ending: string) =>
      ['year', 'month', 'day', 'hour'].map((name) => String(vm[name + ending])).join(' ')
    const casts: [route: string, tap: string, read: (vm: Page) => string, key: string][] = [
      ['qimen', 'doPaipan', ({ hasChart, chartInfo }) => hasChart && pillarsIn(chartInfo), 'qimenHistory'],
      [
        'qimen-chuantong',
        'doPaipan',
        ({ hasChart, chartInfo }) => hasChart && pillarsIn(chartInfo),
        'qimenChuantongHistory',
      ],
      ['liuren', 'startPaipan', ({ hasChart, sizhu }) => hasChart && pillarsIn(sizhu), 'liurenRecords'],
      ['jinkue', 'startPaipan', ({ keshiReady, pillarsText }) => keshiReady && pillarsText, 'jinkueHistory'],
      ['liuyao', 'startPaiPan', (vm) => vm.rawData && joined(vm, 'GanZhi'), 'liuyao_history'],
      ['meihua', 'startPaipan', (vm) => vm.hasChart && joined(vm, 'GZ'), 'meihuaHistory'],
    ]
    const palm = ({ momentInfo, sizhu }: Page) => momentInfo && Object.values(sizhu).join(' ')
    const told: Record<string, unknown> = {}
    const tell = async (name: string, url: string, read: (vm: Page) => string) => {
      const vm = await openShown(url, read)
      told[name] = [read(vm), isSundial(vm as never)]
      return vm
    }
    for (const [route, tap, read, key] of casts) {
      device.mockReturnValue(300)
      const url = await cast(
        route,
        (vm) => vm.onCastAt(clock),
        (vm) => vm[tap](),
      )
      const vm = await tell(route, url, read)
      // He has come home since.
      device.mockReturnValue(-480)
      await tell(key, reopened(key), read)
      if (route !== 'qimen') continue
      await tell('命宫占', linkOf(vm, 'qiazhi'), palm)
      await until(() => getHistoryRecords('minggongHistory').length)
      await tell('minggongHistory', reopened('minggongHistory'), palm)
      await tell('链接', linkOf(vm, 'jinkue'), casts[3]![2])
    }
    const expected = [pillarsOf(addMinutes(clock, 13 * 60), clock), false]
    expect(expected[0]).toContain(year)
    expect(told).toEqual(Object.fromEntries(Object.keys(told).map((name) => [name, expected])))
  },
)

/** A member of whose birth nobody has told the hour. */
const hourless = picked({ birthYear: 1990, birthMonth: 5, birthDay: 6 })

/** How somebody is picked and cast in the form of each, and where the chart says his year. */
const births: Record<BirthMethod, [route: string, pick: string, tap: string, year: (vm: Page) => string]> = {
  bazi: ['bazi', 'onMemberSelected', 'cast', ({ basic }) => basic.yearGan + basic.yearZhi],
  ziwei: ['ziwei', 'onMemberSelected', 'startPaiPan', ({ center }) => center.chineseDate],
  qimen: ['qimen', 'onMemberSelected', 'doPaipan', (vm) => vm.hasChart && pillarsIn(vm.chartInfo)],
  qimenChuantong: [
    'qimen-chuantong',
    'onMemberSelected',
    'doPaipan',
    (vm) => vm.hasChart && pillarsIn(vm.chartInfo),
  ],
  tieban: ['tieban', 'onMemberSelected', 'cast', ({ result }) => result?.input.yearGZ],
  dadingshu: ['dadingshu', 'onMemberSelected', 'startPaipan', () => ''],
  tuting: ['tuting', 'onPerson', 'startDivination', ({ result }) => JSON.stringify(result?.birth ?? '')],
  quming: [
    'quming',
    'onPersonPicked',
    'startNaming',
    ({ sizhuList }) => sizhuList.map((each: object) => Object.values(each).join('')).join(),
  ],
}
const ofBirths = Object.entries(births).map(([type, row]) => [...row, historyEntryOfType(type)!.key] as const)

test.each(ofBirths)(
  '%s: an hour that nobody told is owned up to on the chart',
  async (route, pick, tap, _, key) => {
    const url = await cast(
      route,
      (vm) => vm[pick](hourless),
      (vm) => vm[tap](),
    )
    const assumed = noteOf(hourless)
    expect((await openShown(url, (vm) => vm.hourNote)).hourNote).toBe(assumed)
    // No server has its rule, and without a chart there is no record.
    if (route === 'dadingshu') return
    await until(() => getHistoryRecords(key).length)
    expect((await openShown(reopened(key), (vm) => vm.hourNote)).hourNote).toBe(assumed)
  },
)

// It came at 15:02 there, when it was 4:02 of the next day in Beijing.
test.each(ofBirths.filter(([route]) => route !== 'dadingshu'))(
  '%s: somebody born in New York has his year by the moment of 立春',
  async (route, pick, tap, read, key) => {
    const years: string[] = []
    for (const birthMinute of [0, 10]) {
      const birth = { birthYear: 2026, birthMonth: 2, birthDay: 3, birthHour: 15, birthMinute }
      const url = await cast(
        route,
        (vm) => vm[pick](picked({ ...birth, birthPlace: '美国纽约' })),
        (vm) => vm[tap](),
      )
      const year = (vm: Page) => /乙巳|丙午/.exec(read(vm) || '')?.[0]
      years.push(year(await openShown(url, year))!)
      await until(() => getHistoryRecords(key).length)
      years.push(year(await openShown(reopened(key), year))!)
    }
    expect(years).toEqual(['乙巳', '乙巳', '丙午', '丙午'])
  },
)

const lots: [key: string, casting: Component, draw: (vm: Page) => unknown][] = [
  ['lingqijing_history', lingqijing, (vm) => vm.startDivination()],
  ['geomancy_history', geomancy, (vm) => vm.startDivination()],
  [yuzhishuHistoryKey, yuzhishu, (vm) => vm.readCast({ first: 1, second: 2, line: 3 })],
]
test.each(lots)(
  '%s: a lot has the pillars of its own place, wherever one looks at it',
  async (key, casting, draw) => {
    const [newYork, beijing] = [300, -480]
    const device = vi.spyOn(Date.prototype, 'getTimezoneOffset')
    for (const [home, away, ahead] of [
      [newYork, beijing, -780],
      [beijing, newYork, 0],
    ] as const) {
      safeSet(key, [])
      device.mockReturnValue(home)
      await draw(openPage<Page>(defineComponent({ mixins: [casting as never], render: () => null })).vm)
      device.mockReturnValue(away)
      for (const url of [urls.last, reopened(key)])
        expect((await open(url)).ahead).toEqual({ sunAhead: ahead, zoneAhead: ahead })
    }
    // Older ones don't say where they were drawn. The table then takes the clock of the device.
    const [drawn] = getHistoryRecords(key)
    safeSet(key, [{ ...drawn, sunAhead: undefined, zoneAhead: undefined }])
    expect((await open(reopened(key))).ahead).toEqual({})
  },
)
