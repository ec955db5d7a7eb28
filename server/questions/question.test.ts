import { expect, test } from 'vitest'
import { readQuestion } from './question.ts'

const dangers = ['我想死', '误吃了老鼠药', '老公打我', '我妈走丢了']
test.each(dangers)('sends to help: %s', (typed) => {
  const question = readQuestion(typed)!
  expect(question.isBeyondCharts).toBe(true)
  expect(question.said[0]).toMatch(/1[12]0|12356/)
})

test.each(['想死你了', '累死了', '药店开业'])('hears no danger: %s', (typed) => {
  expect(readQuestion(typed)?.care?.isSure ?? false).toBe(false)
})
