/** Where a page that is too long for one sharp picture is cut: between two of its cards. */

/** What stands in a column, from top to bottom, and what holds it. */
interface Column {
  blocks: Element[]
  holders: Element[]
}

/** The fewest pictures that hold blocks of these heights, about equally long. Answers where each one ends. */
export function endsOfParts(heights: readonly number[], most: number): number[] {
  const fill = (room: number): number[] => {
    const ends: number[] = []
    let height = 0
    for (const [at, own] of heights.entries()) {
      if (at > 0 && height + own > room) {
        ends.push(at)
        height = 0
      }
      height += own
    }
    return [...ends, heights.length]
  }
  const fewest = fill(most).length
  let room = heights.reduce((sum, each) => sum + each, 0) / fewest
  while (room < most && fill(room).length > fewest) room *= 1.02
  return fill(Math.min(room, most))
}

/** For each picture, what of the page stands on the others. One empty list where the page fits. */
export function partsOf(root: Element, most: number): Element[][] {
  if (root.getBoundingClientRect().height <= most) return [[]]
  const { blocks, holders } = columnOf(root, most)
  const tops = [...blocks.map(topOf), root.getBoundingClientRect().bottom]
  const ends = endsOfParts(
    blocks.map((_, at) => tops[at + 1]! - tops[at]!),
    most,
  )
  return ends.map((end, part) => {
    const own = blocks.slice(ends[part - 1] ?? 0, end)
    return [
      ...blocks.filter((block) => !own.includes(block)),
      ...holders.filter((holder) => !own.some((block) => holder.contains(block))),
    ]
  })
}

const topOf = (element: Element): number => element.getBoundingClientRect().top

/** Only what is itself too tall gets cut. */
function columnOf(holder: Element, most: number): Column {
  const children = boxesIn(holder)
  const isColumn = children.every(
    (child, at) => !at || topOf(child) >= children[at - 1]!.getBoundingClientRect().bottom - 1,
  )
  if (!children.length || !isColumn) return { blocks: [holder], holders: [] }
  const columns = children.map((child) =>
    child.getBoundingClientRect().height > most ? columnOf(child, most) : { blocks: [child], holders: [] },
  )
  return {
    blocks: columns.flatMap(({ blocks }) => blocks),
    holders: [holder, ...columns.flatMap(({ holders }) => holders)],
  }
}

const boxesIn = (holder: Element): Element[] =>
  [...holder.children].flatMap((child) => {
    const { display, position } = getComputedStyle(child)
    if (display === 'contents') return boxesIn(child)
    return child.getClientRects().length && position !== 'absolute' ? [child] : []
  })
