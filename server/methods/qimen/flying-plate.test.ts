import { expect, test } from 'vitest'
import { pillars60 } from '../../calendar/ganzhi.ts'
import { castFlying, type FlyingPlate } from './flying-plate.ts'

const cast = (ju: string, pillar: string, more = {}) =>
  castFlying({ isYang: ju.startsWith('阳'), ju: Number(ju[1]), pillar, ...more })

/** Row by row: god star door heaven/earth hidden. */
const drawn = ({ palaces }: FlyingPlate) =>
  palaces.map(
    ({ id, god, star, door, heaven, earth, hidden }) =>
      `${id}${god}${star}${door} ${heaven}/${earth} ${hidden}`,
  )

// 奇门旨归 38: two whole boards.
const boards = [
  [
    ...['阳8', '乙卯'],
    ...['4朱蓬伤 庚/癸 癸', '9阴心生 丙/己 己', '2勾任休 戊/辛 辛'],
    ...['3常英死 己/壬 壬', '5地芮杜 辛/丁 乙', '7符辅开 癸/乙 丁'],
    ...['8蛇禽惊 丁/戊 戊', '1合柱景 乙/庚 庚', '6天冲中 壬/丙 丙'],
  ],
  [
    ...['阴3', '壬申'],
    ...['4虎任伤 壬/乙 壬', '9天辅生 乙/辛 丁', '2玄心休 丁/己 乙'],
    ...['3常柱死 癸/戊 癸', '5合英杜 辛/丙 辛', '7蛇芮开 己/癸 己'],
    ...['8符冲惊 戊/壬 戊', '1地禽景 丙/庚 丙', '6阴蓬中 庚/丁 庚'],
  ],
] as const
for (const [ju, pillar, ...palaces] of boards)
  test(`the whole board of ${ju} ${pillar}`, () => expect(drawn(cast(ju, pillar))).toEqual(palaces))

test('the gods of the earth plate begin at the home of 值符', () => {
  expect(cast('阳8', '乙卯').earthGods).toMatchObject({ 4: '符', 5: '蛇', 7: '合' })
  expect(cast('阴3', '壬申').earthGods).toMatchObject({ 3: '符', 4: '天', 8: '虎' })
})

// 协纪辨方书: the stars alone.
test.each([
  ['阳1', '乙丑', '9蓬 1芮 2冲 3辅 4禽 5心 6柱 7任 8英'],
  ['阴9', '丙寅', '2英 1任 9柱 8心 7禽 6辅 5冲 4芮 3蓬'],
])('the stars of %s %s', (ju, pillar, stars) => {
  const standing = cast(ju, pillar).palaces.map(({ id, star }) => id + star)
  expect(standing.sort()).toEqual(stars.split(' ').sort())
})

test('the centre, which has no door of its own to read, is named after where it lodges', () => {
  const doorOf = (lodging?: 'yangGenYinKun') => cast('阳5', '甲子', { lodging }).door
  expect([doorOf(), doorOf('yangGenYinKun')]).toEqual(['死', '生'])
})

test('the gods alone turn round with 阴阳皆顺', () => {
  const [own, upwards] = [false, true].map((godsUpwards) => cast('阴3', '丁酉', { godsUpwards }))
  const snake = (plate: FlyingPlate) => plate.palaces.find(({ god }) => god === '蛇')!.id
  expect([snake(own!), snake(upwards!)]).toEqual([5, 7])
  const others = ({ palaces }: FlyingPlate) => palaces.map((palace) => ({ ...palace, god: '' }))
  expect(others(upwards!)).toEqual(others(own!))
})

test('on each of the 1,080 boards everything stands once', () => {
  const signs = ['star', 'door', 'god', 'heaven', 'earth', 'hidden'] as const
  const faults = [...'阳阴'].flatMap((dun) =>
    [1, 2, 3, 4, 5, 6, 7, 8, 9].flatMap((ju) =>
      pillars60.filter((pillar) => {
        const { palaces, star, starAt } = cast(dun + ju, pillar)
        const isWhole = signs.every((sign) => new Set(palaces.map((palace) => palace[sign])).size === 9)
        return !isWhole || palaces.find(({ id }) => id === starAt)!.star !== star
      }),
    ),
  )
  expect(faults).toEqual([])
})
