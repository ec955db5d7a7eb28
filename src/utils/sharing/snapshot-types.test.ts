import { expect, test } from 'vitest'
import { isSnapshotExcluded } from './snapshot-types'

test('a picture has of a folded part only its title, and all of an open one', () => {
  const shown = (details: string) => {
    document.body.innerHTML = details
    const parts = [...document.querySelectorAll('details > *')]
    return parts.filter((part) => !isSnapshotExcluded(part)).map(({ textContent }) => textContent)
  }
  expect(shown('<details><summary>称骨</summary><p>很合拍</p></details>')).toEqual(['称骨'])
  expect(shown('<details open><summary>称骨</summary><p>很合拍</p></details>')).toEqual(['称骨', '很合拍'])
})
