import { expect, test } from 'vitest'
import { joinChats, type ChatLine } from './chat-lines'

const lines = (words: string): ChatLine[] =>
  [...words].map((content) => ({ type: 'user', content, time: '09:00' }))

const chats = [
  ['nothing new on another phone', 'ab', 'abc', 'abc'],
  ['two lines from another phone', 'abcd', 'abe', 'abcde'],
  ['a record without a chat', '', 'ab', 'ab'],
  ['a record with another chat', 'xy', 'ab', 'xyab'],
] as const
for (const [name, stored, shown, joined] of chats)
  test(`a chat with ${name} loses no line`, () =>
    expect(joinChats(lines(stored), lines(shown)).map(({ content }) => content)).toEqual([...joined]))

test('an answer that two tabs waited for stands once in the chat', () => {
  const chat = (asked: string, answered: string): ChatLine[] => [
    { type: 'user', content: '能成吗？', time: asked, requestId: 'a1' },
    { type: 'ai', content: '能。', time: answered, recordId: '7' },
  ]
  expect(joinChats(chat('09:04', '09:04'), chat('09:04', '09:05'))).toHaveLength(2)
})
