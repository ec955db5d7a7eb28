/**
 * What the elements bring as weather, and what to do about it in one's own kitchen. Which organs the weather weighs on
 * is old; the advice is ours, and names no illness to come.
 */

interface Weather {
  climate: string
  influence: string
  caution: string[]
  diet: string[]
}

/** Of a whole year, by the element that prevails in it. */
export const yearWeather: Record<string, Weather> = {
  木: {
    climate: '风多，冷暖变得快',
    influence: '脾胃容易受累',
    caution: ['腹胀', '胃口差', '手脚发沉'],
    diet: ['多用小米、山药、南瓜', '少吃生冷和油炸'],
  },
  火: {
    climate: '比常年热',
    influence: '肺容易受累',
    caution: ['咳嗽', '喉咙干'],
    diet: ['多用梨、银耳、百合', '少吃辛辣和烧烤'],
  },
  土: {
    climate: '雨水多，潮气重',
    influence: '腰肾容易受累',
    caution: ['腰酸乏力', '手脚发凉'],
    diet: ['多用黑豆、核桃、韭菜', '少吃甜腻'],
  },
  金: {
    climate: '雨水少，干燥',
    influence: '肝容易受累',
    caution: ['两胁发胀', '眼睛干涩'],
    diet: ['多用菠菜、胡萝卜、枸杞', '少吃辛燥'],
  },
  水: {
    climate: '比常年冷',
    influence: '心容易受累',
    caution: ['心烦', '睡不安稳'],
    diet: ['多用红枣、桂圆、羊肉', '少吃冰的'],
  },
}

/** Of a year in which no element is too strong or too weak. */
export const evenWeather: Weather = {
  climate: '冷热雨水都近常年',
  influence: '没有哪一处特别受累',
  caution: ['换季时的冷热'],
  diet: ['吃当季的就好'],
}

interface StepCare {
  focus: string
  tea: string
  food: string[]
  caution: string
}

/** Of two months, by the element of their guest. */
export const stepCare: Record<string, StepCare> = {
  木: {
    focus: '避风，护好头颈',
    tea: '菊花枸杞茶',
    food: ['菠菜', '芹菜', '鸡蛋'],
    caution: '吹风后头颈发紧',
  },
  火: {
    focus: '避暑热，早些睡',
    tea: '绿豆汤',
    food: ['冬瓜', '番茄', '苦瓜'],
    caution: '出汗多，容易烦躁',
  },
  土: {
    focus: '避潮气，吃得清淡',
    tea: '陈皮茶',
    food: ['薏米', '山药', '扁豆'],
    caution: '身子发沉，胃口差',
  },
  金: {
    focus: '防干燥，多喝温水',
    tea: '雪梨水',
    food: ['银耳', '百合', '莲藕'],
    caution: '嘴唇和皮肤发干',
  },
  水: {
    focus: '保暖，腰腹和脚别受凉',
    tea: '姜枣茶',
    food: ['羊肉', '核桃', '黑豆'],
    caution: '手脚发凉',
  },
}

interface Type {
  id: string
  name: string
  /** White text stands on it. */
  color: string
  desc: string
  care: string
}

/** Five types of people by element. There is no classical scale for them. */
export const types: Record<string, Type> = {
  木: {
    id: 'wood',
    name: '木型',
    color: '#3f7d4f',
    desc: '性子直，想得多，闲不住；筋骨和情绪要多照顾。',
    care: '每天伸展一刻钟，有话说出来。',
  },
  火: {
    id: 'fire',
    name: '火型',
    color: '#b5473c',
    desc: '热情，动作快，怕热；睡眠和心气要多照顾。',
    care: '睡前安静半小时，午间歇一会儿。',
  },
  土: {
    id: 'earth',
    name: '土型',
    color: '#94692f',
    desc: '稳重，胃口好，怕潮；脾胃要多照顾。',
    care: '三餐定时，七分饱，饭后走一走。',
  },
  金: {
    id: 'metal',
    name: '金型',
    color: '#666c7a',
    desc: '做事利落，要求高，怕干燥；呼吸和皮肤要多照顾。',
    care: '多到树多的地方走，练习慢慢呼吸。',
  },
  水: {
    id: 'water',
    name: '水型',
    color: '#33658a',
    desc: '心思细，能忍耐，怕冷；腰膝要多照顾。',
    care: '用热水泡脚，久坐要起来活动。',
  },
}
