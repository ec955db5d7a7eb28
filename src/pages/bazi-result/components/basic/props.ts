import type { PropType } from 'vue'
import type { BaziAssistReadings } from '@contracts/bazi/assist'
import type { BaziChart } from '@contracts/bazi/chart'
import type { Birth } from '../../birth'
import type { TimePage } from '../time-row.vue'

/** What the basic tab sees of the page. */
export interface BasicPage extends BaziChart, Birth, TimePage {
  hasChart: boolean
  gongduResult: BaziAssistReadings['gongduResult']
  /** The moment that was cast, when it isn't the one that was told. */
  castNote: string
  /** Another chart is on its way. */
  baziLoading: boolean
  onNameInput(name: string): void
  onNameBlur(): void
  onChangeShichen(step: -1 | 1): void
  openShenshaDetail(): void
}

export const basicTabProps = { page: { type: Object as PropType<BasicPage>, required: true } } as const
