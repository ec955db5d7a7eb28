/** Chance that comes out the same for the same seed. */
export interface World {
  /** From 0 to 1, and the same for a seed. */
  random(): number
  pick<T>(choices: readonly T[]): T
  /** A text that nobody has written yet. */
  newText(kind: string): string
  /** A third of the servers is put back from a copy, and has a clock that somebody sets. */
  isPutBack: boolean
  /** When somebody casts something, in ms. No device has two casts of one moment. */
  newMoment(device: object): number
}

export function worldOf(seed: number): World {
  let state = seed * 2654435761
  const moments = new Map<object, number>()
  const isPutBack = seed % 3 === 2
  let texts = 0
  const random = () => {
    state = (Math.imul(state ^ (state >>> 15), 0x2c1b3c6d) + 0x9e3779b9) | 0
    return ((state ^ (state >>> 13)) >>> 0) / 2 ** 32
  }
  return {
    random,
    pick: (choices) => choices[Math.floor(random() * choices.length)]!,
    newText: (kind) => `${kind}${(texts += 1)}`,
    isPutBack,
    newMoment(device) {
      // Two casts of one moment have the same id until the server gives one a new one. Should it then forget that, while that
      // phone never heard of it, nobody could tell which is meant. No two phones cast within a millisecond, and least of all then.
      const clock = isPutBack ? moments : device
      const moment = Math.max(Date.now(), (moments.get(clock) ?? 0) + 1)
      moments.set(clock, moment)
      return moment
    },
  }
}
