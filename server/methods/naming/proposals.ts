import type { Judged } from '../judgement/judged.ts'
import { badSoundOf, toned } from './bad-sounds.ts'
import { senseOf } from './given-chars.ts'
import { givenNames } from './given-names.ts'
import { charsOf, readGiven, textOf, type Name, type NameChar } from './name.ts'
import { elementScore } from './needs.ts'
import { isKnownPerson } from './known-people.ts'
import { mean } from './score.ts'
import { soundOf } from './sound.ts'
import { fitOf } from './zodiac.ts'

/** For whom names are sought. */
export interface Bearer {
  /** Empty for names that stand without one. */
  surname: NameChar[]
  judged: Judged
  /** Of a company: characters of this element suit it too. */
  industryElement?: string | undefined
}

export interface ScoredName extends Name {
  /** Not rounded, so that hardly two are equal. */
  score: number
  parts: { zodiac: number; wuxing: number; meaning: number; sound: number }
}

/** Best are characters with a sense of their own that everybody can read. */
function meaningScore({ char, level }: NameChar): number {
  const isCommon = level === 1
  return senseOf.has(char) ? (isCommon ? 92 : 86) : isCommon ? 74 : 62
}

/** Scores many names for one bearer: what is known of a character is found once. */
export function scorerFor({ surname, judged, industryElement }: Bearer) {
  const branch = judged.pillars.year[1]!
  const known = new Map<string, Omit<ScoredName['parts'], 'sound'>>()
  const worthOf = (char: NameChar) => {
    let worth = known.get(char.char)
    if (!worth) {
      worth = {
        zodiac: fitOf(char, branch).score,
        wuxing: char.element === industryElement ? 96 : elementScore(char.element, judged),
        meaning: meaningScore(char),
      }
      known.set(char.char, worth)
    }
    return worth
  }
  return (given: NameChar[]): ScoredName => {
    const worths = given.map(worthOf)
    const parts = {
      zodiac: mean(worths.map(({ zodiac }) => zodiac)),
      wuxing: mean(worths.map(({ wuxing }) => wuxing)),
      meaning: mean(worths.map(({ meaning }) => meaning)),
      sound: soundOf([...surname, ...given]).score,
    }
    const score = 0.3 * parts.zodiac + 0.3 * parts.wuxing + 0.2 * parts.meaning + 0.2 * parts.sound
    return { surname, given, parts, score }
  }
}

const pools = new Map<readonly string[], NameChar[][]>()

/** Reads a fixed list of names once: that takes longer than all the rest. */
export function readPool(names: readonly string[]): NameChar[][] {
  const known = pools.get(names) ?? names.map(readGiven)
  pools.set(names, known)
  return known
}

/** Else nobody is proposed it: it stutters, sounds like something bad, or is a famous person's. */
export const isSpeakable = (name: Name) =>
  !name.given.some(({ char }) => name.surname.some((each) => each.char === char)) &&
  !badSoundOf(charsOf(name)) &&
  !isKnownPerson(textOf(charsOf(name)))

interface Limits {
  count: number
  /** How many may begin, or end, with the same character. */
  sameFirst?: number
  sameLast?: number
  /** How many may have a single character. */
  single?: number
  /** How many may sound the same when they are called, as 依诺 and 伊诺 do. */
  sameSound?: number
}

/** The best first, no character leading them all. The same names give the same choice. */
export function pickBest(
  scored: ScoredName[],
  { count, sameFirst = 3, sameLast = 4, single = 6, sameSound = 1 }: Limits,
): ScoredName[] {
  const uses = new Map<string, number>()
  const best: ScoredName[] = []
  for (const name of [...scored].sort((one, other) => other.score - one.score)) {
    const { given } = name
    const limits: [string, number][] = [
      [given.map(toned).join(' '), sameSound],
      ...(given.length === 1
        ? [['single', single] as [string, number]]
        : [
            [`${given[0]!.char}-`, sameFirst] as [string, number],
            [`-${given.at(-1)!.char}`, sameLast] as [string, number],
          ]),
    ]
    if (limits.some(([use, limit]) => (uses.get(use) ?? 0) >= limit) || !isSpeakable(name)) continue
    for (const [use] of limits) uses.set(use, (uses.get(use) ?? 0) + 1)
    best.push(name)
    if (best.length === count) break
  }
  return best
}

/** From 0 to 1, always the same for the same text. */
function lotOf(text: string): number {
  let lot = 2166136261
  for (const char of text) lot = Math.imul(lot ^ char.codePointAt(0)!, 16777619)
  lot = Math.imul(lot ^ (lot >>> 15), 2246822507)
  return ((lot ^ (lot >>> 13)) >>> 0) / 2 ** 32
}

/** Names so close to the best, in points, are as good as it. */
const nearBest = 4

/**
 * The best names are the same for most children of a year, and parents want none that the whole class has. So each of
 * these is offered to one child in four, chosen by surname and pillars: whoever asks again reads the same names.
 */
export function namesForChild(bearer: Bearer, isBoy: boolean, count: number): ScoredName[] {
  const scored = readPool(givenNames[isBoy ? 'boys' : 'girls']).map(scorerFor(bearer))
  const best = Math.max(...scored.map(({ score }) => score))
  const child = textOf(bearer.surname) + Object.values(bearer.judged.pillars).join('')
  const isOffered = ({ given, score }: ScoredName) =>
    score < best - nearBest || lotOf(child + textOf(given)) < 1 / 4
  return pickBest(scored.filter(isOffered), { count })
}
