/** Things that come back or arrive too: whoever waits for them doesn't ask about a traveller. */
const arrivals = '快递|包裹|邮件|信件|通知|货|钱|款|债|资金|本金|工资|奖金|押金|定金'

/** Whatever somebody looks for that was never his can't be lost. */
const sought = '工作(?!证)|对象|朋友|老公|老婆|客户|的人|他|她|房|原因|方向|方法'

const belongings =
  '钥匙|手机|钱包|戒指|项链|耳环|耳机|手表|手镯|首饰|眼镜|身份证|护照|证件|银行卡|文件|合同|东西|U盘|背包|书包'

/** What a question is about, as far as its words tell. The more particular ones come first: they win. */
const words = [
  ['天气', /天气|下雨|下雪|放晴|晴天|雨停|台风/],
  // Somebody loved who "comes back" is no traveller.
  ['婚姻', /复合|前任|(?<![目提])前[男女](友|朋友)/],
  ['行人', /(?<!(猫|狗|宠物|鸟|兔|龟).{0,4})(走[失丢]|失踪|离家出走|失联)/],
  [
    '失物',
    new RegExp(
      `失物|遗失|丢(?!了?(工作|官|脸|人))|走失|被(人|别人)?偷|被盗|失窃|不见了|找[得不]?回|寻物|找得到(?!.{0,3}(${sought}))|(?<!(工作|对象|客户).{0,6})找不到(?!.{0,3}(${sought}))|(${belongings}).{0,4}([在放掉落忘].{0,2}(哪|什么地方)|[掉落忘丢]在)`,
    ),
  ],
  [
    '行人',
    new RegExp(
      `行人|(?<!(${arrivals}).{0,6})((何时|几时|几点|哪天|什么时候)(才?能|才?会|才)?(回[来家国去到乡]|归来|到[家达站]|[回归到](?=$|[^\\p{L}]|[吗呢啊]))|(会|能|还)不?会?回来|回不回[来家去]|[今明][天日晚早夜].{0,3}回来|回家吗)`,
      'u',
    ),
  ],
  [
    '官非',
    /官司|诉讼|起诉|打官|法院|仲裁|纠纷|判决|判刑|开庭|上诉|立案|报警|案子|坐牢|拘留|被告|原告|(?<![转报劝警])告[我他她]|抚养权/,
  ],
  [
    '孕育',
    /怀孕|怀上|备孕|预产期|生育|(?<![轮车备爆换补])胎|生产顺|分娩|生男|生女|男孩还是女孩|求子|试管|(能有|要上?|要个|生个?)(孩子|小孩|宝宝)/,
  ],
  [
    '疾病',
    /疾病|(?<!(?<!老)毛)病|健康|身体|手术|痊愈|康复|治疗|治好|治得好|就医|求医|体检|住院|出院|化疗|疼(?!爱)|受伤|(?<!工)伤[好势]|[手腿脚腰头]伤|中风|摔(了一|伤|跤|倒|断)|开刀|昏迷|瘫|白内障|熬[得不]?过|不吃(东西|饭|食)|痛(?![苦快])|失眠|不舒服|感冒|发烧|咳嗽|头晕|过敏|骨折|癌|肿瘤|结节|抑郁/,
  ],
  [
    '考试',
    /考试|考研|考公|高考|中考|考上|考级|考证|(?<![参思])考(?![虑察勤核古验究])|升学|录取|调剂|保研|成绩|学业|论文|答辩|留学|及格|上岸|科目[一二三四]|驾照|雅思|托福|[四六]级|上(重点|高中|大学|名校)/,
  ],
  ['比赛', /比赛|球赛|决赛|输赢|竞赛|参赛|夺冠|谁赢|[能会]赢/],
  [
    '婚姻',
    /婚姻|婚|感情|恋|姻缘|正缘|桃花|相亲|分手|出轨|外遇|第三者|喜欢[我他她]|(?<!可)爱[我他她]|追求|另一半|暧昧|脱单|嫁|娶|心里有(没有)?我|遇[到见](合适|对)的人|[这那]段关系/,
  ],
  ['合作', /合作|合伙|签约|签合同|合同|谈判|项目|加盟|招标|投标/],
  [
    '工作',
    /工作|求职|面试|升职|升迁|晋升|调动|职位|岗位|事业|跳槽|辞职|离职|辞退|开除|入职|转正|试用期|就业|上班|公务员|官运|仕途|领导|单位|裁员|应聘|录用|[Oo]ffer|编制|职称/,
  ],
  [
    '财运',
    /财运|财|钱|生意|买卖|投资|(?<!屁)股|基金|比特币|收入|债|借款|贷|欠款|还款|货款|尾款|工程款|赔偿|赔款|租金|房租|到账|回本|回款|盈利|赚|亏(?![欠待心])|开店|创业|倒闭|破产|销售|工资|薪|押金|保证金|奖金|年终奖|中奖|信用卡|彩票|交易|客户|订单/,
  ],
  ['家宅', /房子|住宅|新家|朝向|房|宅|搬家|装修|风水|迁居|租|入伙|动土/],
  ['出行', /出行|出差|旅行|旅游|出国|远行|出门|外出|行程|航班|飞机|高铁|火车|签证|移民|去外地|自驾/],
  ['见人', /拜访|见面|会面|约见|求见|登门|见得到|见到|在家吗|求人|找他|找她/],
  // Whoever names his partner may ask about the partner's work or money: only when nothing else speaks it is love.
  [
    '婚姻',
    /对象|男友|女友|男朋友|女朋友|老公|老婆|丈夫|妻子|在一起|[他她].{0,4}(联系|在乎|想)我|我[和跟][他她]/,
  ],
] as const

export type MatterKind = (typeof words)[number][0]

/** With the word that tells. Undefined when nothing in the question does. */
export function findMatter(question: string): { kind: MatterKind; word: string } | undefined {
  for (const [kind, told] of words) {
    const [word] = told.exec(question) ?? []
    if (word) return { kind, word }
  }
  return undefined
}

/** A bond or a post that somebody has and may lose or give up. What comes after that is another question. */
export const isAboutParting = (question: string): boolean =>
  /(离婚|分手|分开|辞职|离职|辞退|开除|裁员|被裁(?!员)|失业)(?!了|[以之]?后)/.test(question) &&
  !/复合|挽回/.test(question)

export const matterOf = (question: string): MatterKind | undefined => findMatter(question)?.kind
