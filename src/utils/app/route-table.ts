/** The app's pages: their titles, who may open them and how each is presented. A page that isn't listed here doesn't open. */

export const appName = 'Quelvan排盘'

export interface BarColors {
  front: string
  background: string
}

export interface RouteFlags {
  /** Place in the tab bar. The back key on a tab page leaves the app. */
  tab?: number
  /** The page draws its own header in place of the title bar. */
  ownBar?: boolean
  pullDown?: boolean
  /** The page itself doesn't scroll. */
  fixed?: boolean
  /** The keyboard neither moves nor resizes the page; the page reacts to its height. */
  keyboard?: 'adjustNothing'
  /** The page's own colours for its bar. Themes colour all bars, and theirs win. */
  bar?: BarColors
  background?: string
  /** The title, where the address decides it. */
  titleFor?(query: { m?: string }): string
}

export interface RouteEntry extends RouteFlags {
  /** Without a leading slash, as pages compare it; navigation urls put one in front. */
  path: string
  title: string
  /** What guests would need a login for. */
  login?: 'charts' | 'account'
}

const whiteBar: BarColors = { front: '#000000', background: '#FFFFFF' }
const blackBar: BarColors = { front: '#ffffff', background: '#000000' }
const nightBar: BarColors = { front: '#ffffff', background: '#1a1a2e' }

type Rows = readonly (readonly [path: `pages/${string}`, title: string, flags?: RouteFlags])[]

/** Open to everybody. */
const guestRows = [
  ['pages/index/index', 'Quelvan排盘', { tab: 0, ownBar: true }],
  ['pages/fortune/fortune', '今日运势'],
  ['pages/announcements/announcements', '公告栏'],
  ['pages/qizheng/qizheng', '七政四余'],
  ['pages/courses/courses', '易学课程', { pullDown: true }],
  ['pages/books/books', '秘籍宝库', { pullDown: true }],
  ['pages/jieyou/jieyou', '解忧', { tab: 2, ownBar: true }],
  ['pages/vip-report/vip-report', '专享报告'],
  ['pages/profile/profile', '', { tab: 3, ownBar: true }],
  ['pages/shop/shop', 'Quelvan文创', { tab: 1, ownBar: true, pullDown: true }],
  ['pages/tiangang/tiangang', '天罡占'],
  ['pages/xunwu/xunwu', '寻物诀'],
  ['pages/tieban-calibration/tieban-calibration', '出生时间校准'],
  ['pages/course-detail/course-detail', '课程详情'],
  ['pages/course-session/session-detail', '课程报名'],
  ['pages/invite/invite', '邀请好友'],
  ['pages/course-player/course-player', '课程播放', { bar: blackBar, background: '#000000' }],
  ['pages/post-detail/post-detail', '帖子详情'],
  ['pages/cart/cart', appName],
  ['pages/theme/theme', '界面主题'],
  ['pages/teacher-apply/teacher-apply', '讲师入驻'],
  ['pages/lecturer/lecturer-detail', '易师介绍'],
  ['pages/lecturer/lecturer-center', '讲师工作台'],
  ['pages/ui-preview/ui-preview', 'UI预览', { ownBar: true }],
  ['pages/book-detail/book-detail', '秘籍详情'],
  ['pages/publish-book/publish-book', '发布秘籍'],
  ['pages/user-posts/user-posts', '用户案例'],
  ['pages/hot-rank/hot-rank', '热度榜'],
  ['pages/wanianli/wanianli', '万年历'],
  ['pages/ziwei-hepan/ziwei-hepan', '紫微合盘'],
  ['pages/tarot-library/tarot-library', '塔罗牌库'],
  ['pages/tarot-draw/tarot-draw', '选择塔罗牌'],
  ['pages/crowdfunding/crowdfunding', '众筹'],
  ['pages/crowdfunding-detail/crowdfunding-detail', '众筹详情'],
  ['pages/crowdfunding-order/crowdfunding-order', '确认支持'],
  ['pages/crowdfunding-records/crowdfunding-records', '我的众筹'],
  ['pages/merchant-apply/merchant-apply', '商家入驻'],
  ['pages/merchant-crowdfunding/merchant-crowdfunding', '众筹管理'],
  ['pages/privacy/privacy', '隐私保护指引'],
  ['pages/feedback/feedback', '意见反馈'],
  ['pages/notes/notes', '灵感备忘'],
  ['pages/notes/note-edit', '备忘', { keyboard: 'adjustNothing', fixed: true }],
  ['pages/notes/note-ai', 'AI 拓展', { keyboard: 'adjustNothing', fixed: true }],
  ['pages/notes/note-trash', '最近删除'],
  ['pages/suzhan/suzhan', '宿占'],
  ['pages/heluo-lisu/heluo-lisu', '河洛理数'],
  ['pages/harmonic/harmonic', '调波盘'],
  ['pages/tongshefa/tongshefa', '统摄法'],
  ['pages/canping/canping', '邵子参评数'],
  ['pages/huangji/huangji', '皇极经世', { bar: whiteBar }],
  ['pages/ai-records/ai-records', 'AI解析记录'],
  ['pages/ai-records/ai-record-detail', 'AI解析详情'],
  ['pages/version-log/version-log', '版本更新'],
  ['pages/privacy-policy/privacy-policy', '隐私政策'],
  ['pages/user-agreement/user-agreement', '用户服务协议'],
  ['pages/share-view/share-view', '排盘结果', { bar: nightBar }],
  ['pages/ziwei-mingshu/ziwei-mingshu', '紫微命书', { bar: nightBar }],
] as const satisfies Rows

/** Charts, the forms that lead to them, and what people keep of them: for those who are logged in. */
const memberRows = [
  ['pages/astrology/astrology', '星盘'],
  ['pages/jieyou-result/jieyou-result', '解忧结果'],
  ['pages/jieyou-pans/jieyou-pans', '六盘排盘'],
  ['pages/qiazhi/qiazhi', '掐指速占'],
  ['pages/wuyun/wuyun', '五运六气'],
  ['pages/divination/divination', '快占'],
  ['pages/chuxing/chuxing', '出行诀'],
  ['pages/qimen/qimen', '阴盘奇门'],
  ['pages/shenshu/shenshu', '生肖神数', { bar: whiteBar }],
  ['pages/shenshu/shenshu-result', '生肖神数 · 解卦', { bar: whiteBar }],
  ['pages/haoma/haoma', '号码吉凶', { bar: whiteBar }],
  ['pages/qimen-result/qimen-result', '阴盘遁甲'],
  ['pages/qimen-shanxiang-result/qimen-shanxiang-result', '山向奇门盘'],
  ['pages/taigong-qimen-result/taigong-qimen-result', '太公奇门排盘结果'],
  ['pages/qimen-ai/qimen-ai', 'AI智能解盘', { fixed: true }],
  ['pages/bazi/bazi', '八字排盘'],
  ['pages/quming/quming', '取名'],
  ['pages/quming-result/quming-result', '取名结果'],
  ['pages/name-analysis/name-analysis', '姓名分析'],
  ['pages/bazi-result/bazi-result', '八字排盘'],
  ['pages/bazi-match/bazi-match', '双人匹配'],
  ['pages/bazi-match/bazi-match-result', '匹配结果'],
  ['pages/tieban/tieban', '铁板神数'],
  ['pages/tieban-result/tieban-result', '铁板神数排盘'],
  ['pages/dadingshu/dadingshu', '大定数'],
  ['pages/dadingshu-result/dadingshu-result', '大定数排盘'],
  ['pages/tuting/tuting', '土亭秘诀'],
  ['pages/tuting-result/tuting-result', '土亭秘诀 · 占断结果'],
  ['pages/lingqijing/lingqijing', '灵棋经'],
  ['pages/lingqijing-result/lingqijing-result', '灵棋经结果'],
  ['pages/yuzhishu/yuzhishu', '预知术'],
  ['pages/yuzhishu-result/yuzhishu-result', '预知术 · 卦辞'],
  ['pages/wuxing-method/wuxing-method', '戚都翁课'],
  ['pages/wuxing/wuxing', '戚都翁课排盘'],
  ['pages/meihua/meihua', '梅花易数'],
  ['pages/meihua-result/meihua-result', '梅花易数'],
  ['pages/yicuojin/yicuojin', '一撮金'],
  ['pages/yicuojin-result/yicuojin-result', '一撮金结果'],
  ['pages/jinkue/jinkue', '金口诀'],
  ['pages/jinkue-result/jinkue-result', '金口诀'],
  ['pages/jinkue-assist/jinkue-assist', '辅助论断'],
  ['pages/case-save/case-save', '保存案例'],
  ['pages/case-detail/case-detail', '案例详情'],
  ['pages/history/history', '易占记录'],
  ['pages/zeri/zeri', '择日'],
  ['pages/liuyao/liuyao', '六爻排盘'],
  ['pages/liuyao-result/liuyao-result', '六爻排盘结果'],
  ['pages/ziwei/ziwei', '紫微斗数'],
  ['pages/ziwei-result/ziwei-result', '紫微斗数命盘'],
  ['pages/qimen-chuantong/qimen-chuantong', '传统奇门'],
  ['pages/qimen-chuantong-result/qimen-chuantong-result', '传统奇门'],
  ['pages/feigong-xiaoqimen-result/feigong-xiaoqimen-result', '小奇门'],
  ['pages/liuren/liuren', '大六壬起课'],
  [
    'pages/liuren-result/liuren-result',
    '阴盘六壬排盘',
    { titleFor: ({ m }) => (m === 'y' ? '阴盘六壬排盘' : '大六壬排盘') },
  ],
  ['pages/ai-chat/ai-chat', 'AI智能解析', { fixed: true }],
  ['pages/tarot/tarot', '塔罗牌 / 雷诺曼'],
  ['pages/lenormand-draw/lenormand-draw', '选择雷诺曼牌'],
  ['pages/lenormand-result/lenormand-result', '雷诺曼结果'],
  ['pages/tarot-result/tarot-result', '易占结果'],
  ['pages/yapai/yapai', '牙牌灵棋'],
  ['pages/yapai-result/yapai-result', '牙牌灵数结果'],
  ['pages/group/group-list', '群组管理'],
  ['pages/group/group-edit', '编辑群组'],
  ['pages/group/member-edit', '编辑成员'],
  ['pages/geomancy/geomancy', '西方地占'],
  ['pages/geomancy-result/geomancy-result', '地占结果'],
  ['pages/personality/personality', '性格测试'],
  ['pages/personality-result/personality-result', '测试结果'],
  ['pages/sukuyo/sukuyo', '宿曜占星'],
  ['pages/sukuyo-result/sukuyo-result', '宿曜占星'],
  ['pages/sukuyo-match/sukuyo-match', '宿曜合盘'],
  ['pages/sukuyo-match-result/sukuyo-match-result', '宿曜合盘'],
  ['pages/mbti/mbti', 'MBTI 16型人格'],
  ['pages/mbti-test/mbti-test', 'MBTI 测试'],
  ['pages/mbti-result/mbti-result', '人格解读'],
  ['pages/mbti-match/mbti-match', '人格配对'],
  ['pages/sanshi/sanshi', '三式合一'],
  ['pages/sanshi-result/sanshi-result', '三式合一 · 结果'],
  ['pages/suzhan-result/suzhan-result', '宿占结果'],
  ['pages/heluo-lisu-result/heluo-lisu-result', '河洛理数结果'],
  ['pages/harmonic-result/harmonic-result', '调波盘结果'],
  ['pages/tongshefa-result/tongshefa-result', '统摄法结果'],
  ['pages/canping-result/canping-result', '邵子参评数结果'],
  ['pages/qimen-shanxiang/qimen-shanxiang', '山向奇门'],
  ['pages/taigong-qimen/taigong-qimen', '太公奇门', { bar: whiteBar }],
  ['pages/feigong-xiaoqimen/feigong-xiaoqimen', '小奇门', { bar: whiteBar }],
] as const satisfies Rows

/** Money, messages and work of an account. */
const accountRows = [
  ['pages/coupon-tickets/coupon-tickets', '我的抵用券'],
  ['pages/publish/publish', '发布帖子'],
  ['pages/order/order', appName],
  ['pages/admin-course/admin-course', '课程管理'],
  ['pages/favorites/favorites', '我的收藏'],
  ['pages/purchased/purchased', '已购内容'],
  ['pages/my-posts/my-posts', '我的投稿'],
  ['pages/wallet/wallet', '我的余额'],
  ['pages/creator-center/creator-center', '创作者中心'],
  ['pages/partner-apply/partner-apply', '合伙人申请'],
  ['pages/merchant-center/merchant-center', '商家中心'],
  ['pages/merchant-orders/merchant-orders', '订单管理'],
  ['pages/merchant-stats/merchant-stats', '数据统计'],
  ['pages/merchant-products/merchant-products', '商品管理'],
  ['pages/account-delete/account-delete', '注销账号'],
  ['pages/support/chat', '在线客服', { fixed: true }],
  ['pages/support/inbox', '客服工作台'],
  ['pages/personal-settings/personal-settings', '个人设置', { bar: whiteBar }],
] as const satisfies Rows

type FolderOf<Path> = Path extends `pages/${infer Folder}/${string}` ? Folder : never

/** The folders below "pages/" that are named after the chart they show, such as "bazi-result". */
export type ResultFolder = Extract<FolderOf<(typeof memberRows)[number][0]>, `${string}-result`>

const entriesOf = (rows: Rows, login?: RouteEntry['login']) =>
  rows.map(([path, title, flags]): RouteEntry => ({ path, title, login, ...flags }))

export const routeTable: readonly RouteEntry[] = [
  ...entriesOf(guestRows),
  ...entriesOf(memberRows, 'charts'),
  ...entriesOf(accountRows, 'account'),
]

const byPath = new Map(routeTable.map((entry) => [entry.path, entry]))

/** The entry of a route or url, with or without its leading slash and query. */
export function routeEntry(url: string): RouteEntry | undefined {
  return byPath.get(url.replace(/^\//, '').replace(/[?#].*$/s, ''))
}

export interface Tab {
  label: string
  path: string
}

export const tabs: readonly [home: Tab, ...others: Tab[]] = [
  { label: '排盘', path: 'pages/index/index' },
  { label: '文创', path: 'pages/shop/shop' },
  { label: '解忧', path: 'pages/jieyou/jieyou' },
  { label: '我的', path: 'pages/profile/profile' },
]
