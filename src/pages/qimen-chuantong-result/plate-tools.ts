import type { QimenPlateTool } from '@/mixins/qimen/page'
import type { TraditionalPage } from './page-state'

/** What lies over the board and beside it: marks on the board first, then readings, then further plates. */
export const plateTools = (page: TraditionalPage): QimenPlateTool[] => [
  { label: '贵神', isOn: page.showLiurenGuishen, tap: page.onToggleLiurenGuishen },
  { label: '命宫', isOn: page.showShierMinggong, tap: page.onToggleShierMinggong },
  { label: '飞星', isOn: page.showFlyingStars, tap: page.toggleFlyingStars },
  { label: '长生', isOn: page.showChangSheng, tap: page.onToggleChangSheng },

  { label: '干支历', isOn: page.showGanzhiHistory, tap: page.onToggleGanzhiHistory },
  { label: '星门互换', isOn: page.swapMode, tap: page.toggleSwapMode },
  { label: '大运', isOn: page.showDayun, tap: page.onToggleDayun, below: true },
  { label: '祛魅', isOn: page.showQuji, tap: page.onOpenQuji },

  { label: '演卦', isOn: page.showYanGua, tap: page.doYanGua, below: true },
  { label: '穿金', isOn: page.showChuanren, tap: page.doChuanren, below: true },
  { label: '山向盘', isOn: page.showSxPan, tap: page.onOpenSxModal, below: true },
  { label: '流年局', isOn: page.showLiunian, tap: page.doLiunian },

  { label: '命盘', isOn: page.showMingpan, tap: page.doMingpan },
  { label: '时盘', isOn: page.showShiPan, tap: page.doShiPanToggle },
  { label: '刻盘', isOn: page.showKePan, tap: page.doKePan },
  { label: '合参盘', isOn: page.showHecanPan, tap: page.onToggleHecan },
]
