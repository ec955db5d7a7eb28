import type { NumberCarrier } from '../../../contracts/naming/numbers.ts'
import type { NumberStar } from './pairs.ts'

/** What the stars, the last digit and the kinds of numbers say. */

interface StarWords {
  /** The subjects that it speaks of. */
  type: string
  texts: string[]
  /** What people with much of it are like. */
  trait: string
  detail: string
  /** As the closing pair. */
  ending: string
}

export const starWords: Record<NumberStar, StarWords> = {
  天医: {
    type: '正财 · 婚姻 · 聪慧',
    texts: ['财运：收入来得正，靠本事和信用', '感情：容易遇到合适的人，重情也守诺'],
    trait: '聪明善良',
    detail: '学得快，心软，替人担保要三思',
    ending: '收在天医，做的事容易换成钱，也利姻缘',
  },
  生气: {
    type: '贵人 · 乐观',
    texts: ['人际：朋友多，遇事常有人搭手', '心态：想得开，不容易被难事拖住'],
    trait: '开朗随和',
    detail: '好说话，有时缺一点紧迫感',
    ending: '收在生气，事情到最后有人帮一把',
  },
  延年: {
    type: '事业 · 能力 · 责任',
    texts: ['事业：能扛事，适合带头和管理', '健康：精力足，也容易把自己累着'],
    trait: '有担当',
    detail: '说到做到，主见强，多听一句更好',
    ending: '收在延年，有始有终，越往后越稳',
  },
  伏位: {
    type: '等待 · 忍耐 · 保守',
    texts: ['事业：宜守不宜急，前一组的力量会延续下去', '心态：耐得住，也容易拖着不决定'],
    trait: '沉得住气',
    detail: '做事谨慎，换环境前会想很久',
    ending: '收在伏位，结果要等，前面是好是坏都会延续',
  },
  绝命: {
    type: '起落 · 投资 · 官非',
    texts: ['财运：来得快去得也快，大额投资先留退路', '是非：合同、票据和规矩要看清，少赌气'],
    trait: '敢拼敢闯',
    detail: '冲劲大，容易走极端',
    ending: '收在绝命，结尾起落大，见好就收',
  },
  祸害: {
    type: '口舌 · 争执',
    texts: [
      '人际：话说得快，容易得罪人，靠口才吃饭反而用得上',
      '事业：适合教学、销售和主持，话说完再补一句软的',
    ],
    trait: '能言善辩',
    detail: '嘴上不让人，心里未必有事',
    ending: '收在祸害，事情到最后容易起争执',
  },
  五鬼: {
    type: '才华 · 多变 · 意外',
    texts: ['事业：点子多，适合创意和技术', '安全：变动来得突然，出行和签约多核对一遍'],
    trait: '想法独特',
    detail: '反应快，兴趣换得也快',
    ending: '收在五鬼，结局常和预想不同，留个备用方案',
  },
  六煞: {
    type: '情绪 · 人际 · 感情',
    texts: ['感情：心思细，容易牵扯不清，话要说明白', '人际：适合服务、美容和与人打交道的行业'],
    trait: '细腻敏感',
    detail: '会照顾人，也容易闷在心里',
    ending: '收在六煞，容易为情绪和人情耗力气',
  },
}

export const levelWords = ['', '一级，力量最强', '二级，力量较强', '三级，力量平平', '四级，力量较弱']

interface CarrierWords {
  name: string
  notes: string
  endAdvice: string
}

const goodEnding = '末两位宜收在天医、生气或延年，避开 0'

export const carrierWords: Record<NumberCarrier, CarrierWords> = {
  phone: { name: '手机号', notes: '天天在用，各段都看，末四位最要紧。', endAdvice: goodEnding },
  carPlate: {
    name: '车牌号',
    notes: '只看数字，字母和地名不计。行车求稳，少见五鬼、绝命为好。',
    endAdvice: goodEnding,
  },
  doorPlate: {
    name: '门牌号',
    notes: '位数少，每一组分量都重；尾数的五行说的是这个门的气象。',
    endAdvice: '两位以上的门牌，末两位宜见天医、延年',
  },
  bankCard: {
    name: '银行卡',
    notes: '前几位是银行代码，人人相同，重点看末四位。',
    endAdvice: '末两位宜收在天医，避开 0 与绝命',
  },
}

export const trigramWords: Record<string, string> = {
  乾: '天：刚健，有主见，做事图大',
  兑: '泽：喜悦，会说话，讨人喜欢',
  离: '火：明亮，有热情，重面子',
  震: '雷：主动，说干就干，性子急',
  巽: '风：灵活，能变通，主意常改',
  坎: '水：沉静，有智谋，心事不外露',
  艮: '山：稳重，守得住，不轻易动',
  坤: '地：宽厚，肯包容，默默做事',
}

/** By 河图. */
export const doorWords: Record<string, string> = {
  水: '尾数属水：气象流动，利往来与财路，家中留意潮湿',
  火: '尾数属火：气象明亮，热闹有人气，家中留意用火用电',
  木: '尾数属木：气象生发，利读书与成长，宜通风见光',
  金: '尾数属金：气象清朗，利决断与收纳，宜少些尖锐摆设',
  土: '尾数属土：气象厚实，利安居与积蓄，宜保持敞亮',
}
