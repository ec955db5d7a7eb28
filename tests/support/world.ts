/** Chance that comes out the same for the same seed. */
export interface World {
  /** From 0 to 1, and the same for a seed. */
  random(): number
  pick<T>(choices: readonly T[]): T
  /** A text that nobody has written yet. */
  newText(kind: string): string
}

export function worldOf(seed: number): World {
  let state = seed * 2654435761
  let texts = 0
  const random = () => {
    state = (Math.imul(state ^ (state >>> 15), 0x2c1b3c6d) + 0x9e3779b9) | 0
    return ((state ^ (state >>> 13)) >>> 0) / 2 ** 32
  }
  return {
    random,
    pick: (choices) => choices[Math.floor(random() * choices.length)]!,
    newText: (kind) => `${kind}${(texts += 1)}`,
  }
}
