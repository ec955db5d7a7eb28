import type { PropType } from 'vue'
import type { BaziChart, BaziSelection } from '@contracts/bazi/chart'
import type { Birth } from '../../birth'

/** What the basic tab sees of the page. */
export interface BasicPage extends BaziChart, Birth {
  hasChart: boolean
  /** The moment that was cast, when it isn't the one that was told. */
  castNote: string
  /** Another chart is on its way. */
  baziLoading: boolean
  baziError: string
  /** The row whose choice failed. */
  baziErrorAt: keyof BaziSelection | null
  retryBazi(): void
  onNameInput(name: string): void
  onNameBlur(): void
  onChangeShichen(step: -1 | 1): void
  openShenshaDetail(): void
  selectBaziTime(kind: keyof BaziSelection, index: number): void
}

export const basicTabProps = { page: { type: Object as PropType<BasicPage>, required: true } } as const
