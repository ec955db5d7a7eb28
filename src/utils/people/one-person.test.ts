import { beforeEach, expect, test, vi } from 'vitest'
import type { MinuteDate, Pillars } from '@contracts/calendar'
import type { VipReportForm } from '@contracts/life-report'
import { mount } from '@vue/test-utils'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { castMoment } from '@/mixins/cast-moment'
import { casting as bazi } from '@/pages/bazi/casting'
import { casting as dadingshu } from '@/pages/dadingshu/casting'
import { casting as qimen } from '@/pages/qimen/casting'
import { casting as traditional } from '@/pages/qimen-chuantong/casting'
import { casting as quming } from '@/pages/quming/casting'
import { casting as tieban } from '@/pages/tieban/casting'
import { casting as tuting } from '@/pages/tuting/casting'
import { casting as ziwei } from '@/pages/ziwei/casting'
import { fortuneBirthOf } from '@/components/fortune/fortune-member'
import VipBirthForm from '@/components/life-report/vip-birth-form.vue'
import LifePlateDialog from '@/components/qimen/life-plate-dialog.vue'
import { findSite } from '@/services/people/member-place'
import { momentInputOf, starBirthOf } from '@/pages/astrology/births'
import { analysis } from '@/pages/name-analysis/analysis'
import { casting as shenshu } from '@/pages/shenshu/casting'
import { finding } from '@/pages/zeri/finding'
import { castTimeOfBirth } from '@/services/dates/date-normalize'
import { fortuneRequest } from '@/services/methods/fortune-card'
import { emptyMingpanForm, type MingpanForm } from '@/utils/methods/qimen-births'
import { genderNumber } from './genders'
import BaziMatch from '@/pages/bazi-match/bazi-match.vue'
import Qizheng from '@/pages/qizheng/qizheng.vue'
import ZiweiHepan from '@/pages/ziwei-hepan/ziwei-hepan.vue'
import { readBirth } from '@/pages/bazi-result/birth'
import { readBirthClock } from '@/utils/dates/birth-clock'
import { castTimeOf } from '@/utils/dates/cast-time'
import { buildRecordReopenUrl } from '@/utils/charts/record-reopen'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { branches } from '../../../server/calendar/ganzhi.ts'
import { clockAhead, standardTime } from '../../../server/calendar/birth-clock.ts'
import { personOf as asker } from '../../../server/jieyou/natal.ts'
import { birthOf as birthOfReport } from '../../../server/life-report/birth.ts'
import { settingOf } from '../../../server/methods/astrology/setting.ts'
import { partyBornAt } from '../../../server/methods/date-selection/matching.ts'
import { birthIn } from '../../../server/rest/fortune.ts'
import { castBazi } from '../../../server/methods/bazi/cast.ts'
import { fourPillars } from '../../../server/calendar/pillars.ts'
import { compute } from '../../../server/compute/calendar.ts'
import { findPlaces } from '../../../server/methods/astrology/places.ts'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { picked, type BirthMethod } from '../../../tests/support/picked'
import type { BornPerson } from './birth'

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(feedback, { toast: () => {}, hideLoading: () => {} })
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => ({
      body: url.endsWith('/places')
        ? { code: 0, data: findPlaces(body as never) }
        : { success: true, data: await compute(body as never, {} as never) },
    })),
  )
  vi.spyOn(pages, 'open').mockImplementation(() => {})
})

const toldOf = ({ month, day, hour, minute }: MinuteDate) => `${month}/${day} ${hour}:${minute}`

/** By the clock and by the sun. */
async function inBirthForm(casting: typeof bazi, member: BornPerson) {
  const { vm } = openPage<InstanceType<typeof bazi>>(
    defineComponent({ mixins: [casting], render: () => null }),
  )
  vm.onMemberSelected(member)
  const clock = await vm.findBirthMoment()
  vm.fillBirthForm({ timeOption: 'true' })
  const sun = await vm.findBirthMoment()
  return [vm.customerName, vm.selectedCity?.name, toldOf(clock!), sun ? toldOf(sun) : undefined]
}

async function inQimen(member: BornPerson) {
  const { vm } = openPage<InstanceType<typeof qimen>>(
    defineComponent({ mixins: [qimen], render: () => null }),
  )
  await vm.onMemberSelected(member)
  const moments: string[] = []
  for (const isBySun of [false, true]) {
    vm.castBySun(isBySun)
    await vm.doPaipan()
    vm.isCasting = false
    moments.push(toldOf(getHistoryRecords('qimenHistory')[0] as unknown as MinuteDate))
  }
  return [vm.matter, vm.castCity?.name, ...moments]
}

async function inTraditionalQimen(member: BornPerson) {
  const { vm } = openPage<InstanceType<typeof traditional>>(
    defineComponent({ mixins: [traditional], render: () => null }),
  )
  vm.onMemberSelected(member)
  const clock = async () => toldOf((await vm.findMoment())!)
  const byClock = await clock()
  vm.castBySun(true)
  return [vm.matter, vm.castCity?.name, byClock, await clock()]
}

/** As 六爻 and 梅花 take somebody's birth. */
async function inQuestion(member: BornPerson) {
  const { vm } = openPage<InstanceType<typeof castMoment>>(
    defineComponent({ mixins: [castMoment], render: () => null }),
  )
  vm.onCastBirthOf(member)
  return (await vm.findCastMoment())!
}

/** By the clock alone. */
async function besideAnother(member: BornPerson) {
  const match = openPage<InstanceType<typeof BaziMatch>>(BaziMatch).vm
  match.onMemberSelected('B', member)
  await vi.waitFor(() => expect(match.persons.B.cast).not.toBeNull())
  const pair = openPage<InstanceType<typeof ZiweiHepan>>(ZiweiHepan).vm
  pair.onMemberSelected(member)
  await pair.memberRead()
  return [match.persons.B.cast!.moment, pair.selectedMoment, await inQuestion(member)].map(toldOf)
}

const memberBorn = (
  birthPlace: string,
  [birthYear, birthMonth, birthDay, birthHour, birthMinute]: readonly (number | null)[],
) => picked({ name: '林女士', birthPlace, birthYear, birthMonth, birthDay, birthHour, birthMinute })

/** Where the server reads the birth: the pillars that it finds. */
const pillarsFor: Record<string, (member: BornPerson) => Partial<Pillars> | Promise<Partial<Pillars>>> = {
  今日运势: (member) => {
    const profile = { ...fortuneBirthOf(member), setupDone: true as const, updateTime: 0 }
    return fourPillars(birthIn({ ...fortuneRequest(profile) }).moment)
  },
  择日: (member) => {
    const { vm } = openPage<InstanceType<typeof finding>>(
      defineComponent({ mixins: [finding], render: () => null }),
    )
    vm.onMemberSelected(member)
    const { birthClock, birthPlace } = vm.searchParams()
    return partyBornAt(birthClock!, birthPlace).pillars
  },
  专享报告: async (member) => {
    const form = mount(VipBirthForm)
    form.vm.onMemberSelected(member)
    await vi.waitFor(() => expect(form.vm.calendarLoading || !form.vm.born.date).toBe(false))
    form.vm.submit()
    const [told] = form.emitted<[VipReportForm]>('submit')![0]!
    return fourPillars(birthOfReport(told).birth)
  },
  命盘: async (member) => {
    const dialog = mount(LifePlateDialog, { props: { show: true, form: emptyMingpanForm() } })
    dialog.vm.onMember(member)
    await dialog.vm.onCast()
    const [form] = dialog.emitted<[MingpanForm]>('cast')![0]!
    dialog.unmount()
    return fourPillars(form)
  },
  姓名分析: async (member) => {
    const { vm } = openPage<InstanceType<typeof analysis>>(
      defineComponent({ mixins: [analysis], render: () => null }),
    )
    vm.onPersonPicked(member)
    return fourPillars(castTimeOfBirth((await vm.findBirthMoment())!))
  },
  解忧: ({ gender, date, clock, place }) => {
    const birth = { birth_year: date!.year, birth_month: date!.month, birth_day: date!.day }
    const hour = { birth_hour: clock!.hour, birth_minute: clock!.minute }
    const where = { province: place, city: '', district: '' }
    return fourPillars(asker({ gender: genderNumber(gender), ...birth, ...hour, ...where })!.birth)
  },
}

/** 生肖神数 counts with the branch of the hour. */
async function branchInShenshu(member: BornPerson): Promise<string | undefined> {
  const { vm } = openPage<InstanceType<typeof shenshu>>(
    defineComponent({ mixins: [shenshu], render: () => null }),
  )
  vm.onMemberSelected(member)
  const { hour } = (await vm.findParams()) as { hour: number }
  return branches[hour - 1]
}

/** The moment itself, on the winter clock of the place. Only 星盘 and 七政 need to know just where that is. */
async function inStars(member: BornPerson): Promise<string | undefined> {
  const site = await findSite(member)
  if (!site) return undefined
  const { instant } = settingOf(momentInputOf({ ...starBirthOf(member), site }, 'placidus'))
  const old = openPage<InstanceType<typeof Qizheng>>(Qizheng).vm
  await old.onMember(member)
  expect(settingOf(old.request!).instant, '七政').toEqual(instant)
  const { zone } = clockAhead({ ...member.date!, ...member.clock! }, member.place)
  const shown = new Date(instant.getTime() + (480 + zone) * 60_000)
  return toldOf({
    year: shown.getUTCFullYear(),
    month: shown.getUTCMonth() + 1,
    day: shown.getUTCDate(),
    hour: shown.getUTCHours(),
    minute: shown.getUTCMinutes(),
  })
}

const birthForm = (casting: unknown) => (member: BornPerson) => inBirthForm(casting as typeof bazi, member)

const forms: Record<BirthMethod, (member: BornPerson) => Promise<unknown[]>> = {
  bazi: birthForm(bazi),
  ziwei: birthForm(ziwei),
  dadingshu: birthForm(dadingshu),
  tieban: birthForm(tieban),
  tuting: birthForm(tuting),
  quming: birthForm(quming),
  qimen: inQimen,
  qimenChuantong: inTraditionalQimen,
}

/** `expected` are the city, the moment by the clock and that by the sun; without a city nothing is cast by the sun. */
async function expectOneChart(member: BornPerson, expected: readonly (string | undefined)[]) {
  const clock = expected[1]!
  for (const [type, cast] of Object.entries(forms))
    if (expected[0] || !type.startsWith('qimen'))
      expect(await cast(member), type).toEqual(['林女士', ...expected])
  expect(await besideAnother(member)).toEqual([clock, clock, clock])
  if (!member.clock) return
  const birth = standardTime({ ...member.date!, ...member.clock }, member.place)
  for (const [method, find] of Object.entries(pillarsFor))
    expect(fourPillars(birth), method).toMatchObject(await find(member))
  expect(await branchInShenshu(member)).toBe(fourPillars(birth).hour[1])
  expect([undefined, clock]).toContain(await inStars(member))
}

// The sun's time by hand: four minutes a degree from 120° east, and the equation of time.
test.each([
  ['内蒙古呼伦贝尔', [1988, 7, 15, 11, 20], ['呼伦贝尔', '7/15 10:20', '7/15 10:13']],
  ['云南瑞丽', [1995, 5, 6, 23, 30], ['瑞丽市', '5/6 23:30', '5/6 22:5']],
  ['台北', [1988, 7, 15, 11, 20], ['台北市', '7/15 11:20', '7/15 11:20']],
  ['香港', [1960, 7, 1, 13, 30], ['香港', '7/1 12:30', '7/1 12:3']],
  ['日本东京', [1988, 7, 15, 11, 20], ['东京', '7/15 11:20', '7/15 11:33']],
  ['美国纽约', [1988, 7, 15, 11, 20], ['纽约', '7/15 10:20', '7/15 10:18']],
  ['四川省成都市高新区', [1949, 10, 1, null, null], ['成都', '10/1 12:0', '10/1 11:6']],
] as const)('born in %s at %j, a person is the same in all forms', async (birthPlace, birth, expected) => {
  await expectOneChart(memberBorn(birthPlace, birth), expected)
})

// 立春 came at 20:46 on the clocks of New York.
test.each([
  [30, '丙午'],
  [59, '丁未'],
])('at 20:%i of that evening the year of a child in New York is %s', async (minute, year) => {
  const birth = { year: 2027, month: 2, day: 3, hour: 20, minute }
  const match = openPage<InstanceType<typeof BaziMatch>>(BaziMatch).vm
  match.onMemberSelected('A', memberBorn('美国纽约', Object.values(birth)))
  await vi.waitFor(() => expect(match.persons.A.cast?.pillars.year).toBe(year))
  expect(fourPillars(standardTime(birth, '美国纽约')).year).toBe(year)
  expect(fourPillars(await inQuestion(memberBorn('美国纽约', Object.values(birth)))).year).toBe(year)
  const { vm } = openPage<InstanceType<typeof bazi>>(defineComponent({ mixins: [bazi], render: () => null }))
  vm.onMemberSelected(memberBorn('美国纽约', Object.values(birth)))
  const record = vm.recordOf((await vm.findBirthMoment())!)
  const query = new URLSearchParams(buildRecordReopenUrl({ ...record, type: 'bazi' })!.split('?')[1])
  const shown = readBirth(Object.fromEntries(query))!
  const clock = castTimeOf(readBirthClock(shown.birthClock)!, shown.zoneAhead)
  expect(castBazi(clock, 1, 1, false, clock).pillars.year).toBe(year)
})

// In districts that are gone, abroad, and where people still live; in winters, summers and wars, around midnight too.
const places =
  `成都东城区 保定市新市区 杭州下城区 苏州沧浪区 北京崇文区 上海市卢湾区 台北市中山区 香港九龙 澳门氹仔 高雄市左营区
  东京 日本大阪 韩国首尔 新加坡 泰国曼谷 悉尼 英国伦敦 法国巴黎 温哥华 美国洛杉矶 李家村 县医院 中国北京 广东
  哈尔滨 新疆喀什 拉萨 重庆 西安 武汉汉口 上海 沈阳 海南三亚 美国德州休斯顿 澳洲悉尼 日本北海道 北海道 纽约法拉盛 塞班岛 法拉盛 罗马花园`.split(
    /\s+/,
  )
const times: [year: number, month: number, day: number, hour: number | null, minute: number | null][] = [
  [1988, 7, 1, 0, 20],
  [1947, 7, 2, 13, 5],
  [1965, 8, 3, 23, 30],
  [1990, 1, 4, 11, 0],
  [1975, 6, 5, null, null],
]

test.each(places.map((place, at) => [place, times[at % times.length]!] as const))(
  'born in %s at %j, a person has one hour in all forms and on the server',
  async (place, birth) => {
    const member = memberBorn(place, birth)
    const [, ...told] = await inBirthForm(bazi, member)
    await expectOneChart(member, told)
    const [year, month, day, hour, minute] = birth
    if (hour !== null)
      expect(toldOf(standardTime({ year, month, day, hour, minute: minute! }, place))).toBe(told[1])
  },
)
