// @vitest-environment node
import { expect, test } from 'vitest'
import { readLiurenView, type LiurenOptions, type LiurenViewRequest } from '../../contracts/liuren.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { compute } from './liuren-view.ts'

const usual: LiurenOptions = {
  guishenType: 'maoyou',
  huanJiangType: 'zhongqi',
  guirenQiufa: 'jiawugeng',
  shehaiType: 'mengzhongji',
}

/** The answer as the app gets it. */
function lessonOf(date: string, more: Partial<LiurenViewRequest> = {}) {
  const request = {
    date: date.split(/\D/).map(Number) as LiurenViewRequest['date'],
    panMode: 'normal',
    gender: 'male',
    matter: '',
    birthYear: 1990,
    options: usual,
    ...more,
  }
  return readLiurenView(JSON.parse(JSON.stringify(compute(request, {} as Call))))
}

// 六壬直指御定 on 甲戌 with 辰 on the stem, by day: 申 is void and bears the tiger, 辰 has the hidden stem 庚 and 六合.
test('a printed lesson, as it is drawn and as other pages read it', () => {
  const view = lessonOf('2026-06-29 10:00')
  const { result, sanChuanDisplay, siKeDisplay, yinpanRows } = view
  expect(sanChuanDisplay.map((row) => Object.values(row).join(' '))).toEqual([
    '妻财 庚 辰 六合 ',
    '子孙 壬 午 青龙 ',
    '官鬼 〇 申 白虎 kongwang',
  ])
  expect(result.siKe.map(({ shang, xia }) => shang + xia)).toEqual(['辰甲', '午辰', '子戌', '寅子'])
  expect(siKeDisplay.map(({ shang, xia }) => shang + xia)).toEqual(['寅子', '子戌', '午辰', '辰甲'])
  expect(yinpanRows.map((row) => row.map(({ tianPan, diPan }) => tianPan + diPan).join(' '))).toEqual([
    '未巳 申午 酉未 戌申',
    '午辰   亥酉',
    '巳卯   子戌',
    '辰寅 卯丑 寅子 丑亥',
  ])
  expect(result.pan.tianPan.join('')).toBe('寅卯辰巳午未申酉戌亥子丑')
  expect(result.tianJiang).toMatchObject({ 申: '白虎', 午: '青龙' })
  expect(view.keTiNames).toEqual(expect.arrayContaining(['涉害', '斩关', '登三天']))
  expect(view.jieShuo?.classics).toContain('初遭夹克不由己')
  expect(view.jieShuo?.classics).toContain('后合占婚岂用媒')
})

// 六壬大全: a man of 49 has 甲寅, a woman of 34 己亥. The age grows with the year pillar.
test('the year of life', () => {
  expect(lessonOf('2024-06-01 12:00', { birthYear: 1976 }).xingNian).toContain('甲寅')
  expect(lessonOf('2024-06-01 12:00', { birthYear: 1991, gender: 'female' }).xingNian).toContain('己亥')
  expect(lessonOf('2024-02-04 16:00', { birthYear: 1975 }).xingNian).toContain('甲寅')
})

test('the matter marks its own line and changes nothing else of the lesson', () => {
  const [plain, asked] = ['', '今年财运如何'].map((matter) => lessonOf('2026-06-29 10:00', { matter }))
  expect(asked!.shixiangList.filter(({ matched }) => matched).map(({ label }) => label)).toEqual(['求财'])
  expect(asked!.jieShuo).toEqual(plain!.jieShuo)
})

test('who looks for a child or a cat reads one answer, not another one on lost things', () => {
  const labels = (matter: string) =>
    lessonOf('2026-06-29 10:00', { matter }).shixiangList.map(({ label }) => label)
  expect(labels('猫跑丢了能找到吗')).not.toContain('失物')
  expect(labels('车钥匙掉哪里了')).toContain('失物')
})

test('only who asks about an illness is told which organ to mind', () => {
  const told = (matter: string) =>
    lessonOf('2026-06-29 10:00', { matter }).shixiangList.find(({ label }) => label === '疾病')!.text
  expect(told('今年财运如何')).not.toContain('留意')
  expect(told('妈妈的病什么时候好')).toContain('留意')
})

test('the verdict never promises what the line about the matter denies', () => {
  for (let hour = 0; hour < 24 * 20; hour += 2) {
    const at = new Date(Date.UTC(2026, 0, 1, hour)).toISOString().slice(0, 16)
    const { shixiangList, duanyuMatch } = lessonOf(at, { matter: '今年财运如何' })
    const { text } = shixiangList.find(({ matched }) => matched)!
    const { toneLabel } = duanyuMatch!.verdict
    if (text.includes('求财吃力')) expect(toneLabel, at).not.toContain('顺')
    if (text.endsWith('有财可求。')) expect(toneLabel, at).not.toContain('难')
  }
})

// The twelve hours of sixty days, but for the two days on which the month's general changes.
test('no two lessons read alike', () => {
  const lessons = new Map<string, string>()
  for (let hour = 0; hour < 24 * 60; hour += 2) {
    const at = new Date(Date.UTC(2026, 0, 1, hour)).toISOString().slice(0, 16)
    const { sizhu, result, jieShuo } = lessonOf(at, { options: { ...usual, guishenType: 'day' } })
    lessons.set(sizhu.dayGan + sizhu.dayZhi + result.siKe[0]!.shang, jieShuo!.jieYue)
  }
  expect(lessons.size).toBeGreaterThan(700)
  expect(new Set(lessons.values()).size).toBe(lessons.size)
})

const generals = [
  ['2024-02-19 12:12', 'zhongqi', '神后'],
  ['2024-02-19 12:14', 'zhongqi', '登明'],
  ['2024-02-04 16:26', 'jiaojie', '神后'],
  ['2024-02-04 16:28', 'jiaojie', '登明'],
] as const
for (const [date, huanJiangType, general] of generals)
  test(`the month's general at ${date} by ${huanJiangType} is ${general}`, () =>
    expect(lessonOf(date, { options: { ...usual, huanJiangType } }).result.info.yueJiang).toBe(general))

const unreadable = [
  ['no date', undefined],
  ['a day that doesn’t exist', [2023, 2, 29, 1, 0]],
  ['an hour past the end of the day', [2023, 2, 28, 24, 0]],
] as const
for (const [name, date] of unreadable)
  test(`refuses ${name}`, () => expect(() => compute({ date }, {} as Call)).toThrow(Refusal))

// 春分 began on 2024-03-20 at 11:06 and 立春 on 2024-02-04 at 16:27, in 乌鲁木齐 as everywhere.
test('by the sun of a far city the general, year and month change when the term begins', () => {
  const { result, sizhu } = lessonOf('2024-03-20 09:40', { sunAhead: -137 })
  expect([result.info.yueJiang, result.info.zhanShi, sizhu.hourZhi]).toEqual(['河魁', '巳', '巳'])
  expect(lessonOf('2024-02-04 15:00', { sunAhead: -143 }).sizhu).toMatchObject({
    yearZhi: '辰',
    monthZhi: '寅',
  })
})
