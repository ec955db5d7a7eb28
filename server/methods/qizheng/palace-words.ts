import type { Line } from '../../classics/listener.ts'

/** What a palace is about, and how it goes where stars help it or press it. */
export const palaceWords: Record<string, { matter: Line; helped: string; pressed: string }> = {
  命宫: {
    matter: '立身与性情',
    helped: '为人有主见，遇事容易得到扶持',
    pressed: '心里有一股较劲的力，大事缓一缓再定',
  },
  财帛: {
    matter: { text: '收入与积蓄', child: '吃穿与零用', late: '家用与积蓄' },
    helped: '进财的路子较稳，肯打理就留得住',
    pressed: '钱来去都快，宜留余地，少替人作保',
  },
  兄弟: {
    matter: '手足与同伴',
    helped: '同辈能搭把手，合伙的事可以商量',
    pressed: '同辈之间容易计较，账目和责任先说清楚',
  },
  田宅: {
    matter: { text: '住处与产业', child: '家里与住处' },
    helped: '居处有根基，产业适合长期经营',
    pressed: '房产和住处多反复，签约前多核对一遍',
  },
  男女: {
    matter: { text: '子女与后辈', child: '兴趣与动手' },
    helped: '与孩子和晚辈投缘，用心教养有回报',
    pressed: '对晚辈操心较多，少些催促反而亲近',
  },
  奴仆: {
    matter: { text: '下属与帮手', child: '同学与伙伴', late: '帮手与照应' },
    helped: '身边有得力的人，分工就能省心',
    pressed: '用人要看长久，要紧的事自己过目',
  },
  妻妾: {
    matter: { text: '婚姻与伴侣', child: '与同伴的相处', late: '身边的人' },
    helped: '伴侣能给助力，遇事好商量',
    pressed: '相处容易各执一端，先把期待说明白',
  },
  疾厄: {
    matter: '身体与劳逸',
    helped: '底子不差，作息规律就恢复得快',
    pressed: '容易累在一处，按时休息，不适就去检查',
  },
  迁移: {
    matter: '出行与异地',
    helped: '外出常遇机会，可以主动走动',
    pressed: '行程多变数，远行和搬迁留足时间',
  },
  官禄: {
    matter: { text: '事业与名位', child: '学业与本事', late: '名声与爱好' },
    helped: '做事能得认可，适合承担责任',
    pressed: '职位上竞争多，凭规矩和成绩说话',
  },
  福德: {
    matter: '心境与享用',
    helped: '懂得自处，心里有余地',
    pressed: '心思停不下来，要给自己留出清静',
  },
  相貌: {
    matter: '仪表与待人',
    helped: '给人的印象好，容易被记住',
    pressed: '神情容易被误会，说话再柔和些',
  },
}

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
