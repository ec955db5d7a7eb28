import { entryOf, isRecord } from '../../../contracts/read.ts'
import { named, words } from '../../../contracts/shape.ts'
import { ziweiPalace, type ZiweiPalace, type ZiweiStar } from '../../../contracts/ziwei/chart.ts'
import { branches } from '../../calendar/ganzhi.ts'
import { Refusal } from '../../frame/call.ts'
import { indexOfBranch, isPalaceName, shortPalaceName, type ZiweiBoard } from './ring.ts'
import type { ZiweiSchool } from './transformations.ts'

/** The palaces stand in the order of their index. */
export function boardOf(palaces: ZiweiPalace[], school: ZiweiSchool): ZiweiBoard {
  const stars = palaces.flatMap(({ index, majorStars, minorStars, adjectiveStars }) =>
    [...majorStars, ...minorStars, ...adjectiveStars].map(({ name }) => [name, index] as const),
  )
  return {
    school,
    palaces,
    starAt: new Map(stars),
    soul: palaces.findIndex(({ isSoulPalace }) => isSoulPalace),
    body: palaces.findIndex(({ isBodyBranchPalace }) => isBodyBranchPalace),
  }
}

/**
 * The board of a chart that a page sent back: its palaces as they are, or with bare names of stars and what these have
 * of 四化 and brightness beside them.
 */
export function readZiweiBoard(palaces: unknown, algorithm: unknown): ZiweiBoard {
  const read = (Array.isArray(palaces) ? palaces : [])
    .map(readPalace)
    .sort((one, other) => one.index - other.index)
  const board = boardOf(read, algorithm === 'zhongzhou' ? 'zhongzhou' : 'default')
  const isWhole =
    read.length === 12 && read.every(({ index, name }, at) => index === at && isPalaceName(name))
  if (!isWhole || board.soul < 0) throw new Refusal('命盘资料不完整，请重新排盘')
  return board
}

const textsByStar = named(words)

function readPalace(value: unknown): ZiweiPalace {
  const raw = isRecord(value) ? value : {}
  const palace = ziweiPalace(raw)
  const mutagens = textsByStar(raw.starMutagenMap)
  const brightness = textsByStar(raw.brightnessMap)
  const whole = (star: ZiweiStar): ZiweiStar => ({
    ...star,
    brightness: star.brightness || entryOf(brightness, star.name) || '',
    mutagen: (star.mutagen || entryOf(mutagens, star.name) || '').replace('化', ''),
  })
  return {
    ...palace,
    index: branches.includes(palace.earthlyBranch) ? indexOfBranch(palace.earthlyBranch) : -1,
    isSoulPalace: palace.isSoulPalace || shortPalaceName(palace.name) === '命',
    isBodyBranchPalace: palace.isBodyBranchPalace || raw.isBodyPalace === true,
    majorStars: palace.majorStars.map(whole),
    minorStars: palace.minorStars.map(whole),
    adjectiveStars: palace.adjectiveStars.map(whole),
  }
}
