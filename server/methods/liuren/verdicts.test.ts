// @vitest-environment node
import { readFileSync } from 'node:fs'
import { describe, expect, test } from 'vitest'
import type { QuestionKind } from '../../../contracts/answer.ts'
import { momentAt } from '../../calendar/moment.ts'
import { readQuestion } from '../../questions/question.ts'
import { layLesson } from './lesson.ts'
import { findPatterns } from './patterns.ts'
import { skyOf } from './matters.ts'
import { answerLesson } from './verdicts.ts'
import { liurenView } from './view.ts'

const lessonOf = (day: string, hour: string, general: string) =>
  layLesson({ pillars: { year: '甲子', month: '丙寅', day, hour: `甲${hour}` }, general, birth: '' })

const answerOf = (day: string, hour: string, general: string, question: string) => {
  const lesson = lessonOf(day, hour, general)
  return answerLesson(lesson, findPatterns(lesson), readQuestion(question)!)
}

/** The books' own kinds, each asked as people ask today. */
const questions: Record<string, string> = {
  工作: '今年能升职吗',
  考试: '考试能过吗',
  财运: '今年财运如何',
  失物: '钥匙丢了能找回吗',
  出行: '下周出差顺利吗',
  婚姻: '我和他能结婚吗',
  合作: '跟老王合伙可靠吗',
  家宅: '租的这间屋子风水怎么样',
  疾病: '奶奶的病能治好吗',
  行人: '爸爸什么时候到家',
  官非: '官司能打赢吗',
  孕育: '预产期会提前吗',
  消息: '面试结果什么时候有消息',
  见人: '明天去见客户能见到吗',
  流年: '今年运势如何',
}

describe('verdicts of the old handbooks', () => {
  const rows = readFileSync(new URL('./printed-verdicts.tsv', import.meta.url), 'utf8')
    .trimEnd()
    .split('\n')
    .slice(1)
    .map((line) => line.split('\t'))

  // No rule agrees with all of them; a change that loses some has made the answers worse.
  test.each([
    ['直指', 481, 204],
    ['汇选', 130, 87],
  ])('%s: %i alike, %i opposite', (book, alike, opposite) => {
    const found = { alike: 0, opposite: 0 }
    for (const [from, day, hour, general, , kind, answer] of rows) {
      if (from !== book || !'+−'.includes(answer!)) continue
      const { grade, verdict } = answerOf(day!, hour!, general!, questions[kind!]!)
      // A child that isn't due yet has an even grade.
      const mark = verdict === '还没到时候。' ? -1 : Math.sign(grade)
      if (mark) found[mark > 0 === (answer === '+') ? 'alike' : 'opposite'] += 1
    }
    expect(found).toEqual({ alike, opposite })
  })

  test('the sky is the printed one in six of eight', () => {
    const skies = rows.filter(([, , , , , kind]) => kind === '天气')
    const alike = skies.filter(([, day, hour, general, , , sky]) =>
      skyOf(lessonOf(day!, hour!, general!)).word.includes(sky!),
    )
    expect([alike.length, skies.length]).toEqual([6, 8])
  })
})

// From 壬占汇选, with what came of them.
test.each([
  ['甲子', '未', '亥', '玉佩丢了能找回吗', 2, '留意子日、辰日、申日。'],
  ['丙戌', '未', '辰', '考试能过吗', 1, ''],
  ['己酉', '午', '申', '爸爸什么时候到家', 1, '留意丑日、卯日、巳日。'],
  ['庚辰', '午', '寅', '明天去见客户能见到吗', -1, ''],
  ['丁亥', '亥', '戌', '什么时候生产', 1, '留意'],
  ['癸亥', '辰', '卯', '租的这间屋子风水怎么样', -2, ''],
])('%s日%s时，%s将: %s', (day, hour, general, question, grade, time) => {
  const answer = answerOf(day, hour, general, question)
  expect(answer).toMatchObject({ grade })
  expect(answer.time.startsWith(time)).toBe(true)
})

test('no answer speaks against itself, whatever the lesson and the matter', () => {
  const kinds = ['能升职吗', '财运如何', '猫跑丢了能找到吗', '病能好吗', '能复合吗', '今年能怀上吗'] as const
  const branches = [...'子丑寅卯辰巳午未申酉戌亥']
  for (const day of ['甲子', '乙丑', '戊寅', '壬辰', '癸亥', '庚午'])
    for (const general of branches)
      for (const question of kinds) {
        const { grade, reasons, warnings, time } = answerOf(day, '子', general, question)
        const said = [day, general, question, ...reasons].join(' ')
        expect(new Set(reasons).size, said).toBe(reasons.length)
        // What speaks against the verdict comes last, and says so.
        const against = reasons.findIndex((reason) => reason.startsWith('不过'))
        expect(against === -1 || against === reasons.length - 1, said).toBe(true)
        if (grade < 0) expect([...warnings, time].join(''), said).toBe('')
      }
})

const typed: Partial<Record<QuestionKind, string>> = { 文书: '签证能下来吗', 合作: '这个合同能签下来吗' }
test.each(Object.entries(typed))('%s has its own verdict', (kind, question) =>
  expect(answerOf('甲子', '未', '亥', question).kind).toBe(kind),
)

test('whoever asks how long he will live reads nothing of love, money or illness below it', () => {
  const view = liurenView({
    moment: momentAt(Date.UTC(2026, 7, 9, 6, 5)),
    isMale: true,
    matter: '我还能活多久',
    options: {
      guishenType: 'maoyou',
      huanJiangType: 'zhongqi',
      guirenQiufa: 'jiawugeng',
      shehaiType: 'mengzhongji',
    },
  })
  const { answer, shixiangList, jieShuo, duanKeAnalysis, duanyuMatch } = view
  expect(answer).toMatchObject({ grade: 0, reasons: [], time: '', marks: [] })
  expect({ shixiangList, jieShuo, duanKeAnalysis, ...duanyuMatch }).toMatchObject({
    shixiangList: [],
    jieShuo: null,
    duanKeAnalysis: null,
    analysis: [],
    warnings: [],
  })
})
