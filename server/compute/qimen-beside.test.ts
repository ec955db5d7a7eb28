// @vitest-environment node
import { expect, test } from 'vitest'
import { readYanguaView } from '../../contracts/qimen/hexagram.ts'
import { readQimenInputMeta, readQimenInputProjection } from '../../contracts/qimen/input.ts'
import { readShanxiangPlate } from '../../contracts/qimen/mountain-plate.ts'
import { readRelations, readUseGod } from '../../contracts/qimen/six-relations.ts'
import { Refusal, type Call, type Compute } from '../frame/call.ts'
import { compute as input } from './qimen-input.ts'
import { compute as relations } from './qimen-liuqin.ts'
import { compute as mountain } from './qimen-shanxiang.ts'
import { compute as hexagram } from './qimen-yangua-view.ts'

/** As the app gets it. */
const answer = (compute: Compute, asked: Record<string, unknown>): unknown =>
  JSON.parse(JSON.stringify(compute(asked, {} as Call)))

// 奇门遁甲统宗 3 and 奇门旨归 35: 阳1 in a 辛巳 hour and 阳8 in a 乙未 hour.
const hexagrams = [
  ['死门', 9, '火地晋', '乾'],
  ['死门', 3, '雷地豫', '震'],
] as const
test.each(hexagrams)('符使卦 of %s in palace %i', (zhiShi, zhiShiPalace, name, palace) => {
  const chartInfo = { dayGan: '甲', dayZhi: '子', zhiShi, zhiShiPalace }
  const view = readYanguaView(answer(hexagram, { action: 'fushi', chartInfo }))
  expect([view.benGua.guaName, view.benGua.gong, view.rows.length]).toEqual([name, palace, 6])
  expect(view.rows.filter(({ isKong }) => isKong).every(({ diZhi }) => '戌亥'.includes(diZhi))).toBe(true)
})

const man = { yearGan: '己', monthGan: '戊', dayGan: '己', hourGan: '己' }
const asked = {
  action: 'display',
  chartInfo: man,
  gender: '男',
  liuqinGender: '男',
  liuqinMode: '面测',
  mainLiuqinSource: 'shi',
  mingLiuqinSource: '',
  hecanLiuqinSource: '',
}

test('the six relations of 2019-05-02 09:09', () => {
  const { liuqinMap, liuqinJiaLabel } = readRelations(answer(relations, asked))
  expect(liuqinMap).toMatchObject({ 戊: '兄弟', 己: '父/我/儿' })
  expect(liuqinJiaLabel).toBe('母/妻/女')
})

test('asked from afar, the stem of the matter stands for the asker', () => {
  const chartInfo = { yearGan: '丙', monthGan: '癸', dayGan: '壬', hourGan: '庚' }
  const far = { ...asked, chartInfo, liuqinMode: '远测', liuqinGender: '女' }
  expect(readUseGod(answer(relations, { action: 'select', chartInfo }))).toBe('庚')
  expect(readRelations(answer(relations, far)).liuqinMap).toMatchObject({ 庚: '我/儿', 乙: '夫/女' })
  const chosen = readRelations(answer(relations, { ...far, liuqinYongshen: '丁' }))
  expect(chosen.liuqinMap).toMatchObject({ 丁: '我', 壬: '夫' })
})

test('each plate has its relations from its own source', () => {
  const life = { chartInfo: { yearGan: '甲', monthGan: '丙', dayGan: '丁', hourGan: '庚' }, gender: '女' }
  const read = readRelations(
    answer(relations, { ...asked, mingLiuqinSource: 'ming', showMingpan: true, mingpanData: life }),
  )
  expect([read.liuqinMap.己, read.mingpanLiuqinMap.丁, read.mingpanLiuqinMap.壬]).toEqual([
    '父/我/儿',
    '我',
    '夫',
  ])
})

const buildings = [
  [165, 2004, '壬丙', '阳7', '甲申', '庚午'],
  [45, 2026, '坤艮', '阴4', '丙午', '庚寅'],
] as const
test.each(buildings)('a building that faces %i°, built in %i', (degree, buildYear, names, ju, year, hour) => {
  // Beside a yin plate, and beside 转盘 and 飞盘.
  const variant = degree === 165 ? 'main' : 'traditional'
  const request = { action: 'chart', variant, degree, buildYear }
  const plate = readShanxiangPlate(answer(mountain, request), { variant })
  expect([plate.shanName + plate.xiangName, plate.yinYang + plate.currentJu]).toEqual([names, ju])
  expect([plate.yearGanzhi, plate.timeStem + plate.xiangZhi]).toEqual([year, hour])
  if (degree === 165)
    expect([plate.zhiFu, plate.zhiFuPalace, plate.zhiShi, plate.zhiShiPalace]).toEqual(['柱', 9, '惊门', 4])
  const projection = readQimenInputProjection(answer(input, { action: 'project', degree, year: buildYear }), {
    degree,
    year: buildYear,
  })
  expect([projection.shan.name, projection.params.currentJu]).toEqual([names[0], plate.currentJu])
})

test('the people of a house stand where the stem of their birth year does', () => {
  const asked = { action: 'chart', variant: 'standalone', degree: 165, buildYear: 2004 }
  const read = (more: object) =>
    readShanxiangPlate(answer(mountain, { ...asked, ...more }), { variant: 'standalone' })
  const plate = read({ nanBirthGanzhi: '甲子', nvBirthGanzhi: '庚申' })
  const doorOf = (stem: string) => plate.palaces.find(({ stemSky }) => stemSky.includes(stem))!.door
  // 甲子 is hidden by 戊.
  expect(plate.nanMingPalaceInfo!.effect).toContain(`${doorOf('戊')}门`)
  expect(plate.nvMingPalaceInfo!.effect).toContain(`${doorOf('庚')}门`)
  expect(read({}).nanMingPalaceInfo).toBeNull()
  expect(() => read({ nanBirthGanzhi: '甲丑' })).toThrow(Refusal)
})

test('the seat changes half-way between two mountains', () => {
  const seat = (degree: number) =>
    (answer(mountain, { action: 'chart', degree, buildYear: 2000 }) as { shanName: string }).shanName
  expect([172.4, 172.5, 187.4, 187.5, 0, 360].map(seat).join('')).toBe('壬子子癸午午')
})

test('the years to choose from', () => {
  const { yearOptions, quickYears } = readQimenInputMeta(answer(input, { action: 'meta', currentYear: 2026 }))
  expect(yearOptions[84]).toMatchObject({ year: 1984, ganzhi: '甲子' })
  expect(quickYears.map(({ ganzhi }) => ganzhi)).toEqual(['乙巳', '丙午', '丁未'])
})

test('what can’t be answered is refused', () => {
  const refused: [Compute, Record<string, unknown>][] = [
    [mountain, { action: 'chart', variant: 'other', degree: 165, buildYear: 2000 }],
    [mountain, { action: 'chart', degree: 361, buildYear: 2000 }],
    [relations, { ...asked, chartInfo: { ...man, dayGan: '' } }],
    [hexagram, { action: 'fushi', chartInfo: { zhiShi: '死门', zhiShiPalace: 9 } }],
  ]
  for (const [compute, request] of refused) expect(() => compute(request, {} as Call)).toThrow(Refusal)
})
