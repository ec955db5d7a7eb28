import { composeAnswer } from '../../questions/compose-answer.ts'
import type { Question } from '../../questions/question.ts'
import { isAboutBody } from '../cards/question.ts'
import type { Figure, FigureKey, Luck } from './figures.ts'
import type { Shield } from './shield.ts'

/**
 * What the answer hangs on. Only these can judge: the sum of two witnesses always has an even number of dots. How it ends
 * and what to do are told by other figures, which may say the opposite of anything said here.
 */
const judgeSays: Partial<Record<FigureKey, string>> = {
  via: '裁决是道路：事情还在走，眼下看到的不是全部。',
  populus: '裁决是众人：它不添一分，也不减一分，两位见证怎么说就怎么算。',
  conjunctio: '裁决是会合：关键在两边能不能碰头。',
  carcer: '裁决是牢狱（旧名，指有规矩管着）：由不得一时的心意。',
  'fortuna-major': '裁决是大吉：成败在你自己的底子。',
  'fortuna-minor': '裁决是小吉：要借别人的力，光靠自己不够。',
  acquisitio: '裁决是获得：求多一样容易，求少一样难。',
  amissio: '裁决是失去：得到什么之前，要让出一样。',
}

/** The label, how well that is, and what it adds to the answer. */
export const outcomes = {
  yes: ['顺', 2, ''],
  fades: ['成而费心', 1, '往后还要多费心。'],
  regret: ['有得有失', 0, '要付出些代价。'],
  no: ['难', -2, ''],
  doubt: ['先顺后疑', 0, '开头顺，越往后越没把握。'],
  turn: ['先难后顺', 0, '开头难，后面会好转。'],
  open: ['未定', 0, '三个图形都不肯表态。'],
  apart: ['势好未合', 0, '大势有利，只是你与所问之事在盘中没有连上。'],
} as const

/** For whoever only picked a topic. */
const unasked = { 2: '这件事能成。', 1: '能成。', 0: '', [-2]: '照眼下的样子难成。' }

export type Outcome = keyof typeof outcomes

/**
 * The judge, weighed by the witnesses: the right one is the asker and the beginning, the left one the matter and its
 * end. A figure that is neither good nor bad has no say.
 */
export function weigh(right: Luck, left: Luck, judge: Luck): Outcome {
  if (right && left && right !== left) return right > 0 ? 'doubt' : 'turn'
  const witnesses = right || left
  const verdict = judge || witnesses
  if (!verdict) return 'open'
  if (!witnesses || witnesses === verdict) return verdict > 0 ? 'yes' : 'no'
  return verdict > 0 ? 'fades' : 'regret'
}

export function tellVerdict(
  outcome: Outcome,
  { judge }: Shield,
  question: Question | undefined,
): { label: string; summary: string } {
  const [label, grade, more] = outcomes[outcome]
  const judgement = judgeSays[judge.key] ?? ''
  if (!question) return { label, summary: unasked[grade] + more + judgement }
  // Somebody ill, or with child, must not read of losses and endings.
  const told = isAboutBody(question.kind) ? [] : [more, judgement].filter(Boolean)
  const { verdict, reasons } = composeAnswer(question, {
    grade,
    reasons: told.map((says) => ({ weight: grade, says: says.replace(/。$/, '') })),
    shows: 'bond',
    marks: [],
  })
  return { label: question.isBeyondCharts ? '不问盘' : label, summary: verdict + reasons.join('') }
}

export type Link =
  | { kind: 'same' | 'goes' | 'comes' | 'elsewhere' | 'none' }
  | { kind: 'through'; figure: Figure }

/** Houses stand in a ring: the twelfth is beside the first. */
const besides = (house: number) => [((house + 10) % 12) + 1, (house % 12) + 1]

/** How the asker's house, the first, and the house of what is asked come together, the strongest way that there is. */
export function linkOf(houses: readonly Figure[], focus: number): Link {
  const at = (house: number) => houses[house - 1]!
  const around = (house: number) => besides(house).filter((each) => each !== 1 && each !== focus)
  const asker = at(1)
  const asked = at(focus)
  if (asker === asked) return { kind: 'same' }
  if (around(focus).some((house) => at(house) === asker)) return { kind: 'goes' }
  if (around(1).some((house) => at(house) === asked)) return { kind: 'comes' }
  const isElsewhere = houses.some((figure, index) => {
    const house = index + 1
    return house !== 1 && figure === asker && around(house).some((each) => at(each) === asked)
  })
  if (isElsewhere) return { kind: 'elsewhere' }
  const between = around(1).find((house) =>
    around(focus).some((other) => other !== house && at(other) === at(house)),
  )
  return between ? { kind: 'through', figure: at(between) } : { kind: 'none' }
}

export function tellLink(link: Link, asker: Figure, asked: Figure): string {
  if (link.kind === 'through') return `${link.figure.zhName}同时挨着你的宫和所问的宫：要靠中间人来牵线。`
  return {
    same: `两宫都是${asker.zhName}：你与所问之事本来就在一处，这是最强的牵连。`,
    goes: `你的${asker.zhName}又出现在所问之宫的隔壁：要你自己走过去，走到就有回应。`,
    comes: `代表此事的${asked.zhName}又出现在你隔壁：它会自己找上门来。`,
    elsewhere: `${asker.zhName}与${asked.zhName}在别的宫里又做了邻居：会在意想不到的场合碰上。`,
    none: `${asker.zhName}与${asked.zhName}在盘中没有再碰面：事情还合不拢，还不能算成。`,
  }[link.kind]
}
