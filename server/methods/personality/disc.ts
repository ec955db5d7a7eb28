import type { DiscResult } from '../../../contracts/personality.ts'
import { lettersOf, noScores, readAnswers, versionOf, type Answers } from './sheet.ts'

interface Style {
  key: string
  emoji: string
  color: string
  bgGrad: string
  name: string
  alias: string
  brief: string
  strengths: string[]
  /** Shown as the way to grow. */
  weaknesses: string[]
  teamRole: string
  commStyle: string
  careers: string[]
}

const styles: Style[] = [
  {
    key: 'D',
    emoji: '🦁',
    color: '#a33b2e',
    bgGrad: 'linear-gradient(135deg, #a33b2e, #7a2a20)',
    name: '支配型',
    alias: '掌舵的人',
    brief: '你盯着结果走，路上有石头就搬开。别人还在商量，你已经动手。',
    strengths: ['敢拍板', '推得动事', '不怕难题', '讲效率'],
    weaknesses: ['多听三秒', '分一块给别人做', '也夸夸过程'],
    teamRole: '岔路口上指一个方向，并且为它负责。',
    commStyle: '先说结论和期限。跟你谈事，给两个选项就够。',
    careers: ['经营管理', '工程总包', '商务谈判', '创业', '应急指挥'],
  },
  {
    key: 'I',
    emoji: '🐬',
    color: '#9a6212',
    bgGrad: 'linear-gradient(135deg, #9a6212, #754707)',
    name: '影响型',
    alias: '点火的人',
    brief: '一件事经你一说，大家就想试试。人在哪儿，你的劲就在哪儿。',
    strengths: ['会鼓动', '人缘好', '乐观', '反应快'],
    weaknesses: ['答应前看日历', '细节请人核对', '把话说短一半'],
    teamRole: '把冷掉的气氛捂热，把外面的人请进来。',
    commStyle: '爱从人聊起。跟你谈事，带上笑脸和一个好故事。',
    careers: ['市场推广', '公关', '主持', '培训讲师', '客户拓展'],
  },
  {
    key: 'S',
    emoji: '🐘',
    color: '#2f7d57',
    bgGrad: 'linear-gradient(135deg, #2f7d57, #1f5a3d)',
    name: '稳健型',
    alias: '压舱的人',
    brief: '船晃的时候，大家会往你这边靠。你不抢风头，事情却一直在你手里好好地走着。',
    strengths: ['有耐心', '守得住', '肯帮衬', '说到做到'],
    weaknesses: ['早点说不行', '换个新做法试试', '功劳也认领'],
    teamRole: '接住别人漏下的活，让节奏不断。',
    commStyle: '语气平和，给人时间。跟你谈事，要提前打招呼。',
    careers: ['护理', '行政后勤', '客户服务', '人事', '教学辅导'],
  },
  {
    key: 'C',
    emoji: '🦉',
    color: '#2f5f8f',
    bgGrad: 'linear-gradient(135deg, #2f5f8f, #20456b)',
    name: '谨慎型',
    alias: '校准的人',
    brief: '在别人说“应该没问题”的地方，你会再看一眼。对你来说，快不算快，不返工才算。',
    strengths: ['严谨', '有依据', '看得出漏洞', '标准高'],
    weaknesses: ['八成就交', '先说哪里好', '给直觉一票'],
    teamRole: '出门前最后查一遍的人。',
    commStyle: '用数据和出处说话。跟你谈事，材料要提前发。',
    careers: ['数据分析', '质量检验', '会计', '软件测试', '法务合规'],
  },
]

export const keys = styles.map(({ key }) => key)

/** One word for each style, in the order D, I, S, C. */
const wordGroups = [
  '果断 开朗 耐心 细致',
  '好胜 健谈 随和 严谨',
  '直接 热情 稳重 周密',
  '敢闯 风趣 体贴 客观',
  '有魄力 有感染力 有耐性 有条理',
  '主动 爱交际 念旧 爱钻研',
  '干脆 活泼 平和 精确',
  '不服输 乐天派 靠得住 讲证据',
  '能做主 能逗笑人 能倾听 能挑错',
  '竞争 说服 合作 核对',
  '速战速决 一呼百应 按部就班 三思后行',
  '爱挑战 爱掌声 爱安稳 爱准确',
  '强势 外放 温和 内敛',
  '要结果 要气氛 要和睦 要依据',
  '拍板 捧场 补位 把关',
  '独立 合群 忠诚 自律',
  '大胆 幽默 宽厚 谨慎',
  '领头 串联 托底 复查',
  '先做再说 先聊再说 先等等看 先查清楚',
].map((group) => group.split(' '))

/** Where the words of a group stand on the screen, so that no style has a place of its own. */
const orders = ['DISC', 'SCDI', 'CDIS', 'ISCD', 'CSID']

const edition = 1

const letters = wordGroups.flatMap((_group, round) => [...orders[round % orders.length]!])

export const version = versionOf(edition, letters)
export const questions = wordGroups.map((group, round) => ({
  words: letters.slice(round * 4, round * 4 + 4).map((letter) => ({ zh: group[keys.indexOf(letter)]! })),
}))

/** How often a word of each style was chosen. */
export type DiscScores = Record<string, number>

export function score(answers: Answers, answered: unknown): DiscScores {
  const asked = lettersOf(answered, keys)
  const read = readAnswers(answers, Math.floor(asked.length / 4), [0, 3])
  const chosen = read.map((word, round) => asked[round * 4 + word])
  return Object.fromEntries(keys.map((key) => [key, chosen.filter((letter) => letter === key).length]))
}

export function report(scores: DiscScores) {
  const total = keys.reduce((sum, key) => sum + scores[key]!, 0)
  if (!total) throw noScores()
  const highest = Math.max(...keys.map((key) => scores[key]!))
  const [first, ...level] = styles.filter(({ key }) => scores[key] === highest)
  const alsoFirst = level.length ? `${level.map(({ name }) => name).join('、')}与它同分，也可以读一读。` : ''
  const { key: primaryKey, name, brief } = first!
  const discResult: DiscResult = {
    primaryKey,
    primaryType: { ...first!, brief: brief + alsoFirst },
    allScores: styles.map(({ key, emoji, name, color }) => ({
      key,
      emoji,
      name,
      color,
      pct: Math.round((scores[key]! / total) * 100),
    })),
  }
  return { mbtiType: primaryKey, typeName: name, discResult }
}
