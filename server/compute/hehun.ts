import type { HehunAnswer, HehunItem, HehunRule } from '../../contracts/bazi/match.ts'
import { elementCounts } from '../methods/bazi/match/elements.ts'
import { oldMethod } from '../methods/bazi/match/old-method.ts'
import { aimOf, readParty } from '../methods/bazi/match/person.ts'
import { judgePair, type MatchAim } from '../methods/bazi/match/rules.ts'
import { beijingNow } from '../calendar/moment.ts'
import type { Compute } from '../frame/call.ts'

interface Words {
  /** By the share of the rules that are met: from three, six and nine of twelve on. */
  grades: [from: number, level: string, summary: string][]
  /** For a rule that isn't met. */
  advices: Partial<Record<HehunRule, string>>
}

/** For two of the same sex or of one family, whom the old grades of a marriage don't fit. */
const bonds: Words['grades'] = [
  [9, '合得来的缘分', '多数条件相合，日常相处不费力。'],
  [6, '不错的缘分', '合处多于不合处，把不合的几条说开，就处得长。'],
  [3, '要经营的缘分', '不合处偏多，要靠耐心和约定来补。'],
  [0, '要多了解的缘分', '多数条件不合，多花些时间在一起。'],
]

const words: Record<MatchAim, Words> = {
  couple: {
    grades: [
      [9, '上等婚', '多数条件相合，根基稳，日常相处不费力。'],
      [6, '中等婚', '合处多于不合处，把不合的几条说开，就是踏实的一对。'],
      [3, '下等婚', '不合处偏多，要靠耐心和约定来补。'],
      [0, '差婚姻', '多数条件不合，凡事多商量，多花些时间在一起。'],
    ],
    advices: {
      shengxiao: '两边的亲戚往来，先定好规矩。',
      nayin: '意见不同时，先做两人都同意的那一件。',
      hungong: '家里给彼此留一处自己的地方。',
      shizhu: '往后怎么住、钱怎么用，两人先商量好。',
      nianzhu: '大事上多听两边家里人的顾虑，再自己决定。',
      yongshen: '多做对方缺的那类事，少在对方累时添事。',
      shishen: '主动说出在意对方的话，别等对方来猜。',
      tiaohou: '一方急时另一方缓一缓，作息尽量一致。',
      kongwang: '答应的事写下来，做到了再许下一件。',
      xingge: '争执不过夜，先说事，再说感受。',
      taohua: '和朋友的往来让对方知道。',
      shensha: '每周留一段只属于两个人的时间。',
    },
  },
  work: {
    grades: [
      [9, '上等搭档', '想法和步子都对得上，分好工就能放手做。'],
      [6, '中等搭档', '合处多于不合处，把权责写清楚，就能做得长。'],
      [3, '下等搭档', '不合处偏多，从一件小事试起，合适了再加码。'],
      [0, '勉强搭档', '多数条件不合，钱和主意都别绑在一起。'],
    ],
    advices: {
      shengxiao: '开工前把各自做事的习惯说一遍。',
      nayin: '意见不同时，先做两人都同意的那一件。',
      hungong: '每块事只由一个人拍板。',
      shizhu: '三年后想做成什么样，现在就对一遍。',
      nianzhu: '出资、分红和退出的办法都写进合同。',
      yongshen: '对方不擅长的那块由你接手，反过来也一样。',
      tiaohou: '一方催得急时，另一方负责核对。',
      kongwang: '口头答应的事当天补成文字。',
      xingge: '吵起来就停十分钟，回来只谈数字。',
    },
  },
  kin: {
    grades: bonds,
    advices: {
      shengxiao: '习惯不同的地方，各让一点。',
      nayin: '意见不同时，先做两人都同意的那一件。',
      hungong: '家里给彼此留一处自己的地方。',
      shizhu: '想做的事各说各的，不急着说服对方。',
      nianzhu: '大事上多听一听对方的顾虑。',
      yongshen: '对方不拿手的事，多搭一把手。',
      tiaohou: '一方急时另一方缓一缓，作息尽量一致。',
      kongwang: '答应的事要做到，做不到就早点说。',
      xingge: '争执不过夜，先说事，再说感受。',
    },
  },
}

export const compute: Compute = ({
  baziA,
  baziB,
  genderA,
  genderB,
  matchType,
  areRelatives,
}): HehunAnswer => {
  const now = beijingNow()
  const one = readParty(baziA, genderA, '甲方', now)
  const other = readParty(baziB, genderB, '乙方', now)
  const aim = aimOf([one, other], matchType, areRelatives)
  const { advices } = words[aim]
  const isOfOneSex = one.cast.isMale === other.cast.isMale
  const grades = aim === 'couple' && isOfOneSex ? bonds : words[aim].grades
  const dimensions = judgePair(one, other, aim)
  const items = Object.entries(dimensions) as [HehunRule, HehunItem][]
  const passCount = items.filter(([, { pass }]) => pass).length
  const [, level, summary] = grades.find(([from]) => (passCount / items.length) * 12 >= from)!
  const failed = items.filter(([, { pass }]) => !pass).sort(([, a], [, b]) => a.score - b.score)
  return {
    totalScore: Math.round(items.reduce((sum, [, { score }]) => sum + score, 0) / items.length),
    level,
    summary: `${one.name}与${other.name}符合${passCount}条，共判${items.length}条，属${level}。${summary}`,
    dimensions: {
      ...dimensions,
      wuxing: { wxA: elementCounts(one.cast.pillars), wxB: elementCounts(other.cast.pillars) },
    },
    advice: failed.slice(0, 4).map(([key]) => advices[key]!),
    passCount,
    totalCount: items.length,
    isOfKin: aim === 'kin',
    // It speaks of husband and wife.
    mangpaiKoujue: aim === 'couple' ? oldMethod(one, other) : null,
  }
}
