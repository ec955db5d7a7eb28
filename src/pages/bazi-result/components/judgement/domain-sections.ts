import { lunduanSubSections, type LunduanDomain } from '@contracts/bazi/lunduan-domains'
import type { LunduanItem, LunduanViewModel } from '@contracts/bazi/lunduan'
import { lunduanSourceTags, lunduanTopicGroups } from './topic-words'

/** Sorts the statements of a judgement for reading: by field of life, heading and topic, what matters most first. */

export interface LunduanTopicGroup {
  key: string
  title: string
  items: LunduanItem[]
}

/** Has topics only when there are at least two. */
export interface LunduanSubSection extends LunduanTopicGroup {
  topicGroups: LunduanTopicGroup[]
}

export interface LunduanDomainSection {
  key: LunduanDomain
  label: string
  count: number
  subSections: LunduanSubSection[]
}

export interface LunduanParentGroup {
  key: string
  label: string
  totalCount: number
  children: LunduanDomainSection[]
}

export interface LunduanKeyYearRow {
  type: string
  label: string
  reason: string
  years: LunduanViewModel['bottomKeyYears'][number]['years']
}

const lunduanDomainMeta: Record<LunduanDomain, string> = {
  overview: '总览',
  personality: '性格',
  destiny: '格局',
  career: '事业',
  wealth: '财运',
  resource: '获益方式',
  marriage: '婚恋',
  family: '六亲',
  children: '子女',
  study: '学业',
  health: '健康',
  disaster: '灾祸',
  fortune: '运程',
  environment: '方位环境',
}

const lunduanDomains = Object.keys(lunduanDomainMeta) as LunduanDomain[]

const lunduanDomainGroups: { key: string; label: string; domains: LunduanDomain[] }[] = [
  { key: 'mingge', label: '我的命格', domains: ['overview', 'personality', 'destiny'] },
  { key: 'careerWealth', label: '事业财富', domains: ['career', 'wealth', 'resource', 'study'] },
  { key: 'marriageFamily', label: '婚恋六亲', domains: ['marriage', 'family', 'children'] },
  { key: 'fortuneTrend', label: '运势走向', domains: ['fortune'] },
  { key: 'environment', label: '方位环境', domains: ['environment'] },
  { key: 'healthDisaster', label: '健康灾祸', domains: ['health', 'disaster'] },
]

// ---- Order ----

const verdictRank = { xiong: 30, ji: 24, zhong: 18 }
const sourceRank: Partial<Record<string, number>> = { 结构参数: -12, 二十八宿: -16, 调候用神: -16 }

/** Warnings come first, then what names a time or gives advice. */
export const getItemRank = (item: LunduanItem): number =>
  verdictRank[item.verdict] +
  (item.timing ? 6 : 0) +
  (item.actionAdvice ? 4 : 0) +
  (sourceRank[item.source] ?? 0) +
  (['risk', 'advice'].includes(item.subCategory) ? 2 : 0) +
  (item.domain === 'overview' && item.subCategory === 'trend' ? 2 : 0) +
  Math.min(item.text.length, 80) / 100

const yearOf = ({ timing }: LunduanItem) => Number(/\d{4}/.exec(timing)?.[0] ?? 0)

/** Years are looked up, so they stand in their own order. */
const sortItems = (items: LunduanItem[]) =>
  [...items].sort(
    (a, b) => (a.domain === 'fortune' ? yearOf(a) - yearOf(b) : 0) || getItemRank(b) - getItemRank(a),
  )

// ---- Sections ----

/** From here on a list is worth dividing. */
const leastForTopics = 5
/** So many statements without a topic stand together; more are divided by the kind of rule. */
const mostUnsorted = 20

function topicGroupsOf(place: string, items: LunduanItem[]): LunduanTopicGroup[] {
  const topics = lunduanTopicGroups[place]
  if (!topics || items.length < leastForTopics) return []
  const topicOf = (item: LunduanItem) => topics.find(({ words }) => words.test(item.text))
  const unsorted = items.filter((item) => !topicOf(item))
  const groups = [
    ...topics.map((topic) => ({
      key: topic.key,
      title: topic.title,
      items: items.filter((item) => topicOf(item) === topic),
    })),
    ...(unsorted.length > mostUnsorted
      ? groupsBySource(unsorted)
      : [{ key: '_other', title: '综合研判', items: unsorted }]),
  ].filter((group) => group.items.length)
  return groups.length > 1 ? groups : []
}

function groupsBySource(items: LunduanItem[]): LunduanTopicGroup[] {
  const sourceOf = (item: LunduanItem) => item.source || '通用'
  return [...new Set(items.map(sourceOf))]
    .map((source) => ({
      key: `_s_${source}`,
      title: `其他·${lunduanSourceTags[source] ?? source}`,
      items: items.filter((item) => sourceOf(item) === source),
    }))
    .sort((a, b) => b.items.length - a.items.length)
}

function subSectionsOf(domain: LunduanDomain, items: LunduanItem[]): LunduanSubSection[] {
  const headings: Record<string, string> = lunduanSubSections[domain]
  const sections = Object.entries(headings).map(([key, title]) => {
    const own = sortItems(items.filter((item) => item.subCategory === key))
    return {
      key,
      title: own[0]?.heading || title,
      items: own,
      topicGroups: topicGroupsOf(`${domain}.${key}`, own),
    }
  })
  const others = sortItems(items.filter((item) => !Object.hasOwn(headings, item.subCategory)))
  return [...sections, { key: 'others', title: '补充断语', items: others, topicGroups: [] }].filter(
    (section) => section.items.length,
  )
}

/** Fields of life without a statement are left out. The key years belong to 运程. */
export function scrollSections(
  items: LunduanItem[],
  keyYears: readonly LunduanKeyYearRow[],
): LunduanDomainSection[] {
  return lunduanDomains
    .map((key) => {
      const own = items.filter(({ domain }) => domain === key)
      const count = own.length + (key === 'fortune' ? keyYears.length : 0)
      return { key, label: lunduanDomainMeta[key], count, subSections: subSectionsOf(key, own) }
    })
    .filter(({ count }) => count)
}

export const parentGroups = (sections: readonly LunduanDomainSection[]): LunduanParentGroup[] =>
  lunduanDomainGroups
    .map(({ key, label, domains }) => {
      const children = sections.filter((section) => domains.includes(section.key))
      return { key, label, children, totalCount: children.reduce((sum, { count }) => sum + count, 0) }
    })
    .filter(({ children }) => children.length)

const yearsPerStar = 4

/** The next years on which each spirit star stands. */
export const upcomingKeyYears = (
  stars: LunduanViewModel['bottomKeyYears'],
  currentYear: number,
): LunduanKeyYearRow[] =>
  stars
    .map(({ type, label, years }) => {
      const coming = years.filter(({ year }) => year >= currentYear).slice(0, yearsPerStar)
      return { type, label, reason: coming[0]?.reason || years[0]?.reason || '', years: coming }
    })
    .filter(({ years }) => years.length)
