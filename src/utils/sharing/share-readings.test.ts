import { expect, test } from 'vitest'
import { extractInterpretations } from '@/pages/share-view/readings'
import { readingsToShare, withReadings } from './share-readings'

const answer = {
  kind: '求财' as const,
  grade: 1,
  verdict: '有财，能进账。',
  reasons: ['财星寅有力。'],
  time: '下周二',
  marks: [],
}

test('a visitor reads the answer first, then what the page says, and no empty headings', () => {
  const told = readingsToShare(answer, ['课义', '宜等待。'], ['断曰', ' '], ['毕法', undefined])
  expect(extractInterpretations({ interpretations: told })).toEqual([
    { label: '结论', text: '有财，能进账。\n财星寅有力。\n时间：下周二' },
    { label: '课义', text: '宜等待。' },
  ])
})

test('a reading among the rows of a chart is told once, below them', () => {
  expect(withReadings({ 卦名: '夬', 断语: '可行' }, '断语', '总论')).toEqual({
    卦名: '夬',
    interpretations: [{ label: '断语', content: '可行' }],
  })
})
