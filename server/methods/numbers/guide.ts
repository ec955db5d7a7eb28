import type { HaomaGuide } from '../../../contracts/naming/numbers.ts'
import { carrierWords } from './words.ts'

/** How to choose a number, by the rules that judge it. */
export const numberGuide: HaomaGuide = {
  flow: [
    ['先去掉 5', '号码里的 5 居中不成卦，读时跳过：456 读作 46。'],
    ['两两相连', '相邻两位为一组。13800 依次是 13、38、80、00。'],
    ['认出八星', '生气、天医、延年为吉，伏位主守；绝命（旧名，指大起大落）、祸害、五鬼、六煞要留意。'],
    ['比较强弱', '同一颗星分四级。天医以 13 最强，68、49、27 依次减弱；颠倒过来力量相同。'],
    ['重看结尾', '末两位说的是结果，宜落在天医、生气或延年。'],
    ['核对81数', '取末四位除以 80，看余数的吉凶；除尽作 80。'],
  ].map(([action = '', desc = ''], at) => ({ step: String(at + 1), action, desc })),
  taboos: [
    {
      id: 'zero-end',
      condition: '末位是 0',
      desc: '得来的不易留住，前面再好也打折扣。',
      severity: 'critical',
    },
    {
      id: 'zeros',
      condition: '0 太多',
      desc: '带 0 的一组没有星，称为空位，使不上力。',
      severity: 'high',
    },
    {
      id: 'bad-end',
      condition: '结尾是绝命、祸害、五鬼、六煞',
      desc: '前面顺，收尾也容易费周折。',
      severity: 'high',
    },
    {
      id: 'one-sided',
      condition: '同一颗星连着出现',
      desc: '好处和脾气都会放大，吉星也以搭配为宜。',
      severity: 'normal',
    },
  ],
  carriers: Object.entries(carrierWords).map(([key, words]) => ({ key, ...words })),
}
