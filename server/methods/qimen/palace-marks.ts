import type { QimenPalaceSurface } from '../../../contracts/qimen/layers.ts'
import { entryOf } from '../../../contracts/read.ts'
import { growthStage } from '../../calendar/ganzhi.ts'
import { palaceOf } from './palaces.ts'

/** What goes wrong in a palace: its door presses it (门迫), a stem is punished there (击刑) or buried (入墓). */

/** From a sign to the palaces where it is ill. */
const pressing: Record<string, number[]> = {
  休: [9],
  生: [1],
  死: [1],
  伤: [2, 8, 5],
  杜: [2, 8, 5],
  景: [6, 7],
  开: [3, 4],
  惊: [3, 4],
}
const punishing: Record<string, number> = { 戊: 3, 己: 2, 庚: 8, 辛: 9, 壬: 4, 癸: 4 }
const tombs: Record<string, number> = { 甲: 2, 癸: 2, 丙: 6, 戊: 6, 丁: 8, 己: 8, 庚: 8, 辛: 4, 壬: 4, 乙: 6 }

/** The books bury 乙 in 坤; those who teach the yin plate in 乾. */
export type TombSchool = 'yin' | 'traditional'

export const isPressed = (door: string, id: number): boolean => entryOf(pressing, door)?.includes(id) ?? false
export const isPunished = (stem: string, id: number): boolean => punishing[stem] === id
export const isBuried = (stem: string, id: number, school: TombSchool = 'yin'): boolean =>
  (school === 'traditional' && stem === '乙' ? 2 : tombs[stem]) === id

/** The colour says what ails a stem. */
function ailmentColor(stem: string, id: number, school: TombSchool): string | undefined {
  if (!isBuried(stem, id, school)) return isPunished(stem, id) ? 'var(--color-danger)' : undefined
  return isPunished(stem, id) ? 'var(--color-info)' : 'var(--chart-earth)'
}

interface MarkedPalace {
  id: number
  /** All stems of heaven and earth. */
  stems: string
  door: string
}

export function markPalace(
  { id, stems, door }: MarkedPalace,
  voids: string,
  school: TombSchool = 'yin',
): QimenPalaceSurface {
  const { branches } = palaceOf(id)
  const colors = [...stems].flatMap((stem) => {
    const color = ailmentColor(stem, id, school)
    return color ? [[stem, color]] : []
  })
  return {
    id,
    problems: {
      menpo: isPressed(door, id),
      jixing: [...stems].some((stem) => isPunished(stem, id)),
      rumu: [...stems].some((stem) => isBuried(stem, id, school)),
    },
    colors: Object.fromEntries(colors),
    branches,
    showKongWang: branches.some((branch) => voids.includes(branch)),
  }
}

/** The growth stages of stems at the branches of a palace: "养长生". The centre has no branch, and so no stage. */
export const stagesAt = (id: number, stems: Iterable<string>): Record<string, string> =>
  Object.fromEntries(
    [...stems].map((stem) => [
      stem,
      palaceOf(id)
        .branches.map((branch) => growthStage(stem, branch))
        .join(''),
    ]),
  )
