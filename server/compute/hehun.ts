import type { HehunAnswer, HehunItem, HehunRule } from '../../contracts/bazi/match.ts'
import type { Relation } from '../../contracts/relation.ts'
import { babyNote, say, type Line } from '../classics/listener.ts'
import { elementCounts } from '../methods/bazi/match/elements.ts'
import { oldMethod } from '../methods/bazi/match/old-method.ts'
import { readParty, relationOfMatch } from '../methods/bazi/match/person.ts'
import { judgePair } from '../methods/bazi/match/rules.ts'
import { lunarAge } from '../calendar/lunar-date.ts'
import { beijingNow } from '../calendar/moment.ts'
import type { Compute } from '../frame/call.ts'

interface Words {
  /** By the share of the rules that are met, in twelfths. Random pairs are mostly of the second grade, whatever is judged. */
  grades: [from: number, level: string, summary: string][]
  /** For a rule that isn't met. */
  advices: Partial<Record<HehunRule, Line>>
}

/** For two of the same sex, of one family or in friendship, whom the old grades of a marriage don't fit. */
const bondsFrom = (best: number, good: number, fair: number): Words['grades'] => [
  [best, '合得来的缘分', '多数条件相合，日常相处不费力。'],
  [good, '不错的缘分', '合得来的地方够多，把不合的说开，就处得长。'],
  [fair, '要经营的缘分', '不合处偏多，要靠耐心和约定来补。'],
  [0, '要多了解的缘分', '多数条件不合，多花些时间在一起。'],
]

const familyAdvices: Words['advices'] = {
  shengxiao: '习惯不同的地方，各让一点。',
  nayin: '意见不同时，先做两人都同意的那一件。',
  hungong: '各人的东西各人放，不替对方做主。',
  shizhu: '想做的事各说各的，不急着说服对方。',
  nianzhu: {
    text: '大事上多听一听对方的顾虑。',
    child: '拿主意以前，也问问孩子想怎样。',
    youth: '大事上多听一听对方的顾虑。',
  },
  yongshen: '对方不拿手的事，多搭一把手。',
  tiaohou: '一方急时另一方缓一缓，先把话听完。',
  kongwang: '答应的事要做到，做不到就早点说。',
  xingge: '争执不过夜，先说事，再说感受。',
}

const words: Record<Relation, Words> = {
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
      [5, '中等搭档', '合得来的地方够多，把权责写清楚，就能做得长。'],
      [2, '下等搭档', '不合处偏多，从一件小事配合起，顺手了再加码。'],
      [0, '勉强搭档', '多数条件不合，钱和主意都别绑在一起。'],
    ],
    advices: {
      shengxiao: '开工前把各自做事的习惯说一遍。',
      nayin: '意见不同时，先做两人都同意的那一件。',
      hungong: '每块事只由一个人拍板。',
      shizhu: '往后想做成什么样，现在就对一遍。',
      nianzhu: '谁出多少、谁得多少，开工前写下来。',
      yongshen: '对方不擅长的那块由你接手，反过来也一样。',
      tiaohou: '一方催得急时，另一方负责核对。',
      kongwang: '口头答应的事当天补成文字。',
      xingge: '争起来就停十分钟，回来只谈事实。',
    },
  },
  parent: {
    grades: bondsFrom(10, 6, 3),
    advices: {
      ...familyAdvices,
      hungong: {
        text: '进房间先敲门，东西也别替对方收拾。',
        child: '留一个角落，由孩子自己收拾。',
        youth: '进房间先敲门，东西也别替对方收拾。',
      },
    },
  },
  kin: {
    grades: bondsFrom(10, 6, 3),
    advices: {
      ...familyAdvices,
      nianzhu: { text: '照顾长辈的钱和力，谁出多少先商量好。', child: '东西轮着用，谁先谁后说好。' },
    },
  },
  friend: {
    grades: bondsFrom(9, 5, 2),
    advices: {
      shengxiao: { text: '一起出门前，先说好几点走、花多少。', child: '出去玩以前，先说好去哪里、几点回。' },
      nayin: '意见不同时，先做两人都同意的那一件。',
      hungong: { text: '结伴旅行也留半天，各逛各的。', child: '一起玩也留一会儿，各玩各的。' },
      shizhu: '想做的事不必一样，做成了都告诉对方。',
      nianzhu: { text: '借钱写明数目和归还的日子，交情才不受累。', child: '借来的东西，用完就还。' },
      yongshen: '对方不拿手的事搭一把手，自己不会的也开口问。',
      tiaohou: { text: '一方急时另一方缓一缓，消息晚点回也没关系。', child: '一方急时，另一方等一等。' },
      kongwang: '约好的事提前一天再说一声，来不了就早点讲。',
      xingge: '争起来先停一停，隔天再说那件事。',
    },
  },
}

export const compute: Compute = ({ baziA, baziB, genderA, genderB, ...asked }): HehunAnswer => {
  const now = beijingNow()
  const one = readParty(baziA, genderA, '甲方', now)
  const other = readParty(baziB, genderB, '乙方', now)
  const aim = relationOfMatch(one, other, asked)
  const listener = {
    ages: [one, other].map(({ cast }) => lunarAge(cast.lunar, cast.thisYear)),
    relation: aim,
  }
  const note = babyNote([one, other].map(({ name }, at) => ({ name, age: listener.ages[at]! })))
  const { advices } = words[aim]
  const isOfOneSex = one.cast.isMale === other.cast.isMale
  const grades = aim === 'couple' && isOfOneSex ? bondsFrom(9, 6, 3) : words[aim].grades
  const dimensions = judgePair(one, other, aim)
  const items = Object.entries(dimensions) as [HehunRule, HehunItem][]
  const passCount = items.filter(([, { pass }]) => pass).length
  const [, level, summary] = grades.find(([from]) => (passCount / items.length) * 12 >= from)!
  const failed = items.filter(([, { pass }]) => !pass).sort(([, a], [, b]) => a.score - b.score)
  return {
    totalScore: Math.round(items.reduce((sum, [, { score }]) => sum + score, 0) / items.length),
    level,
    gradedAs: aim === 'work' ? 'partners' : aim === 'couple' && !isOfOneSex ? 'marriage' : 'bond',
    summary: `${note}${one.name}与${other.name}符合${passCount}条，共判${items.length}条，属${level}。${summary}`,
    dimensions: {
      ...dimensions,
      wuxing: { wxA: elementCounts(one.cast.pillars), wxB: elementCounts(other.cast.pillars) },
    },
    advice: failed.slice(0, 4).map(([key]) => say(listener, advices[key]!)),
    passCount,
    totalCount: items.length,
    relation: aim,
    isOfKin: aim !== 'couple' && aim !== 'work',
    // It speaks of husband and wife.
    mangpaiKoujue: aim === 'couple' ? oldMethod(one, other) : null,
  }
}
