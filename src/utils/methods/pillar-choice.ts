/** Four pillars while they are being put together. */

export const stems = [...'甲乙丙丁戊己庚辛壬癸']
export const branches = [...'子丑寅卯辰巳午未申酉戌亥']

/** Each sign is "" until it is chosen. */
export interface ChosenPillar {
  gan: string
  zhi: string
}

export const isWhole = ({ gan, zhi }: ChosenPillar): boolean => gan !== '' && zhi !== ''

/** Stems and branches of a pillar are both yang or both yin. */
export const canFollow = (gan: string, zhi: string): boolean =>
  !gan || !zhi || stems.indexOf(gan) % 2 === branches.indexOf(zhi) % 2

/** Another stem drops a branch that can't follow it. */
export const withStem = ({ zhi }: ChosenPillar, gan: string): ChosenPillar => ({
  gan,
  zhi: canFollow(gan, zhi) ? zhi : '',
})

/** Where to go on after a pillar: the next one with a gap, in a circle; the same when none is left. */
export function nextGap(pillars: readonly ChosenPillar[], current: number): number {
  const order = pillars.map((_, step) => (current + 1 + step) % pillars.length)
  return order.find((place) => !isWhole(pillars[place]!)) ?? current
}
