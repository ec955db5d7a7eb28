import { branches, mod } from '../../calendar/ganzhi.ts'

/** The twelve spirits of a year (岁前十二神): the first stands on the year's branch, the others follow in order. */
export interface YearSpirit {
  name: string
  text: string
  advice: string
}

const yearSpirits: YearSpirit[] = [
  {
    name: '太岁',
    text: '与当年太岁同位，事情多在变动之中，容易引人注目，也容易招来口舌。',
    advice: '大事先缓一缓，说话留余地，不与上位者硬争。',
  },
  {
    name: '太阳',
    text: '有人扶持，适合开头：求职、创业、添人进口都较顺。',
    advice: '趁势把想了很久的事做起来，主动拜访前辈。',
  },
  {
    name: '丧门',
    text: '旧名吓人，说的是心里不踏实：长辈的事要多操心，求财不如预期。',
    advice: '多回家看看，量入为出，心情不好的日子不拿主意。',
  },
  {
    name: '太阴',
    text: '人缘好，得亲友和女性长辈之助，感情与合作都有进展。',
    advice: '适合谈合作、谈婚事，记得把约定写清楚。',
  },
  {
    name: '官符',
    text: '容易牵涉合同、证照和是非，小事也可能闹大。',
    advice: '文书逐条看过再签，不替人担保，遇事依规矩办。',
  },
  {
    name: '死符',
    text: '旧名吓人，说的是零碎的消耗：小钱花得多，人也容易累。',
    advice: '记账、早睡，贵重物品收好。',
  },
  {
    name: '岁破',
    text: '与太岁对冲，住处、工作或关系有变，花费较大。',
    advice: '主动求变好过被动应变；大笔投资和远行要多留后路。',
  },
  {
    name: '龙德',
    text: '有是非而有解，起初心烦，终能化险为夷。',
    advice: '不必急着辩解，把事做实，自有人替你说话。',
  },
  {
    name: '白虎',
    text: '旧名，说的是性子急：容易磕碰，也容易和人顶起来。',
    advice: '行车、运动慢一点，体检按时去。',
  },
  {
    name: '福德',
    text: '身心安稳，财路通畅，与人为善多有回报。',
    advice: '福气来时多分给别人，也给自己留些积蓄。',
  },
  {
    name: '吊客',
    text: '旧名，说的是为别人的事奔忙：外出多，容易累。',
    advice: '量力帮忙，出门先安排好家里。',
  },
  {
    name: '病符',
    text: '旧名，说的是精神不足：做事提不起劲，容易累。',
    advice: '作息和饮食放在第一位，不舒服就去看医生。',
  },
]

export const yearSpiritAt = (branch: string, yearBranch: string): YearSpirit =>
  yearSpirits[mod(branches.indexOf(branch) - branches.indexOf(yearBranch), 12)]!
