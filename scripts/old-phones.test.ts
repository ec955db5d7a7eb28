// @vitest-environment node
import { build } from 'vite'
import { expect, test } from 'vitest'
import { readableOnOldPhones } from './old-phones'

const builds = (code: string) =>
  build({
    configFile: false,
    logLevel: 'silent',
    build: { write: false, target: 'es2020', rolldownOptions: { input: 'entry' } },
    plugins: [
      { name: 'entry', resolveId: (id) => (id === 'entry' ? id : null), load: () => code },
      readableOnOldPhones,
    ],
  }).then(
    () => 'built',
    (error: Error) => error.message,
  )

test.each([
  ['a lookbehind', 'top.a = /(?<=州)市/'],
  ['a lookbehind', 'top.a = new RegExp("(?<!自治)州")'],
  ['flag d or v', 'top.a = /[\\p{L}--[a-z]]/v'],
  ['flags within', 'top.a = /(?i:a)b/'],
  ['await', 'top.a = await fetch("/a")'],
])('the build ends at what iOS 14 can’t read: %s', async (reason, code) => {
  expect(await builds(code)).toContain(reason)
})

test('newer syntax that can be said in older words is built', async () => {
  const code = `class A { #b = 1; static { top.c ||= /(?<year>\\d+)(?:年)(?=春)/u } has(it) { return #b in it } }; top.A = A`
  expect(await builds(code)).toBe('built')
})
