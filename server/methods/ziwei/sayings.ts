import type { ZiweiSaying, ZiweiSayings } from '../../../contracts/ziwei/readings.ts'
import { heluoOf, tellFlight } from './flights.ts'
import { classicalSayings } from './knowledge.ts'
import { linesOfPalaces } from './old-lines.ts'
import { fliesFrom, mainStarsOf, shortPalaceName, type ZiweiBoard } from './ring.ts'
import type { RunningPalaces } from './running-palaces.ts'
import { companionStars, laterNote } from './senses.ts'
import { birthMutagens, palaceTitle, companionEffect, tellMutagen, tellPalace } from './telling.ts'
import { overlaps } from './time-readings.ts'

/** The sayings of all palaces: each star, each 四化 and each old line by itself. */
export const sayingsOf = (board: ZiweiBoard, running: RunningPalaces): ZiweiSayings => {
  const lines = linesOfPalaces(board)
  const ofPalace = (index: number): ZiweiSaying[] => {
    const title = palaceTitle(board, index)
    const note = laterNote(shortPalaceName(title), running.nominalAge)
    const { stars } = mainStarsOf(board, index)
    // What stands beside the main stars of 命宫 is told with them, in `soulMinorStars`.
    const beside = index === board.soul ? [] : board.palaces[index]!.minorStars
    return [
      ...(note ? [{ category: '提示', name: title, description: note }] : []),
      ...tellPalace(board, index).map((description, at) => ({
        category: '主星',
        name: `${stars[at]!.name}在${title}`,
        description,
      })),
      ...beside
        .filter(({ name }) => companionStars[name])
        .map(({ name }) => ({
          category: '辅星',
          name: `${name}在${title}`,
          description: `${name}在${title}：${companionEffect(board, index, name)}`,
        })),
      ...birthMutagens(board)
        .filter((each) => each.index === index)
        .map((each) => ({
          category: '生年四化',
          name: `${each.star}化${each.tag}`,
          description: tellMutagen(board, each),
        })),
      ...fliesFrom(board, index).map((flight) => ({
        category: '飞星四化',
        name: `化${flight.type}入${palaceTitle(board, flight.targetIndex)}`,
        description: tellFlight(board, index, flight),
      })),
      ...lines
        .filter(({ palace }) => palace === index)
        .map(({ line, text }) => ({ category: '直断古籍', name: line, description: text })),
    ]
  }
  return {
    palaceDuanyu: Object.fromEntries(
      board.palaces.map(({ index }) => [palaceTitle(board, index), ofPalace(index)]),
    ),
    classical: classicalSayings(board),
    yunxian: overlaps(board, running),
    heluoJifa: heluoOf(board),
  }
}
