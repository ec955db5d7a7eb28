import { pages } from '@/host/pages'
import type { ResultFolder } from '@/utils/app/route-table'

/** What kind of chart a page shows, as its picture and its share say it, and what never gets into either. */

/** How a link shows a chart. A page may name one itself by its data field `type`. */
export const shareTypes = [
  'qimen',
  'qimen-chuantong',
  'taigong-qimen',
  'bazi',
  'bazi-assist',
  'jinkue',
  'meihua',
  'tiangang',
  'ziwei',
  'liuyao',
  'liuren',
  'xiaoliuren',
  'tarot',
  'tieban',
  'heluo',
  'gongdu',
  'lingqijing',
  'naming',
  'nameAnalysis',
  'taigong',
  'tuting',
  'yapai',
  'yicuojin',
  'wanianli',
  'chuxing',
  'xunwu',
  'yudong',
  'xuanguan',
  'shenmiao',
  'qiaolian',
  'wuxing',
] as const

export type ShareType = (typeof shareTypes)[number]

type SharedAs = readonly [shareType: ShareType, name: string] | null

/** Folder of a page below "pages/" → its share type and the name people see, or null for a result that isn't shared. */
export const snapshotRouteTypes: Record<ResultFolder, SharedAs> & Record<string, SharedAs | undefined> = {
  'bazi-result': ['bazi', '八字'],
  'qimen-result': ['qimen', '阴盘奇门'],
  'qimen-chuantong-result': ['qimen-chuantong', '传统奇门'],
  'taigong-qimen-result': ['taigong-qimen', '太公奇门'],
  'qimen-shanxiang-result': ['qimen', '山向奇门'],
  'feigong-xiaoqimen-result': ['qimen', '小奇门'],
  'liuren-result': ['liuren', '大六壬'],
  'liuyao-result': ['liuyao', '六爻排盘'],
  'meihua-result': ['meihua', '梅花易数'],
  'jinkue-result': ['jinkue', '金口诀'],
  'ziwei-result': ['ziwei', '紫微斗数'],
  'tieban-result': ['tieban', '铁板神数'],
  'yapai-result': ['yapai', '牙牌灵数'],
  'yicuojin-result': ['yicuojin', '一撮金'],
  'yuzhishu-result': ['shenmiao', '预知术'],
  'lingqijing-result': ['lingqijing', '灵棋经'],
  'geomancy-result': ['jinkue', '西方地占'],
  'tuting-result': ['tuting', '土亭秘诀'],
  'tarot-result': ['tarot', '塔罗牌'],
  'lenormand-result': ['tarot', '雷诺曼'],
  'personality-result': ['nameAnalysis', '性格分析'],
  'quming-result': ['naming', '取名分析'],
  'bazi-match': ['bazi', '双人匹配'],
  'canping-result': ['tieban', '邵子参评数'],
  chuxing: ['chuxing', '出行诀'],
  divination: ['shenmiao', 'vu'],
  haoma: ['nameAnalysis', '号码吉凶'],
  'harmonic-result': ['tieban', '调波盘'],
  'heluo-lisu-result': ['heluo', '河洛理数'],
  'name-analysis': ['nameAnalysis', '姓名分析'],
  qiazhi: ['xiaoliuren', '掐指速占'],
  'sanshi-result': ['qimen', '三式合一'],
  shenshu: ['tieban', '生肖神数'],
  'suzhan-result': ['tieban', '宿占'],
  tiangang: ['tiangang', '天罡占'],
  'tongshefa-result': ['tieban', '统摄法'],
  wuxing: ['wuxing', '戚都翁课'],
  wuyun: ['bazi', '五运六气'],
  xunwu: ['xunwu', '寻物诀'],
  zeri: ['wanianli', '择日'],
  'ziwei-mingshu': ['ziwei', '紫微命书'],
  'dadingshu-result': null,
  'jieyou-result': null,
  'mbti-result': null,
  'sukuyo-result': null,
  'sukuyo-match-result': null,
}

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
  // Folded away: the browser doesn't show it, but a picture would draw it over what follows.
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

/** Undefined for a page that shows no chart. */
export const snapshotTypeOf = (route = pages.top()?.route ?? '') =>
  (Object.hasOwn(snapshotRouteTypes, folderOf(route)) && snapshotRouteTypes[folderOf(route)]) || undefined

/** The name in a picture's title: the page's own word in `data-snapshot-type`, the caller's, or that of the route. */
export function resolveSnapshotTypeName(name = '', root?: Element | null): string {
  const found = root?.getAttribute('data-snapshot-type') || name || snapshotTypeOf()?.[1] || '排盘'
  return /^阴盘奇门(遁甲)?$/.test(found) ? '阴盘遁甲' : found
}
