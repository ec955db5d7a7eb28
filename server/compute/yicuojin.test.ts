// @vitest-environment node
import { expect, test } from 'vitest'
import type { Call } from '../frame/call'
import { compute } from './yicuojin'
import { compute as yizhan } from './yizhan'

const ask = (action: string, fields: object) =>
  compute({ action, ...fields }, {} as Call) as Record<string, unknown>

test('the strokes of three characters give the inner trigram, the outer one and the line', () => {
  // 天 4 震, 地 6 坎, 国 8: the second line.
  expect(ask('input', { charA: '天', charB: '地', charC: '国' })).toEqual({
    missing: [],
    inner: 4,
    outer: 6,
    moving: 2,
    strokeA: 4,
    strokeB: 6,
    strokeC: 8,
  })
  // 8 and 16 strokes leave nothing over: 坤; 12 the top line.
  expect(ask('input', { charA: '国', charB: '操', charC: '雅' })).toMatchObject({
    inner: 8,
    outer: 8,
    moving: 6,
  })
  expect(ask('input', { charA: '天', charB: 'A', charC: 'A' })).toMatchObject({ missing: ['A'], inner: 0 })
})

test('water over thunder is 屯, whose second line is read from the 周易 by name', () => {
  const chart = ask('chart', { inner: 4, outer: 6, moving: 2 })
  expect(chart.hexName).toBe('水雷屯')
  expect(chart.duanyuText).toMatch(/^《周易》屯卦六二：屯如邅如/)
  const drawn = chart.displayLines as { type: string; isMoving: boolean }[]
  expect(drawn.map(({ type, isMoving }) => (isMoving ? type.toUpperCase() : type))).toEqual([
    ...['yin', 'yang', 'yin'],
    ...['yin', 'YIN', 'yang'],
  ])
  expect(() => ask('chart', { inner: 9, outer: 1, moving: 1 })).toThrow('内卦数须为1至8')
})

test('the number of 神妙占 is the same on both of its pages', () => {
  const input = '天山'
  expect(ask('shenmiaoInput', { input })).toEqual(yizhan({ action: 'shenmiaoInput', input }, {} as Call))
})
