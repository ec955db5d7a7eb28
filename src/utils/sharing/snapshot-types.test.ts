import { expect, test } from 'vitest'
import { isSnapshotExcluded } from './snapshot-types'

test('a picture has nothing of a folded part unless its title says something, and all of an open one', () => {
  const shown = (details: string) => {
    document.body.innerHTML = details
    const parts = [...document.querySelectorAll('details, details > *')]
    return parts
      .filter((part) => !isSnapshotExcluded(part) && !isSnapshotExcluded(part.parentElement!))
      .map(({ textContent }) => textContent)
  }
  expect(shown('<details><summary>称骨</summary><p>很合拍</p></details>')).toEqual([])
  expect(shown('<details class="telling-fold"><summary>称骨 87</summary><p>很合拍</p></details>')).toContain(
    '称骨 87',
  )
  expect(shown('<details open><summary>称骨</summary><p>很合拍</p></details>')).toEqual([
    '称骨很合拍',
    '称骨',
    '很合拍',
  ])
})
