import { pages } from '@/host/pages'
import type { ResultFolder } from '@/utils/app/route-table'

/** What kind of chart a page shows, as its picture and its share say it, and what never gets into either. */

/** Folder of a page below "pages/" → the name that people see, or null for a result that isn't shared. */
const sharedNames: Record<ResultFolder, string | null> & Record<string, string | null | undefined> = {
  'bazi-result': '八字',
  'qimen-result': '阴盘奇门',
  'qimen-chuantong-result': '传统奇门',
  'taigong-qimen-result': '太公奇门',
  'qimen-shanxiang-result': '山向奇门',
  'feigong-xiaoqimen-result': '小奇门',
  'liuren-result': '大六壬',
  'liuyao-result': '六爻排盘',
  'meihua-result': '梅花易数',
  'jinkue-result': '金口诀',
  'ziwei-result': '紫微斗数',
  'tieban-result': '铁板神数',
  'yapai-result': '牙牌灵数',
  'yicuojin-result': '一撮金',
  'yuzhishu-result': '预知术',
  'lingqijing-result': '灵棋经',
  'geomancy-result': '西方地占',
  'tuting-result': '土亭秘诀',
  'tarot-result': '塔罗牌',
  'lenormand-result': '雷诺曼',
  'personality-result': '性格分析',
  'quming-result': '取名分析',
  'bazi-match': '双人匹配',
  'canping-result': '邵子参评数',
  chuxing: '出行诀',
  divination: '快占',
  haoma: '号码吉凶',
  'harmonic-result': '调波盘',
  'heluo-lisu-result': '河洛理数',
  'name-analysis': '姓名分析',
  qiazhi: '掐指速占',
  'sanshi-result': '三式合一',
  shenshu: '生肖神数',
  'suzhan-result': '宿占',
  tiangang: '天罡占',
  'tongshefa-result': '统摄法',
  wuxing: '戚都翁课',
  wuyun: '五运六气',
  xunwu: '寻物诀',
  zeri: '择日',
  'ziwei-mingshu': '紫微命书',
  'dadingshu-result': null,
  'jieyou-result': null,
  'mbti-result': null,
  'sukuyo-result': null,
  'sukuyo-match-result': null,
}

/** A link draws these as it draws another method. */
const drawnAs: Record<string, string> = { 'bazi-match': 'bazi', 'sanshi-result': 'qimen', wuyun: 'bazi' }

/** What a page gives its action rows, floating buttons, sheets and forms, so that no picture shows them. */
export const snapshotExcludedSelectors = [
  '.function-btns',
  '.function-btns-bottom',
  '.grid-btns',
  '.func-btn',
  '.bottom-btns',
  '.bottom-actions',
  '.result-actions',
  '.page-actions',
  '.share-fab',
  '.share-sheet',
  '.save-case-form',
  '.snapshot-modal',
  '.snapshot-renderer',
  // Nobody can tap on a picture.
  '.app-button',
  '.segmented-tabs',
  '.section-title-more',
  '.row-arrow',
  // Something that still loads.
  '[role=status]',
  // Folded away: the browser doesn't show it, but a picture would draw it over what follows. Most titles alone would
  // promise something that nobody can open.
  'details:not([open]):not(.telling-fold)',
  'details:not([open]) > :not(summary)',
  // What is the user's alone, though his page shows it: notes, other casts.
  '[data-private]',
].join(',')

/** Whatever lies above a page, and the lists of earlier casts, even if their page forgot to mark them as private. */
const excludedClass = /-(modal|mask|fab)$|^history(-|$)/

export const isSnapshotExcluded = (element: Element): boolean =>
  element.matches(snapshotExcludedSelectors) ||
  [...element.classList].some((name) => excludedClass.test(name))

/** The folder of a route such as "pages/bazi-result/bazi-result". */
const folderOf = (route: string) => /(?:^|\/)pages\/([^/?#]+)/.exec(route)?.[1] ?? ''

/** How a link draws the chart of a page, and its name. Undefined for a page that shows none. */
export function snapshotTypeOf(route = pages.top()?.route ?? ''): [type: string, name: string] | undefined {
  const folder = folderOf(route)
  const name = Object.hasOwn(sharedNames, folder) && sharedNames[folder]
  return name ? [drawnAs[folder] ?? folder.replace(/-result$/, ''), name] : undefined
}

/** The name in a picture's title: the page's own word in `data-snapshot-type`, the caller's, or that of the route. */
export function resolveSnapshotTypeName(name = '', root?: Element | null): string {
  const found = root?.getAttribute('data-snapshot-type') || name || snapshotTypeOf()?.[1] || '排盘'
  return /^阴盘奇门(遁甲)?$/.test(found) ? '阴盘遁甲' : found
}
