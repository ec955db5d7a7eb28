// @vitest-environment node
import { describe, expect, test } from 'vitest'
import {
  jinkuePositions,
  readJinkueDunfaAssist,
  readJinkueFangwei,
  readJinkueLesson,
  readJinkuePage,
  readJinkuePractical,
  type JinkueLesson,
} from '../../contracts/jinkue.ts'
import type { Call } from '../frame/call.ts'
import { routes } from '../rest/jinkue.ts'
import { compute as computePage } from './jinkue-page.ts'
import { compute } from './jinkue.ts'

const call = {} as Call

const cast = (clock: string, difen: string, more = {}) => {
  const [year, month, day, hour, minute] = clock.split(/\D/).map(Number)
  return readJinkueLesson(
    compute({ action: 'computeKeshi', year, month, day, hour, minute, difen, ...more }, call),
  )
}

/** What the result page sends back of the lesson that it shows. */
const shown = (lesson: JinkueLesson, dayGan: string) => ({
  ...Object.fromEntries(jinkuePositions.map((position) => [position, lesson[position]])),
  dayGan,
  rikong: lesson.rikong,
})

const post = (path: string, body: object) =>
  routes.find((route) => route.path === `/paipan/${path}`)!.handle({ body } as Call)

const signs = ({ renyuan, guishen, jiangshen }: JinkueLesson) =>
  [renyuan.gan, guishen.ganzhi + guishen.name, jiangshen.ganzhi + jiangshen.name].join(' ')

describe('a lesson', () => {
  // A 戊辰 day at the hour 庚申, as a tutorial sets it up.
  test('is the one that a tutorial finds', () => {
    const lesson = cast('2018-04-06 16:00', '酉')
    expect(signs(lesson)).toBe('辛 己未太常 壬戌河魁')
    expect(lesson.jiangshen).toMatchObject({ isYong: true, isKong: true })
    expect(signs(cast('2018-04-06 16:00', '酉', { huanjiangMode: 'zhongqi' }))).toBe('辛 己未太常 癸亥登明')
  })

  test('changes its general and its strengths at the minute of the term, 16:27 on that day', () => {
    const [before, after] = [cast('2024-02-04 16:26', '子'), cast('2024-02-04 16:28', '子')]
    expect([before.yuejiang, after.yuejiang]).toEqual(['子 神后', '亥 登明'])
    // Water rests in spring and is dead in the last month of winter, which belongs to the earth.
    expect([before, after].map(({ difenDisplay }) => difenDisplay.wuxingStatusOuter)).toEqual(['死', '休'])
  })

  test('by the sun of a far city changes them at that minute too', () => {
    expect(cast('2024-02-04 14:05', '子', { sunAhead: -143 }).yuejiang).toBe('亥 登明')
  })

  test.each([
    ['甲子', '2000-01-07', '甲子', '戌亥', '水'],
    ['癸丑', '2000-02-25', '甲辰', '寅卯', '无'],
    ['甲寅', '2000-02-26', '甲寅', '子丑', '金'],
  ])('on a %s day has the head of the decade and what it lacks', (_day, date, ...expected) => {
    const { xunshou, rikong, sidaKongwang } = cast(`${date} 12:00`, '子')
    expect([xunshou, rikong, sidaKongwang]).toEqual(expected)
  })

  test('comes from pillars alone when another method asks', () => {
    const fields = { dayGan: '丙', dayZhi: '寅', monthZhi: '卯', hourZhi: '午', difen: '申' }
    const lesson = readJinkueLesson(
      compute({ action: 'computeKeshi', ...fields, hour: 12, yearZhi: '' }, call),
    )
    expect(signs(lesson)).toBe('丙 己亥玄武 戊子神后')
    expect(lesson.guishen.shensha.every((name) => name in lesson.chuanrenShenshaClasses)).toBe(true)
  })

  test.each([
    ['地分', { difen: '甲' }],
    ['月份', { month: 13 }],
    ['贵人求法', { guirenMode: 'other' }],
  ])('is refused by the name of what is wrong: %s', (name, wrong) =>
    expect(() => cast('2024-02-04 16:26', '子', wrong)).toThrow(name),
  )
})

// 壬寅 day, hour 午, general 子, earth 申: the old book goes on to 庚 登明 and 甲 天罡.
test('further people get the lessons of the old book', () => {
  const fields = { dayGan: '壬', dayZhi: '寅', monthZhi: '丑', hourZhi: '午', difen: '申' }
  const { dunfaViews } = readJinkueLesson(compute({ action: 'computeKeshi', ...fields }, call))
  const steps = [1, 2].map((step) => dunfaViews.huanjiang![step]!.result.keshi)
  expect(
    steps.map(([renyuan, guishen, jiangshen]) => renyuan!.gan + guishen!.name + jiangshen!.name),
  ).toEqual(['庚玄武登明', '甲玄武天罡'])
  expect(Object.keys(dunfaViews)).toEqual(['renyuan', 'yishen', 'huanjiang', 'tianqi'])
})

describe('the reading', () => {
  const read = (clock: string, difen: string, dayGan: string, matter: string) =>
    readJinkuePractical(post('jinkue-practical-assist', { ...shown(cast(clock, difen), dayGan), matter }))

  test('speaks of this lesson and of the matter', () => {
    const [money, exam, elsewhere] = [
      read('2018-04-06 16:00', '酉', '戊', '生意能成吗'),
      read('2018-04-06 16:00', '酉', '戊', '能考上吗'),
      read('2018-04-06 16:00', '卯', '戊', '生意能成吗'),
    ]
    expect(new Set([money, exam, elsewhere].map(({ conclusionText }) => conclusionText)).size).toBe(3)
    expect([money.matterCategory, exam.matterCategory]).toEqual(['财运', '考试'])
    // The text report prints a conclusion only with one of these words.
    expect(money.conclusionText).toContain('主断')
  })

  // 五动: what brings money costs the office, and the other way round.
  test.each([
    ['财动', '2018-04-08 16:00', '丑', '庚', [2, -2]],
    ['官动', '2018-04-06 16:00', '午', '戊', [-2, 2]],
  ])('weighs %s by the matter', (motion, clock, difen, dayGan, grades) => {
    const answers = ['今年财运', '能升职吗'].map((matter) => read(clock, difen, dayGan, matter))
    expect(answers[0]!.motionSummary).toContain(motion)
    expect(answers.map(({ answer }) => answer!.grade)).toEqual(grades)
  })

  test('names the position behind every step', () => {
    for (const difen of '子丑寅卯辰巳午未申酉戌亥')
      for (const matter of ['', '官司能赢吗', '何时回来']) {
        const { ironVerdict, siweiRelations } = read('2018-04-06 16:00', difen, '戊', matter)
        const grounds = [
          ...ironVerdict!.steps.map(({ basis }) => basis),
          ...siweiRelations.map((each) => each.duanyu),
        ]
        for (const ground of grounds)
          expect(ground).toMatch(/人元|贵神|将神|地分|课中已有|[干神将方][、生克]/)
        expect(JSON.stringify(ironVerdict)).not.toContain('undefined')
      }
  })

  test('one date stands beside an answer, and none after a no', () => {
    const datesOf = (difen: string, matter: string) => {
      const { answer, ironVerdict, yingqiItems } = read('2018-04-06 16:00', difen, '戊', matter)
      const told = [answer!.time, JSON.stringify([ironVerdict!.steps, yingqiItems])].join()
      return { grade: answer!.grade, dates: new Set(told.match(/第\d+天/g)).size }
    }
    const found = [...'子丑寅卯辰巳午未申酉戌亥'].map((difen) => datesOf(difen, '什么时候能发财'))
    expect(new Set(found.map(({ grade }) => grade))).toContain(-2)
    for (const { grade, dates } of found) expect(dates).toBe(grade < 0 ? 0 : 1)
  })

  // 2018-04-06 was 戊辰, which began at 23:00 on the 5th, and the 9th 辛未.
  test.each([
    [6, 16, '巳'],
    [5, 23, '酉'],
  ])('names its date where the page tells the clock: cast on the %ith at %i', (day, hour, difen) => {
    const moment = { year: 2018, month: 4, day, hour, minute: 0 }
    const lesson = shown(cast(`2018-04-${day} ${hour}:00`, difen), '戊')
    const asked = { ...lesson, moment, matter: '什么时候能发财' }
    const { answer } = readJinkuePractical(post('jinkue-practical-assist', asked))
    expect(answer!.time).toBe('4月9日（辛未）前后。')
  })

  test('a void sign empties a hope, and a worry too', () => {
    const flag = (matter: string) => read('2018-04-06 16:00', '酉', '戊', matter).ironVerdict!.gate[0]!
    expect(flag('生意能成吗').verdict).toContain('虚')
    expect(flag('官司能赢吗').verdict).toContain('化解')
  })

  test('is refused without a lesson, or for a general whose stem and branch never meet', () => {
    expect(() => post('jinkue-practical-assist', { matter: '生意' })).toThrow('日干')
    const lesson = shown(cast('2018-04-06 16:00', '酉'), '戊')
    expect(() => post('jinkue-practical-assist', { ...lesson, jiangshen: { gan: '甲', zhi: '丑' } })).toThrow(
      '将神',
    )
  })
})

test('the sheets are the same whether they come with the lesson or are asked for', () => {
  const lesson = cast('2018-04-06 16:00', '酉')
  const data = shown(lesson, '戊')
  const { value } = readJinkuePage('details')(computePage({ action: 'details', data }, call))
  expect(value).toEqual(lesson.publicDetails)
  expect(value.shensha!.jiangshen!['天马']!.lines).toHaveLength(2)
})

test('the small requests answer in the form that the page takes for whole', () => {
  expect(readJinkueDunfaAssist(post('jinkue-dunfa-assist', {})).matchedDuanyu).toEqual([])
  const { changsheng, fangweiShensha } = readJinkueFangwei(
    post('jinkue-fangwei-fengshui', { dayGan: '甲', yongYaoZhi: '亥' }),
  )
  expect(changsheng!.state).toBe('长生')
  expect(fangweiShensha.map(({ fang }) => fang)).toEqual(['东北（丑）', '西南（未）', '东北（寅）'])
})
