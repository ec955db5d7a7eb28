import type { TutingMonthReading } from '../../../contracts/tuting.ts'
import { elementRelation, type ElementRelation } from '../../calendar/element-relation.ts'
import { branchElement, branches } from '../../calendar/ganzhi.ts'
import { lunarMonthName } from '../../calendar/lunar-date.ts'
import { monthPillar } from '../../calendar/pillars.ts'
import { trigramElement } from '../../classics/hexagram-layout.ts'
import { lineOf, say, type Line, type Listener } from '../../classics/listener.ts'

/** The lunar month's branch, whatever solar term falls into it: the first month is 寅. */
export const branchOfMonth = (month: number): string => branches[(month + 1) % 12]!

interface Advice {
  /** How the trigram at rest and the month stand to each other. */
  basis: (body: string, month: string) => string
  /** For the first and the second month of a season, then for the four that end one: 辰 未 戌 丑. */
  texts: [first: Line, second: Line, ...last: [Line, Line, Line, Line]]
}

const advices: Record<ElementRelation, Advice> = {
  isBornBy: {
    basis: (body, month) => `${month}生体卦${body}`,
    texts: [
      lineOf('有人主动来帮，宜趁早开口、开头。 | 有人愿意陪着你，新本事趁早开头。'),
      lineOf('助力最足，要紧的事放在这个月办。 | 帮手最多，想学的新本事放在这个月学。'),
      { text: '春末有人牵线，多走动，托人的事有回音。', child: '春末会认识新伙伴，多出门走走。' },
      {
        text: '年中得长辈或上司照应，宜请教，不宜独断。',
        child: '年中得长辈和老师照应，不懂就问。',
        late: '年中有人照应，遇事和家里人商量。',
      },
      lineOf('秋末见成果，旧相识带来好消息。 | 秋末见成果，好久不见的伙伴又一起玩。'),
      lineOf('年底人情圆满，该谢的人当面去谢。 | 年底处处有人疼，该谢的人当面说谢谢。'),
    ],
  },
  same: {
    basis: (body, month) => `${month}与体${body}比和`,
    texts: [
      lineOf('同道渐多，宜与人结伴做事。 | 伙伴渐多，一起玩、一起学。 | 来往的人渐多，宜结伴出门。'),
      lineOf('心气相合，照原来的步子走就顺。 | 和身边的人玩得拢，作息照旧就好。'),
      lineOf('春末内外平稳，把前面开的头接着做完。 | 春末平平稳稳，前面学的接着学。'),
      { text: '年中不增不减，宜盘点手上的事，理清先后。', child: '年中平平稳稳，宜把学过的再理一遍。' },
      {
        text: '秋末守住已有的，合伙的账目当面说清。',
        child: '秋末守住好习惯，和伙伴说好谁先谁后。',
        late: '秋末守住已有的，钱上的事当面说清。',
      },
      '年底安稳，宜陪家人，新事留到明年。',
    ],
  },
  rules: {
    basis: (body, month) => `体卦${body}克${month}`,
    texts: [
      lineOf('事情要靠自己推动，先难后得。 | 自己动手的时候多，先难后易。'),
      {
        text: '下力气就有收获，财可求，人会累。',
        child: '下力气就有收获，人会累。',
        late: '下力气就有收获，人会累。',
      },
      lineOf('春末忙而有得，一次只抓一件事。 | 春末学得多，一次只学一样。'),
      {
        text: '年中可以收回前面的本钱，催一催欠账。',
        child: '年中看得见前面用功的结果。',
        late: '年中适合理一理手头的旧账。',
      },
      lineOf('秋末能拿下久拖的事，态度要坚决，话要和气。 | 秋末能学会久学不会的本事。'),
      {
        text: '年底靠勤快补上缺口，别把辛苦钱花在面子上。',
        child: '年底靠勤快补上缺口，压岁钱存一份。',
        late: '年底把缺的慢慢补上，面子上的开销省一省。',
      },
    ],
  },
  bears: {
    basis: (body, month) => `体卦${body}生${month}`,
    texts: [
      { text: '为人出力多，开销先行，凡事留余地。', child: '帮人的时候多，自己的事也要做完。' },
      { text: '精力和钱财都往外走，少揽事，多休息。', child: '容易累，少安排几样，多休息。' },
      {
        text: '春末来往多，量力而为，不作担保。',
        child: '春末热闹多，玩够了早点睡。',
        late: '春末来往多，量力而为，不替人担保。',
      },
      { text: '年中容易疲倦，大件开支缓一缓。', child: '年中容易疲倦，作息排松一些。' },
      {
        text: '秋末为家里人操心，花钱要有数。',
        child: '秋末花钱要有数，想要的排个先后。',
        late: '秋末为家里人操心，花钱要有数。',
      },
      {
        text: '年底用度大，先留出过年后的本钱。',
        child: '年底花钱多，压岁钱留一半。',
        late: '年底用度大，先留出过年后的家用。',
      },
    ],
  },
  isRuledBy: {
    basis: (body, month) => `${month}克体卦${body}`,
    texts: [
      lineOf('阻力初现，宜缓一步，不与人争。 | 容易不顺心，慢一点来，不和人抢。'),
      lineOf('压力最重，大事不宜动手，留意身体和口舌。 | 容易累，也容易闹脾气，早点睡，出门添件衣。'),
      { text: '春末多牵制，合同和承诺看仔细再答应。', child: '春末规矩多，答应的事做得到再答应。' },
      lineOf('年中受人约束，按规矩办，不走捷径。 | 年中规矩多，照着做就顺。'),
      { text: '秋末防小人和旧账，争执宜找人调解。', child: '秋末容易和人争，请大人来评一评。' },
      lineOf('年底诸事拖延，出门谨慎，静守为安。 | 年底容易拖拉，出门当心，多在家里歇歇。'),
    ],
  },
}

const seasonEnds = [...'辰未戌丑']

/** 体用 of the upper trigram, in which nothing moves, with each month of a year. */
export function readMonths(body: string, yearStem: string, listener: Listener): TutingMonthReading[] {
  return Array.from({ length: 12 }, (_, at) => {
    const branch = branchOfMonth(at + 1)
    const element = branchElement(branch)
    const { basis, texts } = advices[elementRelation(trigramElement(body), element)]
    const end = seasonEnds.indexOf(branch)
    return {
      index: at + 1,
      label: `${lunarMonthName({ month: at + 1, isLeap: false })} ${monthPillar(yearStem, branch)}`,
      texts: [
        basis(body + trigramElement(body), branch + element),
        say(listener, texts[end < 0 ? at % 3 : end + 2]!),
      ],
    }
  })
}
