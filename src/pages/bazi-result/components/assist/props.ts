import type { PropType } from 'vue'
import type { BaziAssistReadings, BaziPairReadings, BaziTuiyunPage, Passage } from '@contracts/bazi/assist'
import type { BaziChart, BaziPairTarget } from '@contracts/bazi/chart'
import type { ShenshuReading } from '@/services/methods/shenshu-calc'
import type { ReadingState } from '../../readings'
import type { TimePage } from '../time-row.vue'
import type { Gender } from '@/utils/people/genders'

/**
 * What the assist tab sees of the page: the chart, the readings, what is open, and the operations. The tab holds no
 * chart data and sends no request. Nothing of an answer is ever changed in place.
 */
export interface AssistPage
  extends
    BaziAssistReadings,
    BaziTuiyunPage,
    TimePage,
    Omit<BaziPairReadings, 'lovePhilosophy'>,
    Pick<
      BaziChart,
      | 'basic'
      | 'birthYear'
      | 'daYun'
      | 'liuNian'
      | 'liuYue'
      | 'liuRiList'
      | 'currentDayunIndex'
      | 'currentLiunianIndex'
      | 'currentLiuyueIndex'
      | 'currentLiuriIndex'
    > {
  name: string
  gender: Gender
  /** Comes a moment after the chart. */
  shenshuResult: ShenshuReading | null
  /** Why there is none. */
  shenshuState: ReadingState

  /** Key of the method on screen, "jiuxing" at first. */
  assistModule: string
  onAssistModuleChange(module: string): void

  /** Five years of 推运占. The open row is -1 when there is none. */
  showTuiyunYears: boolean
  tuiyunDetailIndex: number
  onTuiyunPrevFiveYears(): void
  onTuiyunNextFiveYears(): void
  onHideTuiyunYears(): void
  onToggleTuiyunDetail(index: number): void

  showNextYearFortune: boolean
  showSolution: boolean
  showNextYearChuangong: boolean
  onShowNextYearFortune(): void
  onShowSolution(): void
  onShowNextYearChuangong(): void

  /** Comparison with a second person. `onVsClick` lets the user pick one; the results are null before and after it. */
  vsOpponentName: string
  vsOpponentRole: string
  /** A partner, or somebody without a role. */
  vsIsRomantic: boolean
  /** What the role changes in the comparison, "" without a role. */
  vsRoleHint: string
  /** How they get on as friends, relatives or colleagues. */
  vsTogether: Passage | null
  vsXingzuoLovePhilosophy: string
  vsLingshuLovePhilosophy: string
  onVsClick(target: BaziPairTarget): void
  exitVsMode(target: BaziPairTarget): void
  /** To the page that matches two births. */
  goToMatch(): void
}

export const assistTabProps = { page: { type: Object as PropType<AssistPage>, required: true } } as const
