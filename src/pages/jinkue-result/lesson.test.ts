import { flushPromises } from '@vue/test-utils'
import { beforeEach, afterEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { compute as computeCalendar } from '../../../server/compute/calendar.ts'
import { compute as computePage } from '../../../server/compute/jinkue-page.ts'
import { compute as computeLesson } from '../../../server/compute/jinkue.ts'
import { routes } from '../../../server/rest/jinkue.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { HttpFailure, http, type HttpRequest } from '@/host/http'
import { storage } from '@/host/storage'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { openPage } from '../../../tests/support/open-page'
import { readCast } from './cast'
import { earthOf } from './lesson'
import { reading } from './reading'

const page = defineComponent({
  mixins: [reading],
  methods: {
    onLesson() {
      this.readLesson()
    },
  },
  render: () => null,
})

type Answer = ScriptedAnswer | Promise<ScriptedAnswer>

/** The local server without a network; a test may answer some of the requests itself. */
function serve(own: (request: HttpRequest) => Answer | undefined = () => undefined) {
  useFake(
    http,
    scriptedHttp(async (request) => {
      const answer = own(request)
      if (answer) return answer
      const { url, body } = request as { url: string; body: Record<string, unknown> }
      const route = routes.find(({ path }) => url.endsWith(path))
      if (route) return { body: { code: 0, msg: '', data: route.handle({ body } as never) } }
      const compute = [computeCalendar, computePage, computeLesson].find((_compute, at) =>
        url.includes(['calendar', 'jinkue-page', 'jinkue'][at]!),
      )!
      return { body: { success: true, data: await compute(body, {} as never) } }
    }),
  )
}

const at = (clock: string) => new Date(`${clock}:00+08:00`).getTime()

async function open(clock: string, more: Record<string, string> = {}) {
  const { vm } = openPage<InstanceType<typeof page>>(page)
  vm.setCast(readCast({ timestamp: String(at(clock)), ...more })!)
  await vm.fetchKeshi(vm.timestamp)
  await flushPromises()
  return vm
}

const lessonOf = ({ pillarsText, renyuan, guishen, jiangshen, difen }: InstanceType<typeof page>) =>
  [pillarsText.slice(-2), renyuan.gan, guishen.ganzhi, jiangshen.ganzhi, difen].join(' ')

beforeEach(() => useFake(storage, memoryStorage()))
const homeZone = process.env.TZ
afterEach(() => {
  vi.useRealTimers()
  process.env.TZ = homeZone
})

// A 戊辰 day, hour 庚申 and earth 酉, as a tutorial sets the lesson up.
const tutorial = '庚申 辛 己未 壬戌 酉'

test('an hour that can’t be cast leaves the lesson with its own moment, and a retry gets there', async () => {
  let isOffline = false
  serve(({ url }) =>
    isOffline && url.endsWith('/jinkue') ? new HttpFailure('refused', 'network') : undefined,
  )
  const vm = await open('2018-04-06 16:00', { difen: '酉', difenMode: 'select' })
  expect(lessonOf(vm)).toBe(tutorial)
  vi.useFakeTimers()
  isOffline = true
  vm.onHour(1)
  await vi.runAllTimersAsync()
  expect([vm.calendarError !== '', lessonOf(vm), vm.timestamp]).toEqual([
    true,
    tutorial,
    at('2018-04-06 16:00'),
  ])
  isOffline = false
  vm.retryCalendar()
  await vi.runAllTimersAsync()
  expect([lessonOf(vm).slice(0, 2), vm.timestamp]).toEqual(['辛酉', at('2018-04-06 18:00')])
  vm.onHour(1)
  await vi.runAllTimersAsync()
  expect([lessonOf(vm).slice(0, 2), vm.timestamp]).toEqual(['壬戌', at('2018-04-06 20:00')])
})

// 惊蛰 began on 2024-03-05 at 10:23, when sundials in 乌鲁木齐 showed 8:01.
test('a cast by the sun has the month of its moment, also in an hour beside it', async () => {
  serve()
  const cast = { timestamp: at('2024-03-05 09:38'), difen: '巳', difenMode: 'shizhi' }
  safeSet('jinkueHistory', [{ id: 7, ...cast, trueSolarInfo: { city: '乌鲁木齐', timeDiff: -142 } }])
  const { vm } = openPage<InstanceType<typeof page>>(page)
  vm.setCast(readCast({ ...cast, timestamp: String(cast.timestamp) })!)
  vm.takeWords()
  await vm.fetchKeshi(vm.timestamp)
  expect([vm.pillarsText, vm.yuejiang]).toEqual(['甲辰 丁卯 戊辰 丁巳', '戌 河魁'])
  vm.onHour(-1)
  await vi.waitFor(() => expect(vm.pillarsText).toBe('甲辰 丙寅 戊辰 丙辰'))
})

test('abroad a lesson keeps its hour, and a step on and back finds its record again', async () => {
  serve()
  const [timestamp, rules] = [at('2018-04-06 16:00'), { difen: '酉', difenMode: 'select' }]
  const asked = { huanjiangMode: 'jiaojie', guirenMode: 'niuyang', guishenType: 'maoyou' }
  safeSet('jinkueHistory', [{ id: 7, timestamp, ...rules, ...asked }])
  process.env.TZ = 'America/New_York'
  const vm = await open('2018-04-06 16:00', { castClock: '2018-04-06 16:00', ...rules })
  expect(lessonOf(vm)).toBe(tutorial)
  vm.takeWords()
  vm.onHour(1)
  await vi.waitFor(() => expect([lessonOf(vm).slice(0, 2), vm.historyRecordId]).toEqual(['辛酉', '']))
  vm.onHour(-1)
  await vi.waitFor(() => expect([lessonOf(vm), vm.historyRecordId]).toEqual([tutorial, '7']))
})

test('two quick taps go two double hours on, and the hour’s own branch goes along', async () => {
  serve()
  const vm = await open('2018-04-06 22:30')
  expect([vm.difen, vm.difenModeText]).toEqual(['亥', '时支'])
  vm.onHour(1)
  vm.onHour(1)
  await vi.waitFor(() => expect(vm.timestamp).toBe(at('2018-04-07 02:30')))
  expect([vm.difen, vm.pillarsText.split(' ')[2]]).toEqual(['丑', '己巳'])
})

test('the reading follows the matter, and nothing said of one lesson is left beside the next', async () => {
  const late: ((answer: ScriptedAnswer) => void)[] = []
  let isLate = false
  serve(({ url }) =>
    isLate && url.endsWith('practical-assist') ? new Promise((answer) => late.push(answer)) : undefined,
  )
  const vm = await open('2018-04-06 16:00', { difen: '酉', difenMode: 'select', matter: '生意能成吗' })
  await vi.waitFor(() => expect(vm.jieshuoData?.matterCategory).toBe('财运'))
  vi.useFakeTimers()
  void vm.onMatterInput('能考上吗')
  await vi.runAllTimersAsync()
  expect(vm.jieshuoData?.matterCategory).toBe('考试')

  isLate = true
  void vm.onMatterInput('官司能赢吗')
  await vi.runAllTimersAsync()
  vm.onHour(1)
  await vi.runAllTimersAsync()
  expect(vm.jieshuoData).toBeNull()
  late[0]!({ body: { code: 0, data: { jieshuoData: { source: 'server-practical-duanyu', keTi: '旧课' } } } })
  await vi.runAllTimersAsync()
  expect(vm.jieshuoData).toBeNull()
})

test('what is typed goes to the cast whose question it is, of two in one minute', async () => {
  serve()
  const cast = { timestamp: at('2018-04-06 16:00'), difen: '酉', difenMode: 'select' }
  safeSet('jinkueHistory', [
    { id: 2, ...cast, matter: '求财' },
    { id: 1, ...cast, matter: '问病' },
  ])
  const vm = await open('2018-04-06 16:00', { difen: '酉', difenMode: 'select', matter: '问病' })
  vm.takeWords()
  vi.useFakeTimers()
  void vm.onMatterInput('问母亲的病')
  await vi.runAllTimersAsync()
  const matters = safeGet<{ matter: string }[]>('jinkueHistory')!.map(({ matter }) => matter)
  expect(matters).toEqual(['求财', '问母亲的病'])
})

test('a lesson that another method brings without a question isn’t that of the client before', async () => {
  serve()
  safeSet('jinkueHistory', [{ id: 1, timestamp: at('2018-04-06 16:00'), difen: '酉', matter: '问病' }])
  const vm = await open('2018-04-06 16:00', { difen: '酉', difenMode: 'select' })
  vm.takeWords()
  expect([vm.matter, vm.historyRecordId]).toEqual(['', ''])
})

test.each([
  ['without a branch', '', '', ['申', 'shizhi']],
  ['with the hour’s own by chance', '申', 'random', ['申', 'shizhi']],
  ['with another', '酉', 'random', ['酉', 'select']],
  ['by the hour', '酉', 'shizhi', ['申', 'shizhi']],
  ['by a number', '酉', 'number', ['酉', 'number']],
])('a cast %s finds its earth branch at the hour 申', (_name, difen, difenMode, found) =>
  expect(Object.values(earthOf({ difen, difenMode }, '申'))).toEqual(found),
)

test('a moment that nobody can read is no reason to cast for now', () =>
  expect(readCast({ timestamp: 'abc' })).toBeNull())
