import { isMinor } from '../../../contracts/relation.ts'
import type { Listener } from '../../classics/listener.ts'
import { lifeListener, type BaziCast } from './cast.ts'

/** How two people get on, by points of a hundred: the same words in every method that counts so. */
export const pairWord = (score: number): string =>
  score >= 80 ? '很合拍' : score >= 60 ? '合得来' : '需要磨合'

/** Beside a child nothing is said of love. */
export const hasMinor = (...casts: BaziCast[]): boolean => casts.some(({ birth, now }) => isMinor(birth, now))

/** Whoever reads what two people are to each other. */
export const pairListener = (...casts: BaziCast[]): Listener => ({
  ages: casts.flatMap((cast) => lifeListener(cast).ages),
})
