/** What the twelve generals bring, in our own words. */
export interface GeneralText {
  /** People and things that he stands for. */
  sign: string
  isKind: boolean
  /** What he does where nothing holds him back, and what is left of it where he is void or fights with his branch. */
  free: string
  held: string
}

export const generalTexts: Record<string, GeneralText> = {
  贵人: {
    sign: '上司、长辈、有地位的人',
    isKind: true,
    free: '有说得上话的人肯帮忙，宜登门请教',
    held: '能帮忙的人自己也有难处，别只指望一个人',
  },
  螣蛇: {
    sign: '惊恐、怪梦、纠缠',
    isKind: false,
    free: '心神不定，虚惊和纠缠多，先稳住再说',
    held: '一场虚惊，过去就好',
  },
  朱雀: {
    sign: '文书、消息、口舌',
    isKind: false,
    free: '利文书和考试，也容易起口角，话要想好再说',
    held: '文书拖延，消息不准，多核对一遍',
  },
  六合: {
    sign: '婚姻、买卖、中间人',
    isKind: true,
    free: '有中间人撮合，谈婚事、谈生意都顺',
    held: '看着谈拢了，条件还会变，写下来才算数',
  },
  勾陈: {
    sign: '田土、争执、拖延',
    isKind: false,
    free: '事情被勾住，多拖延，房产田土上防争执',
    held: '争执起不来，拖着的事会松动',
  },
  青龙: {
    sign: '钱财、喜庆',
    isKind: true,
    free: '有财有喜，宜大大方方去办',
    held: '喜事打了折扣，钱要经过一番周折',
  },
  天空: {
    sign: '空话、欺骗、出家人',
    isKind: false,
    free: '话多而不实，承诺要打折听',
    held: '谎话自己会露馅',
  },
  白虎: {
    sign: '道路、疾病',
    isKind: false,
    free: '来势急，防伤病和路上的意外',
    held: '看着凶，力量已经去了大半',
  },
  太常: {
    sign: '宴席、衣服、礼物',
    isKind: true,
    free: '有吃有穿有人请，利应酬和领取钱物',
    held: '应酬花钱，收获不大',
  },
  玄武: {
    sign: '盗贼、遗失、暗中的事',
    isKind: false,
    free: '有人暗中打主意，看好财物和密码',
    held: '暗中的手脚做不成，东西有望找回',
  },
  太阴: {
    sign: '女性、私下的事',
    isKind: true,
    free: '私下办比公开办顺，多得女性之助',
    held: '秘密不容易守住，少托人传话',
  },
  天后: {
    sign: '女主人、婚事、恩惠',
    isKind: true,
    free: '得女性长辈的恩惠，利婚事',
    held: '好意落不到实处，感情上防误会',
  },
}
