import type { MbtiType } from '../../../contracts/mbti.ts'

/** The scales by their places in a type's code, with what a pair gets for the same letter and for two different ones. */
const weights = [
  { same: 12, different: 14 },
  { same: 30, different: 10 },
  { same: 15, different: 12 },
  { same: 14, different: 8 },
]

const levels = [
  { from: 93, level: '非常合拍' },
  { from: 85, level: '合拍' },
  { from: 73, level: '需要磨合' },
  { from: 0, level: '差异很大' },
]

/** By the scales on which the two differ, "" for equal types. */
const relations: Record<string, { name: string; desc: string }> = {
  '': {
    name: '同一类人',
    desc: '话说一半对方就懂，连毛病都长在同一个地方。懂得多，补得少，遇到共同的短板要找外援。',
  },
  EI: {
    name: '一个台前一个台后',
    desc: '想事情的路子一样，只是一个当场说出来，一个回去想好再说。先把回话的快慢讲清楚，其余很省心。',
  },
  SN: {
    name: '望远与看路',
    desc: '性子相近，眼睛却看着两处：一个看以后会怎样，一个看眼前有什么。计划要两个人都点过头才算数。',
  },
  TF: {
    name: '讲理与讲情',
    desc: '关心的事差不多，说法不同：一个先问对不对，一个先问好不好受。争起来多半争的是语气，不是事情。',
  },
  JP: {
    name: '定好与再说',
    desc: '看法常常一致，步子不一致：一个想早点定下来，一个想再等等看。约好哪些事必须定，剩下的随它去。',
  },
  'EI SN': {
    name: '各看各的风景',
    desc: '做事的章法相同，聊的东西和聊天的劲头却不同。有一件一起做的事，比找共同话题管用。',
  },
  'EI TF': {
    name: '热心与冷静',
    desc: '看事情的眼光和做事的步子都一样，精力和在意的地方刚好错开。一个把场面带起来，一个把漏掉的那层想到。',
  },
  'EI JP': {
    name: '快慢两档',
    desc: '看事情的眼光一致，说话的快慢和定事的早晚都不同。谁也别替谁着急，各留一点自己的时间。',
  },
  'SN TF': {
    name: '两本说明书',
    desc: '做事的章法对得上，心里的理由却常常两样。做出来的事一样时，也值得问一句对方是为了什么。',
  },
  'SN JP': {
    name: '图纸与工地',
    desc: '判断对错的标准相近，一个爱画蓝图，一个爱看成果。分好谁管想法、谁管动手，就少很多返工。',
  },
  'TF JP': {
    name: '同一片天，两种天气',
    desc: '聊起来投机，真要决定时一个看道理、一个看人，一个想早定、一个想再等。大事隔一夜再定。',
  },
  'EI SN TF': {
    name: '同路不同调',
    desc: '做事的步子一样，别的几乎都不同。手上的事先配合好，对方的说话方式慢慢学。',
  },
  'EI SN JP': {
    name: '和而不同',
    desc: '做事的样子差很多，可心里量事情的尺子是同一把。有分歧就摊开来说，往往说得通。',
  },
  'EI TF JP': {
    name: '互补的搭档',
    desc: '两双眼睛看见的是同一个世界，其余都能互相补位。一个想不到的，另一个多半已经想到了。',
  },
  'SN TF JP': {
    name: '同桌不同题',
    desc: '爱热闹的程度差不多，待在一起不累，可看重的事少有重合。多做少辩，相处会轻松许多。',
  },
  'EI SN TF JP': {
    name: '隔岸相望',
    desc: '四个方面都相反，新鲜感最足，误会也最多。把对方当一门外语来学，别当成说错的母语。',
  },
}

const scales = ['EI', 'SN', 'TF', 'JP']

export interface PairFit {
  /** 67 to 98, by a rule of this app: no study supports any number for two types. */
  score: number
  level: string
  relation: { name: string; desc: string }
}

/** How two types go together: the same from both sides, and the only place where pairs are rated. */
export function pairFit(a: MbtiType, b: MbtiType): PairFit {
  const differs = scales.map((_scale, place) => a[place] !== b[place])
  const score = weights.reduce(
    (sum, { same, different }, place) => sum + (differs[place] ? different : same),
    25,
  )
  return {
    score,
    level: levels.find(({ from }) => score >= from)!.level,
    relation: relations[scales.filter((_scale, place) => differs[place]).join(' ')]!,
  }
}
