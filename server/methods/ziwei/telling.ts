import { ziweiMutagens, type ZiweiMutagen, type ZiweiStar } from '../../../contracts/ziwei/chart.ts'
import { entryOf } from '../../../contracts/read.ts'
import { otherTimeOf } from '../judgement/houses-of-life.ts'
import { afterLabel, say, type Listener, type Said } from '../../classics/listener.ts'
import { companionInPalace } from './companion-in-palace.ts'
import { mainStarsOf, shortPalaceName, type ZiweiBoard } from './ring.ts'
import { brightnessNames, hardStars, mutagensInPalace, strengthOf } from './senses.ts'
import { starInPalace } from './star-in-palace.ts'

/** Sentences about a chart. Each begins with the star and the palace that it rests on. */

/** A chart, and who hears of it. */
export interface HeardBoard extends ZiweiBoard {
  listener: Listener
}

/** The age is 0 when nobody knows it. */
export const heardAt = (board: ZiweiBoard, age: number): HeardBoard => ({
  ...board,
  listener: { ages: [age || null], hearsWholeLife: true },
})

/** What is said of a palace: to a child as something that comes, to the old as what has been. */
export function sayOf(board: HeardBoard, index: number, text: string): Said {
  const time = otherTimeOf(roleOf(board, index).palace, board.listener)
  return say(board.listener, time ? afterLabel(text, time.words) : text)
}

/** What is said of one palace: the first sentence names the time of all. */
export const sayAll = (board: HeardBoard, index: number, texts: readonly string[]): Said[] =>
  texts.map((text, at) =>
    at && otherTimeOf(roleOf(board, index).palace, board.listener)
      ? say({ ages: [] }, text)
      : sayOf(board, index, text),
  )

export const listed = (names: readonly string[]): string => names.join('、')
export const namesOf = (stars: readonly { name: string }[]): string[] => stars.map(({ name }) => name)

/** "财帛宫" */
export const palaceTitle = ({ palaces }: Pick<ZiweiBoard, 'palaces'>, index: number): string =>
  `${shortPalaceName(palaces[index]!.name)}宫`

const helpers = ['左辅', '右弼', '文昌', '文曲', '天魁', '天钺', '禄存']

/** What a main star brings to a palace, and the other side of it. */
export interface StarSides {
  first: string
  /** It stands weakly, so that the first side is what to heed. */
  isWeak: boolean
  other: string
  /** Why the other side shows too; without any it doesn't. */
  reasons: string[]
}

/** Stars beside it, and its own 四化, show the other side. Undefined for stars other than the fourteen. */
export function sidesOf(board: HeardBoard, index: number, star: ZiweiStar): StarSides | undefined {
  const told = starInPalace(star.name, roleOf(board, index).palace, board.listener)
  if (!told) return undefined
  const isWeak = strengthOf(star) === 'weak'
  const beside = namesOf(board.palaces[index]!.minorStars).filter((name) =>
    (isWeak ? helpers : hardStars).includes(name),
  )
  const reasons = [
    star.mutagen && (star.mutagen === '忌') !== isWeak ? `自身化${star.mutagen}` : '',
    beside.length ? `有${listed(beside)}同宫` : '',
  ].filter(Boolean)
  const [first, other] = isWeak ? [told.badly, told.well] : [told.well, told.badly]
  return { first, isWeak, other, reasons }
}

/** How a main star works there. */
export function tellStar(board: HeardBoard, index: number, star: ZiweiStar): string {
  const sides = sidesOf(board, index, star)
  if (!sides) return ''
  const { title } = roleOf(board, index)
  const { first, other, reasons } = sides
  const name = brightName(star)
  const isBorrowed = !board.palaces[index]!.majorStars.length
  return [
    !isBorrowed
      ? `${name}在${title}：`
      : star === mainStarsOf(board, index).stars[0]
        ? `${title}无主星，借对宫的${name}：`
        : `${title}又借对宫的${name}：`,
    first,
    reasons.length ? `；${reasons.join('，')}，也有另一面：${other}` : '',
    '。',
  ].join('')
}

/** "紫微（入庙）" */
export function brightName({ name, brightness }: ZiweiStar): string {
  const bright = entryOf(brightnessNames, brightness)
  return name + (bright ? `（${bright}）` : '')
}

const roleOf = (board: ZiweiBoard, index: number) => ({
  palace: shortPalaceName(board.palaces[index]!.name),
  title: palaceTitle(board, index),
})

/** Its main stars, or those that it borrows. */
export const tellPalace = (board: HeardBoard, index: number): string[] =>
  mainStarsOf(board, index).stars.map((star) => tellStar(board, index, star))

/** "武曲、天相", "太阳、巨门（借对宫）" */
export function mainStarNames(board: ZiweiBoard, index: number): string {
  const { stars, isBorrowed } = mainStarsOf(board, index)
  return listed(namesOf(stars)) + (isBorrowed ? '（借对宫）' : '')
}

/** What a star beside the main ones brings to a palace, without their names. */
export function companionEffect(board: HeardBoard, index: number, star: string): string {
  return `${companionInPalace(star, roleOf(board, index).palace, board.listener)}。`
}

export interface PlacedMutagen {
  star: string
  tag: ZiweiMutagen
  index: number
}

/** The birth year's 四化, in the order 禄权科忌. */
export const birthMutagens = ({ palaces }: Pick<ZiweiBoard, 'palaces'>): PlacedMutagen[] =>
  ziweiMutagens.flatMap((tag) =>
    palaces.flatMap(({ index, majorStars, minorStars }) =>
      [...majorStars, ...minorStars]
        .filter(({ mutagen }) => mutagen === tag)
        .map(({ name }) => ({ star: name, tag, index })),
    ),
  )

/** What it brings to its palace, without their names. */
export const mutagenEffect = (board: ZiweiBoard, { tag, index }: PlacedMutagen): string =>
  `${mutagensInPalace[roleOf(board, index).palace]![tag]}。`

/** "太阴化禄在父母宫" */
export const titleOfMutagen = (board: ZiweiBoard, { star, tag, index }: PlacedMutagen): string =>
  `${star}化${tag}在${palaceTitle(board, index)}`

export const tellMutagen = (board: ZiweiBoard, placed: PlacedMutagen): string =>
  `${titleOfMutagen(board, placed)}：${mutagenEffect(board, placed)}`
