import { elementRelation } from '../../../calendar/element-relation.ts'
import { palaceOf, palaces, ring } from '../palaces.ts'
import { isPressed } from '../palace-marks.ts'

/** How a sign stands in a palace: by their elements, and by how far it is from home. */

export interface Standing {
  /** "" when there is nothing to say. */
  state: string
  text: string
}

export const homeOfStar = (star: string) => palaces.find((palace) => palace.star === star)
export const homeOfDoor = (door: string) => palaces.find((palace) => door !== '' && palace.door === door)

const isOpposite = (id: number, other: number) =>
  id !== 5 && other !== 5 && Math.abs(ring.indexOf(id) - ring.indexOf(other)) === 4

/** What the palace does to the star. */
const starStates = {
  bears: ['生入', '宫来生星，有人相助，事情自己会往前走'],
  rules: ['克入', '宫来克星，有压力，也推着事情往前走'],
  same: ['比和', '星与宫同气，平稳顺当'],
  isBornBy: ['生出', '星去生宫，付出多，收回慢'],
  isRuledBy: ['克出', '星去克宫，要费力去争'],
} as const

/** After 奇门旨归 37: whoever moves is the guest, whoever waits the host. */
const doorStates = {
  bears: ['交和', '宫生门，先有耗费，主动的一方得利'],
  rules: ['门制', '宫克门，等待的一方占上风；求职和诉讼有利，别的事多耗费'],
  same: ['比和', '门与宫同气，双方都有收获'],
  isBornBy: ['结义', '门生宫，等待的一方得益'],
  isRuledBy: ['门迫', '门克宫，主动的一方占上风，别的事费力'],
} as const

const elementsOf = (sign: string, element: string, id: number) => {
  const { trigram, element: around } = palaceOf(id)
  return `${sign}属${element}，${trigram}宫属${around}`
}

export function standingOfStar(star: string, id: number): Standing {
  const home = homeOfStar(star)!
  const [state, text] = starStates[elementRelation(palaceOf(id).element, home.element)]
  if (home.id === id) return { state: '伏吟', text: '星在本位不动，宜静不宜动。' }
  if (isOpposite(home.id, id)) return { state: '反吟', text: '星到了对面的宫，事情容易反复。' }
  return { state, text: `${elementsOf(`天${star}`, home.element, id)}：${text}。` }
}

export function standingOfDoor(door: string, id: number): Standing {
  const home = homeOfDoor(door)!
  const [state, text] = doorStates[elementRelation(palaceOf(id).element, home.element)]
  const told = `${elementsOf(`${door}门`, home.element, id)}：${text}。`
  if (home.id === id) return { state: '伏吟', text: '门在本位不动，事情停着，宜守。' }
  // The board marks the pressing door also where it stands opposite its home.
  if (isOpposite(home.id, id)) {
    const turned = '门到了对面的宫，事情容易反复。'
    return isPressed(door, id) ? { state: '反吟门迫', text: turned + told } : { state: '反吟', text: turned }
  }
  return { state, text: told }
}

/** What a palace does for a sign of this element. */
const supports = {
  bears: ['宫生', '得本宫相生，有力'],
  rules: ['受克', '受本宫克制，施展不开'],
  same: ['同气', '与本宫同气，稳定'],
  isBornBy: ['生宫', '去生本宫，要先付出'],
  isRuledBy: ['克宫', '去克本宫，要费力去争'],
} as const

export function supportOf(sign: string, element: string, id: number): Standing {
  const [state, text] = supports[elementRelation(palaceOf(id).element, element)]
  return { state, text: `${elementsOf(sign, element, id)}，${text}` }
}
