import type { VipReportBoard } from '@contracts/life-report'
import { expect, test } from 'vitest'
import { luckClass, sectionsOf } from './sections'

const board = (id: string, sectionId?: string, sectionTitle?: string): VipReportBoard => ({
  id,
  sectionId,
  sectionTitle,
  cards: [
    { title: `${id}正文`, blocks: [] },
    { title: `${id}依据`, detail: true, blocks: [] },
  ],
})

test('boards of one theme are read together, in the order of life', () => {
  const sections = sectionsOf([
    board('b', 'money', '财务'),
    board('a', 'overview', '总览'),
    board('c', 'money', '别的'),
    board('d', 'weather', '天气'),
  ])
  expect(sections.map(({ title, practical, details }) => [title, practical.length, details.length])).toEqual([
    ['天气', 1, 1],
    ['总览', 1, 1],
    ['财务', 2, 2],
  ])
})

test('a report without themes has no sections', () =>
  expect(sectionsOf([board('a'), board('b')])).toEqual([]))

const words = [
  ['大吉', 'lk-great'],
  ['小吉', 'lk-good'],
  ['大凶', 'lk-bad'],
  ['凶', 'lk-warn'],
  ['宜守', 'lk-flat'],
]
test.each(words)('%s is coloured as %s', (word, name) => expect(luckClass(word)).toBe(name))
