import { familyRoles, partnerRoles } from '@/utils/people/kinship'
import { ownRole } from '@/utils/people/people'

/** What a second person is to the one on the chart, and how that changes a comparison. */

const others: [roles: string[], focus: string][] = [
  [familyRoles, '（仅分析各自恋爱观，非恋爱配对），重点关注亲情与相处模式。'],
  ['同事 领导 客户 合伙人 下属 老板 上司'.split(' '), '，重点关注合作与职场相处。'],
  ['朋友 同学 闺蜜 知己 室友 邻居'.split(' '), '，重点关注友情互动。'],
]

/** Beside a child nothing is said of love. `chartRole` is that of the person on the chart: a role is one to the user. */
export function roleHint(role: string, isLoveTold: boolean, chartRole = ''): string {
  if (!isLoveTold) return '年纪还小，只看性格与相处。'
  if (chartRole && chartRole !== ownRole) return ''
  if (!role) return ''
  if (partnerRoles.includes(role)) return `对方为您的${role}，将展示完整的爱情配对解读。`
  const focus = others.find(([roles]) => roles.includes(role))?.[1]
  return focus
    ? `对方为您的${role}，爱情维度已切换为「爱情观」对比${focus}`
    : `对方身份为「${role}」，爱情维度已切换为「爱情观」对比，可结合各维度综合参考。`
}
