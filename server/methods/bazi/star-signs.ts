import { say, type Line } from '../../classics/listener.ts'

/** The twelve western signs from the spring equinox on. */

export interface StarSign {
  name: string
  symbol: string
  /** How somebody goes about things. */
  style: string
  strengths: string[]
  cautions: string[]
  love: string
  work: string
  money: string
  health: string
  /** What the sign is about, in a paragraph. */
  core: string
  /** What it may grow into. */
  growth: string
}

export const starSigns: StarSign[] = [
  {
    name: '白羊座',
    symbol: '♈',
    style: '直接主动，先做了再说',
    strengths: ['果敢', '坦率', '有冲劲'],
    cautions: ['急躁', '三分钟热度'],
    love: '喜欢就会说出来，热得快；对方慢半拍时会急。',
    work: '适合开头和比拼，收尾找个细心的人搭档。',
    money: '赚得快，花得也快，到手先存一份最管用。',
    health: '性子急，容易磕碰，运动前热热身。',
    core: '想到就去做，站着等最难受。别人还在商量，你已经走出去了；走错了，掉头也快。脾气来得快，去得也快，不记仇。',
    growth: '开头的劲头足，难在做完。手上的事一次留一件，做完了再开下一件，别人会更放心把大事交给你。',
  },
  {
    name: '金牛座',
    symbol: '♉',
    style: '沉稳耐心，看重实在的感受',
    strengths: ['可靠', '有耐性', '懂生活'],
    cautions: ['固执', '怕改变'],
    love: '慢热，认定了就长久，最怕对方反复无常。',
    work: '适合要积累的活，越做越值钱。',
    money: '守得住财，买东西看重耐用。',
    health: '爱吃爱坐，饭后多走走，肩颈常活动。',
    core: '你信得过拿在手里的东西：手艺、房子、处了多年的人。做事不快，可是不回头，几年下来别人追不上。',
    growth: '认准的事不肯改，有时是舍不得，不是真的好。有人提出新做法，可以先试一次再说不。',
  },
  {
    name: '双子座',
    symbol: '♊',
    style: '灵活好奇，边聊边想',
    strengths: ['机敏', '善沟通', '学得快'],
    cautions: ['分心', '说得多做得少'],
    love: '先要聊得来，日子有趣才待得住。',
    work: '适合教学、销售、写作和打听消息的活，几件事一起做也不乱。',
    money: '进账多而零散，每月对一次账就留得住。',
    health: '用脑多，睡前早些放下手机。',
    core: '什么都想知道，学得快，说得也清楚。一件事你能看到两面，所以常被人说善变，其实是还没想完。',
    growth: '会的多，精的少，是你吃亏的地方。挑一样做满一年，最枯燥的那几个月过去，就成了你的看家本事。',
  },
  {
    name: '巨蟹座',
    symbol: '♋',
    style: '细腻恋家，先照顾感受',
    strengths: ['体贴', '记性好', '护短'],
    cautions: ['情绪化', '放不下过去'],
    love: '想有个家，付出多，也盼对方不用说就懂。',
    work: '适合照顾人、带团队和跟吃住有关的行业。',
    money: '为家里存钱最有劲，容易心软借出去。',
    health: '心里一有事就影响胃口，找人说说会好得多。',
    core: '谁对你好、哪天下过雨，你都记得。外面看着硬，里面很软；护起自己人来，比谁都勇敢。',
    growth: '你照顾了所有人，累了却不说。想要什么就讲出来，身边的人多半愿意做，只是猜不到。',
  },
  {
    name: '狮子座',
    symbol: '♌',
    style: '热情大方，愿意站到前面',
    strengths: ['自信', '慷慨', '有感染力'],
    cautions: ['好面子', '听不进批评'],
    love: '爱得大方，肯给惊喜，也要听到夸奖。',
    work: '适合带队、登台和出主意，有人看就有干劲。',
    money: '出手大方，体面钱定个数最好。',
    health: '爱撑着，累了也不说，按时歇一歇。',
    core: '你愿意站到前面，也担得起事。跟着你的人，你不会让他们吃亏。真心的夸奖听得出来，敷衍的也听得出来。',
    growth: '好面子的时候，劝告听不进去。当场不必认，过两天想一想，里面常有一句用得上。',
  },
  {
    name: '处女座',
    symbol: '♍',
    style: '细致务实，想把事情做好',
    strengths: ['认真', '有条理', '乐于助人'],
    cautions: ['挑剔', '想得太多'],
    love: '不太会说好听的，都做在细处；熟了才放松。',
    work: '适合核对、编辑、医护和一切要准的活。',
    money: '算得细，大钱小钱都有数。',
    health: '想得多，肠胃跟着紧张，吃饭时不谈事。',
    core: '别人没看见的错，你一眼就看见。关心也藏在小事里：药提前备好，桌子收拾干净。挑剔别人之前，你先挑剔过自己。',
    growth: '做到八分就可以交出去，剩下的两分多半只有你在意。肯让人搭把手，事情快，人也轻松。',
  },
  {
    name: '天秤座',
    symbol: '♎',
    style: '温和周到，凡事讲平衡',
    strengths: ['公正', '有品位', '会协调'],
    cautions: ['犹豫', '怕冲突'],
    love: '看重平等和气氛，不满常藏着不说。',
    work: '适合设计、法律、公关和谈判，两个人做比一个人好。',
    money: '为好看的东西花钱不心疼，大件过几天再买。',
    health: '聚会多，甜的少吃一口，多喝水。',
    core: '两边的道理你都听得懂，所以大家吵起来爱找你。说话不伤人，东西要好看，日子要有分寸。',
    growth: '难在自己拿主意。小事上先说“我想吃这个”，说惯了，大事上也开得了口。',
  },
  {
    name: '天蝎座',
    symbol: '♏',
    style: '专注深入，不说破而看得透',
    strengths: ['意志强', '洞察力', '忠诚'],
    cautions: ['多疑', '记仇'],
    love: '不轻易动心，动了就是全部。',
    work: '适合研究、金融、心理和攻坚的活。',
    money: '管得住大钱，合用的钱摊开说清就没有事。',
    health: '心事压得深，出出汗、写写字都好。',
    core: '你话不多，看得透，别人的心思瞒不过你。摔过的跟头没有把你打倒，每回都换了个样子站起来。',
    growth: '猜来猜去最伤神，问一句往往就清楚了。旧账放在心里，重的是你自己。',
  },
  {
    name: '射手座',
    symbol: '♐',
    style: '乐观开阔，向往远方',
    strengths: ['豁达', '幽默', '有见识'],
    cautions: ['粗心', '承诺过多'],
    love: '要能一起走、一起笑的人，管得紧就想跑。',
    work: '适合教育、旅行、出版和跨地区的事。',
    money: '总觉得钱会来，急用的一份要先备好。',
    health: '玩起来不知道累，运动量慢慢加。',
    core: '心在远处：一座城市、一门学问，或一趟没去过的路。说话直，没有坏心，大家跟你在一起会高兴。',
    growth: '答应得太快，是别人对你最大的意见。翻一下日程再点头，说到的都做到，信你的人会越来越多。',
  },
  {
    name: '摩羯座',
    symbol: '♑',
    style: '踏实自律，一步一步往上走',
    strengths: ['负责', '有规划', '能忍耐'],
    cautions: ['严肃', '只顾做事'],
    love: '不轻易开口，认定了就打算长久。',
    work: '适合管理、工程和做好几年的项目，越往后越有分量。',
    money: '存得住钱，也该留一份给自己花。',
    health: '久坐多，膝盖和腰要常活动。',
    core: '早早学会了靠自己，所以比同龄人稳。好听的话不多，家里有事，第一个到的是你。',
    growth: '你把歇着当成偷懒。把休息也写进日程，担子分一些给别人，走得更远。',
  },
  {
    name: '水瓶座',
    symbol: '♒',
    style: '独立理性，喜欢不一样的做法',
    strengths: ['有创见', '平等待人', '冷静'],
    cautions: ['疏离', '为不同而不同'],
    love: '先做朋友再谈感情，要有自己待着的时候。',
    work: '适合科技、公益和没有人做过的事。',
    money: '钱花在兴趣上，每月自动存一笔最省心。',
    health: '作息容易颠倒，固定一个睡觉的钟点。',
    core: '别人都说“向来这样”，你会问为什么。你关心大家，也要一个人待着；真朋友知道什么时候不来打扰。',
    growth: '道理说得清楚，家里人却觉得你冷。多说一句“我在乎”，比讲十句道理管用。',
  },
  {
    name: '双鱼座',
    symbol: '♓',
    style: '柔软感性，容易体会别人',
    strengths: ['善良', '有想象力', '包容'],
    cautions: ['逃避', '界限不清'],
    love: '浪漫，肯付出，容易把人想得太好。',
    work: '适合艺术、影像和照顾人的事，安静的地方才有灵感。',
    money: '对数字不上心，交给固定的规矩或可靠的人。',
    health: '睡眠最要紧，累了先补觉。',
    core: '别人没说出口的难过，你先感觉到了。想象力好，心也软，谁来求都难说不。',
    growth: '帮人之前想一想，这是他的事还是你的事。心里的好主意写上日子，每天做一点，就不只是想想。',
  },
]

/** What the moon's sign says of somebody's heart. */
export const moonMoods = [
  '心里有话，当场就要说出来',
  '吃好睡好，心才安',
  '心思转得快，闷不住',
  '恋家，心软，旧事记得牢',
  '心里要强，也要人夸',
  '事情没做完，心里放不下',
  '怕吵架，大家和气你就高兴',
  '心事深，认定了不放手',
  '心宽，关不住',
  '难过也不说，自己扛过去',
  '心里清醒，不喜欢被人管着',
  '容易替别人难过',
]

export interface SignElement {
  name: '火' | '土' | '风' | '水'
  traits: string[]
}

/** In the order in which they return among the signs. */
export const signElements: SignElement[] = [
  { name: '火', traits: ['热情主动', '想到就做', '要有人鼓劲'] },
  { name: '土', traits: ['务实稳当', '信得过经验', '要看到结果才安心'] },
  { name: '风', traits: ['会说话', '爱和人商量', '闷不住'] },
  { name: '水', traits: ['重感情', '先看感觉', '要有人可以依靠'] },
]

export const signModes = ['本位', '固定', '变动']

/** Which planet rules a sign; the later one since its discovery. */
export const signRulers: [planet: string, later?: string][] = [
  ['火星'],
  ['金星'],
  ['水星'],
  ['月亮'],
  ['太阳'],
  ['水星'],
  ['金星'],
  ['火星', '冥王星'],
  ['木星'],
  ['土星'],
  ['土星', '天王星'],
  ['木星', '海王星'],
]

/** The planet that is exalted in a sign (擢升), where there is one. */
export const exaltedPlanets = ['太阳', '月亮', '', '木星', '', '水星', '土星', '', '', '火星', '', '金星']

export const bodyParts =
  '头部 喉颈 肺与手臂 胃与胸 心与背 肠道 腰与肾 生殖系统 髋与大腿 膝与骨骼 小腿与循环 足部'.split(' ')

/** The classical belongings of the seven planets: weekday, metal, colour. */
export const planetBelongings: Record<string, [day: string, metal: string, color: string]> = {
  太阳: ['星期日', '金', '金色'],
  月亮: ['星期一', '银', '银白'],
  火星: ['星期二', '铁', '红色'],
  水星: ['星期三', '水银', '浅灰'],
  木星: ['星期四', '锡', '紫蓝'],
  金星: ['星期五', '铜', '绿色'],
  土星: ['星期六', '铅', '墨黑'],
}

/** What the twelve houses stand for; the first is that of the person. */
const houseFields: Line[] = [
  { text: '自己的状态与形象', late: '自己的状态与心情' },
  { text: '收入与价值感', youth: '零花钱与自信', late: '家用与积蓄' },
  { text: '学习、沟通与手足', late: '老友、闲谈与手足' },
  '家庭与住处',
  { text: '恋爱、子女与创作', youth: '恋爱与创作', late: '晚辈与爱好', lateFrom: 51 },
  { text: '日常工作与健康', youth: '作息与健康', late: '起居与身体' },
  { text: '伴侣与合作', youth: '身边人与合作', late: '伴侣与身边的人' },
  { text: '共同财务与亲密', late: '家里的钱与亲近的人' },
  { text: '远行、进修与信念', late: '出门与见识' },
  { text: '事业与名声', youth: '学业与名声', late: '名声与心愿' },
  { text: '朋友与团体', late: '老友与团体' },
  '独处、休养与内心',
]

export const houseFieldsAt = (age: number): string[] =>
  houseFields.map((field) => say({ ages: [age] }, field))
