import type { QuestionKind } from '../../contracts/answer.ts'
import { isDanger } from './beyond-charts.ts'
import { findMatter, matterOf, type MatterKind } from './matters.ts'
import { isAsking, isPointing, isQuestion, plainWords, splitQuestion } from './plain-words.ts'
import { generalTurn, turnOf } from './verdicts.ts'

/** Whose matter it is: who asks (日), or the relative whom the question names. */
export type Asked = '日' | '女' | '儿' | '父' | '母' | '偶' | '兄'

/** All that the words of a question tell, the same for every method that answers it. */
export interface Question {
  kind: QuestionKind
  /** What a good, an open and a bad chart say where the words of the kind don't answer it. */
  turn: ReturnType<typeof turnOf>
  person: Asked
  /** Somebody may be in danger: nobody should wait for a chart then. */
  isUrgent: boolean
  /** Whether a woman asks, as far as the words tell it: they say it better than a switch that nobody touched. */
  isWoman: boolean | undefined
  /** Who asks is the accused, or the team that holds the title. */
  isSecond: boolean
  /** A child is due, and the question is when. */
  isBirth: boolean
  /** The question asks for a time. */
  namesTime: boolean
  /** The same, or the matter is one that people wait for. */
  asksWhen: boolean
  /** Of today people ask the hour. */
  asksHour: boolean
}

/** What the more general reader knows for certain. */
const certain: Partial<Record<MatterKind, QuestionKind>> = {
  天气: '天气',
  失物: '失物',
  行人: '行人',
  官非: '官司',
  孕育: '孕育',
  疾病: '疾病',
  考试: '考试',
  比赛: '比赛',
}

/** What goes before even that: an examiner's letter is waited for, and a lottery ticket is no match to be won. */
const foremost: [QuestionKind, RegExp][] = [
  ['文书', /离职证明/],
  ['失物', /(快递|包裹|行李箱?)丢/],
  ['疾病', /中药|西药|这.{0,2}药/],
  ['消息', /(快递|包裹|外卖).{0,12}(几点|时候|何时|还没|[今明]天|能|会).{0,4}([到送]|(?<!下)来)/],
  [
    '求财',
    /拆迁|遗产(?!公证)|[分家]财产|分.{0,4}[家财]产|养老金|退休金|麻将|打牌|斗地主|扑克|刮刮乐|双色球|大乐透|彩票|抽奖/,
  ],
  [
    '消息',
    /(通知书?|报告|结果|成绩单?|回执|录取).{0,4}(什么时候|何时|几[号时点天]|哪天|多久)([能会才]|可以)?[到出来寄下公]/,
  ],
  [
    '家人',
    /早恋|叛逆|([婆公]婆|公公|岳[父母]|丈母娘|老丈人|爸爸?|妈妈?|嫂子|小姑子?).{0,6}(喜欢|看不上|嫌弃?|讨厌)我/,
  ],
  ['讨债', /骗.*[追要拿][得不]?回|兑付|[爆暴]雷/],
  [
    '其他',
    /[出掏摊]钱(?!买)|(?<!装)修[得不]?好|复学|回去看|[看探]望|床位|利率|油价|汇率|担保|做法人|背债|随礼|份子钱?|随[一两二三五六八]/,
  ],
  // Of two sides of life neither is the answer.
  ['运势', /(事业|感情|财运|健康|学业)[、和与跟还有 ]{0,2}(事业|感情|财运|健康|学业)/],
  [
    '外遇',
    /外面.{0,5}有.{0,3}(人|情况|狗|相好)|背叛|和?跟?.{0,2}[男女](同事|网友|同学).{0,4}(近|暧昧|聊)|跟谁(聊|打电话|在一起)/,
  ],
]

/** The first that fits wins. */
const finer: [QuestionKind, RegExp][] = [
  // Whoever hands on his shop no longer asks what it earns.
  [
    '买卖',
    /盘[得不]?下来|(店|铺|馆|厂|摊位?|公司|生意).{0,8}([盘转兑顶]([给出]|掉)|脱手|出手)|把.{1,10}转让|[盘兑]出去/,
  ],
  ['工作', /劳动合同/],
  ['见人', /[去约拜]见.{0,6}(投资[人方]|客户|老板|.总|经理|领导|律师|甲方|房东)/],
  // Debts of one's own.
  ['其他', /赌债|外面欠|(我|老公|老婆|儿子|女儿|爸爸?|妈妈?|哥哥?|弟弟?)(在外面)?欠(?!我)/],
  ['官司', /孩子(跟谁|归谁|判给)|争.{0,2}(孩子|女儿|儿子)/],
  ['孕育', /(什么时候|何时|几时|哪天|几号|几月份?)生(?![病气效意日])|临产|待产/],
  ['外遇', /出轨|外遇|小三|第三者|劈腿|外面有人|背着我|别的(男|女)人|有别人/],
  [
    '消息',
    /消息|邮件|(?<!借.{0,8}不|[拿要追收赎抢骗])回(我|信|复|话)(?!家)|回音|音信|快递|包裹|通知|来电|联系我|给我打电话|发了?.{0,8}(话|信息|语音|邮件)|(?<!回)[没不]回(?=$|[，。])/,
  ],
  [
    '离职',
    /(辞[职退掉]|离职|跳槽|开除|裁[员掉]|被裁|裸辞|失业|换个?工作|被优化|炒(鱿鱼|了?我)|躺平|主动走|[挤赶]走)(?!了|[以之]?后)/,
  ],
  [
    '讨债',
    /欠|赖账|讨债|要债|追债|追回|要[得不]回|[钱款能].{0,4}要回(?![家去来娘老国]家?$)|收[得不]?回|拿[得不]?回|还钱|不?还我.{0,3}钱|会还|借给|借(了?我|走)的?.*(还|钱|[百千万块])|[找跟向问]我借|借不借|借出去|押金|定金|尾款|货款|工程款|工钱|退[款钱税]|[能会]退|退[得不]回|退不退|提不出|取不出|提现|报销|理赔|赔偿|赔(?!率|本|钱|了?夫人).{0,3}(下来|多少|给?我|吗)|抚养费|赡养费/,
  ],
  ['借钱', /贷|借|融资|信用卡|额度|银行.{0,6}批|[放下]款/],
  [
    '文书',
    /签证|护照|通行证|证件|执照|低保|社保|车牌|批文|审批|批下来|手续|公文|备案|公证|批得?下来|[能会]批|居留|办得?下来|[结离]婚证|户口|落户|居住证|房产证|绿卡|移民|注册|商标|专利|过户|[写加].{0,4}名字?|公租房|廉租/,
  ],
  ['考试', /资格证/],
  [
    '工作',
    /(涨|加|降|减|扣)(我|点|了)?.{0,2}(工资|薪)|工资.{0,6}[涨加降]|调[去到回]|[国私央外]企|大厂|当兵|入伍|适合[做干当](?![什吗])/,
  ],
  [
    '合作',
    /合作|合伙|合同|签约|签不签|续约|续签|一起(做|开|干)|[散拆]伙|合开|甲方|供应商|投标|中标|客户.{0,4}(靠|可信|签|满意)|谈[得不]?拢/,
  ],
  [
    '生意',
    /地摊|摊位|庄稼|收成|大棚|种[地田菜]|行情|民宿|客流|生意|买卖|投资|解套|大盘|[Aa]股|黄金|矿|开业|直播(?!课)|[开淘盘]店|淘宝|养[猪鸡鸭鱼虾牛羊蜂]|股[票份市]|炒股|基金|理财|期货|比特币|创业|加盟|带货|直播间|店|摆摊|倒闭|破产/,
  ],
  [
    '买卖',
    /没人(看|买|问)|租[得不]?出去|[招转]租|(?<!开)出租(?!车)|(?<!外|做销)[卖售](?!员|岗)(?!.{0,2}工作)|转让|脱手|(?<!又)出手|成交|二手车|下单|单子|订单|买.{0,8}车(?!票|位)/,
  ],
  ['买房', /(房|宅|铺|(?<!跳)楼).*(买|下手|入手)|买.*(房|宅|铺|楼)/],
  ['买房', /法拍|有自己的(房|家)|房价|楼盘|期房|烂尾|老破小|首付|交房(?!租)/],
  // Whoever lives beside or above is no house.
  [
    '其他',
    /邻居|楼[上下](?!.{0,3}房)|隔壁(?!组|部门|班|同事)|房东|房租.{0,4}[涨降]|涨.{0,2}房租|物业|漏水|室友|租客.{0,4}(搬|走|闹|吵)|戒[烟酒掉]|减肥/,
  ],
  ['感情', /相亲|介绍.{0,4}(对象|男|女)/],
  ['住宅', /搬[走出去到进回家]|甲醛/],
  ['出行', /[买抢订][得不]?到.{0,6}(?<![彩股])票/],
  [
    '见人',
    /见到|见面|会面|约见|拜访|登门|求见|[去想]见|会见我|挂.{0,3}号|约.*(来|出来|见|吃饭)|在(不在)?(家|公司|单位|办公室)吗?$|找[得不]?到人|聚会|同学会|饭局/,
  ],
  // Whoever has the post in his hand doesn't ask whether he gets it.
  ['其他', /(offer|这份工作).{0,8}[接去](?![到得])|[接去](?![到得]).{0,6}(offer|这份工作)/i],
]

const coarse: Partial<Record<MatterKind, QuestionKind>> = {
  婚姻: '感情',
  合作: '合作',
  工作: '工作',
  财运: '求财',
  家宅: '住宅',
  出行: '出行',
  见人: '见人',
}

/**
 * The chapter of the old books that speaks of what was asked. They have none for papers, messages or how a year will go:
 * there the rules for any matter hold.
 */
export const chapters: Partial<Record<QuestionKind, MatterKind>> = {
  求财: '财运',
  生意: '财运',
  讨债: '财运',
  借钱: '财运',
  买卖: '合作',
  合作: '合作',
  买房: '家宅',
  住宅: '家宅',
  工作: '工作',
  离职: '工作',
  考试: '考试',
  感情: '婚姻',
  外遇: '婚姻',
  失物: '失物',
  走失: '失物',
  行人: '行人',
  出行: '出行',
  见人: '见人',
  比赛: '比赛',
  官司: '官非',
  疾病: '疾病',
  孕育: '孕育',
  天气: '天气',
}

/** When nothing else speaks. */
const last: [QuestionKind, RegExp][] = [
  ['其他', /(闺蜜|(?<![男女])朋友|同事|同学).{0,6}(能处|不理我|[骗说]我)/],
  [
    '工作',
    /竞[聘选岗]|提[拔干副正处]|升|职|岗|简历|主管|经理|评[上优]|兼职|加班|送外卖|做销售|找.{0,3}班|找.{0,3}活/,
  ],
  [
    '运势',
    /运势|运气|命(好|苦|运)|运程|(注意|小心|当心|留意)(些|点)?什么|前程|流年|转运|本命年|太岁|好日子|(属.{1,2}|生)的.{0,3}[今明]年|水逆|倒霉|[天周月年].{0,3}(顺|怎么样|适合)|^看看[今明后]|灾/,
  ],
  [
    '求财',
    /遗产|拆迁|手气|红包|公积金|暴富|富翁|分[到给](?!.{0,3}[班组])|分红|补偿|存款|取[得不]?出来|留下的|继承/,
  ],
  ['失物', /[放掉落忘丢]在?(哪(?!.{0,3}(好|合适))|什么地方)|[掉落忘丢]在(?!我?[身头]).{1,8}(了|吗)/],
  [
    '感情',
    /[他她].*(真心|心里|想我|在乎|海王|渣|妈宝|敷衍|甩|记得我|忘了?我|来看我)|表白|追[得不]?到[他她]|喜欢的人|变心|回心转意|提亲|[有夫]妇之夫|有夫之妇|修成正果|孤独终老|意思$|对我有意思|不理我|低头|我们?俩|白头|等到?[他她]吗?$|联系[他她]|原谅[他她]|给[他她]?.{0,4}机会|pua|[走过处]得?下去|走到(最后|一起)|彩礼|拉黑/i,
  ],
  [
    '疾病',
    /好转|植物人|疫苗|副作用|后遗症|复发|什么时候[能才]?好(?!起来)|医院|看病|医生|瞎|失明|(?<!修得?|学得?)[能会]好吗/,
  ],
  [
    '行人',
    /(?<![加退追要找换涨抢拿赢赚捞扳拉救改接带收])回得?来|回不回|(?<!带.{0,6})回家|到家|下班回|客人|来不来|(?<![要下起出得上回进未]|[醒熬缓挺撑救抢调恢活改补]过)来吗|会来(?![找抢闹看])|(师傅|亲戚).*到|现在在哪/,
  ],
  ['出行', /堵不堵|堵车|高速|晚点|末班|最后一班|开车(?!技)|去.{1,8}(玩|旅|度假|爬山)/],
]

/** Not even that: somebody decides on something, or thinks of a friend. */
const open: [QuestionKind, RegExp][] = [
  ['其他', /要不要|该不该|能不能|转学|选哪|[哪那]一?[个家所]|还是/],
  // Friends and colleagues are no family: how they are is seldom the question.
  ['其他', /(朋友|同事|同学|闺蜜|师父|师傅)/],
]

const people: [Asked, RegExp][] = [
  ['女', /女儿|闺女|孙女|侄女/],
  ['儿', /儿子|孩子|宝宝|小孩|孙|侄/],
  ['父', /爸|(?<!师)父|爷|外公|公公|老师(?!傅)|长辈/],
  ['母', /妈(?!宝)|母|奶奶|外婆|姥姥|婆婆|婆媳/],
  ['偶', /老公|老婆|丈夫|妻子|男友|女友|男朋友|女朋友|对象/],
  ['兄', /哥|姐|弟|妹|兄|闺蜜|朋友|同事|同学/],
]

/** Whoever decides on something, or fears what he may not have, waits for no day. */
const decides = /要不要|该不该|敢不敢|借不借|可以借|[找跟向问]我借/

const awaited = new Set<QuestionKind>(['失物', '走失', '行人', '消息', '疾病', '讨债', '文书'])

/** An old man or a child who hasn't come home is missing; a husband is late. */
const isGone = (question: string) =>
  /走[失丢散]|失踪|离家(出走|.{0,4}[没不])|失联|(孩子|儿子|女儿|[爸妈].{0,2}出[门去]|老人|爷爷|奶奶|外公|外婆|姥[姥爷]).*(到现在|[一整]晚|[一整]夜).{0,3}没回/.test(
    question,
  )
const isAnimal = (question: string) => /猫|狗|宠物|羊|[黄水奶]牛|猪|鸟|鹦鹉|龟|兔|仓鼠/.test(question)

const firstOf = <Name>(rows: [Name, RegExp][], question: string) =>
  rows.find(([, told]) => told.test(question))?.[0]

const partners = /^([男女](朋)?友|老[公婆]|丈夫|妻子)$/

/** What the words of a clause name, or of a whole text. */
function namedIn(text: string): QuestionKind | undefined {
  const { kind: matter, word = '' } = findMatter(text) ?? {}
  return (
    firstOf(foremost, text) ??
    (matter && certain[matter]) ??
    firstOf(finer, text) ??
    // A partner who is only named may be late or wait for a post.
    (partners.test(word) ? firstOf(last, text) : undefined) ??
    (matter && coarse[matter])
  )
}

/** What the story is about when the question itself doesn't say. A message only told of is seldom what is waited for. */
const storyOf = (before: string[], question: string) =>
  [
    ...before.map(namedIn),
    namedIn(question),
    coarse[matterOf(question) ?? '天气'],
    firstOf(last, question),
  ].find((kind) => kind && kind !== '消息')

function kindOf(question: string, hasRelative: boolean): { kind: QuestionKind; isTold: boolean } {
  if (isGone(question)) return { kind: '走失', isTold: false }
  const { core, before } = splitQuestion(question)
  const named = isPointing(core) ? namedIn(question) : (namedIn(core) ?? firstOf(last, core))
  // Whoever was called back after an interview waits for the post.
  const asked = named === '消息' && /[能会]成/.test(core) ? undefined : named
  const kind =
    asked ?? storyOf(before, question) ?? firstOf(open, question) ?? (hasRelative ? '家人' : '其他')
  // An animal is neither a thing nor a traveller.
  return (kind === '行人' || kind === '失物') && isAnimal(question)
    ? { kind: '走失', isTold: false }
    : { kind, isTold: asked === undefined && before.length > 0 }
}

/** Their verdicts hold for whatever is asked about such a matter; the last ones not for what somebody fears. */
const steady = new Set<QuestionKind>(['失物', '走失', '疾病', '孕育', '官司', '天气', '家人', '其他'])
const steadyForWishes = new Set<QuestionKind>(['买卖', '买房', '见人', '出行'])

/** A general answer can't be taken the wrong way; a particular one on what was only told can. */
function isGeneral(kind: QuestionKind, isTold: boolean, question: string): boolean {
  if (kind === '家人') return isAsking(question) && !/平安|怎么?样|如何|好[吗不]|顺|近况/.test(question)
  if (!isTold || steady.has(kind)) return false
  const { core } = splitQuestion(question)
  if (kind === '讨债') return !/[拿收][得不]?[到回]|发下来|结清|给吗/.test(core)
  return !steadyForWishes.has(kind) || /会|是不是/.test(core)
}

/** Undefined when nothing was asked. */
export function readQuestion(typed: string): Question | undefined {
  if (!isQuestion(typed)) return undefined
  const question = plainWords(typed)
  const relative = firstOf(people, question)
  const { kind, isTold } = kindOf(question, relative !== undefined)
  const namesTime =
    /什么时候|何时|几时|几点|(?<![买选])几号|几月|哪天|哪年|(?<!判)多久|几[天年][能会才]/.test(question)
  const turn =
    turnOf(kind, question) ?? (isGeneral(kind, isTold, question) ? generalTurn(question) : undefined)
  const isAwaited = awaited.has(kind) && !decides.test(question) && !(kind === '疾病' && turn)
  return {
    kind,
    turn,
    person: relative ?? '日',
    isUrgent: (isGone(question) && !isAnimal(question)) || isDanger(question),
    isWoman: /老公|丈夫|男友|男朋友|嫁/.test(question)
      ? true
      : /老婆|妻子|女友|女朋友|娶|她/.test(question)
        ? false
        : /他/.test(question) || undefined,
    isSecond: /告我|起诉我|被告|被起诉|被抓|判刑|坐牢|拘留|主队|卫冕|守擂/.test(question),
    isBirth:
      kind === '孕育' &&
      /生产|分娩|预产期|顺产|产前|[临待]产|(什么时候|何时|几时|哪天|几号|几月份?)生/.test(question),
    namesTime,
    asksWhen: namesTime || isAwaited,
    asksHour: /今[天晚]|几点/.test(question),
  }
}
