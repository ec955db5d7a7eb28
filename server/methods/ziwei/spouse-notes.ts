export interface SpouseNote {
  summary: string
  /** What the partner tends to be like. */
  traits: string
  /** Whose age goes well with one's own. */
  age?: string
  /** Empty where the books say nothing of the time. */
  timing: string
}

/** What the old book and articles of our time agree on about each main star in 夫妻宫. */
export const spouseNotes: Record<string, SpouseNote> = {
  紫微: {
    summary: '眼光高，看重对方的才能与体面',
    traits: '有主见，自尊心强，喜欢拿主意',
    timing: '宜晚，早婚容易彼此不服',
  },
  天机: {
    summary: '相处重在谈得来，生活安排常有变化',
    traits: '机敏、会持家',
    age: '与自己年龄常有差距',
    timing: '宜等心意定下来再谈婚事',
  },
  太阳: {
    summary: '感情坦率，对方常忙于外面的事',
    traits: '热心、能干，家里喜欢做主',
    timing: '宜晚，事业稳定以后较顺',
  },
  武曲: {
    summary: '感情务实，少说甜言蜜语',
    traits: '刚直、能理财',
    age: '与自己年龄相近为好',
    timing: '宜晚',
  },
  天同: {
    summary: '相处温和，愿意互相照顾',
    traits: '性情天真随和，有些依赖人',
    timing: '宜晚，走过一段起伏更长久',
  },
  廉贞: {
    summary: '感情浓烈，爱憎分明，争执也来得快',
    traits: '有原则，个性强，要求高',
    timing: '',
  },
  天府: {
    summary: '感情稳厚，得对方帮助',
    traits: '宽厚、会持家，做事留有余地',
    timing: '',
  },
  太阴: {
    summary: '感情细腻，家里气氛和睦',
    traits: '温柔、体贴，心思重',
    timing: '',
  },
  贪狼: {
    summary: '感情丰富，身边不缺人缘',
    traits: '多才多艺，善交际，爱新鲜',
    timing: '宜晚，玩心收住以后较稳',
  },
  巨门: {
    summary: '话多，争论也多，说开了就好',
    traits: '口才好，爱问究竟',
    age: '与自己年龄有差距为好',
    timing: '宜晚',
  },
  天相: {
    summary: '相处讲分寸，常由熟人或旧识结缘',
    traits: '端正、体贴，责任心重',
    timing: '',
  },
  天梁: {
    summary: '像长辈般照顾，家计常由对方掌管',
    traits: '老成、会照顾人',
    age: '年长些的较相宜',
    timing: '',
  },
  七杀: {
    summary: '来得快，要留时间慢慢了解',
    traits: '刚强、果断，不喜欢受管束',
    timing: '宜晚，别在一时冲动里决定',
  },
  破军: {
    summary: '感情起伏大，要各留一点自由',
    traits: '敢做敢为，个性不易捉摸',
    timing: '宜晚',
  },
}
