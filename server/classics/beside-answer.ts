import type { Answer, QuestionKind } from '../../contracts/answer.ts'

/**
 * What old sayings on single signs may still say beside the answer to a question. The answer has weighed the whole chart;
 * a single sign may say the opposite of the very matter asked, and nobody can act on both.
 */

/** Any of the phrases, which blanks part. */
const anyOf = (phrases: string) => new RegExp(phrases.trim().split(/\s+/).join('|'))

const money = '财 钱 得利 名和利 破费 获利 收益 收获 [增进]益 损失 流失 损耗 耗损 耗费 花费 破耗 散失 进账'
const trade = `${money} 经商 买卖 交易 生意 开业 开张 开店`
const deal = '交易 合谋 合伙 合作 契约 结交 讲和 双方 受骗 嫌隙 和合'
const home = '宅 房 屋 田 搬 迁居 修造 安家 门户 坟'
const post = '升 职 求官 占官 仕 官贵 上任 任命 在位 受赏 事业 求名 名声 名和利 荣 嘉奖'
const arrival = '要找的人 找人 行人 盼 远行的人 等的 出门在外 远归 走散 途中 消息 音信 文书 来信 书信'
const lost = '要找的人 等的人 丢失 遗失 失物 失财 失去的 走失 失窃 失而 流失 损失 盗 贼 逃 偷'
const heart = `
  婚 嫁 夫妻 配偶 伴侣 感情 私情 姻缘 两口子 伤己也伤人 [男女]方 彼此 情意 留不住 相背 亲近 猜疑 嫌隙 和合 等的人`

/** How the sayings speak of a matter. */
const words: Partial<Record<QuestionKind, string>> = {
  求财: money,
  讨债: `${money} 讨债`,
  借钱: money,
  生意: trade,
  买卖: `${trade} ${deal}`,
  合作: deal,
  买房: home,
  住宅: home,
  工作: post,
  离职: post,
  感情: heart,
  外遇: heart,
  失物: lost,
  走失: lost,
  行人: arrival,
  消息: arrival,
  文书: '文书 文件 契约 手续 印信 文字',
  考试: '考 求名 读书 求学 文名 功名 文书',
  出行: '远行 出行 外出 出门 路 途中 行船 动身 同行 客居',
  见人: '要找的人 等的人 找人 贵人 访人 求见 见面 相见 会面 长官 上级',
  比赛: '胜 败 争 动手 出击',
  官司: '争执 相争 理亏 得理 讼 官司 官非 官事 公事 占官 处罚 受罚 断案 判 牢',
  疾病: '病 疾 康复 身体 体弱 休息 劳累 上火 医 伤身 耳和肾',
  孕育: '孕 生育 生产 临产 子嗣 子孙 小孩 添',
  家人: '家人 家里 家中 家宅 父母 长辈 老人 老母 兄弟 子女 子孙 晚辈 小孩 孩子 骨肉',
}

const matters = new Map(Object.entries(words).map(([kind, phrases]) => [kind, anyOf(phrases)]))

/** They speak of any matter, and so of the one asked: go ahead. */
const ahead = anyOf(`
  各类事情 其他事情都 百事[可都] [诸凡]事(?!不) 私事都能 谋大?事(?!不) 所谋(?!求?不) 计划能 动用 可成 都能成
  求事可成 事情能成 心愿能成 能成功 求得 所求得 能到手 有着落 有出路 结局[能有] 大胜 时机正好 不必太费力
  前进(?!会|受) 进取 主动有利 步步 趁势 抓紧 早办 当断 果断`)

/** The same: hold back. */
const back = anyOf(`
  百事[不受] [谋举诸凡]事不 [所谋]求不 别的事 私事都难 做什么 计划难 形势不利 处境 前路 上下不通 结局要 忧滞
  [宜固坚留静]守 可以守 守[着成而好] 宜静 不宜[举动进开] 不要动 不要前进 前进[会受] 动则 想动 无所进展 拖延
  强求 硬撑 缓一步 退[一为让] 后退有利 等待(?!的) 时机未到 停[下一] 收敛`)

/** "宜求医、婚姻和交易" or "求财、婚事都有人帮" in its parts: what holds for all things stands before or behind them. */
const enumeration =
  /^((?:.*时主|(?:此方|也)?(?:不宜|不利|适合|宜|利|主|谨?防))?)(.+?)((?:都|各有).+|[有不]利|有望|[大也]?吉)?([，；。]?)$/

/** Commas between clauses, but for those behind an opening that says nothing alone. */
const openings = /(?<=(?<!旧名吓人|课内.|属[阴阳])，)/

/** "" when nothing else is left. */
function without(clause: string, spoken: RegExp): string {
  if (!spoken.test(clause)) return clause
  const [, head = '', things = '', tail = '', end = ''] = enumeration.exec(clause) ?? []
  const all = things.split(/、|(?<![讲不])和(?![合气睦悦])/)
  const left = all.filter((thing) => !spoken.test(thing))
  // It may be said by several parts together: "宜守".
  if (!left.length || left.length === all.length || (!head && !tail)) return ''
  return head + left.join('、') + (left.length > 1 ? tail : tail.replace(/^都/, '')) + end
}

/** The text without what it says of the matter asked, and of any matter against the answer. "" when nothing is left. */
export function besideAnswer(text: string, answer: Pick<Answer, 'kind' | 'grade'> | null): string {
  if (!answer) return text
  const { kind } = answer
  const matter = matters.get(kind)
  // Who hears that he may stay isn't told to go ahead, nor to hold back who had better leave.
  const grade = kind === '离职' ? 0 : answer.grade
  const contrary = kind === '天气' ? [] : [...(grade > 0 ? [] : [ahead]), ...(grade < 0 ? [] : [back])]
  const unsaid = matter ? [matter, ...contrary] : contrary
  const tell = (thought: string) => {
    const told: string[] = []
    for (const clause of thought.split(openings)) {
      const left = unsaid.reduce(without, clause)
      // What follows leans on it: "占病在胸腹，好得慢".
      if (!left) break
      told.push(left)
    }
    return told.join('').replace(/，$/, /[；。]$/.exec(thought)?.[0] ?? '')
  }
  return text
    .split('\n')
    .flatMap((line) => {
      const at = line.indexOf('：') + 1
      const thoughts = line.slice(at).split(/(?<=[；。])/)
      // Where the last thought of a sentence is gone, the one before it ends the sentence.
      const left = thoughts
        .map((thought) => tell(thought) || thought.slice(-1).replace(/[^。]/, ''))
        .join('')
        .replace(/[；。]*。/g, '。')
        .replace(/^。/, '')
      return left ? line.slice(0, at) + left : []
    })
    .join('\n')
}

/** A list of sayings, without those of which nothing is left. */
export const sayingsBeside = <Said extends { duanyu?: string }>(
  said: readonly Said[],
  answer: Pick<Answer, 'kind' | 'grade'> | null,
): Said[] =>
  said
    .map((each) => ({ ...each, duanyu: besideAnswer(each.duanyu ?? '', answer) }))
    .filter(({ duanyu }) => duanyu)
