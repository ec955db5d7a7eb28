import type { QimenYanguaAnswer } from '../../../contracts/qimen/hexagram.ts'
import { voidBranches } from '../../calendar/ganzhi.ts'
import { hexagramOf, trigramNamed } from '../../classics/zhouyi.ts'
import { buildBoard } from '../liuyao/board.ts'
import { palaceOf, palaces } from './palaces.ts'

const linesOf = (palace: number) => trigramNamed(palaceOf(palace === 5 ? 2 : palace).trigram).lines

/**
 * 符使卦: below the palace from which 值符 and 值使 set out, which is the door's own, above the palace where the door
 * stands now. No book lets a line of it move.
 */
export function chiefHexagram(door: string, doorAt: number, dayPillar: string): QimenYanguaAnswer {
  const home = palaces.find((palace) => palace.door === door)?.id ?? 5
  const cast = { lines: [...linesOf(home), ...linesOf(doorAt)], moving: [] }
  const { main, rows } = buildBoard(cast, dayPillar)
  const named = { guaName: hexagramOf(cast.lines).name, gong: main.palace }
  return {
    label: '符使卦',
    note: '',
    benGua: named,
    bianGua: named,
    hasDongYao: false,
    dongYao: 0,
    yaoDisplay: rows.map((row) => ({ ...row, yaoXiang: row.yaoXiang === '⚊' ? '—' : '--' })),
    guaShen: main.body,
    kongWangDay: voidBranches(dayPillar),
  }
}
