import { pillarPosition } from '../../calendar/ganzhi.ts'
import { alongRing, boardOrder, byNumber, palaceOf, ring } from './palaces.ts'

/** 转盘: stars and doors turn as two rings around the centre, which lodges in one of the outer palaces. */

export interface PlateSettings {
  isYang: boolean
  /** 1 to 9. */
  ju: number
  /** It turns the plate: the pillar of the hour, on a ke plate that of the ke. */
  pillar: string
  /** Where the centre lodges: always in 坤, or in 艮 while the dun is 阳. */
  lodging?: 'kun' | 'yangGenYinKun'
  /** Hidden stems begin where 值使 stands, or each door brings the earth stem of its home. */
  hiddenFrom?: 'zhishi' | 'dipan'
}

export interface PlatePalace {
  id: number
  /** Star, door and god are empty in the centre. */
  star: string
  door: string
  god: string
  /** Two where the centre's stem travels along, the palace's own first; none in the centre. */
  heaven: string
  /** Two in the palace where the centre lodges. */
  earth: string
  /** One in each palace, the centre included. */
  hidden: string
}

export interface Plate {
  /** In the order in which boards show them. */
  palaces: PlatePalace[]
  /** The stem that hides the 甲 of the pillar's decade, and the palace where it lies on earth. */
  hiddenStem: string
  home: number
  /** 值符 and 值使, with the palaces where they stand now. */
  star: string
  starAt: number
  door: string
  doorAt: number
  lodge: number
}

/** 三奇六仪 in the order in which they lie on earth. */
const stemOrder = '戊己庚辛壬癸丁丙乙'

const gods = [...'符蛇阴合虎玄地天']

/** The nine stems by palace, from one palace on by number: upwards in 阳遁, downwards in 阴遁. */
export function layStems(from: number, firstStem: string, isYang: boolean): Record<number, string> {
  const first = stemOrder.indexOf(firstStem)
  return Object.fromEntries(
    [...stemOrder].map((_, place) => [
      byNumber(from, isYang ? place : -place),
      stemOrder[(first + place) % 9]!,
    ]),
  )
}

/** 旬首: the stem that hides the 甲 at the head of a pillar's decade. */
export const hidingStem = (pillar: string): string => stemOrder[Math.floor(pillarPosition(pillar) / 10)]!

/** Where a board shows a pillar's stem: 甲 lies beneath the one that hides it. */
export const stemOnBoard = (pillar: string): string =>
  pillar.startsWith('甲') ? hidingStem(pillar) : pillar[0]!

export function castPlate(settings: PlateSettings): Plate {
  const { isYang, ju, pillar, lodging = 'kun', hiddenFrom = 'zhishi' } = settings
  const direction = isYang ? 1 : -1
  const lodge = lodging === 'yangGenYinKun' && isYang ? 8 : 2
  const lodged = (id: number) => (id === 5 ? lodge : id)

  const earth = layStems(ju, '戊', isYang)
  const palaceWith = (stem: string) => Number(Object.keys(earth).find((id) => earth[Number(id)] === stem))
  const hiddenStem = hidingStem(pillar)
  const turningStem = stemOnBoard(pillar)
  const home = palaceWith(hiddenStem)
  const starAt = lodged(palaceWith(turningStem))
  // The centre counts as a palace of its own here, though nothing can stay in it.
  const counted = byNumber(home, direction * (pillarPosition(pillar) % 10))
  const doorAt = lodged(counted)

  const placesTo = (to: number) => ring.indexOf(to) - ring.indexOf(lodged(home))
  const starPlaces = placesTo(starAt)
  const doorPlaces = placesTo(doorAt)
  const withLodger = (id: number) => earth[id]! + (id === lodge ? earth[5]! : '')

  const beginsInCentre = counted !== 5 && earth[doorAt] === turningStem
  const hidden = layStems(beginsInCentre ? 5 : doorAt, turningStem, isYang)

  const palaces = boardOrder.map((id): PlatePalace => {
    if (id === 5) {
      const centre = { id, star: '', door: '', god: '', heaven: '', earth: earth[5]! }
      return { ...centre, hidden: hiddenFrom === 'dipan' ? earth[5]! : hidden[5]! }
    }
    const starHome = alongRing(id, -starPlaces)
    const doorHome = alongRing(id, -doorPlaces)
    const fromChief = direction * (ring.indexOf(id) - ring.indexOf(starAt))
    return {
      id,
      star: palaceOf(starHome).star,
      door: palaceOf(doorHome).door,
      god: gods.at(fromChief % 8)!,
      heaven: withLodger(starHome),
      earth: withLodger(id),
      hidden: hiddenFrom === 'dipan' ? earth[doorHome]! : hidden[id]!,
    }
  })
  return {
    palaces,
    hiddenStem,
    home,
    star: palaceOf(home).star,
    starAt,
    door: palaceOf(lodged(home)).door,
    doorAt,
    lodge,
  }
}
