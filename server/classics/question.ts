import type { QuestionKind } from '../../contracts/answer.ts'
import { matterOf, type MatterKind } from './matters.ts'
import { turnOf } from './verdicts.ts'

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

/** The first that fits wins. */
const finer: [QuestionKind, RegExp][] = [
  // Debts of one's own.
  ['其他', /赌债|(我|老公|老婆|儿子|女儿|爸爸?|妈妈?|哥哥?|弟弟?)(在外面)?欠(?!我)/],
  ['官司', /孩子(跟谁|归谁|判给)|争.{0,2}(孩子|女儿|儿子)/],
  ['孕育', /(什么时候|何时|几时|哪天|几号)生(?![病气效意日])|临产|待产/],
  ['外遇', /出轨|外遇|小三|第三者|劈腿|外面有人|背着我|别的(男|女)人|有别人/],
  ['消息', /消息|回(我|信|复|话)|回音|音信|快递|包裹|通知|来电|联系我/],
  ['离职', /(辞[职退掉]|离职|跳槽|开除|裁[员掉]|被裁|裸辞|失业|换个?工作)(?!了|[以之]?后)/],
  [
    '讨债',
    /欠|赖账|讨债|要债|追债|追回|要回|收回|拿回|还钱|会还|借给|借出去|押金|定金|尾款|货款|工程款|退款|报销|抚养费|赡养费/,
  ],
  ['借钱', /贷|借|融资|信用卡|额度/],
  [
    '文书',
    /签证|护照|证件|执照|批文|审批|批下来|手续|公文|备案|公证|户口|落户|居住证|房产证|绿卡|移民|注册|商标|专利|过户|写.{0,4}名字/,
  ],
  ['考试', /资格证/],
  ['合作', /合作|合伙|合同|签约|续约|续签|一起(做|开|干)/],
  ['生意', /生意|买卖|投资|股[票份市]|炒股|基金|理财|期货|比特币|创业|加盟|带货|直播间|店|摆摊|倒闭|破产/],
  ['买卖', /[卖售]|转让|脱手|出手|成交/],
  ['买房', /(房|宅|铺|楼).*(买|下手|入手)|买.*(房|宅|铺|楼)/],
  ['买房', /有自己的(房|家)/],
  ['出行', /[买抢订][得不]?到.{0,6}(?<![彩股])票/],
  ['见人', /见到|见面|会面|约见|拜访|登门|求见|[去想]见|约.*(来|出来|见|吃饭)|在家吗/],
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

/** When nothing else speaks. A relative alone comes after them. */
const last: [QuestionKind, RegExp][] = [
  ['工作', /提拔|升|职|岗/],
  ['运势', /运势|运气|流年|转运|本命年|[天周月年].{0,3}顺|灾/],
  ['求财', /遗产|拆迁|手气|打牌|麻将/],
  ['失物', /[放掉落忘丢]在?(哪|什么地方)/],
  ['感情', /[他她].*(心里|想我|在乎)|不理我|联系[他她]|原谅[他她]|第二次机会|[走过处]得?下去|走到最后|彩礼/],
  ['行人', /回来|回家|到家/],
  ['其他', /要不要|该不该|能不能|转学|选哪|[哪那]一?[个家所]|还是/],
  // Friends and colleagues are no family: how they are is seldom the question.
  ['其他', /(朋友|同事|同学).*(帮|靠谱|可信|拉我|骗|坏话|针对|说)/],
]

const people: [Asked, RegExp][] = [
  ['女', /女儿|闺女|孙女/],
  ['儿', /儿子|孩子|宝宝|小孩|孙/],
  ['父', /爸|父|爷|外公|公公|老师|长辈/],
  ['母', /妈|母|奶奶|外婆|姥姥|婆婆/],
  ['偶', /老公|老婆|丈夫|妻子|男友|女友|男朋友|女朋友|对象/],
  ['兄', /哥|姐|弟|妹|兄|朋友|同事|同学/],
]

const awaited = new Set<QuestionKind>(['失物', '走失', '行人', '消息', '疾病', '讨债', '文书'])

const isGone = (question: string) => /走[失丢]|失踪|离家出走|失联/.test(question)
const isAnimal = (question: string) => /猫|狗|宠物|鸟|龟|兔/.test(question)

const firstOf = <Name>(rows: [Name, RegExp][], question: string) =>
  rows.find(([, told]) => told.test(question))?.[0]

function kindOf(question: string, hasRelative: boolean): QuestionKind {
  const matter = matterOf(question)
  // An animal is neither a thing nor a traveller.
  if (matter === '行人' && isGone(question)) return '走失'
  if ((matter === '行人' || matter === '失物') && isAnimal(question)) return '走失'
  return (
    (matter && certain[matter]) ??
    firstOf(finer, question) ??
    (matter && coarse[matter]) ??
    firstOf(last, question) ??
    (hasRelative ? '家人' : '其他')
  )
}

/** Undefined when nothing was asked. */
export function readQuestion(typed: string): Question | undefined {
  const question = typed.trim()
  if (!question) return undefined
  const relative = firstOf(people, question)
  const kind = kindOf(question, relative !== undefined)
  const namesTime = /什么时候|何时|几时|几点|几号|几月|哪天|哪年|多久/.test(question)
  return {
    kind,
    turn: turnOf(kind, question),
    person: relative ?? '日',
    isUrgent:
      (isGone(question) && !isAnimal(question)) ||
      /报警|家暴|打我(?!的|电话|微信)|被(人|别人)?骗/.test(question),
    isWoman: /老公|丈夫|男友|男朋友|嫁/.test(question)
      ? true
      : /老婆|妻子|女友|女朋友|娶|她/.test(question)
        ? false
        : /他/.test(question) || undefined,
    isSecond: /告我|起诉我|被告|被起诉|被抓|判刑|坐牢|拘留|主队|卫冕|守擂/.test(question),
    isBirth:
      kind === '孕育' &&
      /生产|分娩|预产期|顺产|产前|[临待]产|(什么时候|何时|几时|哪天|几号)生/.test(question),
    namesTime,
    asksWhen: namesTime || awaited.has(kind),
    asksHour: /今[天晚]|几点/.test(question),
  }
}
