import type { ToolVisibility } from '@contracts/account/visibility'

export interface Tool {
  id: ToolId
  title: string
}

/** Every method, in the order of the grid. Each has a drawing in scripts/art/tool-icons.ts. */
const titles = {
  notes: '灵感备忘',
  bazi: '四柱八字',
  ziwei: '紫微斗数',
  qimen: '阴盘奇门',
  'qimen-chuantong': '传统奇门',
  liuyao: '六爻排盘',
  meihua: '梅花易数',
  liuren: '大六壬',
  jinkue: '金口诀',
  tieban: '铁板神数',
  dadingshu: '大定数',
  astrology: '星盘',
  mbti: 'MBTI人格',
  qizheng: '七政四余',
  sukuyo: '宿曜',
  yuzhishu: '预知术',
  tuting: '土亭秘诀',
  yicuojin: '一撮金',
  qiaolian: '诸葛神推',
  xuanguan: '玄关秘锁',
  yudong: '玉洞金书',
  chuxing: '出行诀',
  shenshu: '生肖神数',
  haoma: '号码吉凶',
  quming: '取名',
  zeri: '择日',
  wuxing: '戚都翁课',
  tarot: '塔罗牌',
  yapai: '牙牌灵棋',
  qiazhi: '掐指速占',
  books: '秘籍宝库',
  wanianli: '万年历',
  wuyun: '五运六气',
}

export type ToolId = keyof typeof titles

const ids = Object.keys(titles) as ToolId[]

export const allFeatures: readonly Tool[] = ids.map((id) => ({ id, title: titles[id] }))

/** Most tools have a page of their own name. The last five have no tile. */
export const featureRouteMap: Readonly<Record<string, string>> = {
  ...Object.fromEntries(ids.map((id) => [id, `/pages/${id}/${id}`])),
  qiaolian: '/pages/divination/divination?type=qiaolian',
  xuanguan: '/pages/divination/divination?type=xuanguan',
  yudong: '/pages/divination/divination?type=yudong',
  wuxing: '/pages/wuxing-method/wuxing-method',
  tiangang: '/pages/qiazhi/qiazhi?tab=tiangang',
  xunwu: '/pages/qiazhi/qiazhi?tab=xunwu',
  lingqijing: '/pages/lingqijing/lingqijing',
  shenmiao: '/pages/yicuojin/yicuojin?tab=shenmiao',
  personality: '/pages/personality/personality',
}

/** What the maker hasn't switched off. The star chart must be switched on. */
export const filterVisibleTools = (tools: readonly Tool[], switches: ToolVisibility): Tool[] =>
  tools.filter(({ id }) => (id === 'astrology' ? switches[id] === true : switches[id] !== false))

const newToolDates: Partial<Record<ToolId, string>> = {
  astrology: '2026-10-23',
  mbti: '2026-10-30',
  sukuyo: '2026-11-06',
  yuzhishu: '2026-11-17',
}

const newForMs = 14 * 86_400_000

/** For two weeks from the midnight of its day in Beijing. */
export function isNewTool(id: ToolId, now = Date.now()): boolean {
  const start = Date.parse(`${newToolDates[id]}T00:00+08:00`)
  return start <= now && now < start + newForMs
}
