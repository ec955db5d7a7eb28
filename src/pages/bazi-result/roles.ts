import { relationByRole, type Relation } from '@contracts/relation'
import { ownRole } from '@/utils/people/people'

/** What a second person is to the one on the chart, and how that changes a comparison. */

const ofFamily = '（仅分析各自恋爱观，非恋爱配对），重点关注亲情与相处模式。'

const focuses: Record<Exclude<Relation, 'couple'>, string> = {
  parent: ofFamily,
  kin: ofFamily,
  work: '，重点关注合作与职场相处。',
  friend: '，重点关注友情互动。',
}

/** Beside a child nothing is said of love. `chartRole` is that of the person on the chart: a role is one to the user. */
export function roleHint(role: string, isLoveTold: boolean, chartRole = ''): string {
  if (!isLoveTold) return '年纪还小，只看性格与相处。'
  if (chartRole && chartRole !== ownRole) return ''
  if (!role) return ''
  const relation = relationByRole(role)
  if (relation === 'couple') return `对方为您的${role}，将展示完整的爱情配对解读。`
  return relation
    ? `对方为您的${role}，爱情维度已切换为「爱情观」对比${focuses[relation]}`
    : `对方身份为「${role}」，爱情维度已切换为「爱情观」对比，可结合各维度综合参考。`
}
