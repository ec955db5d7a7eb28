import type { AstrologyPointKey } from '../../../../../contracts/astrology.ts'
import type { Relation } from '../../../../../contracts/relation.ts'
import type { Line } from '../../../../classics/listener.ts'

/** What people want to know of somebody who is no partner, and the planets that answer it. */
interface PairQuestion {
  title: string
  keys: AstrologyPointKey[]
  /** By the closest aspect between these planets of the two. */
  easy: Line
  hard: Line
  none: Line
}

const money: AstrologyPointKey[] = ['Venus', 'Jupiter', 'Saturn']

export const pairQuestions: Record<Relation, PairQuestion[]> = {
  couple: [],
  parent: [
    {
      title: '管多少',
      keys: ['Sun', 'Moon', 'Saturn'],
      easy: '管的人有分寸，被管的人也听得进，大事照旧商量着来',
      hard: '一个管得紧，一个想自己来，非管不可的留三件，别的放手',
      none: '谁也不压着谁，要紧的事得有人先开口问',
    },
  ],
  kin: [
    {
      title: '遇事搭把手',
      keys: ['Sun', 'Mars', 'Jupiter', 'Saturn'],
      easy: '家里有事叫得动，一个出面，一个出力',
      hard: '家里有事时一个嫌慢，一个嫌急，谁管哪样先分好',
      none: '要帮忙就直接开口，等对方想到会等很久',
    },
  ],
  friend: [
    {
      title: '借钱',
      keys: money,
      easy: { text: '可以借，数目和日子说定，不容易伤和气', child: '东西可以借，用完就还' },
      hard: {
        text: '少借为好，两个人对钱的松紧不一样，借也别超过自己亏得起的数',
        child: '借东西以前先问一声，弄坏了要赔',
      },
      none: { text: '小钱可以借，大钱写张借条', child: '东西可以借，记得是谁的' },
    },
    {
      title: '一起出门',
      keys: ['Moon', 'Mercury', 'Mars', 'Jupiter'],
      easy: { text: '合适，走多快、歇多久都合得来', child: '合适，想去的地方差不多' },
      hard: { text: '先走近处，一个要赶路，一个要歇脚，留半天各走各的', child: '去哪里先说好，轮流挑' },
      none: { text: '先一起过个周末，合得来再走远', child: '先在附近玩，合得来再走远' },
    },
  ],
  work: [
    {
      title: '谁做主',
      keys: ['Sun', 'Mars', 'Saturn'],
      easy: '不用争，各管拿手的那块，大事一起定',
      hard: '都想说了算，每块事写明由谁拍板',
      none: '谁也不抢着做主，先说好意见不同时听谁的',
    },
    {
      // They may share a firm, an office or an order.
      title: '钱怎么算',
      keys: money,
      easy: '看钱的眼光相近，谁该得多少当面谈一次，就能一直用',
      hard: '一个算得细，一个算得宽，数目和日子都写下来，再动手',
      none: '别靠默契，谁出多少、谁得多少先写下来',
    },
  ],
}
