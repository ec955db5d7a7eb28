import type { LunduanTone } from '@contracts/bazi/lunduan'
import type { LunduanDayunData, RiskYear, RuleStatement } from '@/components/lunduan/views/data'
import type { LunduanCareerData } from '@/components/lunduan/views/lunduan-career.vue'
import type { LunduanDisasterData } from '@/components/lunduan/views/lunduan-disaster.vue'
import type { LunduanFamilyData } from '@/components/lunduan/views/lunduan-family.vue'
import type { LunduanHealthData } from '@/components/lunduan/views/lunduan-health.vue'
import type { LunduanLiunianData } from '@/components/lunduan/views/lunduan-liunian.vue'
import type { LunduanMarriageData } from '@/components/lunduan/views/lunduan-marriage.vue'
import type { LunduanOverviewData } from '@/components/lunduan/views/overview-data'
import type { LifeEvent } from '@/components/lunduan/views/lunduan-timeline.vue'
import { sampleInput, sampleResult, sampleView } from './lunduan-sample'

/** The same woman for the views of a whole judgement, which no server sends. Not in the product. */

const itemsOf = (...domains: string[]) => sampleView.allItems.filter(({ domain }) => domains.includes(domain))
const rulesOf = (...domains: string[]): RuleStatement[] =>
  itemsOf(...domains).map(({ verdict, title, text, timing }) => ({
    verdict: { ji: '吉', xiong: '凶', zhong: '中' }[verdict as LunduanTone],
    type: verdict as LunduanTone,
    name: title,
    duanyu: text,
    timing,
  }))
const textsOf = (...domains: string[]) => itemsOf(...domains).map(({ text }) => text)

const gods = ['食神', '伤官', '偏财', '正财', '七杀', '正官', '偏印', '正印', '比肩', '劫财']
const stars = [
  ['桃花'],
  [],
  ['驿马', '天乙'],
  [],
  ['冲财库'],
  ['禄神'],
  [],
  ['阳刃'],
  ['天乙', '禄神', '冲财库'],
  [],
]
const ganZhi = ['戊申', '己酉', '庚戌', '辛亥', '壬子', '癸丑', '甲寅', '乙卯', '丙辰', '丁巳']
const ratings = ['旺', '平', '极旺', '平', '旺', '平', '弱', '注意', '极旺', '平']

export const sampleDayun: LunduanDayunData = {
  currentDayunIndex: 1,
  timeline: sampleInput.daYun.map(({ pillar, startYear, endYear, startAge, isCurrent }, at) => ({
    startYear,
    endYear,
    startAge,
    isCurrent,
    ganZhi: pillar,
    gan: pillar.charAt(0),
    zhi: pillar.charAt(1),
    shiShen: gods[at]!,
  })),
  scores: [45, 52, 84, 38, 0].map((overallScore) => ({
    overallScore,
    dimensions: ['桃花运', '财运', '贵人运', '健康运', '事业运'].map((name, at) => ({
      name,
      score: Math.min(100, overallScore + at * 6 - 10),
      text: `${name}以平稳为主，遇到合适的年份可以多走一步。`,
    })),
    yearlyRatings: ganZhi.map((pillar, at) => ({
      year: 2028 + at,
      ganZhi: pillar,
      shiShen: gods[at]!,
      triggers: stars[at]!,
      rating: ratings[at]!,
      score: 50 + at * 4,
    })),
  })),
}

const riskYears: RiskYear[] = ganZhi.slice(0, 7).map((yearGanZhi, at) => ({
  year: 2028 + at,
  age: 29 + at,
  yearGanZhi,
  level: at % 3 ? 'mid' : 'high',
  reasons: ['流年冲日支', '官杀为忌'],
}))

export const sampleOverview: LunduanOverviewData = {
  dayGan: '丙',
  dayZhi: '寅',
  dayWX: '火',
  shenQiangRuo: '偏旺',
  gejuName: '伤官格',
  shenQiangDetail: {
    totalScore: 5,
    levelDesc: '帮身的力量占六成三。',
    deLing: { score: -1.5, desc: '生在丑月，火气收藏。' },
    deShi: { score: 2, desc: '月干丁火帮身。' },
    deDi: {
      score: 3,
      desc: '坐寅木长生。',
      tongGenDetails: [{ zhi: '寅', pos: '日支', gan: '丙', qiType: '中气', type: '比肩', csState: '长生' }],
    },
    changSheng: { summary: '日坐长生，时坐长生。' },
  },
  gejuDetail: { desc: '月令丑中己土透于年干。', trait: '聪明，有主见', xi: '财、印', ji: '官' },
  lackWX: ['水'],
  xiwuxing: ['金', '土'],
  jiwuxing: ['火', '木'],
  shiShenSummary: '印比偏重',
  shiShenChart: [
    {
      name: '印星',
      color: 'green',
      role: '学习与庇护',
      total: 2.4,
      details: [
        { name: '偏印', count: 2, gan: 0 },
        { name: '正印', count: 0, gan: 0 },
      ],
    },
    {
      name: '食伤',
      color: 'gold',
      role: '表达与作品',
      total: 1.5,
      details: [{ name: '伤官', count: 2, gan: 1 }],
    },
  ],
  wxCount: { 金: 1, 木: 3, 水: 0, 火: 2, 土: 2 },
  coreParams: [
    { name: '桃花', zhis: ['子'], desc: '人缘与感情' },
    { name: '驿马', zhis: ['巳', '申'], desc: '走动与变迁' },
  ],
  gejuSpecialDuanyu: [{ name: '伤官生财', desc: '才艺能换来收入。' }],
  jiaziDesc: { shortDuanyu: '丙寅日，坐长生。', longDesc: ['越学越有劲，朋友也多。'] },
  wuxingCaiyun: { overview: '财在西方，宜金属与金融。', trait: '稳中求进' },
  wuxingHangye: { industries: '金融、机械', direction: '西' },
  unifiedCount: sampleView.allItems.length,
  unifiedDuanyu: sampleView.allItems.map(({ title, text, verdict, timing, source }, at) => ({
    name: title,
    category: source,
    type: verdict as LunduanTone,
    timing,
    source,
    duanyu: at ? text : text.repeat(4),
  })),
  quickInsight: [{ label: '用神', value: '金' }],
}

export const sampleLiunian: LunduanLiunianData = {
  currentYear: { year: 2026, gan: '丙', zhi: '午', shiShen: '比肩', age: 27, triggers: ['阳刃'] },
  years: ganZhi.map((pillar, at) => ({
    year: 2028 + at,
    ganZhi: pillar,
    shiShen: gods[at]!,
    shiShenFull: gods[at]!,
    age: 29 + at,
    triggers: stars[at]!,
    isCurrentYear: !at,
  })),
  keyYears: { taohua: [{ year: 2032 }, { year: 2044 }], guiren: [{ year: 2030 }] },
  slShiye: textsOf('career').map((text) => ({ text })),
  slCaiyun: textsOf('wealth').map((text) => ({ text })),
  slJiankang: textsOf('health').map((text) => ({ text })),
  yearRulesStatic: textsOf('wealth', 'health'),
  yearRulesPrinciples: ['岁用天元，运用地支。'],
  getShishenLiunianDesc: (god) => [`${god}年，凡事先定主次。`],
  getYearRulesByType: (type) => (['财运', '天乙'].includes(type) ? textsOf('wealth') : []),
}

export const sampleMarriage: LunduanMarriageData = {
  spouseStar: '癸（正官）',
  spouseStarAlt: '壬（七杀）',
  isMale: false,
  spousePalace: { zhi: '寅', wuxing: '木', chongZhi: '申', desc: '坐偏印，相处重在交心。' },
  mingliHunyin: rulesOf('marriage'),
  marriageDuanyu: Array.from({ length: 35 }, (_, at) => `第${at + 1}条：有话当面说，别让旁人传。`),
  hunyin04: textsOf('marriage'),
}

export const sampleHealth: LunduanHealthData = {
  zangfuMap: {
    木: {
      zang: '肝',
      fu: '胆',
      status: '偏旺',
      count: 3,
      guan: '目',
      ti: '筋',
      qing: '怒',
      desc: '少熬夜，多舒展。',
    },
    水: {
      zang: '肾',
      fu: '膀胱',
      status: '缺',
      isRisk: true,
      count: 0,
      guan: '耳',
      ti: '骨',
      qing: '恐',
      desc: '多喝水，腰部保暖。',
    },
  },
  lackWX: ['水'],
  mingliJiankang: rulesOf('health'),
  mingliXiongyao: rulesOf('fortune'),
  healthDuanyu: textsOf('health'),
}

export const sampleEvents: LifeEvent[] = sampleResult.yingqiCombo.candidates.map(
  ({ year, age, ganzhi, duanyu }, at) => ({
    year,
    age: Number(age),
    yearGanZhi: ganzhi,
    desc: duanyu,
    ...(at ? { category: 'health', label: '健康' } : { category: 'wealth', label: '财运', level: 'high' }),
  }),
) as LifeEvent[]

export const sampleDestiny = { geju: itemsOf('destiny'), zonghe: itemsOf('overview', 'personality') }

export const sampleCareer: LunduanCareerData = {
  shiye: itemsOf('career'),
  caiyun: itemsOf('wealth'),
  wealth: {
    level: '中',
    score: 68,
    summary: '靠手艺，收得稳。',
    peakYears: ganZhi.slice(0, 7).map((yearGanZhi, at) => ({ year: 2028 + at, age: 29 + at, yearGanZhi })),
  },
}

export const sampleDisaster: LunduanDisasterData = {
  zaihuo: itemsOf('fortune'),
  deathRisk: {
    hasRisk: true,
    riskLevel: '中',
    summary: '这些年份按时体检，出行从容一些。',
    signals: [{ type: '冲', desc: '流年冲日支' }],
    highRiskYears: riskYears,
  },
  remedies: ['作息规律', { type: '出行', suggestion: '雨天慢行', reason: '驿马逢冲' }],
}

export const sampleFamily: LunduanFamilyData = {
  liuqin: itemsOf('marriage'),
  children: { count: 2, summary: '孩子独立，像朋友一样相处。', signals: [{ desc: '时柱见财' }] },
  parentsRisk: {
    hasRisk: true,
    overallSummary: '多陪父母体检。',
    father: { riskLevel: 'low' },
    mother: { summary: '换季时多问一句。', highRiskYears: riskYears.slice(0, 3) },
  },
}
