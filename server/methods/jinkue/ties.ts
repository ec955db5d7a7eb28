import { combinedStem, boundBranch } from '../../calendar/branch-relations.ts'
import { hiddenStems } from '../../calendar/ganzhi.ts'
import {
  elementOf,
  isVoid,
  isYang,
  tiesOf,
  type PlaceKey,
  type PlaceTie,
  type Places,
  type Tie,
} from './lesson.ts'

/** What the positions do to each other: 五动, 三动, 生克 and 合. */

export interface Motion extends PlaceTie {
  name: string
  says: string
}

const motions: Partial<Record<Tie, [name: string, says: string]>> = {
  干克方: ['妻动', '事由配偶或外来索取而起，求官求财都有折损；找人则人在家，只是不乐意相见。'],
  神克干: ['官动', '有职位的人利升迁，常人则有公事官非；此时不宜求财，占病在咽喉。'],
  神克将: ['贼动', '防家里人勾连欺瞒、暗中耗财，合谋之事难成；家里人的身体要留意。'],
  将克神: ['财动', '求财可得，占官不利；家里有人外出，占病在胸腹，好得慢。'],
  方克干: ['鬼动', '多口舌与怪异之事，唯独仕途通达；家里有人想外出，占病在头面。'],
  方生干: ['父母动', '应在文书印信与长辈，大吉。'],
  干生方: ['子孙动', '应在子女晚辈，小吉。'],
  干方比: ['兄弟动', '应在同辈朋友，彼此相争，小有不利。'],
}

/** The tag stands on the position that acts. */
export const motionsOf = (places: Places): Motion[] =>
  tiesOf(places).flatMap((tie) => {
    const motion = motions[tie.tie]
    return motion ? [{ ...tie, name: motion[0], says: motion[1] }] : []
  })

const sayings: Partial<Record<Tie, string>> = {
  干克神: '外面有人来索取，或暗中相害；常人破费，任职的人防失位。',
  干生神: '外人送来好处，或有亲友来访，家中宽裕。',
  神生干: '去求人求得到；要找的人也见得着。',
  干生将: '内外和顺，有人把东西送上门来。',
  将生干: '拿出财物去结交贵人，内外都顺，事情能成。',
  将克干: '喜事接连，求财、求名、应考都有望，也宜远行。',
  神生将: '所谋顺利，有人出钱出力相助，远行的人将到。',
  将生神: '家里有人帮衬，家业兴旺。',
  神克方: '求财要借他人之手，得来不易，也来得晚。',
  方克神: '以下犯上，外面的钱财有损。',
  神生方: '上面的人肯体恤，能得贵人出力。',
  方生神: '人多财旺，求事不必转托别人。',
  将克方: '易起争执，晚辈与牲畜有损，家宅不宁。',
  方克将: '钱财散失，配偶受累，外出更易破财。',
  将生方: '家人相助，晚辈兴旺，亲人有远行。',
  方生将: '家中和乐，婚姻美满，所谋有望。',
  干神比: '外人的事牵连到自己身上。',
  神将比: '事在亲属门户之间。',
  将方比: '事在远朋与同类之间。',
}

const placeText = ({ stem, branch }: { stem: string; branch: string }) => stem + branch

/** "将神戌土" */
export const namePlace = (places: Places, key: PlaceKey): string =>
  fullNames[key] + (places[key].branch || places[key].stem) + elementOf(places[key])

export const fullNames: Record<PlaceKey, string> = { 干: '人元', 神: '贵神', 将: '将神', 方: '地分' }

/** "将神戌土克贵神亥水" */
export function groundOf(places: Places, { tie, from, to }: PlaceTie): string {
  const [one, other] = [namePlace(places, from), namePlace(places, to)]
  return tie.endsWith('比') ? `${one}与${other}比和` : one + tie[1]! + other
}

function sayingOf(places: Places, { tie }: PlaceTie): string | undefined {
  const motion = motions[tie]
  if (motion) return `${motion[0]}。${motion[1]}`
  if (tie !== '干克将') return sayings[tie]
  return `求财难得，反有破费；${isYang(places.将) ? '将神属阳，要留意自己的身体。' : '将神属阴，要留意家人的身体。'}`
}

/** One line for each pair of which something is said. */
export const relationsOf = (day: string, places: Places): { rel: string; duanyu: string }[] =>
  tiesOf(places).flatMap((tie) => {
    const text = sayingOf(places, tie)
    if (!text) return []
    const fails = isVoid(day, places[tie.from]) ? `（${fullNames[tie.from]}落空，出旬再看）` : ''
    return [{ rel: tie.tie, duanyu: `${groundOf(places, tie)}${fails}：${text}` }]
  })

// ---- 合 ----

export interface Bond {
  name: string
  ground: string
  says: string
  /** One of the two is void: the bond comes apart. */
  isBroken: boolean
}

const bonds: [name: string, one: PlaceKey, other: PlaceKey, says: string][] = [
  ['官合', '神', '干', '任职的人得荣禄，求官有利；常人有公事往来。'],
  ['正合', '将', '神', '利婚姻、会亲访友，求事可成；占病不宜。'],
  ['隔合', '将', '干', '要靠中间人牵线，事情拖延。'],
  ['进合', '将', '方', '与人结伴上路，以小求大，成得慢。'],
  ['鬼合', '方', '干', '求官得禄、任职升迁；亲友不和，占病不宜。'],
]

const isBound = (places: Places, one: PlaceKey, other: PlaceKey): boolean => {
  const [from, to] = [places[one], places[other]]
  if (from.stem && to.stem && combinedStem(from.stem) === to.stem) return true
  if (from.branch && to.branch) return boundBranch(from.branch) === to.branch
  // 地分 has no stem of its own and joins 人元 by the one within its branch.
  return one === '方' && combinedStem(hiddenStems[from.branch]![0]!) === to.stem
}

export const bondsOf = (day: string, places: Places): Bond[] =>
  bonds
    .filter(([, one, other]) => isBound(places, one, other))
    .map(([name, one, other, says]) => ({
      name,
      says,
      ground: `${fullNames[one]}${placeText(places[one])}与${fullNames[other]}${placeText(places[other])}相合`,
      isBroken: isVoid(day, places[one]) || isVoid(day, places[other]),
    }))
