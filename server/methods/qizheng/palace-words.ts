import type { Line } from '../../classics/listener.ts'

/** What a palace is about, and how it goes where stars help it or press it. */
export const palaceWords: Record<string, { matter: Line; helped: Line; pressed: Line }> = {
  命宫: {
    matter: { text: '立身与性情', child: '性情与习惯' },
    helped: { text: '为人有主见，遇事容易得到扶持', child: '有主意，遇事也有人护着' },
    pressed: { text: '心里有一股较劲的力，大事缓一缓再定', child: '性子倔，急起来缓一缓再说' },
  },
  财帛: {
    matter: { text: '收入与积蓄', child: '吃穿与用度', late: '家用与积蓄' },
    helped: { text: '进财的路子较稳，肯打理就留得住', late: '家用来得稳，肯打理就有结余' },
    pressed: '钱来去都快，宜留余地，少替人作保',
  },
  兄弟: {
    matter: '手足与同伴',
    helped: {
      text: '同辈能搭把手，合伙的事可以商量',
      child: '和同伴玩得来，有事能互相帮',
      late: '同辈合得来，有事能搭把手',
    },
    pressed: {
      text: '同辈之间容易计较，账目和责任先说清楚',
      child: '和同伴容易争，轮着来就不吵',
      late: '同辈之间容易计较，小事不必争到底',
    },
  },
  田宅: {
    matter: { text: '住处与产业', child: '家里与住处', late: '家里与住处' },
    helped: { text: '居处有根基，产业适合长期经营', late: '居处有根基，住得安稳' },
    pressed: {
      text: '房产和住处多反复，签约前多核对一遍',
      late: '住处多反复，搬家和过户前多核对一遍',
    },
  },
  男女: {
    matter: { text: '晚辈与爱好', child: '兴趣与动手' },
    helped: { text: '与晚辈投缘，用心教养有回报', late: '与晚辈投缘，说得上话' },
    pressed: '对晚辈操心较多，少些催促反而亲近',
  },
  奴仆: {
    matter: { text: '帮手与分工', child: '玩伴', youth: '同学与朋友', late: '帮手与照应' },
    helped: { text: '身边有得力的人，分工就能省心', late: '身边有得力的人，照应起来省心' },
    pressed: '用人要看长久，要紧的事自己过目',
  },
  妻妾: {
    matter: { text: '婚姻与伴侣', child: '与同伴的相处', late: '家中相处' },
    helped: { text: '伴侣能给助力，遇事好商量', late: '身边有人帮衬，遇事好商量' },
    pressed: '相处容易各执一端，先把期待说明白',
  },
  疾厄: {
    matter: { text: '身体与劳逸', child: '身体与作息', late: '身体与作息' },
    helped: {
      text: '底子不差，作息规律就恢复得快',
      child: '底子不差，吃好睡好就有精神',
      late: '底子不差，作息规律人就精神',
    },
    pressed: {
      text: '容易累在一处，按时休息，不适就去检查',
      child: '容易累着，按时睡，不舒服就去看医生',
    },
  },
  迁移: {
    matter: { text: '出行与异地', child: '出门与见识', late: '出门与走动' },
    helped: {
      text: '外出常遇机会，可以主动走动',
      child: '出门常遇新鲜事，可以多走走',
      late: '出门常有好事，可以多走动',
    },
    pressed: {
      text: '行程多变数，远行和搬迁留足时间',
      child: '出门多变数，行程别排太满',
      late: '出门多变数，路上留足时间，有人陪更稳当',
    },
  },
  官禄: {
    matter: { text: '事业与名位', child: '学本事', youth: '学业与本事', late: '名声与爱好' },
    helped: { text: '做事能得认可，适合承担责任', late: '做过的事有人认可，说话有分量' },
    pressed: { text: '职位上竞争多，凭规矩和成绩说话', late: '名声上容易与人比，随自己的心更自在' },
  },
  福德: {
    matter: { text: '心境与享用', child: '心情与爱好' },
    helped: { text: '懂得自处，心里有余地', child: '自己会找乐子，心也宽' },
    pressed: { text: '心思停不下来，要给自己留出清静', child: '心思停不下来，睡前早些静一静' },
  },
  相貌: {
    matter: { text: '仪表与待人', child: '待人与礼貌' },
    helped: '给人的印象好，容易被记住',
    pressed: { text: '神情容易被误会，说话再柔和些', child: '高兴不高兴都写在脸上，容易被误会' },
  },
}

/** What they are about comes later in life: a child hears who he will be. */
export const laterRoles = ['财帛', '田宅', '男女', '奴仆', '妻妾', '官禄']

/** The rest are weak. */
export const strongRoles = ['命宫', '官禄', '田宅', '妻妾', '男女', '福德', '财帛']

/** 洞微大限: the palaces in the order of life, with their years. The first year of life is 1. */
export const limitYears: [role: string, years: number][] = [
  ['命宫', 15],
  ['相貌', 10],
  ['福德', 11],
  ['官禄', 15],
  ['迁移', 8],
  ['疾厄', 7],
  ['妻妾', 11],
  ['奴仆', 4.5],
  ['男女', 4.5],
  ['田宅', 4.5],
  ['兄弟', 5],
  ['财帛', 5],
]
