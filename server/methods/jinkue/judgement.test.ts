// @vitest-environment node
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import type { Chapter } from '../../classics/chapters.ts'
import { branches } from '../../calendar/ganzhi.ts'
import { castLesson } from './cast-lesson.ts'
import { judge } from './judgement.ts'

/** What 六壬神课金口诀古本 says of its sixty-four lessons, where they are cast as it prints them. Month 1 is 寅. */
const sayings = readFileSync(new URL('./printed-sayings.tsv', import.meta.url), 'utf8')
  .trimEnd()
  .split('\n')
  .slice(1)
  .map((row) => {
    const [name, month, day, hour, earth, kind, answer, says] = row.split('\t') as string[]
    const general = branches[(12 - Number(month)) % 12]!
    const place = { day: day!, hour: hour!, earth: earth!, general }
    const cast = { ...place, month: branches[(Number(month) + 1) % 12]!, year: '', term: '' }
    const { verdict } = judge(castLesson(cast), kind === '其他' ? undefined : (kind as Chapter))
    const isAlike = verdict === (answer === '+' ? '事可成' : '事不成')
    return { name: name!, says: says!, kind, isAlike, isOpposite: !isAlike && verdict !== '事缓' }
  })

// No weights agree with all of them; a change that loses some has made the answers worse.
test('sayings of the old book: 26 alike, 5 opposite', () => {
  const count = (key: 'isAlike' | 'isOpposite') => sayings.filter((saying) => saying[key]).length
  expect([count('isAlike'), count('isOpposite')]).toEqual([26, 5])
})

test('what is shut stays shut, and what is broken open goes, whatever else the lesson holds', () => {
  const gates = sayings.filter(({ name }) => /[关隔锁键]课/.test(name))
  expect(gates.length).toBeGreaterThan(15)
  expect(gates.filter(({ isOpposite }) => isOpposite)).toEqual([])
})
