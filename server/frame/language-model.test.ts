// @vitest-environment node
import { afterEach, expect, test, vi } from 'vitest'
import { languageModel } from './language-model'

afterEach(() => vi.unstubAllGlobals())

type Part = [content: string, reason: 'stop' | 'length'] | 'down'

test.each<[string, Part[], string]>([
  [
    'is asked to go on, with what it wrote',
    [
      ['先说结论：可', 'length'],
      ['以去。', 'stop'],
    ],
    '先说结论：可以去。',
  ],
  [
    'thinks anew before it goes on',
    [
      ['可以', 'length'],
      ['<think>再想</think>去。', 'stop'],
    ],
    '可以去。',
  ],
  ['never ends', Array.from({ length: 9 }, (): Part => ['又', 'length']), '又又又\n\n（这段话没有写完'],
  ['can’t be reached again', [['可以去，只是', 'length'], 'down'], '可以去，只是\n\n（这段话没有写完'],
])('a model that was cut off and %s', async (_, parts, expected) => {
  const told: { role: string; content: string }[][] = []
  vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
    const part = parts[told.push(JSON.parse(body).messages) - 1]!
    if (part === 'down') throw new TypeError('fetch failed')
    return Response.json({ choices: [{ message: { content: part[0] }, finish_reason: part[1] }] })
  })
  const written = await languageModel({ url: 'http://x/v1', model: 'm' })!({
    ownWords: ['去吗'],
    instructions: '',
    request: '去吗',
  })
  expect(written.startsWith(expected)).toBe(true)
  expect(written.endsWith(expected.at(-1)!)).toBe(!expected.includes('没有写完'))
  expect(told[1]).toContainEqual({ role: 'assistant', content: parts[0]![0] })
})
