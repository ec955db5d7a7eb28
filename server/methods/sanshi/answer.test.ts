// @vitest-environment node
import { expect, test, vi } from 'vitest'
import { sanshiAnswer } from './answer.ts'

vi.mock(import('./signals.ts'), async (load) => ({
  ...(await load()),
  findInLiuren: () => {
    throw new Error('a fault of this method')
  },
}))

test('where one method fails, the other still answers, and nothing is weighed', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const answer = sanshiAnswer({ year: 2026, month: 9, day: 4, hour: 9, minute: 5 }, '求财')
  expect(answer.meta.engines_status).toEqual({ qimen: true, liuren: false })
  expect(answer.combined_analysis).toMatchObject({
    overallLevel: 'unknown',
    breakdown: { liuren: 'unknown' },
  })
  expect([answer.sanshi.qimen?.dunType, answer.sanshi.liuren]).toEqual(['阴遁', null])
  expect(answer.errors).toEqual({ qimen: '', liuren: '六壬这次没有排出来' })
  expect(log).toHaveBeenCalledOnce()
})
