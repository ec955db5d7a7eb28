import { mod } from '../../calendar/ganzhi.ts'

/** 九曜 as the stars of a person's years: which one shines follows from age and sex alone. */
export interface NineStar {
  name: string
  /** Its name in the old star books. */
  alias: string
  element: string
  luck: '吉' | '凶' | '平'
  /** Where the old star books have its offering face. */
  offering: string
  male: string
  female: string
  advice: string
  /** The same for a small child's year, for one at school, and for one of old age. */
  child: [text: string, advice: string]
  youth: [text: string, advice: string]
  late: [text: string, advice: string]
}

const stars: Record<string, NineStar> = {
  罗睺: {
    name: '罗睺',
    alias: '黄幡',
    element: '火',
    luck: '凶',
    offering: '东北方',
    male: '易有口舌与纠纷，做事受阻，眼睛与血气宜留心。',
    female: '心绪不宁，小事也容易上火，给自己留些清静。',
    advice: '少争辩，不替人担保，晚间少外出。',
    child: ['性子急些，容易上火，睡得浅。', '吃得清淡，睡足，大人多些耐心。'],
    youth: ['容易上火，和同学拌嘴。', '话到嘴边停一停，晚上别熬。'],
    late: ['容易上火，为小事和人争。', '少争长短，晚上早些歇。'],
  },
  土星: {
    name: '土星',
    alias: '镇星',
    element: '土',
    luck: '平',
    offering: '春东南、夏西南、秋西北、冬东北方',
    male: '进展慢，责任重，家里的事较多。',
    female: '家里家外都要操心，脾胃易疲，慢慢来更稳。',
    advice: '按部就班，饮食有节，文书多看一遍。',
    child: ['长得慢而稳，脾胃要照顾。', '按时吃，少吃甜腻，不和别人比。'],
    youth: ['进步慢而稳，脾胃要照顾。', '按自己的步子学，三餐别省。'],
    late: ['日子平稳，脾胃要养。', '饮食清淡，家里的事慢慢来。'],
  },
  水星: {
    name: '水星',
    alias: '辰星',
    element: '水',
    luck: '吉',
    offering: '北方',
    male: '财路活，出行与买卖有利，消息来得快。',
    female: '人缘好，利学习与交流，添喜事。',
    advice: '机会来得多，挑两三个跟到底。',
    child: ['学什么都快，出门见识多。', '多带出去走走，多说说话。'],
    youth: ['脑子转得快，朋友也多。', '想学的多，先挑一两样学到底。'],
    late: ['消息多，晚辈来往勤，出门也顺。', '想见的人，约出来坐一坐。'],
  },
  金星: {
    name: '金星',
    alias: '太白',
    element: '金',
    luck: '平',
    offering: '西方',
    male: '得财也费财，合作中宜分清你我，刀具与行车留心。',
    female: '喜庆事多，花销跟着多，和好友在钱上容易有误会。',
    advice: '钱财往来写清楚，动怒之前先停一停。',
    child: ['招人喜欢，也容易磕碰。', '尖利的东西收好，闹脾气时先等一等。'],
    youth: ['招人喜欢，零花钱也用得快。', '借出去的钱和东西当面说好。'],
    late: ['家里有喜庆，开销也跟着多。', '大额的钱，和家里人商量了再用。'],
  },
  太阳: {
    name: '太阳',
    alias: '日曜',
    element: '火',
    luck: '吉',
    offering: '东方',
    male: '名声向上，有人提携，露脸的事都有利。',
    female: '脸上有光彩，操心也多，休息要跟上。',
    advice: '做事放在明处，趁势多担一点。',
    child: ['精神足，常得大人夸奖。', '趁着劲头好，多晒太阳多活动。'],
    youth: ['常得老师夸奖，上台比赛都有利。', '有露脸的机会就去报名。'],
    late: ['脸上有光彩，晚辈敬重。', '精神好的日子多出门，累了就歇。'],
  },
  火星: {
    name: '火星',
    alias: '荧惑',
    element: '火',
    luck: '凶',
    offering: '南方',
    male: '性子急，易冲突，防火烛、烫伤与炎症。',
    female: '事情赶在一起，性子急，家中易拌嘴。',
    advice: '睡足，少熬夜，重要的话隔一天再说。',
    child: ['好动，性子急，容易磕碰。', '热水和火源看紧，晚上早些安静下来。'],
    youth: ['性子急，打球跑步容易碰伤。', '动之前先热身，气头上不发消息。'],
    late: ['性子急，容易和家里人拌嘴。', '用火用电多看一眼，走路慢一点。'],
  },
  计都: {
    name: '计都',
    alias: '豹尾',
    element: '土',
    luck: '凶',
    offering: '西南方',
    male: '事情暗中有阻，出门与投资容易判断失准。',
    female: '心事多，睡得浅，听来的闲话不必当真。',
    advice: '不做看不懂的事，账目与行程都留底。',
    child: ['心思多，容易受惊，睡得浅。', '睡前安静些，怕的时候有人陪着。'],
    youth: ['心思多，睡得浅。', '听来的闲话不必当真，闷了找信得过的人说。'],
    late: ['心事多，睡得浅。', '推销上门的先问家里人，闲话听过就算。'],
  },
  太阴: {
    name: '太阴',
    alias: '月曜',
    element: '水',
    luck: '吉',
    offering: '西方',
    male: '得女性相助，求财与置业平顺，外柔内稳。',
    female: '心意得遂，感情与家庭都有好消息。',
    advice: '多听少说，适合做需要细心的事。',
    child: ['安静乖巧，家里女性长辈照顾得多。', '适合听歌看书，作息照常就好。'],
    youth: ['心细，记得牢，有女性长辈照顾。', '适合背书、画画和练琴。'],
    late: ['身边有人照应，心里踏实。', '适合静养，做些细巧的活。'],
  },
  木星: {
    name: '木星',
    alias: '岁星',
    element: '木',
    luck: '吉',
    offering: '东方',
    male: '家里添喜，学的做的都能长一截。',
    female: '喜气临门，心里盼的事有望，眼睛要少累着。',
    advice: '想学的、想开始的，趁年内动手。',
    child: ['长得快，学得也快，家里添喜。', '想学的新本事，趁年内开头。'],
    youth: ['长得快，学得也快，家里添喜。', '想学的新本事，趁年内开头。'],
    late: ['家里添喜，心情舒展。', '想学的、想看的，趁年内安排。'],
  },
}

const men = '罗睺 土星 水星 金星 太阳 火星 计都 太阴 木星'.split(' ')
const women = '计都 火星 木星 太阴 土星 罗睺 太阳 金星 水星'.split(' ')

/** The order begins with the first year of life and returns after nine. */
export const nineStarAt = (age: number, isMale: boolean): NineStar =>
  stars[(isMale ? men : women)[mod(age - 1, 9)]!]!
