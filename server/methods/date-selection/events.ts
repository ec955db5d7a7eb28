import type { ZeriMeta } from '../../../contracts/zeri.ts'

/** What days are chosen for. Each word is one of the almanac's own, so that it is found in a day's 宜 and 忌. */
const categories: [name: string, icon: string, items: Record<string, string>][] = [
  [
    '婚嫁',
    '囍',
    {
      嫁娶: '举行婚礼、迎亲',
      订盟: '订婚、定下婚约',
      纳采: '提亲、送聘礼',
      安床: '安放新床、布置卧房',
      合帐: '挂婚房帐幔',
      裁衣: '做新衣、订礼服',
    },
  ],
  [
    '居家',
    '宅',
    {
      入宅: '迁入新居、办乔迁',
      移徙: '搬家、迁居',
      安香: '安放神位、祖先牌位',
      安门: '装大门、换门',
      作灶: '砌灶、装厨房',
      扫舍: '大扫除',
    },
  ],
  [
    '经营',
    '商',
    {
      开市: '开业、开工',
      立券: '签合同、立字据',
      交易: '买卖成交',
      纳财: '收账、进货、置业付款',
      挂匾: '挂招牌、揭牌',
      置产: '买房、购置产业',
    },
  ],
  [
    '营造',
    '工',
    {
      修造: '装修、翻修房屋',
      动土: '破土开工，指阳宅',
      起基: '打地基',
      上梁: '架屋梁、封顶',
      盖屋: '盖屋顶',
      拆卸: '拆旧、拆墙',
    },
  ],
  [
    '人事',
    '行',
    {
      出行: '远行、旅行',
      会亲友: '宴请、探访亲友',
      赴任: '就职、上任',
      入学: '拜师、报名入学',
      求医: '看病、动手术。急病不等日子，手术日期听医生的',
      理发: '剪发、婴儿剃胎发',
    },
  ],
  [
    '祭祀',
    '祀',
    {
      祭祀: '祭祖、拜神',
      祈福: '许愿、求平安',
      求嗣: '求子',
      开光: '为神像、器物开光',
      斋醮: '设坛做法事',
    },
  ],
  [
    '安葬',
    '墓',
    {
      安葬: '下葬、落土',
      破土: '开挖墓穴，指阴宅',
      入殓: '遗体入棺',
      启钻: '拾骨迁葬',
      修坟: '修整坟墓',
      立碑: '竖立墓碑',
    },
  ],
]

export const marriageEvents = ['嫁娶', '订盟', '纳采']

const notes = Object.assign({}, ...categories.map(([, , items]) => items)) as Record<string, string>

export const isEvent = (name: unknown): name is string =>
  typeof name === 'string' && Object.hasOwn(notes, name)

export const zeriMeta = (): ZeriMeta => ({
  categories: categories.map(([name, icon, items]) => ({ name, icon, items: Object.keys(items) })),
  marriageEvents,
  notes,
})
