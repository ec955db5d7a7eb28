import { beforeEach, expect, test } from 'vitest'
import { farmingProverbs } from '../../../server/calendar/farming-proverbs.ts'
import { termNames } from '../../../server/calendar/solar-terms.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { safeSet } from '@/utils/storage/safe-storage'
import { fetchNongyanTerms, sayingsOf } from './farming-terms'

const hour = 3_600_000
const stored = { 立春: { nongshi: '备耕', proverbs: ['立春一年端'] } }

beforeEach(() => {
  useFake(storage, memoryStorage())
})

const keep = (ageHours: number) =>
  safeSet('jieqi_nongyan_lib', { version: '0', terms: stored, savedAt: Date.now() - ageHours * hour })

test('each solar term has its farm work and sayings, and they are asked for once a day', async () => {
  const asked = scriptedHttp({ body: { code: 0, msg: '', data: farmingProverbs } })
  useFake(http, asked)
  keep(25)
  const [terms] = await Promise.all([fetchNongyanTerms(), fetchNongyanTerms()])
  for (const name of termNames) expect(terms![name]!.proverbs.length).toBeGreaterThan(2)
  await fetchNongyanTerms()
  expect(asked.sent).toHaveLength(1)
})

test.each([
  ['without a network', new Error('offline')],
  ['when the server has none', { body: { code: 500, data: null } }],
])('old sayings are better than none %s', async (_name, answer) => {
  useFake(http, scriptedHttp(answer))
  expect(await fetchNongyanTerms()).toBeNull()
  keep(1000)
  expect(await fetchNongyanTerms()).toEqual(stored)
})

test.each([
  [7, 'c', 'abde'],
  [0, 'a', 'bcde'],
  [-3, '', 'abcde'],
])('%i days after its term a day has the saying %s', (dayOffset, chosen, others) => {
  const term = { nongshi: '', proverbs: [...'abcde'] }
  expect(sayingsOf(term, dayOffset)).toEqual({ chosen, others: [...others] })
})

test('an unknown term has no sayings', () => {
  expect(sayingsOf(undefined, 3)).toEqual({ chosen: '', others: [] })
})
