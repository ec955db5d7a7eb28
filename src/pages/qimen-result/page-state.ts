import type { PartState } from '@/mixins/part-state'
import type { ganzhiHistory } from '@/mixins/qimen/ganzhi-history'
import type { QimenPage } from '@/mixins/qimen/page'
import type { shareMixin } from '@/mixins/share'
import type { snapshotMixin } from '@/mixins/snapshot'
import type { sayings } from './sayings'
import type { sixRelations } from './six-relations'
import type { savedCase } from './saved-case'
import type { aiHandOff } from './ai-hand-off'
import type { otherMethods } from './other-methods'
import type { watching } from './watching'
import type { stateSnapshot } from './state-snapshot'

/** The page as its blocks see it: all its parts in one record. */
export type QimenResultPage = QimenPage &
  PartState<typeof ganzhiHistory> &
  PartState<typeof sayings> &
  PartState<typeof sixRelations> &
  PartState<typeof savedCase> &
  PartState<typeof aiHandOff> &
  PartState<typeof otherMethods> &
  PartState<typeof watching> &
  PartState<typeof stateSnapshot> &
  PartState<typeof shareMixin> &
  PartState<typeof snapshotMixin>
