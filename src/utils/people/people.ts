import type { GroupMember, MemberGroup, PickerData } from '@contracts/account/groups'
import { clockText } from '@/utils/dates/dates'

/** What the pages know of the people in the user's groups. */

/** The role of the account's owner. */
export const ownRole = 'self'

export const rolePresets =
  '命主 妻子 丈夫 父亲 母亲 儿子 女儿 兄弟 姐妹 朋友 同学 闺蜜 同事 领导 客户 其他'.split(' ')

/** Drawn as the app's own group picture, as an empty icon is. */
export const defaultGroupIcon = '👥'

export const groupIcons =
  `${defaultGroupIcon} 👨‍👩‍👧‍👦 💼 🏠 ⭐ ❤️ 🎯 🔮 📋 🌟 🏢 👑 🎓 💎 🌈 🍀 🐉 ☯️ 🌙 ☀️ 🔥 💧 🌍 🎭`.split(' ')

/** A name stands for the question until somebody types one: what was typed stays when a person is picked. */
export const questionBeside = (typed: string, namePickedBefore: string, name: string): string =>
  !typed || typed === namePickedBefore ? name : typed

export type GroupWithMembers = MemberGroup & { members: GroupMember[] }

/** Keeps the server's order: the owner first. */
export function membersByGroup({ groups, members }: PickerData): GroupWithMembers[] {
  const found = new Map(groups.map((group) => [group.id, { ...group, members: [] as GroupMember[] }]))
  for (const member of members) found.get(member.group_id)?.members.push(member)
  return [...found.values()]
}

/** A group in a list. Of a long one only the beginning is drawn at first. */
export interface GroupSection extends GroupWithMembers {
  isOpen: boolean
  total: number
}

/** As many people as wanted, and no group behind the last of them: what is added later then stands below. */
export function sectionsOf(
  groups: readonly GroupWithMembers[],
  isOpen: (id: number) => boolean,
  wanted: number,
): GroupSection[] {
  const sections: GroupSection[] = []
  for (const group of groups) {
    if (wanted <= 0) break
    const members = isOpen(group.id) ? group.members.slice(0, wanted) : []
    wanted -= members.length
    sections.push({ ...group, isOpen: isOpen(group.id), total: group.members.length, members })
  }
  return sections
}

/** "1990年6月15日"; "" without a year. */
export const birthDateText = ({ birth_year, birth_month, birth_day }: GroupMember): string =>
  birth_year
    ? [`${birth_year}年`, birth_month && `${birth_month}月`, birth_day && `${birth_day}日`]
        .filter(Boolean)
        .join('')
    : ''

/** "1990年6月15日 08:30" */
export function birthMomentText(member: GroupMember): string {
  const date = birthDateText(member)
  const { birth_hour: hour, birth_minute: minute } = member
  return date && hour !== null ? `${date} ${clockText({ hour, minute: minute ?? 0 })}` : date
}
