import type { Line } from '../classics/listener.ts'

/** What to do with a year, by what its stem is to the day's. */

export type Luck = '吉' | '平' | '宜守'

const luckOrder: Luck[] = ['吉', '平', '宜守']

const read = (table: string) =>
  new Map(
    table
      .trim()
      .split('\n')
      .map((row) => row.trim().split(' '))
      .map(([god, ...texts]) => [god!, texts]),
  )

/** When the year is good, when it is even, and when it is better to wait. */
const working = read(`
  比肩 朋友和同行肯出力，适合一起做事。 来往多，账目分清就好。 合伙和借钱的事先放一放。
  劫财 敢闯就有机会，拉上信得过的人。 应酬多，给开销定个数。 大额的钱看紧些，过一夜再决定。
  食神 手艺有人欣赏，慢工出细活。 日子舒服，挑一件事做完。 把手上的事收尾，不开新摊子。
  伤官 想法有人听，适合拿出作品。 点子多，说服自己人就能做。 话说七分，新主意留到明年。
  偏财 机会从人情里来，多出去走动。 进出都多，记账就不乱。 不追高，不借债，等看清楚再动。
  正财 收入稳中有升，适合添置和储蓄。 收入平稳，大额开销分两次决定。 精打细算过日子，备用金要补足。
  七杀 能独当一面，接下的难事会变成资历。 忙一些，先做最要紧的一件。 期限谈宽一点，不必硬撑。
  正官 位置和名声都往上走，主动争取。 责任多一些，按规矩办最省心。 文件和期限看仔细，少出头。
  偏印 适合钻研一门新本事。 适合充电，不急着出成绩。 想得多的时候，找人说一说。
  正印 有人指点，读书、考证、置业都合适。 有经验的人帮得上忙，多请教。 慢下来休整，把身体养好。
`)

/** For those who have done their share: good or even, and quiet. */
const late = read(`
  比肩 老朋友走动多，日子热闹。 来往清静些，正好歇歇。
  劫财 出门有伴，玩得开心。 不替人担保就安稳。
  食神 有口福，家里常有好吃的。 吃得清淡些，早点歇着。
  伤官 爱好有人陪，手艺有人学。 少争长短，多听听戏。
  偏财 会有意外的小收获。 推销上门的，先问过家里人。
  正财 手头宽松，想添的可以添。 大额开销和家里人商量了再定。
  七杀 精神头足，能帮家里拿主意。 重活交给晚辈去做。
  正官 家里的大事都愿意听你一句。 操心的事慢慢来，不赶时间。
  偏印 静下来学点新鲜的，越学越有意思。 想不开的事，说给老友听。
  正印 身边有人照应，心里踏实。 适合静养，看看书、晒晒太阳。
`)

const young = read(`
  比肩 朋友多，玩得开心，学会分享。
  劫财 好胜心强，输了也夸一夸。
  食神 爱吃爱玩，多给一点动手的时间。
  伤官 爱说爱画，让孩子把话说完。
  偏财 对外面的事好奇，多带出去走走。
  正财 学着管自己的东西，用完放回原处。
  七杀 胆子大，多带去运动，也教着当心。
  正官 开始守规矩，约好的事会照做。
  偏印 爱问为什么，陪着一起找答案。
  正印 坐得住，适合养成读书的习惯。
`)

/** For those who still learn: good or even, and quiet. */
const youth = read(`
  比肩 和同学互相带着学，进步快。 少和人比，按自己的步子来。
  劫财 朋友多，一起做的事容易成。 零花钱定个数，不跟着别人花。
  食神 才艺有人欣赏，可以拿出来。 容易松下来，每天定好学习的钟点。
  伤官 想法新，作品和比赛都有机会。 话说七分，和老师顶起来不划算。
  偏财 见世面的机会多，多出去看看。 好玩的事多，先把手上的功课做完。
  正财 动手能力长得快，适合学一门实用的本事。 花钱记个账，大件和家里商量。
  七杀 考试和比赛敢拼，也压得住场。 功课压力大，睡够觉比熬夜管用。
  正官 名次和名声都往上走。 考试的规矩和日子看仔细。
  偏印 钻得进去，冷门的也学得好。 想得多的时候，找信得过的人说说。
  正印 有老师指点，读书考试都顺。 不急着出成绩，把基础补牢。
`)

/** What to do with a year; whom it is said to decides in which words. */
export function yearText(god: string, luck: Luck): Line {
  const isQuiet = luck === '宜守' ? 1 : 0
  return {
    text: working.get(god)![luckOrder.indexOf(luck)]!,
    child: young.get(god)![0]!,
    youth: youth.get(god)![isQuiet]!,
    late: late.get(god)![isQuiet]!,
  }
}
