import type { JsonRecord } from '@contracts/read'

interface Board {
  chartInfo: object
  /** Row by row. */
  palaces: readonly Record<'god' | 'star' | 'door' | 'stemSky' | 'stemEarth', string>[]
}

/** What the shared view draws of a Qimen board. */
export const boardToShare = ({ chartInfo, palaces }: Board): JsonRecord => ({
  chartInfo,
  palaces: palaces.map(({ god, star, door, stemSky, stemEarth }) => ({
    god,
    star,
    door,
    stemSky,
    stemEarth,
  })),
})
