import type { Passage } from '@contracts/bazi/assist'
import { relationByRole, type Relation } from '@contracts/relation'
import { ownRole } from '@/utils/people/people'

/** What a second person is to the one on the chart, and how that changes a comparison. */

const ofFamily = '（仅分析各自恋爱观，非恋爱配对），重点关注亲情与相处模式。'

const focuses: Record<Exclude<Relation, 'couple'>, string> = {
  parent: ofFamily,
  kin: ofFamily,
  work: '，重点关注合作与职场相处。',
  friend: '，重点关注友情互动。',
}

/** Beside a child nothing is said of love. `chartRole` is that of the person on the chart: a role is one to the user. */
export function roleHint(role: string, isLoveTold: boolean, chartRole = ''): string {
  if (!isLoveTold) return '年纪还小，只看性格与相处。'
  if (chartRole && chartRole !== ownRole) return ''
  if (!role) return ''
  const relation = relationByRole(role)
  if (relation === 'couple') return `对方为您的${role}，将展示完整的爱情配对解读。`
  return relation
    ? `对方为您的${role}，爱情维度已切换为「爱情观」对比${focuses[relation]}`
    : `对方身份为「${role}」，爱情维度已切换为「爱情观」对比，可结合各维度综合参考。`
}

/** For two who get on very well, well, and not so well. */
type ByFit = [best: string, good: string, fair: string]

const together: Record<Exclude<Relation, 'couple'>, { title: string; texts: ByFit; ofChild?: ByFit }> = {
  parent: {
    title: '家人相处',
    texts: [
      '话说得到一处，常聊一聊，两边都高兴。',
      '大事商量着来，小事各随各的。',
      '先听完对方的，再说自己的，一次只谈一件事。',
    ],
    ofChild: [
      '玩得到一处，常留些时间只陪着玩。',
      '大事由大人定，小事让孩子自己挑。',
      '话说慢一点，一次只讲一件事。',
    ],
  },
  kin: {
    title: '家人相处',
    texts: [
      '有事叫得动，平时也多走动。',
      '帮忙时说明是送还是借，来往才长久。',
      '少替对方拿主意，等开口了再帮。',
    ],
    ofChild: [
      '玩得到一处，好东西也舍得分。',
      '东西轮着用，谁先谁后说好。',
      '各有各的玩法，分开玩一会儿再凑到一起。',
    ],
  },
  friend: {
    title: '朋友来往',
    texts: [
      '约起来痛快，来往不必算得太细。',
      '聊得来就多见面，钱上的事先说好。',
      '不必事事同路，有一样聊得来就够了。',
    ],
    ofChild: [
      '玩得到一处，有好玩的先想到对方。',
      '借来的东西用完就还，就能一直玩得好。',
      '不必样样一起玩，有一样合得来就够了。',
    ],
  },
  work: {
    title: '一起共事',
    texts: [
      '分好工就能放手做，做成了当面说一声功劳。',
      '日常配合不费力，要紧的日子写下来。',
      '先说定谁做什么、哪天交，再谈怎么做。',
    ],
  },
}

/** What the hint above promises. A couple has its own reading. `isOfChild`: one of the two is a child. */
export function togetherAs(relation: Relation, score: number, isOfChild: boolean): Passage | null {
  if (relation === 'couple') return null
  const { title, texts, ofChild = texts } = together[relation]
  const [best, good, fair] = isOfChild ? ofChild : texts
  return { title, text: score >= 80 ? best : score >= 60 ? good : fair }
}
