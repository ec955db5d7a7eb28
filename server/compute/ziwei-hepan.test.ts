// @vitest-environment node
import { expect, test } from 'vitest'
import { readZiweiHepan } from '../../contracts/ziwei/hepan.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { compute } from './ziwei-hepan.ts'

const man = { name: '林清越', gender: '男', solarDate: '1977-06-20', timeIndex: 2, configOptions: {} }
const woman = { name: '周宁', gender: '女', solarDate: '1979-05-05', hour: 10, minute: 0, configOptions: {} }

const match = (a: object, b: object, more = {}) =>
  readZiweiHepan(JSON.parse(JSON.stringify(compute({ a, b, refDate: '2026-5-5', ...more }, {} as Call))))

test('a woman whose 命宫 has what the man has in 夫妻宫 is what he looks for', () => {
  const { dimensions, persons, level } = match(man, woman)
  expect(persons.a.fuqi).toMatchObject({ branch: '寅', stars: ['贪狼'], borrowed: false })
  const [his] = dimensions.find(({ key }) => key === 'fuqi')!.items
  expect(his!.tone).toBe('good')
  expect(his!.text).toContain('贪狼')
  expect(level.desc).toContain('夫妻宫的主星与对方相应')
})

test('who is called first changes nothing', () => {
  const told = { ...man, hour: 4, minute: 0 }
  expect(match({ ...woman, timeIndex: 5 }, told).score).toBe(match(man, woman).score)
})

test('both are counted by the midnight rule of the first chart', () => {
  const late = { ...woman, solarDate: '2024-04-07', hour: 23, minute: 30 }
  const palaces = ['forward', 'current'].map(
    (dayDivide) => match({ ...man, configOptions: { dayDivide } }, late).persons.b.fuqi.stars,
  )
  expect(palaces[0]).not.toEqual(palaces[1])
})

test('nobody is matched without a birth hour', () => {
  expect(() => match({ ...man, timeIndex: undefined }, woman)).toThrow(Refusal)
})

test.each([
  ['a son of ten', `${new Date().getFullYear() - 10}-05-05`, {}, ['子女宫', '父母宫']],
  ['a son of thirty', '1996-05-05', { relation: 'parent' }, ['子女宫', '父母宫']],
  ['a relative, by an older page', '1996-05-05', { areRelatives: true }, ['兄弟宫', '兄弟宫']],
  ['a friend', '1982-05-05', { relation: 'friend' }, ['交友宫', '交友宫']],
  ['a partner in business', '1982-05-05', { relation: 'work' }, ['交友宫', '交友宫']],
])('a woman and %s are no couple', (_name, solarDate, more, palaces) => {
  const said = match({ ...woman, timeIndex: 5 }, { ...man, solarDate, hour: 4, minute: 0 }, more)
  expect(Object.values(said.persons).map(({ fuqi }) => fuqi.palace)).toEqual(palaces)
  expect(JSON.stringify(said)).not.toMatch(/夫妻|婚|伴侣|家务/)
})
