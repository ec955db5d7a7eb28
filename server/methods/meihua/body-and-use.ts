import { elementRelation, type ElementRelation } from '../../calendar/element-relation.ts'
import { branchElement } from '../../calendar/ganzhi.ts'
import { relatedLines, type HexagramCast } from '../../classics/hexagram-cast.ts'
import { trigramElement } from '../../classics/hexagram-layout.ts'
import { trigramOf, type Lines } from '../../classics/zhouyi.ts'

/** 体用: the trigram at rest is the asker, every other one is weighed against it. */

export type BodyUse = '用生体' | '比和' | '体克用' | '体生用' | '用克体'

/** 旺 and 衰 by the season; most trigrams are neither. */
export type Vigour = '旺' | '衰' | ''

/** A trigram that acts upon 体. */
export interface Witness {
  /** 用 is the matter now, the two halves of 互 its course, 变 its end. */
  role: '用卦' | '体互' | '用互' | '变卦'
  trigram: string
  relation: BodyUse
  vigour: Vigour
}

export type ScoreLabel = '顺' | '偏顺' | '平' | '偏难' | '难'

export interface Judgement {
  isBodyAbove: boolean
  body: string
  bodyVigour: Vigour
  /** 用, the half of 互 on 体's side, the other half, 变. */
  witnesses: [use: Witness, near: Witness, far: Witness, changed: Witness]
  /** 乾 and 坤 borrow 互 from the hexagram that they change into. */
  borrowsCourse: boolean
  label: ScoreLabel
}

const relations: Record<ElementRelation, BodyUse> = {
  isBornBy: '用生体',
  same: '比和',
  rules: '体克用',
  bears: '体生用',
  isRuledBy: '用克体',
}

export const isFavourable = (relation: BodyUse): boolean => !['体生用', '用克体'].includes(relation)

export const halvesOf = (lines: Lines): { above: string; below: string } => ({
  above: trigramOf(lines.slice(3)).name,
  below: trigramOf(lines.slice(0, 3)).name,
})

/** A season strengthens its own element and wears out the one that it rules. Earth has the four months between them. */
function vigourOf(trigram: string, monthBranch: string): Vigour {
  const relation = elementRelation(branchElement(monthBranch), trigramElement(trigram))
  return relation === 'same' ? '旺' : relation === 'rules' ? '衰' : ''
}

const weights = { 用卦: 4, 体互: 2, 用互: 1, 变卦: 1 }
const values: Record<BodyUse, number> = { 用生体: 2, 比和: 1, 体克用: 1, 体生用: -1, 用克体: -2 }
const vigours: Record<Vigour, number> = { 旺: 1, 衰: -1, '': 0 }

/**
 * The book ranks the witnesses but counts nothing. The figures are ours: they agree with its verdicts on its own casts,
 * but for three that it decides by the words of the moving line. 用 always has
 * the last word, so that the others can soften it and never turn it around.
 */
function scoreOf(bodyVigour: Vigour, witnesses: readonly Witness[]): ScoreLabel {
  const score = witnesses.reduce(
    (sum, { role, relation, vigour }) => sum + weights[role] * values[relation] * (1 + vigours[vigour] / 4),
    2 * vigours[bodyVigour],
  )
  const isGood = isFavourable(witnesses[0]!.relation)
  if (isGood) return score >= 7 ? '顺' : score >= 2 ? '偏顺' : '平'
  return score <= -7 ? '难' : score <= -2 ? '偏难' : '平'
}

export function judge(cast: HexagramCast, monthBranch: string): Judgement {
  const { lines, moving } = cast
  const isBodyAbove = moving[0]! < 3
  const { changed } = relatedLines(cast)
  const own = halvesOf(lines)
  const borrowsCourse = own.above === own.below && '乾坤'.includes(own.above)
  const course = halvesOf(relatedLines(borrowsCourse ? { lines: changed, moving } : cast).nuclear)
  const body = isBodyAbove ? own.above : own.below
  const witness = (role: Witness['role'], { above, below }: typeof own, isAbove: boolean): Witness => {
    const trigram = isAbove ? above : below
    const relation = relations[elementRelation(trigramElement(body), trigramElement(trigram))]
    return { role, trigram, relation, vigour: vigourOf(trigram, monthBranch) }
  }
  const witnesses: Judgement['witnesses'] = [
    witness('用卦', own, !isBodyAbove),
    witness('体互', course, isBodyAbove),
    witness('用互', course, !isBodyAbove),
    witness('变卦', halvesOf(changed), !isBodyAbove),
  ]
  const bodyVigour = vigourOf(body, monthBranch)
  return { isBodyAbove, body, bodyVigour, witnesses, borrowsCourse, label: scoreOf(bodyVigour, witnesses) }
}
