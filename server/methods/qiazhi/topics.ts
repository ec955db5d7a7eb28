/** 年月日时法: what can be asked. Only matters that one of the twelve palaces is named after (a choice of ours). */
export interface Topic {
  key: string
  /** Without the 占 before it. */
  name: string
  group: 'self' | 'wealth' | 'home' | 'outside'
  palace: string
  /** It can be asked for a relative. */
  forOthers: boolean
  /** What the answer is about. */
  sense: string
  /** For a palace that stands well, middling and badly. */
  says: [good: string, middling: string, bad: string]
}

export const topicGroups = [
  { key: 'self', name: '自己' },
  { key: 'wealth', name: '财物' },
  { key: 'home', name: '家里' },
  { key: 'outside', name: '外面' },
]

export const topics: Topic[] = [
  {
    key: 'tixing',
    name: '体型貌相',
    group: 'self',
    palace: '命宫',
    forOthers: true,
    sense: '看人的样子和气色',
    says: ['端正精神，气色好。', '样子平常，耐看。', '显得疲倦，要多休息。'],
  },
  {
    key: 'xingge',
    name: '性格',
    group: 'self',
    palace: '命宫',
    forOthers: true,
    sense: '看人的脾气',
    says: ['好相处，说话算数。', '有主意，也有脾气，顺着说更容易。', '心里有事，话要慢慢谈。'],
  },
  {
    key: 'jinyun',
    name: '人生近期运气',
    group: 'self',
    palace: '命宫',
    forOthers: true,
    sense: '看近来顺不顺',
    says: ['近来顺手，想做的事可以动手。', '平平过去，守住日常就好。', '有些阻滞，大事往后放一放。'],
  },
  {
    key: 'moushi',
    name: '求谋办事',
    group: 'self',
    palace: '命宫',
    forOthers: false,
    sense: '看事情办不办得成',
    says: ['办得成，尽快去办。', '要托人，多跑一趟能成。', '这次不成，换个人或换个时候。'],
  },
  {
    key: 'qiucai',
    name: '生意求财',
    group: 'wealth',
    palace: '财帛',
    forOthers: false,
    sense: '看钱财进出',
    says: ['有进账，谈价可以主动。', '小有收入，别压太多本钱。', '开支大于进账，先守后攻。'],
  },
  {
    key: 'xunwu',
    name: '寻物',
    group: 'wealth',
    palace: '财帛',
    forOthers: false,
    sense: '看东西找不找得到',
    says: ['找得到，先看常放的地方。', '要花工夫，多问几个人。', '难找，先补办或另备一份。'],
  },
  {
    key: 'fengshui',
    name: '地理风水',
    group: 'home',
    palace: '田宅',
    forOthers: false,
    sense: '看住处安不安稳',
    says: ['住得安稳，不用大动。', '大体可以，收拾整洁、通风就好。', '住着不顺心，先修漏水、断电和杂物。'],
  },
  {
    key: 'liujia',
    name: '怀孕分娩',
    group: 'home',
    palace: '男女',
    forOthers: false,
    sense: '看与孩子的缘分',
    says: ['心里安定，按时检查就好。', '放宽心，听医生的安排。', '容易着急，多歇息，以医生的话为准。'],
  },
  {
    key: 'hunlian',
    name: '恋爱婚姻',
    group: 'home',
    palace: '妻妾',
    forOthers: true,
    sense: '看两个人合不合',
    says: ['谈得拢，可以往前走一步。', '有好感，还要多相处。', '各有心思，先把话说开。'],
  },
  {
    key: 'jiankang',
    name: '身体健康',
    group: 'home',
    palace: '疾厄',
    forOthers: true,
    sense: '看精神和作息',
    says: ['精神足，保持作息。', '有些累，早睡几天。', '别硬撑，不舒服就去看医生。'],
  },
  {
    key: 'chuxing',
    name: '出行吉凶',
    group: 'outside',
    palace: '迁移',
    forOthers: true,
    sense: '看路上顺不顺',
    says: ['一路顺，可以动身。', '会有耽搁，时间留宽些。', '最好改期；非去不可，结伴走。'],
  },
  {
    key: 'xunren',
    name: '寻人',
    group: 'outside',
    palace: '迁移',
    forOthers: false,
    sense: '看人在哪里、回不回来',
    says: ['很快有消息。', '人在外面，要过些日子。', '音信不通，多托人打听，该报警就报警。'],
  },
  {
    key: 'shengxue',
    name: '升学考试',
    group: 'outside',
    palace: '官禄',
    forOthers: true,
    sense: '看考试和名次',
    says: ['发挥得好，有望如愿。', '在边上，最后几天要抓紧。', '这次吃力，先补弱的一科。'],
  },
  {
    key: 'jiuye',
    name: '工作就业',
    group: 'outside',
    palace: '官禄',
    forOthers: true,
    sense: '看工作有没有着落',
    says: ['有合适的位置，尽快答复。', '要多投几处，条件可以谈。', '暂时没有定，手上的别先辞。'],
  },
  {
    key: 'shengqian',
    name: '升官晋职',
    group: 'outside',
    palace: '官禄',
    forOthers: true,
    sense: '看位置动不动',
    says: ['有人提名，把成绩摆出来。', '在考虑之中，还要等。', '这一轮轮不到，别与人争。'],
  },
  {
    key: 'guansi',
    name: '官司诉讼',
    group: 'outside',
    palace: '官禄',
    forOthers: false,
    sense: '看官司的走向',
    says: ['道理在自己这边，证据备齐。', '两边都有理，能和解就和解。', '拖久不利，先听律师的意见。'],
  },
]
