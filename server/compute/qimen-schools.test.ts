// @vitest-environment node
import { expect, test } from 'vitest'
import { readQimenChart } from '../../contracts/qimen/chart.ts'
import { readPalaceDetails } from '../../contracts/qimen/palace-detail.ts'
import { readSchoolPreparation, type QimenSchoolType } from '../../contracts/qimen/schools.ts'
import { Refusal, type Call, type Compute } from '../frame/call.ts'
import { compute as small } from './feigong-xiaoqimen.ts'
import { compute as flying } from './qimen-feipan.ts'
import { compute as detail } from './qimen-traditional-detail.ts'
import { compute as annual } from './qimen-nianju.ts'
import { compute as schools } from './qimen-schools.ts'
import { compute as rotating } from './qimen-zhuanpan.ts'
import { compute as taigong } from './taigong-view.ts'

const moment = { year: 2026, month: 9, day: 4, hour: 10, minute: 0 }

/** As the app gets it. */
const answer = (compute: Compute, input: Record<string, unknown>): unknown =>
  JSON.parse(JSON.stringify(compute(input, {} as Call)))
const chart = (input: Record<string, unknown>, compute = rotating) =>
  readQimenChart(answer(compute, { ...moment, ...input }))
const prepare = (schoolType: QimenSchoolType, dateParts = moment) =>
  readSchoolPreparation(schoolType)(answer(schools, { action: 'prepare', schoolType, dateParts }))

test('each method tells its own ju, and a missing choice counts as 置闰', () => {
  const ju = (input: Record<string, unknown>) => chart(input).info.ju
  expect(['chaibu', 'zhirun', 'custom'].map((qiJu) => ju({ qiJu }))).toEqual([
    '阴遁1局',
    '阴遁9局',
    '阴遁9局',
  ])
  expect(ju({ qiJu: 'custom', customJu: '阳遁三局' })).toBe('阳遁3局')
  expect(prepare('maoshan')).toMatchObject({
    customJu: '阴遁七局',
    panType: 'zhuanpan',
    maoshanInfo: { term: '处暑', yuan: '下元' },
  })
  expect(prepare('mingfa')).toMatchObject({ customJu: '阴遁四局', panType: 'feipan' })
})

test('the harms name palaces of the board', () => {
  for (const { info, palaces } of [chart({}), chart({}, flying)]) {
    const names = palaces.map(({ name }) => name)
    expect(Object.keys(info.siHai)).toHaveLength(4)
    expect(Object.values(info.siHai).filter((name) => !names.includes(name))).toEqual([])
  }
})

// 奇门法窍 6: in 阳遁 the centre may lodge in 艮.
test('the centre lodges where it is told to', () => {
  const asked = { qiJu: 'custom', customJu: '阳遁八局' }
  const hosts = ['kun', 'yangGenYinKun'].map((jiGong) =>
    chart({ ...asked, jiGong }).palaces.filter(({ stemEarth }) => stemEarth.length > 1),
  )
  expect(hosts.map((palaces) => palaces.map(({ id }) => id))).toEqual([[2], [8]])
})

test.each([
  [rotating, { qiJu: 'other' }],
  [rotating, { customJu: '阳遁十局' }],
  [flying, { month: 13 }],
  [schools, { action: 'prepare', schoolType: 'other', dateParts: moment }],
  // Half a rule makes no chart.
  [taigong, { date: [2026, 9, 4, 10, 0], level: 'hour-ke' }],
  [small, { action: 'input' }],
  [annual, { action: 'chart' }],
])('refuses %o %o', (compute, input) => {
  expect(() => compute({ ...moment, ...input }, {} as Call)).toThrow(Refusal)
})

test('each palace of both plates can be read, the centre too', () => {
  const hours = Array.from({ length: 60 }, (_, at) => ({ day: 1 + Math.floor(at / 12), hour: (at % 12) * 2 }))
  for (const compute of [rotating, flying])
    for (const at of hours) {
      const { info, palaces } = chart(at, compute)
      const pillars = info.ganzhi.split(' ')
      const chartInfo = Object.fromEntries(
        ['year', 'month', 'day', 'hour'].flatMap((name, place) => [
          [`${name}Gan`, pillars[place]![0]],
          [`${name}Zhi`, pillars[place]![1]],
        ]),
      )
      const read = readPalaceDetails(
        answer(detail, { action: 'project', chartInfo, palaces, matter: '求财' }),
      )
      expect(read.map(({ palace }) => palace.id)).toEqual(palaces.map(({ id }) => id))
    }
})
