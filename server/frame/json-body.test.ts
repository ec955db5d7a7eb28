// @vitest-environment node
import { expect, test } from 'vitest'
import { bodyOf, textOf } from './json-body'

const long = 150_000
const bodies: [string, object][] = [
  [
    'many short members',
    { list: Array.from({ length: long }, (_, at) => ({ at, 名: ['甲', null] })), last: 1 },
  ],
  ['one long member among short ones', { first: true, rows: [1, ['[{"\\,'.repeat(long)], 2], end: {} }],
  ['a record of many names', Object.fromEntries(Array.from({ length: long }, (_, at) => [`n${at}`, at]))],
]

test.each(bodies)('a long body with %s is read whole, and others are served meanwhile', async (_, body) => {
  let pauses = 0
  const pause = async () => void (pauses += 1)
  const bytes = new TextEncoder().encode(JSON.stringify(body, null, 1))
  expect(await bodyOf(await textOf(bytes, pause), pause)).toEqual(body)
  expect(pauses).toBeGreaterThan(0)
})

test.each([
  ['a comma too many', (json: string) => json.replace(/\]\}$/, ',]}')],
  ['a missing end', (json: string) => json.slice(0, -1)],
  ['an end too many', (json: string) => `${json}}`],
  ['the wrong end', (json: string) => json.replace(/\]\}$/, '}}')],
  ['something broken in its middle', (json: string) => json.replace('70000', '70,,000')],
])('a long body with %s is refused', async (_, damage) => {
  const json = damage(JSON.stringify({ list: Array.from({ length: long }, (_, at) => at) }))
  await expect(bodyOf(json, async () => {})).rejects.toThrow('JSON')
})
