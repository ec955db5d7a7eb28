import { expect, test } from 'vitest'
import { endsOfParts } from './snapshot-cuts'

const pages: [what: string, heights: number[], ends: number[]][] = [
  ['a page that fits is one picture', [300, 400, 300], [3]],
  ['two pictures are about equally long', [400, 400, 400, 400], [2, 4]],
  ['no more pictures than needed', [900, 200, 800], [1, 3]],
  ['a card that is too tall alone stands alone', [100, 2500, 100], [1, 2, 3]],
  ['an empty page', [], [0]],
]
for (const [what, heights, ends] of pages) test(what, () => expect(endsOfParts(heights, 1000)).toEqual(ends))
