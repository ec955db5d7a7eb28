// @vitest-environment node
import { expect, test } from 'vitest'
import { momentAt, type Moment } from '../../calendar/moment.ts'
import { castByTime } from '../../classics/hexagram-cast.ts'
import { castLesson } from '../jinkue/cast-lesson.ts'
import { readCast } from '../jinkue/cast.ts'
import { readingOf } from '../jinkue/reading.ts'
import { setUp } from './chart.ts'

const methods = {
  梅花易数: (moment: Moment, question: string) => setUp(castByTime(moment), moment, question).answer,
  金口诀: (moment: Moment, question: string) =>
    readingOf(castLesson(readCast({ ...moment, difen: '午' })), question).answer,
}

const questions: [question: string, kind: string][] = [
  ['手机丢了能找回吗', '失物'],
  ['美国签证能过吗', '文书'],
  ['妈妈的病什么时候好', '疾病'],
  ['周末会下雨吗', '天气'],
  ['他有没有出轨', '外遇'],
  ['这件事什么时候能成', '其他'],
]

test.each(Object.entries(methods))('%s answers each question as asked, and never both ways', (_, ask) => {
  const faults: unknown[] = []
  const grades = new Set<number>()
  for (let round = 0; round < 300; round += 1) {
    const moment = momentAt(Date.UTC(2020, 0, 1) + round * 8_765 * 97_003)
    for (const [question, kind] of questions) {
      const answer = ask(moment, question)!
      const { grade, verdict, reasons, time } = answer
      grades.add(Math.sign(grade))
      const hasHope = grade < 0 && kind !== '天气' && (time !== '' || /不过/.test(reasons.join('')))
      const grounds = new Set(reasons.map((reason) => reason.split('，')[0]))
      const isWhole = reasons.length > 0 && reasons.length <= 3 && grounds.size === reasons.length
      if (answer.kind !== kind || hasHope || !isWhole || /undefined/.test(verdict + reasons.join('') + time))
        faults.push([question, answer])
    }
  }
  expect(faults.slice(0, 3)).toEqual([])
  expect(grades.size).toBe(3)
  expect(ask(momentAt(Date.UTC(2026, 0, 1)), ' ')).toBeNull()
})

test('what stands below an answer names neither another outcome nor another direction', () => {
  const found = new Set<number>()
  for (let round = 0; round < 300; round += 1) {
    const moment = momentAt(Date.UTC(2020, 0, 1) + round * 8_765 * 97_003)
    const { answer, cankaoJiedu } = setUp(castByTime(moment), moment, '手机丢了能找回吗')
    const reading = cankaoJiedu!.sections.map(({ text }) => text).join('')
    const grade = Math.sign(answer!.grade)
    found.add(grade)
    if (grade <= 0) expect(reading).not.toMatch(/容易找到|离开多远|找得到/)
    if (grade >= 0) expect(reading).not.toMatch(/不容易再见到|可能不大|往后也难有/)
    expect(reading).not.toMatch(/[东西南北]方|利[东西南北]/)
  }
  expect(found.size).toBe(3)
})
