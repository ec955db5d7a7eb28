import type { Judged } from '../judgement/judged.ts'
import { charsOf, type Name } from './name.ts'
import { elementScore } from './needs.ts'
import { soundOf } from './sound.ts'
import { fitOf } from './zodiac.ts'

export const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

/** From 0 to 100, whole numbers. Only the given name counts, for the sound the surname too. */
export interface NameScores {
  zodiac: number
  element: number
  sound: number
}

export function scoresOf(name: Name, judged: Pick<Judged, 'pillars' | 'useful'>): NameScores {
  const branch = judged.pillars.year[1]!
  return {
    zodiac: Math.round(mean(name.given.map((char) => fitOf(char, branch).score))),
    element: Math.round(mean(name.given.map(({ element }) => elementScore(element, judged)))),
    sound: soundOf(charsOf(name)).score,
  }
}
