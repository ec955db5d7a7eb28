import { branchRelation, type BranchRelation } from '../../calendar/branch-relations.ts'
import { lineOf, type Line } from '../../classics/listener.ts'

/** How the day's branch meets the four branches of a birth, and what one makes of it. */

interface Tie {
  name: string
  /** For the tag: what it feels like. */
  word: string
  text: Line
}

const ties: Partial<Record<BranchRelation, Tie>> = {
  六冲: {
    name: '相冲',
    word: '多变动',
    text: lineOf('安排容易变动，留些余地，重要的话当面确认。 | 安排容易变动，变了就换一样玩。'),
  },
  六合: { name: '六合', word: '易投合', text: lineOf('容易说到一处，有事今天开口。 | 和谁都玩得到一处。') },
  同支: {
    name: '伏吟',
    word: '旧事重提',
    text: lineOf('旧事容易重提，没做完的适合今天做完。 | 没玩完的适合接着玩。'),
  },
  相刑: {
    name: '相刑',
    word: '需磨合',
    text: lineOf('容易较劲，话放慢说，细节多看一遍。 | 容易较劲，急了就先歇一歇。'),
  },
  相害: {
    name: '相害',
    word: '说清楚',
    text: lineOf('容易有小误会，有话早说。 | 容易有小误会，委屈了就说出来。'),
  },
  三合: {
    name: '相合',
    word: '有帮手',
    text: lineOf('容易找到帮手，两个人做比一个人快。 | 容易找到玩伴，两个人玩比一个人有意思。'),
  },
}

/** The same branch again is an echo, also where it would punish itself. */
export const tieOf = (natal: string, today: string): Tie | undefined =>
  ties[natal === today ? '同支' : branchRelation(natal, today)]
