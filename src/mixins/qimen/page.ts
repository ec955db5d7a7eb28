import { defineComponent } from 'vue'
import type { PartState } from '@/mixins/part-state'
import { boardAnswer } from './board-answer'
import { chart } from './chart'
import { combinedPlate } from './combined-plate'
import { derivedHexagrams } from './derived-hexagrams'
import { head } from './head'
import { lessons } from './lessons'
import { lifePlate } from './life-plate'
import { luckCycles } from './luck-cycles'
import { mountainPlate } from './mountain-plate'
import { palaceReading } from './palace-reading'
import { plates } from './plates'
import { presentPlates } from './present-plates'
import { record } from './record'
import { rings } from './rings'

/** The chart, the rings around its board, and room for plates beside it. Each part leans on those before it. */
export const mainBoard = [record, chart, head, rings, plates]

/** What can be opened beside the board, each for itself. */
export const besideBoard = [
  lifePlate,
  presentPlates,
  combinedPlate,
  luckCycles,
  mountainPlate,
  derivedHexagrams,
  lessons,
]

/** What the result pages of all Qimen schools have in common, for their blocks. The pages list these parts themselves. */
export const qimenPage = defineComponent({
  mixins: [...mainBoard, palaceReading, boardAnswer, ...besideBoard],
})

export type QimenPage = PartState<typeof qimenPage>

/** A switch below the board. */
export interface QimenPlateTool {
  label: string
  isOn: boolean
  tap: () => void
  /** It opens something on the page below. Whole plates come into view by themselves. */
  below?: boolean
}
