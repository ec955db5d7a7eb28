import type { SukuyoMatchCell, SukuyoRingCell } from '@contracts/sukuyo'
import { expect, test } from 'vitest'
import { encodeSvgDataUrl } from '@/utils/svg'
import { drawSukuyoChartCell, drawSukuyoChartSvg, drawSukuyoMatchSvg, sukuyoSectorPath } from './wheel'

const cell = (offset: number, more: Partial<SukuyoRingCell> = {}): SukuyoRingCell => ({
  offset,
  index: offset,
  name: '昴',
  role: '荣',
  tone: 'good',
  today: false,
  partner: false,
  liuhai: '',
  band: '',
  ...more,
})
const drawn = (svg: string) => new DOMParser().parseFromString(svg, 'image/svg+xml').documentElement

test('the birth lodge is on top, and the others follow clockwise', () => {
  const half = 180 / 27
  expect(sukuyoSectorPath(132, 174, -half, half)).toBe(
    'M159.80 7.18A174 174 0 0 1 200.20 7.18L195.32 48.89A132 132 0 0 0 164.68 48.89Z',
  )
  expect(drawSukuyoChartCell(cell(9))).toContain('<text x="312.50" y="256.50"')
})

test("the mark of today's lodge is whole, also on top", () => {
  const svg = drawn(drawSukuyoChartSvg([cell(0, { today: true, partner: true, liuhai: '命' })]))
  const [left, top] = svg.getAttribute('viewBox')!.split(' ').map(Number) as [number, number]
  const marks = [...svg.querySelectorAll('circle[stroke-width="1.5"]')]
  expect(marks.map((mark) => mark.getAttribute('fill'))).toEqual(['#B8860B'])
  const reach = Number(marks[0]!.getAttribute('r')) + 0.75
  expect(Number(marks[0]!.getAttribute('cy')) - reach).toBeGreaterThan(top)
  expect(Number(marks[0]!.getAttribute('cx')) - reach).toBeGreaterThan(left)
  // A head cell has no dot for its harm.
  expect(svg.querySelector('circle[r="2"]')).toBeNull()
})

const names = [
  ['a rare character in fourth place', '欧阳小𠮷先生', '欧阳小𠮷'],
  ['an emoji in fourth place', '小明明😀😀', '小明明😀'],
  ['signs of XML', '<b>&"甲', '<b>&'],
  ['a short name', '林一', '林一'],
] as const
for (const [what, name, shown] of names)
  test(`${what} stays whole in the middle of the wheel`, () => {
    const own: SukuyoMatchCell = {
      offset: 0,
      index: 0,
      name: '昴',
      roleA: '命',
      roleB: '命',
      toneA: 'careful',
      toneB: 'careful',
      natalA: true,
      natalB: true,
    }
    const svg = drawSukuyoMatchSvg([own], { nameA: name, nameB: '', family: '命' })
    const words = [...drawn(svg).querySelectorAll('text')].map(({ textContent }) => textContent)
    expect(words).toEqual(['昴', '命', '命', '命', shown, ''])
    expect(decodeURIComponent(encodeSvgDataUrl(svg))).not.toContain('\uFFFD')
  })
