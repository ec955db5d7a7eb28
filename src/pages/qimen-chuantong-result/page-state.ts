import type { PartState } from '@/mixins/part-state'
import type { ganzhiHistory } from '@/mixins/qimen/ganzhi-history'
import type { QimenPage } from '@/mixins/qimen/page'
import type { shareMixin } from '@/mixins/share'
import type { snapshotMixin } from '@/mixins/snapshot'
import type { actions } from './actions'
import type { annualPlate } from './annual-plate'
import type { marks } from './marks'
import type { person } from './person'

/** The page as its blocks see it: all its parts in one record. */
export type TraditionalPage = QimenPage &
  PartState<typeof person> &
  PartState<typeof marks> &
  PartState<typeof ganzhiHistory> &
  PartState<typeof annualPlate> &
  PartState<typeof actions> &
  PartState<typeof shareMixin> &
  PartState<typeof snapshotMixin>
