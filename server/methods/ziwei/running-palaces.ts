import { isRecord } from '../../../contracts/read.ts'
import { figure, words } from '../../../contracts/shape.ts'
import { branches, stems } from '../../calendar/ganzhi.ts'
import { badField } from '../../frame/call.ts'
import { indexOfBranch, type ZiweiBoard } from './ring.ts'

/** A moment that runs over the chart. */
export interface RunningPalace {
  /** The palace that it has as 命宫. */
  index: number
  stem: string
  branch: string
  /** 童限: no decade runs yet. */
  isChildhood?: boolean
}

export interface RunningPalaces {
  decadal?: RunningPalace
  yearly?: RunningPalace
  age?: RunningPalace
  monthly?: RunningPalace
  /** By lunar years; 0 when it isn't known. */
  nominalAge: number
}

/** From the `horoscope` of a chart that a page sent back, whole or as a summary. */
export function readRunningPalaces(board: ZiweiBoard, horoscope: unknown): RunningPalaces {
  const scopes = isRecord(horoscope) ? horoscope : {}
  const nominalAge = isRecord(scopes.age) ? figure(scopes.age.nominalAge) : 0
  return {
    nominalAge,
    decadal: readScope(scopes.decadal),
    yearly: readScope(scopes.yearly),
    age: readScope(scopes.age) ?? limitOf(board, nominalAge),
    monthly: readScope(scopes.monthly),
  }
}

function readScope(scope: unknown): RunningPalace | undefined {
  if (!isRecord(scope)) return undefined
  const [stem, branch] = [words(scope.heavenlyStem), words(scope.earthlyBranch)]
  if (!stems.includes(stem) || !branches.includes(branch)) return undefined
  // A month lies elsewhere than its branch; decades and years do not, and a summary tells only the branch.
  const index = scope.index === undefined ? indexOfBranch(branch) : figure(scope.index)
  if (!Number.isInteger(index) || index < 0 || index > 11) throw badField('运限宫位')
  return { index, stem, branch, isChildhood: scope.name === '童限' }
}

/** A summary tells the small limit by the age alone, and each palace knows its ages. */
function limitOf({ palaces }: ZiweiBoard, age: number): RunningPalace | undefined {
  const palace = palaces.find(({ ages }) => ages.includes(age))
  return palace && { index: palace.index, stem: palace.heavenlyStem, branch: palace.earthlyBranch }
}
