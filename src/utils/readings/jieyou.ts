import type { JieyouRecord, JieyouStatus } from '@contracts/jieyou'
import { momentShown, textShown } from '@/utils/dates/shown-time'

interface StatusLabel {
  label: string
  /** Of an `app-tag`. */
  kind: 'gold' | 'accent' | 'success' | 'danger'
}

const statusLabels: Record<JieyouStatus, StatusLabel> = {
  pending: { label: '已起盘', kind: 'gold' },
  analyzing: { label: '解析中', kind: 'accent' },
  success: { label: '已解析', kind: 'success' },
  failed: { label: '解析失败', kind: 'danger' },
  exhausted: { label: '重试已用尽', kind: 'danger' },
}

/** A reading that a restart of the server cut off is no longer being written. */
export const jieyouStatusLabel = ({ status, canResume }: JieyouRecord): StatusLabel =>
  statusLabels[status === 'analyzing' && canResume ? 'pending' : status]

/** "1月31日 09:05"; what no clock can read stays as it came. */
export function castTimeText(value: string): string {
  // The clock's where it was asked. A phone in another zone would move the hour that its own summer time leaves out.
  const clock = /^(\d{4}-\d\d-\d\d)T(\d\d:\d\d)$/.exec(value)
  if (clock) return textShown(`${clock[1]} ${clock[2]}`)
  const moment = new Date(value)
  return Number.isNaN(moment.getTime()) ? value : momentShown(moment)
}
