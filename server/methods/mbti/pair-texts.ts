import type { Relation } from '../../../contracts/relation.ts'

/**
 * What is told of two people, scale by scale: both at the left pole, both at the right one, or one at each. `scaleTexts`
 * hold for a couple as for a client, a mother or a friend, so nobody shares a home or an evening there.
 */

type Place = 'left' | 'right' | 'apart'

interface ScaleTold {
  title: string
  plus: string
  /** What may go wrong, and what helps. A letter in braces stands for the name of the one who has it. */
  minus: string
}

export const scaleTexts: Record<string, Record<Place, ScaleTold>> = {
  EI: {
    left: {
      title: '都爱热闹',
      plus: '见了面不愁没话说，旁人也爱凑过来。',
      minus: '两个人都在说，就没有人在听。轮流讲，听完再接。',
    },
    right: {
      title: '都爱清静',
      plus: '同在一间屋里各做各的，谁也不觉得受了冷落。',
      minus: '都等着对方先开口，一件小事能沉默好几天。',
    },
    apart: {
      title: '一动一静',
      plus: '{E}把人带进来，{I}把话聊深，热闹和清静都有人照应。',
      minus: '{E}想当场说清，{I}要先回去想想。约个钟点再谈，不追着问，也不一直躲。',
    },
  },
  SN: {
    left: {
      title: '都重实际',
      plus: '说的是同一件事，翻的是同一本账，商量起来很快。',
      minus: '眼前样样安排好了，明年的路却没人抬头看。',
    },
    right: {
      title: '都爱联想',
      plus: '一句话能引出一串话题，旁人听不懂的也接得上。',
      minus: '想法堆成了山，该交的费、该回的信却忘了。说好具体的事归谁管。',
    },
    apart: {
      title: '一近一远',
      plus: '{S}看得见脚下的坑，{N}看得见前面的路，合起来少绕远。',
      minus: '{S}嫌话太虚，{N}嫌话太碎。一句结论加一个例子，两边都听得进。',
    },
  },
  TF: {
    left: {
      title: '都讲道理',
      plus: '有分歧就摆上桌，说完照样一起吃饭。',
      minus: '道理都对，语气都硬。说赢的那个，记得递杯水。',
    },
    right: {
      title: '都重感受',
      plus: '脸色一变就有人问，难过的时候不用多解释。',
      minus: '都怕伤着对方，难听的真话便一直没人说。',
    },
    apart: {
      title: '一理一情',
      plus: '{T}守住对错，{F}守住和气，一道难题能从两面看。',
      minus: '{F}想先说说心情，{T}先给了办法。开口前问一句：要主意，还是只想说说？',
    },
  },
  JP: {
    left: {
      title: '都要有数',
      plus: '定好的日子、分好的事都有着落，谁也不用催谁。',
      minus: '两份计划撞到一起，谁都不想改。大事各让一半，小事抓阄。',
    },
    right: {
      title: '都爱随性',
      plus: '说走就走，计划变了也没人生气。',
      minus: '都以为对方订了票。凡有截止日期的，写上是谁的事。',
    },
    apart: {
      title: '一紧一松',
      plus: '{J}让事情做得完，{P}让过程有意思，不散也不僵。',
      minus: '{J}觉得总在收尾，{P}觉得总在被催。说好哪天必须定，那天以前不问。',
    },
  },
}

interface Scene {
  relations: Relation[]
  /** Words in a role that tell this one from others at work. */
  roles?: RegExp
  name: string
  focus: string
  /** For each scale: both left, both right, apart. */
  tips: Record<string, Record<Place, string>>
}

/** The first that fits a role counts. */
export const scenes: Scene[] = [
  {
    relations: ['couple'],
    name: '亲密关系',
    focus: '相处得舒服，比分出对错要紧。',
    tips: {
      EI: {
        left: '每周留一晚不见外人，只有你们两个。',
        right: '轮流当先开口的那个，单周一个约，双周换一个约。',
        apart: '聚会一起去，想早走的先走，不算扫兴。',
      },
      SN: {
        left: '除了柴米油盐，每年也聊一次想去的地方。',
        right: '冰箱上贴张单子：谁管水电，谁管吃饭。',
        apart: '谈将来时，一个讲想要的样子，一个讲第一笔钱从哪儿出。',
      },
      TF: {
        left: '每天说一句没有用处的好话。',
        right: '约一个暗号，说出来就是：这回真的不高兴了。',
        apart: '抱一下，道理晚点讲。',
      },
      JP: {
        left: '每月空出一个周末，谁也不许安排。',
        right: '房租和纪念日交给手机提醒，浪漫交给你们。',
        apart: '旅行时一天照计划走，一天随便逛。',
      },
    },
  },
  {
    relations: ['friend'],
    name: '朋友之间',
    focus: '不必常见，但要有人先开口。',
    tips: {
      EI: {
        left: '一大群人玩过以后，也单独吃顿饭。',
        right: '隔上三个月，总得有人先发那句“在吗”。',
        apart: '约在人少的小馆子，一个聊得开，一个坐得住。',
      },
      SN: {
        left: '一起学样手艺，比光吃饭走得远。',
        right: '聊到半夜的那些点子，挑一个真去做。',
        apart: '一个挑地方，另一个讲那地方的来历。',
      },
      TF: {
        left: '互相拆完台，也记得撑一次腰。',
        right: '借钱和帮忙讲明白，交情才不会变味。',
        apart: '一个来诉苦，另一个听够十分钟才开口。',
      },
      JP: {
        left: '约好的局偶尔改期，不等于不重视。',
        right: '“改天”换成日历上的一天。',
        apart: '一个订票，一个带路，谁也不嫌谁。',
      },
    },
  },
  {
    relations: ['parent', 'kin'],
    name: '家人之间',
    focus: '亲近归亲近，门还是要敲。',
    tips: {
      EI: {
        left: '饭桌上一个说完，再轮到下一个。',
        right: '想说的写在家里的小本子上，谁看见谁回。',
        apart: '关着的房门不是生气，热情的敲门也不是查岗。',
      },
      SN: {
        left: '多讲讲家里的老故事，少讲谁又涨了价。',
        right: '想法说够了，一起动手做顿饭。',
        apart: '说“你看人家”之前，先问问对方自己的打算。',
      },
      TF: {
        left: '对事可以较真，进门那句“回来啦”不能省。',
        right: '报喜也报忧，瞒着反而更让家里担心。',
        apart: '一个要说法，一个要台阶，先给台阶。',
      },
      JP: {
        left: '各人的东西各人理，不替对方重摆一遍。',
        right: '团圆饭早两周定好。',
        apart: '几点起、几点收拾，商量一次，定了就都不再念叨。',
      },
    },
  },
  {
    relations: ['work'],
    roles: /客户|甲方|乙方|供应商|顾客|买家|卖家/,
    name: '客户往来',
    focus: '交情是慢慢攒的，承诺是当天记的。',
    tips: {
      EI: {
        left: '饭桌上答应的事，第二天写成文字。',
        right: '少打电话，把问题列成一条消息，一次问完。',
        apart: '先问问喜欢打电话还是发文字，照着来。',
      },
      SN: {
        left: '带着样品和报价去，比讲理念管用。',
        right: '愿景谈得投机，也要落到第一期做什么。',
        apart: '一页讲用处，一页讲前景，挑着看。',
      },
      TF: {
        left: '条款摆明了谈，讨价还价不伤和气。',
        right: '交情归交情，账期写进合同。',
        apart: '复述对方的顾虑，用事实回答。',
      },
      JP: {
        left: '交付日留两天余量，说到做到最值钱。',
        right: '改动超过三回，坐下来重谈一次范围。',
        apart: '给一个定稿的日子，在那之前改几次都行。',
      },
    },
  },
  {
    relations: ['work'],
    roles: /领导|下属|老板|上司|上级|下级|主管|经理|总监/,
    name: '上下级',
    focus: '要什么、几时要，说在前头。',
    tips: {
      EI: {
        left: '当面谈得再好，也补一条文字记录。',
        right: '固定每周碰头一刻钟，免得两边都不找对方。',
        apart: '临时问话，先给五分钟，让人理一理。',
      },
      SN: {
        left: '汇报带上数字，也带上一句往后的打算。',
        right: '方向聊完，当场写下这周要交什么。',
        apart: '派活时说清要的样子，汇报时先说成了没有。',
      },
      TF: {
        left: '批评只对事，说完就翻篇。',
        right: '有难处早点讲，难处照实说，不为了体谅对方而硬撑。',
        apart: '指出问题以前，先认一认花掉的功夫。',
      },
      JP: {
        left: '计划有变当天就说。',
        right: '要紧的日子，写在两个人都看得见的地方。',
        apart: '只定结果和期限，中间的走法留给做事的人。',
      },
    },
  },
  {
    relations: ['work'],
    name: '一起共事',
    focus: '分工和功劳都写明白。',
    tips: {
      EI: {
        left: '开会定个时限，站着开更快。',
        right: '在文档里讨论，比拉人开会更出活。',
        apart: '会前把题目发出来，让要想一想的人先想。',
      },
      SN: {
        left: '每个季度请个外人来问：为什么还这么做？',
        right: '每个主意后面，写上第一步和花费。',
        apart: '一个起草方向，一个核对细节，中间碰两次头。',
      },
      TF: {
        left: '评完方案，补一句哪里做得好。',
        right: '把意见写成清单，就不必为开口发愁。',
        apart: '对外的硬话一个人去说，另一个人把关系接回来。',
      },
      JP: {
        left: '以谁的表为准，早点定好。',
        right: '请第三个人来当截止日期。',
        apart: '中间多设一次小交付，一个放心，另一个也不用天天被问。',
      },
    },
  },
]

/** What a group lacks when nobody in it has the letter. */
export const gapTexts: Record<string, string> = {
  E: '没有人偏外向：对外联络和带动气氛，要排好谁来。',
  I: '没有人偏内向：大家都在说，记得留一段安静想事的时间。',
  S: '没有人偏实感：主意多，数目和细节要指定一个人核对。',
  N: '没有人偏直觉：眼前稳当，隔一阵要抬头看看方向。',
  T: '没有人偏思考：人人都照顾到了，难听的真话也得有人说。',
  F: '没有人偏情感：事情办得快，谁心里不痛快却未必看得见。',
  J: '没有人偏有序：点子随时能改，截止日期得写在墙上。',
  P: '没有人偏随性：计划很稳，遇上变化要允许临时改道。',
}
