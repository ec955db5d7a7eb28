import type { ZiweiSaying, ZiweiSayings } from '../../../contracts/ziwei/readings.ts'
import { otherTimeOf } from '../judgement/houses-of-life.ts'
import { say } from '../../classics/listener.ts'
import { heluoOf, tellFlight } from './flights.ts'
import { birthChangeOf, classicalSayings } from './knowledge.ts'
import { linesOfPalaces } from './old-lines.ts'
import { fliesFrom, mainStarsOf, shortPalaceName, type ZiweiBoard } from './ring.ts'
import type { RunningPalaces } from './running-palaces.ts'
import { companionStars } from './senses.ts'
import {
  birthMutagens,
  heardAt,
  palaceTitle,
  companionEffect,
  tellPalace,
  titleOfMutagen,
} from './telling.ts'
import { overlaps } from './time-readings.ts'

/** The sayings of all palaces: each star, each 四化 and each old line by itself. */
export const sayingsOf = (chart: ZiweiBoard, running: RunningPalaces): ZiweiSayings => {
  const board = heardAt(chart, running.nominalAge)
  const lines = linesOfPalaces(board)
  const ofPalace = (index: number): ZiweiSaying[] => {
    const title = palaceTitle(board, index)
    const time = otherTimeOf(shortPalaceName(title), board.listener)
    // Below the note all is said to the grown-up who he will be or was.
    const heard = time ? heardAt(chart, 0) : board
    const told = (category: string, name: string, text: string) => ({
      category,
      name,
      description: say(heard.listener, text),
    })
    const { stars } = mainStarsOf(board, index)
    // What stands beside the main stars of 命宫 is told with them, in `soulMinorStars`.
    const beside = index === board.soul ? [] : board.palaces[index]!.minorStars
    return [
      ...(time ? [told('提示', title, time.note)] : []),
      ...tellPalace(heard, index).map((text, at) => told('主星', `${stars[at]!.name}在${title}`, text)),
      ...beside
        .filter(({ name }) => companionStars[name])
        .map(({ name }) =>
          told('辅星', `${name}在${title}`, `${name}在${title}：${companionEffect(heard, index, name)}`),
        ),
      ...birthMutagens(board)
        .filter((each) => each.index === index)
        .map((each) =>
          told(
            '生年四化',
            `${each.star}化${each.tag}`,
            `${titleOfMutagen(board, each)}：${birthChangeOf(heard, each)}`,
          ),
        ),
      ...fliesFrom(board, index).map((flight) =>
        told(
          '飞星四化',
          `化${flight.type}入${palaceTitle(board, flight.targetIndex)}`,
          tellFlight(heard, index, flight),
        ),
      ),
      ...lines
        .filter(({ palace }) => palace === index)
        .map(({ line, quote, basis, means }) => {
          const saying = told('直断古籍', line, `${basis}：${means}。`)
          // The old words stand as they are.
          return { ...saying, description: quote + saying.description }
        }),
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
