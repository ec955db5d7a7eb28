// @vitest-environment node
import { expect, test } from 'vitest'
import { readLunduanViewModel } from '../../../contracts/bazi/lunduan.ts'
import { readCalendarAnswer } from '../../../contracts/calendar.ts'
import type { Call } from '../../frame/call.ts'
import { compute } from '../../compute/calendar.ts'

/** A woman of 2000-01-09 04:00. */
const input = {
  basic: {
    yearGan: '己',
    yearZhi: '卯',
    monthGan: '丁',
    monthZhi: '丑',
    dayGan: '丙',
    dayZhi: '寅',
    timeGan: '庚',
    timeZhi: '寅',
  },
  gender: 0,
  daYun: [{ pillar: '庚辰', startYear: 2028, endYear: 2037, startAge: 29, endAge: 38 }],
}

/** Through the check that the app makes. */
async function viewOf(data: Record<string, unknown>) {
  const request = { data, currentYear: 2026 }
  const answer = await compute({ action: 'lunduanView', ...request }, {} as Call)
  return readLunduanViewModel(readCalendarAnswer('lunduanView', answer, request))
}

test('the statements are made anew, whatever texts come with the judgement', async () => {
  const planted = { allItems: [{ text: '外来的话' }], overview: { wealthLevel: { duanyu: '外来的话' } } }
  const { baseInfo, allItems } = await viewOf({ input, ...planted })
  expect(JSON.stringify([baseInfo, allItems])).not.toContain('外来的话')
  expect(baseInfo.wealthLevel!.peakTiming.periods.map(({ pillar }) => pillar)).toEqual(['庚辰'])
  // Not asked for, so not there.
  expect(baseInfo.careerHeight).toBeNull()
})

const viewOfBirth = (birthYear: number) => {
  const daYun = [2018, 2028, 2038, 2048, 2058, 2068].map((startYear) => ({
    ...input.daYun[0],
    startYear,
    endYear: startYear + 9,
  }))
  return viewOf({ input: { ...input, daYun, basic: { ...input.basic, birthYear } } })
}

test.each([
  ['a child', 2012, '担多大的事', /日后/],
  ['a grown-up', 1987, '职位层级与社会地位', /^(?!.*(?:日后|当年))/],
  ['an old woman', 1939, '担多大的事', /当年/],
])('%s reads of posts as of their own time', async (_, birthYear, heading, text) => {
  const { allItems } = await viewOfBirth(birthYear)
  expect(allItems.find(({ subCategory }) => subCategory === 'title')).toMatchObject({
    heading,
    text: expect.stringMatching(text),
  })
})

test('nobody tells a child of the years of his old age', async () => {
  const isFar = async (birthYear: number) =>
    (await viewOfBirth(birthYear)).allItems.some(
      ({ subCategory, text }) => subCategory === 'keyyear' && /20[5-9]\d年/.test(text),
    )
  expect([await isFar(2012), await isFar(1987)]).toEqual([false, true])
})

test('a star names the years whose branch bears it', async () => {
  const years = (await viewOf({ input })).bottomKeyYears.find(({ label }) => label === '禄神')!.years
  // 丙 has its 禄 at 巳, and 2037 is the first such year.
  expect(years.map(({ year, ganZhi }) => year + ganZhi)).toEqual(['2037丁巳'])
})

test('each star that is asked for has its text, by its short name too', () => {
  const request = { names: ['天乙', '财库', '没有的星'] }
  const answer = compute({ action: 'lunduanHints', ...request }, {} as Call)
  const { paramHints } = readCalendarAnswer('lunduanHints', answer, request)
  expect(paramHints['天乙']).toContain('贵人')
  expect(Object.values(paramHints).every(Boolean)).toBe(true)
})
