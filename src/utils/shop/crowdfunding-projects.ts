/** The projects of the crowdfunding pages. They come with the app: no server knows them. Sums are whole yuan. */

export interface ProjectTier {
  id: string
  price: number
  title: string
  description: string
  deliveryDate: string
  /** Null for no limit. */
  limit: number | null
  supported: number
}

export type ProjectStatus = 'ongoing' | 'upcoming' | 'ended'

export interface Project {
  id: string
  title: string
  description: string
  /** Only the project's own page goes on with this. */
  furtherDescription?: string
  images: string[]
  detailText: string
  tiers: ProjectTier[]
  targetAmount: number
  raisedAmount: number
  /** Percent, above 100 when more came in than was asked for. */
  progress: number
  daysLeft: number
  supporters: number
  status: ProjectStatus
}

const toolPicture = '/static/images/product-tool.png'
const cardsPicture = '/static/images/product-cards.png'
const coinsPicture = '/static/images/product-coins.png'
const bookPicture = '/static/images/product-book.png'

export const projectStatusTexts: Record<ProjectStatus, string> = {
  ongoing: '进行中',
  upcoming: '即将开始',
  ended: '已结束',
}

export const crowdfundingProjects: readonly Project[] = [
  {
    id: 'cf1',
    title: '限定版水晶塔罗牌套装',
    description: '采用天然水晶材质，手工雕刻，配套精美收纳盒和释义手册',
    furtherDescription: '。每一张牌都蕴含独特的能量，助您洞察命运的奥秘。',
    images: [cardsPicture],
    detailText: `【产品亮点】
1. 选用天然水晶，每副纹理都不相同
2. 七十八张牌面逐张手工雕刻
3. 边角打磨圆润，洗牌不伤手
4. 木质收纳盒内衬绒布，便于携带
5. 释义手册正位、逆位分开讲解

【套装清单】
- 水晶塔罗牌 ×1
- 木质收纳盒 ×1
- 释义手册 ×1
- 绒面牌布 ×1
- 感谢卡 ×1`,
    tiers: [
      {
        id: 't1',
        price: 68,
        title: '支持礼',
        description: '获得感谢卡一张 + 限定版壁纸',
        deliveryDate: '众筹成功后2个月',
        limit: null,
        supported: 45,
      },
      {
        id: 't2',
        price: 298,
        title: '早鸟价',
        description: '限定版水晶塔罗牌套装 × 1（市场价398元）',
        deliveryDate: '众筹成功后2个月',
        limit: 100,
        supported: 78,
      },
      {
        id: 't3',
        price: 528,
        title: '豪华套装',
        description: '限定版水晶塔罗牌套装 + 塔罗占卜课程（价值888元）',
        deliveryDate: '众筹成功后2个月',
        limit: 50,
        supported: 32,
      },
      {
        id: 't4',
        price: 1288,
        title: '至尊典藏',
        description: '限定版水晶塔罗牌套装（大师亲笔签名版）+ 1对1占卜指导（1小时）',
        deliveryDate: '众筹成功后2个月',
        limit: 10,
        supported: 5,
      },
    ],
    targetAmount: 50000,
    raisedAmount: 38560,
    progress: 77,
    daysLeft: 15,
    supporters: 286,
    status: 'ongoing',
  },
  {
    id: 'cf2',
    title: '古法手工铜钱精装礼盒',
    description: '传统工艺铸造，开光加持，适用于六爻占卜',
    images: [coinsPicture],
    detailText: `【产品介绍】
铜钱以传统翻砂法铸成，三枚大小、轻重一致，起卦时落地声音清亮，正反面一眼可辨。

【套装内容】
- 手工铜钱 ×3
- 摇卦龟壳 ×1
- 绸面礼盒 ×1
- 六爻起卦说明 ×1`,
    tiers: [
      {
        id: 't1',
        price: 128,
        title: '标准版',
        description: '开光铜钱套装 × 1',
        deliveryDate: '众筹成功后1个月',
        limit: null,
        supported: 256,
      },
      {
        id: 't2',
        price: 268,
        title: '典藏版',
        description: '开光铜钱套装 + 纯银版铜钱 × 1',
        deliveryDate: '众筹成功后1个月',
        limit: 50,
        supported: 48,
      },
    ],
    targetAmount: 30000,
    raisedAmount: 42800,
    progress: 143,
    daysLeft: 8,
    supporters: 412,
    status: 'ongoing',
  },
  {
    id: 'cf3',
    title: '紫微斗数全套教程（精装典藏版）',
    description: '涵盖入门到精通的完整体系，含视频课程和纸质教材',
    images: [bookPicture],
    detailText: `【课程体系】
入门：星曜与十二宫（20课时）
进阶：四化与格局（30课时）
精通：大限流年与实例（40课时）

【教材内容】
《紫微斗数星曜讲义》
《紫微斗数四化讲义》
《紫微斗数命例讲义》`,
    tiers: [
      {
        id: 't1',
        price: 299,
        title: '电子版',
        description: '全套视频课程 + 电子版教材',
        deliveryDate: '众筹成功后3个月',
        limit: null,
        supported: 89,
      },
      {
        id: 't2',
        price: 599,
        title: '实体版',
        description: '全套视频课程 + 精装实体教材（3册）',
        deliveryDate: '众筹成功后3个月',
        limit: null,
        supported: 67,
      },
    ],
    targetAmount: 80000,
    raisedAmount: 25600,
    progress: 32,
    daysLeft: 25,
    supporters: 156,
    status: 'ongoing',
  },
  {
    id: 'cf4',
    title: '奇门遁甲智能排盘仪',
    description: '电子屏显示，自动计算时辰，内置万年历',
    images: [toolPicture],
    detailText: '敬请期待...',
    tiers: [],
    targetAmount: 100000,
    raisedAmount: 0,
    progress: 0,
    daysLeft: 30,
    supporters: 0,
    status: 'upcoming',
  },
  {
    id: 'cf5',
    title: '金口诀实战案例精解',
    description: '精选100个真实案例，逐步解析断卦思路',
    images: [bookPicture],
    detailText: '本项目已圆满结束，感谢所有支持者！',
    tiers: [],
    targetAmount: 40000,
    raisedAmount: 45000,
    progress: 113,
    daysLeft: 0,
    supporters: 358,
    status: 'ended',
  },
]
