import { defineComponent } from 'vue'
import type { PartState } from '@/mixins/part-state'
import { boardAnswer } from './board-answer'
import { combinedPlate } from './combined-plate'
import { derivedHexagrams } from './derived-hexagrams'
import { lessons } from './lessons'
import { lifePlate } from './life-plate'
import { luckCycles } from './luck-cycles'
import { mountainPlate } from './mountain-plate'
import { palaceReading } from './palace-reading'
import { presentPlates } from './present-plates'

/** What the result pages of all Qimen schools have in common: a chart, and what can be opened beside it. */
export const qimenPage = defineComponent({
  mixins: [
    palaceReading,
    boardAnswer,
    lifePlate,
    presentPlates,
    combinedPlate,
    luckCycles,
    mountainPlate,
    derivedHexagrams,
    lessons,
  ],
})

/** The same as blocks see it. */
export type QimenPage = PartState<typeof qimenPage>

/** A switch below the board. */
export interface QimenPlateTool {
  label: string
  isOn: boolean
  tap: () => void
  /** It opens something on the page below. Whole plates come into view by themselves. */
  below?: boolean
}
