import { expect, test } from 'vitest'
import type { QimenPalace, QimenStemMark } from '@/utils/methods/qimen-chart'
import { spokenPalace } from './spoken-palace'

const stems = (chars: string) => [...chars].map((char) => ({ char }) as QimenStemMark)
const palace = (signs: Partial<QimenPalace>) =>
  ({ star: '', door: '', god: '', stemSkyList: [], stemEarthList: [], ...signs }) as unknown as QimenPalace

test('a palace is read out with all that stands in it', () => {
  const full = {
    name: '坤二宫',
    god: '虎',
    star: '芮',
    door: '死',
    showKongWang: true,
    problems: { menpo: true, rumu: true, jixing: false },
  }
  const lists = { stemSkyList: stems('乙戊'), stemEarthList: stems('己') }
  expect(spokenPalace(palace({ ...full, ...lists }), { 乙: '妻/女' }, ['她'])).toBe(
    '坤二宫，她，白虎，天盘乙妻女、戊，天芮星，地盘己，死门，空亡，门迫，入墓',
  )
  expect(spokenPalace(palace({ name: '中五宫', stemEarthList: stems('戊') }))).toBe('中五宫，地盘戊')
})
