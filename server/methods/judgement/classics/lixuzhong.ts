import type { LunduanSection } from '../../../../contracts/bazi/lunduan.ts'
import { nayin } from '../../../calendar/ganzhi.ts'
import { lineOf, traitOf } from '../../../classics/listener.ts'
import { noblesOf } from '../../../classics/nobles.ts'
import { calledPillars, classicItem, type ClassicLine, type ClassicTopics } from '../classic-item.ts'
import { listenerIn, type Judged } from '../judged.ts'
import { yearPillarLines } from '../year-pillar-lines.ts'

/** 李虚中命书 reads the year's pillar first, and then what the others are to it. */

const topics: ClassicTopics = {
  'lxz-benming': ['本命', '只看年柱，同年出生的人都有这一条，要与其余三柱合看。'],
  'lxz-nature': ['神头禄', '说的是气质，不是高低；十二种里没有哪一种天生更好。'],
  'lxz-pairs': ['六合之德', '只说两柱怎样相处，力量多少仍看月令。'],
  'lxz-order': ['三奇', '三奇说的是才思与众不同，成就还看肯不肯下功夫。'],
  'lxz-noble': ['贵神', '贵神说的是有人相助，忙还是要自己先开口。'],
}

function ownYear({ pillars: { year } }: Judged): ClassicLine[] {
  const { quote, sense } = yearPillarLines.get(year)!
  return [
    {
      id: 'lxz-benming',
      topic: 'lxz-benming',
      tone: 'zhong',
      quote,
      sense,
      evidence: [`年柱${year}，纳音${nayin(year)}`],
      condition: `年柱为${year}`,
    },
  ]
}

/** Pillars whose stem and branch are one. */
const natures: Record<string, [quote: string, sense: string]> = {
  甲寅: ['甲寅为青龙之神，博施济众，得四方之利', '慷慨，朋友遍四方，帮过的人会记得你 | 大方，和谁都玩得来'],
  乙卯: ['乙卯为六合之神，主发生荣华', '温和顺势，最会把人和事撮合到一起 | 温和，最会把小伙伴拢到一起'],
  丙午: ['丙午为朱雀之神，应阳明之体，文辞藻丽', '开朗，口才和文笔都亮眼 | 开朗，爱说爱唱'],
  丁巳: [
    '丁巳为腾蛇之神，多荧惑之忧，有滑稽之性',
    '想得多，也很会逗人笑，担心的事写下来就轻了一半 | 想得多，也很会逗人笑，怕什么说出来就好了一半',
  ],
  戊辰: [
    '戊辰为勾陈，戊戌为天空，多迁改',
    '一生换地方、换岗位的次数多，变动里有机会 | 一生换地方的次数多，变动里有机会 | 一生换过的地方多，到哪里都安得下来',
  ],
  戊戌: [
    '戊戌为天空，外藩出镇边防',
    '离开熟悉的圈子，更能独当一面 | 到了新地方，胆子反而更大 | 离开熟悉的圈子，也能独当一面',
  ],
  己丑: ['己丑己未是贵神形体具备，守位贵贞', '守得住本分，关键时刻有人信你 | 守规矩，说的话大人都信'],
  己未: ['己未土为太常福神，解百煞之凶', '有化解矛盾的本事，家里家外都少不了你 | 小伙伴吵架，你最会劝'],
  庚申: ['庚申为白虎之神，利于武而不利于文', '刚强而爱清静，动手的事比动嘴的事拿手'],
  辛酉: ['辛酉为太阴之神，有清白之风', '爱干净，重名声，做精细的事最出彩 | 爱干净，细小的东西摆弄得最好'],
  壬子: ['壬子为天后之神，容美多权', '包容，有主见，身边的人愿意听你安排 | 有主见，小伙伴愿意听你的'],
  癸亥: [
    '癸亥为玄武之神，有潜伏之气，虽名大智',
    '心思深，不爱出头，幕后出主意最合适 | 心思深，不爱出头，看明白了才动 | 心思深，不爱出头，出的主意最管用',
  ],
}

const ownNature = ({ pillars }: Judged): ClassicLine[] =>
  Object.entries(natures).flatMap(([wanted, [quote, sense]]) => {
    const found = calledPillars(pillars).filter(([, pillar]) => pillar === wanted)
    if (!found.length) return []
    return [
      {
        id: `lxz-nature-${wanted}`,
        topic: 'lxz-nature',
        tone: 'zhong',
        quote: `${quote}。`,
        sense: lineOf(sense, '。'),
        evidence: found.map(([name, pillar]) => `${name}${pillar}，干支同气`),
        condition: `四柱有${wanted}`,
      },
    ]
  })

/** Two pillars that hold each other by stem and branch: the book's word for it, and its sense. */
const pairs = `
甲子 己丑 换贵 互相成全，你帮他、他也帮你
甲寅 己亥 三元承天 有长辈或组织托着，起步比别人稳 | 有长辈托着，起步比别人稳 | 当年有长辈或组织托着，起步比别人稳
甲辰 己酉 败干失地 合作容易热过头，分工要写明 | 一起玩容易热过头，先问问对方想不想 | 和人来往容易热过头，给自己留几分
甲午 己未 败夫承妻神贵 退一步让伴侣或搭档出面，事情更顺 | 退一步让伙伴先来，玩得更久 | 退一步让家里人出面，事情更顺
甲申 己巳 阴往阳承阳干败绝 付出在先，回报在后
甲戌 己卯 自官从旺夫妻 家里一条心，事业跟着旺 | 家里一条心，你就长得安稳 | 家里一条心，日子跟着旺
丙子 辛丑 阴盛归阳藏败 心里的顾虑说开了，相处才长久 | 不高兴就说出来，朋友才长久
丙寅 辛亥 天地贵神重换 贵人不止一个，而且彼此认识 | 疼你的人不止一个，而且彼此认识
丙辰 辛酉 丙禄相合承地复败 合得快也散得快，家底不要一次押上 | 和伙伴好得快，散得也快 | 合得快也散得快，家底留在自己手里
丙午 辛未 禄气相资生合 性情互补，在一起越过越有劲 | 和性子不同的孩子最玩得来
丙申 辛巳 禄承本禄生成 各有本事，合起来能白手成事 | 各有本事，合起来能玩出新花样 | 各有本事，合起来白手也成得了事
丙戌 辛卯 阳承本官干合 守规矩的合作最长久 | 守规矩的伙伴玩得最长久 | 守规矩的来往最长久
戊子 癸丑 阳附贵而阴怀 外面有面子，里面有积蓄 | 在外有人夸，在家有人疼
戊寅 癸亥 阳附阴神相济 一个敢闯、一个会算，正好搭配 | 和细心的伙伴一起玩，正好搭配
戊辰 癸酉 禄命吉神 名声和实利能一起来 | 有人夸，也有人疼 | 名声和实利都不缺
戊午 癸未 禄命太过不承 热情太满，留三分余地给对方
戊申 癸巳 各守举而不敢刑 各守各的边界，就相安无事
戊戌 癸卯 阴贵暗符重贵 有人暗中帮忙，成了再谢也不迟
庚子 乙丑 支干合换贵自盛 越合作越兴旺，自己也跟着长进 | 和伙伴一起学，长进最快 | 朋友越处越亲，自己也跟着长进
庚寅 乙亥 阳附阴大贵 遇到懂你的人，路会一下子变宽 | 有懂你的人陪着，学什么都快 | 遇到懂你的人，心里一下子就宽了
庚辰 乙酉 金水未成用 条件还没凑齐，再准备一阵更好 | 不用赶，准备好了再试 | 事情不急，准备好了再办
庚午 乙未 干禄不备自败 别靠人情办事，靠准备 | 自己多练几遍，比等人帮管用 | 自己准备好的，比托人情可靠
庚申 乙巳 带刑带鬼带食 有摩擦也有收获，话说软一点就顺了
庚戌 乙卯 禄承阴会小享 小日子过得舒服，不必求大
壬子 丁丑 禄会官承换官 换岗位、换身份时有人接应 | 换到新地方，总有人接应 | 每到换地方的时候，总有人接应
壬寅 丁亥 禄贵本元生气 生机足，新计划容易有人响应 | 精力足，想玩什么都有人响应 | 精神足，一开口就有人响应
壬辰 丁酉 贵会气承清洁 心地清楚，来往的人也正派
壬午 丁未 支干不合阳禄阴符 表面不搭，私下有默契
壬申 丁巳 本合无刑阴贵 相处省心，长辈也乐意帮忙
壬戌 丁卯 往来换官 人来人往之间，机会就谈成了 | 家里人来人往，很快就不怕生 | 家里人来人往，日子不冷清`
  .trim()
  .split('\n')
  .map((row) => row.split(' ') as [one: string, other: string, name: string, ...sense: string[]])

function ownPairs({ pillars }: Judged): ClassicLine[] {
  const called = calledPillars(pillars)
  const find = (wanted: string) => called.find(([, pillar]) => pillar === wanted)
  return pairs.flatMap(([one, other, name, ...sense], at) => {
    const [first, second] = [find(one), find(other)]
    if (!first || !second) return []
    return [
      {
        id: `lxz-pairs-${at}`,
        topic: 'lxz-pairs',
        tone: 'zhong',
        quote: `${one}${other}${name}德。`,
        sense: lineOf(sense.join(' '), '。'),
        evidence: [`${first.join('')}与${second.join('')}，干合支也合`],
        condition: `四柱同有${one}与${other}`,
      },
    ]
  })
}

/** 三奇 on three pillars in a row. */
const wonders: [stems: string, quote: string, sense: string][] = [
  ['甲戊庚', '甲戊庚金奇，喜辰戌丑未或金方', '眼光高，能把三种不同的本事合在一起用'],
  ['乙丙丁', '乙丙丁火奇，喜寅午戌或酉方', '思路一环接一环，讲解和创作都出众'],
  ['丙辛癸', '丙辛癸水奇，喜亥子丑申辰方', '想法细密，善于从冷门处找到答案'],
  ['丁壬甲', '丁壬甲木奇，喜寅卯辰亥方', '学什么都能长出自己的东西'],
  [
    '甲己丙',
    '甲己丙土奇，喜四季及寅亥午申方',
    '务实里带着巧思，能把点子变成产业 | 肯动手，又有巧思，搭什么像什么 | 务实里带着巧思，点子都落得到实处',
  ],
]

function ownWonder({ pillars }: Judged): ClassicLine[] {
  const called = calledPillars(pillars)
  const order = called.map(([, pillar]) => pillar[0]).join('')
  return wonders.flatMap(([stems, quote, sense]) => {
    const backwards = [...stems].reverse().join('')
    const isForward = order.includes(stems)
    const from = isForward ? order.indexOf(stems) : order.indexOf(backwards)
    if (from < 0) return []
    return [
      {
        id: `lxz-order-${stems}`,
        topic: 'lxz-order',
        tone: isForward ? 'ji' : 'zhong',
        quote: `${quote}。岁胎月日时者顺，时日月胎岁者逆。`,
        sense: lineOf(sense, isForward ? '，而且来得顺。' : '，只是来得晚一些。'),
        evidence: called.slice(from, from + 3).map((each) => each.join('')),
        condition: `${stems}依次在相连的三柱，从年到时为顺，从时到年为逆`,
      },
    ]
  })
}

/** The ranks of the noble's pillars (论贵神优劣). Others have none. */
const ranks = new Map(
  (
    '乙丑文星 乙未华盖 丁未退神羊刃 己未羊刃 辛未华盖 癸未伏神华盖 甲子进神 丙子交神 戊子伏神 庚子德合 ' +
    '壬子羊刃 甲申截路空亡 丙申大败 戊申伏马 庚申建禄马 壬申大败 乙酉破禄 丁酉喜神 己酉进神 辛酉建禄交 ' +
    '癸酉伏神 乙亥天德 丁亥文星 甲午进神 丙午交羊刃 戊午伏羊刃 庚午文星截路 壬午禄旺气 甲寅文星建禄 ' +
    '丙寅文星 戊寅伏马 庚寅破禄马 壬寅截路 乙卯天喜 丁卯截路 己卯进神 辛卯交破禄 癸卯旺禄 乙巳正禄马 ' +
    '丁巳九天禄库 己巳九天禄马库 辛巳截路 癸巳伏马'
  )
    .split(' ')
    .map((entry) => [entry.slice(0, 2), entry.slice(2)]),
)

const helpers: Record<string, [who: string, advice: string]> = {
  月柱: ['同辈里有人看重你', '有难处先找他们'],
  日柱: ['身边最亲近的人就是你的贵人', '有事先和他商量'],
  时柱: ['晚辈和后来认识的人会帮上大忙', '平日多带一带他们'],
}

const ownNobles = ({ pillars }: Judged): ClassicLine[] =>
  calledPillars(pillars)
    .slice(1)
    .filter(([, pillar]) => noblesOf(pillars.year[0]!).includes(pillar[1]!))
    .map(([name, pillar]) => {
      const rank = ranks.get(pillar) ?? ''
      const [who, advice] = helpers[name]!
      // The book wants a noble without these: they come late or only half.
      const isHampered = /[交退伏破败截]/.test(rank)
      return {
        id: `lxz-noble-${name}`,
        topic: 'lxz-noble',
        tone: isHampered ? 'zhong' : 'ji',
        quote: rank ? `${pillar}${rank}贵神。` : '天乙贵人者，三命中最吉之神也。',
        sense: `${who}，${isHampered ? '只是来得慢，要你先开口' : advice}。`,
        evidence: [
          `年干${pillars.year[0]}的贵人在${[...noblesOf(pillars.year[0]!)].join('、')}，${name}${pillar}正是`,
        ],
        condition: '月、日、时柱的地支为年干的天乙贵人',
      }
    })

export function section(judged: Judged): LunduanSection {
  const lines = [ownYear, ownNature, ownPairs, ownWonder, ownNobles].flatMap((find) => find(judged))
  return {
    key: 'lixuzhong',
    title: '李虚中命书',
    description: '以年柱论本命，再看各柱与它的往来。',
    overview: [],
    principles: [],
    items: lines
      .map((line) => ({ ...line, sense: traitOf(listenerIn(judged, judged.nowYear), line.sense) }))
      .map(classicItem(topics, judged)),
  }
}
