import type { LunduanAnswer, LunduanInput, LunduanTone, LunduanViewModel } from '@contracts/bazi/lunduan'

/** Answers on one chart, for those who build the judgement's screens: a woman of 2000-01-09 04:00. Not in the product. */

export const sampleInput: LunduanInput = {
  basic: {
    birthYear: 2000,
    yearGan: '己',
    yearZhi: '卯',
    monthGan: '丁',
    monthZhi: '丑',
    dayGan: '丙',
    dayZhi: '寅',
    timeGan: '庚',
    timeZhi: '寅',
    unknownHour: false,
  },
  gender: 0,
  daYun: ['戊寅', '己卯', '庚辰', '辛巳', '壬午', '癸未', '甲申', '乙酉'].map((pillar, at) => ({
    pillar,
    startYear: 2008 + at * 10,
    endYear: 2017 + at * 10,
    startAge: 9 + at * 10,
    endAge: 18 + at * 10,
    isTongxian: false,
    isCurrent: at === 1,
  })),
  nowYear: 2026,
}

export const sampleResult: LunduanAnswer = {
  overview: {
    kin: { parents: '父亲有担当，家里的事他撑得起来。', children: '和孩子缘分深，他们有自己的出息。' },
    dayGan: '丙',
    dayZhi: '寅',
    wealthLevel: {
      level: '中',
      totalEstimate: '',
      sources: ['经营与机会', '技艺与作品'],
      duanyu:
        '偏财透干而有伤官来生，收入多半来自自己的手艺和判断。劫财也在，合伙与借贷先写清楚，守得住的才是自己的。',
      peakTiming: {
        status: 'ready',
        periods: [
          { pillar: '庚辰', startAge: 29, endAge: 38, startYear: 2028, endYear: 2037, dayunStartAge: 29 },
        ],
        note: '',
      },
    },
    careerHeight: {
      level: '平',
      titles: ['技术', '艺术'],
      industry: '金融、机械、汽车',
      careerStages: { early: '平：打基础', middle: '顺：出成绩', late: '顺：收成' },
      duanyu: '不靠职位靠专长。',
      peakTiming: { status: 'none', periods: [], note: '各步大运都不突出，看流年的机会。' },
    },
  },
  yingqiCombo: {
    periodCount: 8,
    yingYuePrinciple: '应月：与被引动的地支相同、相冲或相合的月份。',
    candidates: [
      {
        year: 2026,
        ganzhi: '丙午',
        age: 27,
        event: '破财',
        scope: 'year',
        duanyu: '开销容易超出计划，大额支出隔一天再定。',
        dayunGanzhi: '己卯',
        dayunStartYear: 2018,
        dayunEndYear: 2027,
        matches: [{ evidence: ['流年丙为比肩', '庚财透于时干，不见官星护财', '流年午中丁为劫财'] }],
      },
      {
        year: 2056,
        ganzhi: '丙子',
        age: 57,
        event: '岁运交争',
        scope: 'dayun-year',
        duanyu: '变动多，旧事新办，先稳住手上的。',
        dayunGanzhi: '壬午',
        dayunStartYear: 2048,
        dayunEndYear: 2057,
        matches: [{ evidence: ['大运壬克流年丙', '大运午冲流年子'] }],
      },
    ],
  },
  input: sampleInput,
}

const item = (domain: string, subCategory: string, title: string, text: string, verdict: LunduanTone) => ({
  basis: ['日主丙生在丑月'],
  domain,
  subCategory,
  heading: '',
  title,
  text,
  verdict,
  timing: '',
  actionAdvice: '',
  source: '十神分析',
})

export const sampleView: LunduanViewModel = {
  baseInfo: {
    wealthLevel: sampleResult.overview.wealthLevel,
    careerHeight: sampleResult.overview.careerHeight,
  },
  allItems: [
    item('overview', 'trend', '身强弱', '日主偏旺，担得起事，宜把力气用在创造上。', 'ji'),
    item('personality', 'structure', '火', '待人谦和，反应快，脾气来得急去得也快。', 'ji'),
    item('destiny', 'level', '伤官格', '伤官有财可生，才艺能换来收入。', 'ji'),
    item('career', 'path', '事业', '适合靠技术和作品说话的工作，例如设计、写作、工程。', 'ji'),
    item('wealth', 'source', '偏财', '收入来自手艺和经营，做得越专，收得越稳。', 'ji'),
    item('wealth', 'risk', '劫财见财', '与朋友合伙时账目要分清，借出去的钱不容易回来。', 'xiong'),
    item('marriage', 'profile', '夫星', '官星不显，感情上多半自己拿主意。', 'zhong'),
    // Enough for a list that is cut by topics.
    ...[
      '肝胆要养，少熬夜',
      '心脏怕累，忌大喜大怒',
      '脾胃畏寒，少吃生冷',
      '肺气偏弱，换季添衣',
      '肾水不足，多喝水',
    ].map((text) => item('health', 'body', '五行脏腑', text, 'zhong')),
    {
      ...item('fortune', 'keyyear', '财务波动', '开销容易超出计划，大额支出隔一天再定。', 'xiong'),
      timing: '2026年（27岁）',
      source: '流年分析',
    },
    item('environment', 'place', '方位', '用神属金，往西发展较顺。', 'ji'),
  ],
  bottomKeyYears: [
    {
      type: 'taohua',
      label: '桃花',
      years: [
        { year: 2032, ganZhi: '壬子', reason: '年支卯的桃花在子' },
        { year: 2035, ganZhi: '乙卯', reason: '日支寅的桃花在卯' },
      ],
    },
  ],
  dayunListComputed: sampleInput.daYun.map(({ pillar, startYear, endYear, startAge, endAge }) => ({
    gan: pillar.charAt(0),
    zhi: pillar.charAt(1),
    startYear,
    endYear,
    startAge,
    endAge,
    tags: [],
  })),
  dayunTagDescriptions: {},
}
