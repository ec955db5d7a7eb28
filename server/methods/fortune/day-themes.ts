/**
 * What a day is good for, by the ten god that its stem is to the stem of somebody's birth day. The ten gods are old; the
 * words are ours: what one can do with such a day, no promises and nothing to be afraid of.
 */
export interface DayTheme {
  word: string
  line: string
  work: string
  money: string
  people: string
  body: string
  /** What an hour of this ten god suits. */
  hour: string
}

export const dayThemes: Record<string, DayTheme> = {
  比肩: {
    word: '同行',
    line: '今天的气与你相同，适合和同路的人并肩做事。',
    work: '手里熟悉的事可以一鼓作气。与人分工要说定谁负责哪一段。',
    money: '收支平平。合买、拼单、垫付要记好数目。',
    people: '同辈和老友容易说到一处。意见不同时，各留一半余地。',
    body: '适合与人结伴活动，走走路、打打球，不必比输赢。',
    hour: '照自己的节奏做事',
  },
  劫财: {
    word: '守成',
    line: '来往多、花样也多的一天，时间和钱都容易花掉。',
    work: '临时插进来的事不少。做完一件再接下一件，重要的文件自己留底。',
    money: '不急着借出，也不急着跟买。想买的东西，明天再看一眼。',
    people: '热闹里容易答应太多。不方便的事当场说清，比事后推辞好。',
    body: '给自己定一个收工的钟点，到点就停。',
    hour: '一次只做一件，少被打断',
  },
  食神: {
    word: '从容',
    line: '心里有余裕的一天，慢一点做得更好。',
    work: '适合打磨细节、整理作品、带带新人，把已经不错的再做好一分。',
    money: '花在吃食、手艺和学习上的钱较值得，大笔支出不必赶在今天。',
    people: '说话和气，适合一起吃顿饭，把搁着的事轻轻提起。',
    body: '胃口好，七分饱就够，饭后散散步。',
    hour: '歇一歇，再慢慢继续',
  },
  伤官: {
    word: '表达',
    line: '想法多、话也多的一天，适合动笔。',
    work: '适合提方案、写东西、想新办法。批评换成建议，更容易被听进去。',
    money: '容易为一时喜欢付钱。下单前想想放在哪里、几时会用。',
    people: '心直口快的日子，对长辈和上级多留三分。',
    body: '脑子转得快，睡前早些放下屏幕。',
    hour: '动笔，把想法写下来',
  },
  偏财: {
    word: '走动',
    line: '外面的消息比较多，适合出去走动，看看有什么新路子。',
    work: '适合谈合作、见客户、跑外面的事。答应下来的，当天就记进日程。',
    money: '看到新的进项，看得懂的才碰。',
    people: '认识新人、联络旧识都顺手，一句问候就够。',
    body: '出门带好水，换一双舒服的鞋。',
    hour: '联络与打听消息',
  },
  正财: {
    word: '落实',
    line: '一分耕耘一分收的日子，适合把事情落到纸面上。',
    work: '适合核对、签收、结尾款这类实在的事，一项项勾掉最安心。',
    money: '适合记账、比价、安排固定开支。按计划花，也不必省过头。',
    people: '答应过别人的小事今天兑现，比说好话更有用。',
    body: '作息照表走最舒服，三餐定时。',
    hour: '清账与收尾',
  },
  七杀: {
    word: '担当',
    line: '有压力也有干劲的一天，要紧的事放在前面。',
    work: '事情来得急，分清轻重再动手。难办的部分早点说，早有人帮。',
    money: '不做勉强的决定。催着马上付款的，先核实对方是谁。',
    people: '语气容易变硬，慢半拍再回。遇到强势的人，就事论事。',
    body: '肩颈容易绷紧，隔一个钟头起身活动一下。',
    hour: '先做最难的一件',
  },
  正官: {
    word: '守序',
    line: '规矩清楚的一天，按次序来，事情自然有条理。',
    work: '适合汇报、办手续、赴考或面试。材料多备一份，时间早到一刻。',
    money: '适合缴费、报税、看合同，白纸黑字的地方逐条读过。',
    people: '与长辈、上级说话顺畅，守时守信就是最好的礼数。',
    body: '坐得久，留心姿势，晚上按点休息。',
    hour: '汇报与办手续',
  },
  偏印: {
    word: '静思',
    line: '心思向内的一天，适合独自想清楚一件事。',
    work: '适合研究、复盘、学冷门的本领。想得差不多了，找人说一遍。',
    money: '新花样先看说明，想不通的条款，今天不签也无妨。',
    people: '不想热闹就少应酬，给家里人说一声，免得误会。',
    body: '容易想得多、吃得少，按时吃饭，出门晒晒太阳。',
    hour: '独自琢磨问题',
  },
  正印: {
    word: '蓄养',
    line: '适合读书、请教和休整的一天。',
    work: '适合学习、整理资料，不熟的事先问过来人。',
    money: '用在学习、住处和健康上的钱较踏实，其余照旧。',
    people: '长辈和老师的话值得听一听，也适合回家看看。',
    body: '久坐之后起来走走，睡前泡泡脚。',
    hour: '阅读与请教',
  },
}

/** How much strength the day lends, by the growth stage of the birth day's stem at the day's branch. */
export const dayStrengths: Record<string, { word: string; text: string }> = {
  长生: { word: '渐起', text: '精力渐长，适合给新习惯、新计划开个头。' },
  沐浴: { word: '灵敏', text: '心思灵敏，也容易分神，把手机放远一些。' },
  冠带: { word: '成形', text: '状态渐稳，适合把零散的想法整理出样子。' },
  临官: { word: '充沛', text: '精力充沛，费力的事可以放在今天。' },
  帝旺: { word: '正足', text: '劲头正足，留两分力气收尾，旁人未必跟得上你。' },
  衰: { word: '稍缓', text: '劲头稍缓，步子跟着放慢些。' },
  病: { word: '宜歇', text: '容易觉得乏，中午闭目片刻。' },
  死: { word: '省力', text: '力气省着用，今晚早些睡。' },
  墓: { word: '收拢', text: '适合收拾、归档，把散着的东西收拢。' },
  绝: { word: '留白', text: '力气不多，中间留一段空白歇一歇。' },
  胎: { word: '萌动', text: '会冒出新念头，让它在心里多留几天。' },
  养: { word: '添力', text: '适合吃好睡好，慢慢添力气。' },
}

/** What people are like who were born on a day of this stem. */
export const dayMasters: Record<string, string> = {
  甲: '如大树，性子直，有上进心，肯担事。',
  乙: '如藤草，柔软有韧劲，善于借别人的力。',
  丙: '如太阳，热情坦荡，走到哪里都受欢迎。',
  丁: '如灯火，细心温和，留意得到别人忽略的地方。',
  戊: '如高山，稳重守信，别人愿意依靠。',
  己: '如田土，包容耐心，会照顾人。',
  庚: '如刀斧，干脆，讲义气，遇事不拖。',
  辛: '如珠玉，讲究细致，眼光好。',
  壬: '如江河，见识广，脑子转得快。',
  癸: '如雨露，安静聪慧，心思细。',
}
