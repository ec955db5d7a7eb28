// @vitest-environment node
import { expect, test } from 'vitest'
import type { QuestionKind } from '../../contracts/answer.ts'
import { besideAnswer } from './beside-answer.ts'

const cases: [says: string, kind: QuestionKind, grade: number, left: string][] = [
  // Of the matter asked nothing stays, whichever way the answer goes.
  ['官司、婚事和求财都有利。', '感情', -2, '官司、求财都有利。'],
  ['求财、婚事都有人帮；门凶反而惹官非。', '感情', 2, '求财有人帮；门凶反而惹官非。'],
  ['宜选人、讲和、献策和交易。', '合作', -2, '宜选人、献策。'],
  ['升迁有望；星凶时夫妻容易分心。', '感情', 2, '升迁有望。'],
  ['感情的事别赶，多处一段再定。', '感情', 2, ''],
  // What follows in the same thought leans on it.
  [
    '财动：求财可得，占官不利；家里有人外出，占病在胸腹，好得慢。',
    '疾病',
    2,
    '财动：求财可得，占官不利；家里有人外出。',
  ],
  ['截命在将神：旧名吓人，只说病去得慢，早些看医生。', '疾病', 2, ''],
  // What is said of everything stays where it agrees.
  ['百事不利；等的人就要到。', '求财', 2, '等的人就要到。'],
  ['百事不利；等的人就要到。', '求财', -2, '百事不利；等的人就要到。'],
  ['眼下做什么都不合适，换个时间再办。', '其他', 0, ''],
]
test.each(cases)('“%s” beside an answer on %s (%i)', (says, kind, grade, left) => {
  expect(besideAnswer(says, { kind, grade })).toBe(left)
  expect(besideAnswer(says, null)).toBe(says)
})
