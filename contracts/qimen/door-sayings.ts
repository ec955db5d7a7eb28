import type { Answer } from '../answer.ts'
import { figure, many, members, words, type Of } from '../shape.ts'

/** 八门克应 of a board: POST /api/paipan/qimen-keying-duanyu. */

export interface QimenDoorSayingsRequest {
  palaces: { id: number; stemSky: string; stemEarth: string; door: string; diDoor: string; god: string }[]
  /** Where 值使 stands. */
  yongshenPalaceId?: number
  /** What the board says to a question: the sayings then leave out what speaks against it. */
  answer?: Answer
}

const doorSayings = members({
  /** Those that have something to say. */
  palaces: many(members({ id: figure, items: many(members({ name: words, duanyu: words })) })),
  count: figure,
})
export type QimenDoorSayings = Of<typeof doorSayings>

export const readDoorSayings = doorSayings
