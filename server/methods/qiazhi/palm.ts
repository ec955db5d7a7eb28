import { branches, mod } from '../../calendar/ganzhi.ts'
import { palmStars } from '../bazi/palm.ts'
import { palmStarTexts } from '../bazi/palm-texts.ts'

/** 掐指速占: the twelve branches on the palm, what they are called from a 命宫 on, and how each is lit. */

const palaceNames = '命宫 财帛 兄弟 田宅 男女 奴仆 妻妾 疾厄 迁移 官禄 福德 相貌'.split(' ')

/** By branch. They run backwards, as on the old star charts; that the palm has them so is inferred. */
export function palacesFrom(base: string): Record<string, string> {
  const first = branches.indexOf(base)
  return Object.fromEntries(palaceNames.map((name, at) => [branches[mod(first - at, 12)]!, name]))
}

/** The star that has its home on a branch, with its luck after 一掌经. */
export const starOn = (branch: string) => {
  const at = branches.indexOf(branch)
  return { name: palmStars[at]!, ...palmStarTexts[at]! }
}

const colors = { 吉: 'green', 中: 'yellow', 凶: 'red' } as const

export const fortuneLevels = () =>
  Object.fromEntries(branches.map((branch) => [branch, colors[starOn(branch).luck]]))

const trigrams: Record<string, string> = {
  子: '坎',
  丑: '艮',
  寅: '艮',
  卯: '震',
  辰: '巽',
  巳: '巽',
  午: '离',
  未: '坤',
  申: '坤',
  酉: '兑',
  戌: '乾',
  亥: '乾',
}
export const trigramOf = (branch: string): string => trigrams[branch]!

/** 四仲, 四孟 or 四季. */
export const groupOf = (branch: string): string => ['四仲', '四季', '四孟'][branches.indexOf(branch) % 3]!

/** What a branch brings when it is lit well, and what to beware of when it isn't, after 六壬大全. */
const matters: Record<string, [good: string, bad: string]> = {
  子: ['女子的事和机巧的事', '暗地里的事'],
  丑: ['田产和名誉', '争吵'],
  寅: ['文书、婚姻和钱财', '官面上的事'],
  卯: ['出行和车船', '离散'],
  辰: ['田地和旧事', '争执'],
  巳: ['受人馈赠', '口舌和惊慌'],
  午: ['文书和诚信的事', '官司'],
  未: ['宴席和婚嫁', '分离'],
  申: ['等来消息', '耽搁'],
  酉: ['收礼和脱困', '隐私外露'],
  戌: ['得印信、得职位', '受骗'],
  亥: ['上级召见', '损失'],
}

export const mattersOf = (branch: string): [good: string, bad: string] => matters[branch]!

/** "吉，利文书、婚姻和钱财" */
export function sayingOf(branch: string): string {
  const [good, bad] = matters[branch]!
  return { 吉: `吉，利${good}`, 中: `平，利${good}，防${bad}`, 凶: `凶，防${bad}` }[starOn(branch).luck]
}
