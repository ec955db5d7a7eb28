import { entryOf, number } from '../../contracts/read.ts'
import { compareByMethods } from '../methods/bazi/match/methods.ts'
import { readParty, relationOfMatch } from '../methods/bazi/match/person.ts'
import { beijingNow } from '../calendar/moment.ts'
import { Refusal, type Compute } from '../frame/call.ts'

/** How much the classical rules count: for a marriage more than for work. */
const ruleShares: Record<string, number> = { hunpei: 0.6, hezuo: 0.5, hehuo: 0.5 }

/** The classical rules give the couple its grade. This score has none of its own beside it, only a name. */
const scoreName = '综合'

/** Colleagues and relatives aren't made for each other. */
const bestForOthers = '配合默契'

/** Most pairs lie close together: random ones from 60 to 85. */
const grades: [from: number, label: string, color: string][] = [
  [78, '天作之合', '#2e7d4f'],
  [73, '相得益彰', '#8c6316'],
  [68, '可以同行', '#a65a1a'],
  [0, '多些磨合', '#b42318'],
]

export const compute: Compute = ({ fullA, fullB, genderA, genderB, ...input }) => {
  const ruleShare = entryOf(ruleShares, String(input.matchType))
  if (ruleShare === undefined) throw new Refusal('配对类型不正确')
  const oldScore = number(input, 'oldScore')
  if (oldScore < 0 || oldScore > 100) throw new Refusal('八字维度得分不正确')
  const now = beijingNow()
  const one = readParty(fullA, genderA, '甲方', now)
  const other = readParty(fullB, genderB, '乙方', now)
  const isOfCouple = relationOfMatch(one, other, input) === 'couple'
  const dimensions = compareByMethods(one, other)
  const scores = Object.values(dimensions).map(({ score }) => score)
  const newScore = Math.round(scores.reduce((sum, score) => sum + score, 0) / scores.length)
  const finalScore = Math.round(oldScore * ruleShare + newScore * (1 - ruleShare))
  const grade = grades.find(([from]) => finalScore >= from)!
  const [, ownLabel, color] = grade
  const label = grade === grades[0] && !isOfCouple ? bestForOthers : ownLabel
  return {
    comparison: { dimensions },
    final: { finalScore, color, level: scoreName, label, oldScore: Math.round(oldScore), newScore },
  }
}
