import type { AstrologyPointKey } from '../../../../../contracts/astrology.ts'
import { fillIn, say, type Line, type Listener, type Said } from '../../../../classics/listener.ts'
import { mannerOf, manners, wordsByPair, type Manner } from './contacts.ts'
import { touchedIn } from './times.ts'

/**
 * What one person's planet does with another's: together, on good terms, and at odds. {a} has the first planet, {b}
 * the second one. Behind a stroke stands what two hear who are no couple, and behind a second one what colleagues hear.
 */
const table = `
Sun Sun
你们走的方向相近，做伴不用多解释，抢同一个位置时要先分工。
你们的目标能接上，一个人往前，另一个人不会觉得被落下。
两个人都想自己定方向，谁也不肯只当配角；各有一块说了算的地方就好。
Sun Moon
{b}从心里支持{a}的方向，两个人很快像一家人。 | {b}从心里支持{a}的方向，有{b}在，{a}心里有底。
{a}给{b}主心骨，{b}给{a}一个能歇下来的地方。 | {b}跟着{a}有劲头，{a}在{b}身边歇得下来。 | {a}定方向，{b}稳得住人心，分工自然。
{a}做决定时容易踩到{b}的感受，{b}不高兴又不明说；先问一句再定。
Sun Mercury
{a}的事{b}最会说、也最会记，你们有讲不完的话。
{b}能把{a}的想法说清楚，{a}也愿意听{b}的主意。
{b}的话{a}听着像挑刺，{a}的坚持{b}听着像不讲理；事和人分开谈。
Sun Venus
{b}打心里欣赏{a}，{a}在{b}面前觉得自己更好看。 | {b}打心里欣赏{a}，{a}在{b}面前更有自信。
{b}让{a}松下来，{a}也懂得回应{b}的好意，相处很甜。 | {b}让{a}松下来，{a}也懂得回应{b}的好意。
{b}表示喜欢的方式，{a}不一定习惯；花钱和玩乐的口味也不同。 | {b}示好的方式，{a}不一定习惯；花钱和玩乐的口味也不同。 | {b}讲究好看，{a}讲究管用，花钱以前先说好标准。
Sun Mars
{b}一来，{a}的劲就上来了，一起做事很快，吵起来也快。
{b}推{a}一把，{a}给{b}指方向，适合一同办成一件事。
{b}的急碰上{a}的面子，小事也能顶起来，在人前尤其容易。
Sun Jupiter
{b}相信{a}，常把{a}往大处带，{a}在{b}身边胆子会大。
{b}给{a}机会和鼓励，{a}也让{b}的好意有地方用。
{b}把{a}捧得太高，或替{a}答应太多；好意有时过了头。
Sun Saturn
{b}让{a}认真起来，关系有分量，也有些严肃。
{b}替{a}把关，{a}愿意为{b}负责，两个人经得起时间。 | {b}替{a}把关，{a}也听得进，两个人经得起时间。
{a}在{b}面前总像没做够，{b}又觉得担子都在自己身上；夸一句比提醒三句有用。
Moon Moon
你们为同样的事高兴和难过，不必多说，只是低落时会一起低落。
你们的作息和情绪合得来，住在一起也不累。 | 你们的作息和情绪合得来，天天在一起也不累。
一个想静，一个想说，安心的办法不同；难过时先讲清要陪还是要静。 | 一个想静，一个想说，安心的办法不同；难过时先讲清要陪还是要静。 | 忙起来一个想静，一个想说；各待一会儿，再碰头。
Moon Mercury
{a}的心事{b}说得出来，{b}的话{a}会放在心上很久。
{a}愿意对{b}讲心里话，{b}也问得到点子上。
{a}想要有人懂，{b}给的是道理，话容易说不到一起。
Moon Venus
{b}的温柔正好落在{a}需要的地方，两个人都舍不得说重话。 | {b}待人温和，正是{a}需要的，两个人都不爱说重话。
{a}照顾{b}，{b}哄{a}，日常里有很多小甜头。 | {a}照顾{b}，{b}会逗{a}高兴，在一起很松快。 | {a}留心谁有难处，{b}会说好话，旁人也愿意帮你们。
{a}要安稳，{b}要好看和轻松，容易各自觉得对方不够用心。
Moon Mars
{b}很快点着{a}的情绪，吸引和火气一起来。 | {b}很快点着{a}的情绪，高兴和火气一起来。
{b}护着{a}，{a}也给{b}打气，有话当天说开。
{b}一急，{a}就觉得受伤，{a}一沉默，{b}更急；有一个人停下来就好。
Moon Jupiter
{b}让{a}觉得日子有盼头，{a}给{b}一个可以回去的地方。 | {b}让{a}觉得日子有盼头，{a}也让{b}歇得下来。 | {b}让{a}觉得事情有盼头，{a}替{b}照看后方。
{b}宽{a}的心，{a}记{b}的好，家里人也容易接受你们。 | {b}宽{a}的心，{a}记{b}的好。
{b}答应得多，{a}盼得也多，落空时容易委屈。
Moon Saturn
{a}依靠{b}，{b}也认真担着{a}，只是温柔常藏在规矩后面。 | {a}依靠{b}，{b}也担得起，只是关心常藏在规矩后面。
{b}给{a}踏实，{a}给{b}温度，这是能过日子的一组。 | {b}给{a}踏实，{a}给{b}温度。
{a}想撒娇时碰到{b}的冷静，会以为不被爱；{b}要把关心说出口。 | {a}想亲近时碰到{b}的冷静，会觉得受了冷落；{b}要把关心说出口。 | {a}说难处时，{b}只讲规矩；先听完，再定怎么办。
Mercury Mercury
你们想事情的方式一样，话接得上，少有不同意见。
你们聊得来，也谈得拢事，误会多半当天就解开。
说的是同一件事，用的却是两套说法；要紧的约定复述一遍。
Mercury Venus
{a}的话{b}爱听，{b}的品味{a}也夸得到位。
{a}会逗{b}开心，{b}让{a}的话变软，适合一起写、一起逛。
{a}随口一句，{b}会当成不喜欢，玩笑要看场合。
Mercury Mars
{a}出主意，{b}马上动手，争论也一点就着。
{a}想得清，{b}做得快，你们分工很顺。
{a}还在讲理，{b}已经上火，歇一歇再说，更容易说通。
Mercury Jupiter
{b}打开{a}的眼界，{a}替{b}把大话落到细处。
你们一起学、一起计划都愉快，聊完总有新主意。
{b}说大方向，{a}盯小毛病，谁都觉得对方没抓住重点。
Mercury Saturn
{b}让{a}的话有了分量，{a}也帮{b}把事情说开。
{a}的点子经{b}一筛就能用，适合一起做长线的事。
{a}刚开口，{b}就说不行，久了{a}便不说了；先说哪里可行。
Venus Venus
你们喜欢的东西相近，花钱、待客、布置都合拍。 | 你们喜欢的东西相近，吃的玩的都合拍。 | 你们看东西的眼光相近，待客、选样、定价都合拍。
你们对好日子的想法相合，送礼总能送到心上。 | 你们对好日子的想法相合，送礼总能送到心上。 | 你们对好坏的眼光相合，样子和价钱很少争。
表示喜欢的方式不一样，一个给的正好不是另一个要的；直接说想要什么。 | 对人好的方式不一样，一个给的正好不是另一个要的；直接说想要什么。 | 看重的东西不一样，一个要体面，一个要实惠；花钱以前先定上限。
Venus Mars
{a}的温柔遇上{b}的主动，一碰就热，谁也不会觉得闷。 | {a}随和，{b}主动，在一起谁也不会觉得闷。
{b}主动，{a}懂得回应，两个人进退有默契。 | {b}主动，{a}懂得回应，玩得到一处。 | {b}往前冲，{a}安顿好身边的人，一起见客户正合适。
{b}靠近得急，{a}想慢慢来，越退越追；热度是有的，节奏要谈。 | {b}说走就走，{a}想慢慢来；{b}等一等，{a}自己会跟上。 | {b}急着定，{a}想再看看；多等一天，{a}自己会点头。
Venus Jupiter
{b}对{a}很大方，在一起就想庆祝，钱包要有人管。
{b}让{a}开心，{a}让{b}觉得付出值得。
{b}用礼物和大场面表示心意，{a}要的也许只是晚饭。 | {b}爱用大场面表示心意，{a}要的也许只是坐下来吃顿饭。 | {b}爱办得风光，{a}想省着来；先定预算，再谈场面。
Venus Saturn
{b}对{a}认真，感情里有承诺的味道，慢热而重。 | {b}对{a}认真，话不多，答应的都做到。
{b}守得住，{a}哄得软，这份喜欢能用很多年。 | {b}稳重，{a}随和，这份亲近能留很多年。 | {b}守得住，{a}说得软，能搭档很多年。
{a}想要甜一点，{b}先想到责任，{a}会觉得被冷落；给相聚定个固定的日子。 | {a}盼着多陪陪，{b}先想到责任，{a}会觉得受了冷落；给相聚定个固定的日子。 | {a}想轻松些，{b}只看结果；做成一件，就一起吃顿饭。
Mars Mars
你们的劲往一处使，做事极快，两个人都要有自己的出口。
你们做事的节奏合得上，一起运动、一起干活都痛快。
一个要快，一个要按自己的路来，争着做主时最伤感情，分段负责会好些。
Mars Jupiter
{b}给{a}壮胆，你们在一起敢做大事，也容易做过头。
{a}肯拼，{b}看得远，适合一起创业或远行。 | {a}肯拼，{b}看得远，适合一起出远门。 | {a}肯拼，{b}看得远，适合一起闯新的路子。
{a}刚冲出去，{b}又加码，收尾常没人管；开头就说好谁收。
Mars Saturn
{a}求快，{b}求稳，配合好能做难事，配合不好都憋气。
{b}想好步骤，{a}先动手，难办的事在你们手里做得完。
{b}一拦，{a}就恼，{a}一冲，{b}更要管；谁管哪一块，事先说定最省事。
`

const betweenWords = wordsByPair(table)

/** The slowest planets are shared with a whole generation, so one sentence each; {side} is what they reach in {a}. */
const farWords: Partial<Record<AstrologyPointKey, Record<Manner, string>>> = {
  Uranus: {
    joined: '{b}一来，{a}的{side}就变个样，新鲜，也不太安稳。',
    easy: '有{b}在，{a}更敢换个做法，{side}也跟着活起来。',
    hard: '{b}说变就变，影响{a}的{side}；变动提前说一声就好。',
  },
  Neptune: {
    joined:
      '{b}影响{a}的{side}，很浪漫，也容易把对方想得太好。 | {b}影响{a}的{side}，很体贴，也容易把对方想得太好。',
    easy: '{a}的{side}，{b}不用多问就能体谅。',
    hard: '{b}看{a}的{side}常靠猜，猜错了会失望，直接问更好。',
  },
  Pluto: {
    joined: '{b}很能牵动{a}的{side}，这份关系淡不下来。',
    easy: '{a}的{side}，{b}看得透，也陪得住。',
    hard: '{b}想弄明白{a}的{side}，{a}会觉得被逼问。',
  },
}

interface Holder {
  key: AstrologyPointKey
  name: string
  /** By 虚岁. */
  age: number | null
}

const order: AstrologyPointKey[] = [
  'Sun',
  'Moon',
  'Mercury',
  'Venus',
  'Mars',
  'Jupiter',
  'Saturn',
  'Uranus',
  'Neptune',
  'Pluto',
]

/** Who has the slower planet leads, holds back or promises. A small child does so to nobody older yet. */
const isForLater = (quick: Holder, slow: Holder): boolean =>
  order.indexOf(slow.key) > order.indexOf('Mars') &&
  slow.age !== null &&
  slow.age < 13 &&
  (quick.age === null || quick.age > slow.age + 3)

const lineOf = (told: string) => {
  const [text, others, work] = told.split(' | ')
  // Students neither earn nor found a firm, and after fifty years nobody is wooed any more.
  return { text: text!, others, work, youth: others, late: others, lateFrom: 70 }
}

export function betweenText(listener: Listener, one: Holder, other: Holder, angle: number): Said | undefined {
  const isInOrder = order.indexOf(one.key) <= order.indexOf(other.key)
  const [a, b] = isInOrder ? [one, other] : [other, one]
  const manner = mannerOf(angle)
  const text =
    betweenWords.get(`${a.key}-${b.key}`)?.[manners.indexOf(manner)] ??
    (order.indexOf(a.key) < 5 ? farWords[b.key]?.[manner] : undefined)
  const side = touchedIn({ listener }, a.key)
  if (!text) return undefined
  const said = say(listener, lineOf(text))
  const told = fillIn(said, { a: a.name, b: b.name, side })
  if (!told || !isForLater(a, b)) return told
  return `${said.startsWith('{b}') ? '长大以后' : `等${b.name}长大`}，${told}` as Said
}

/** What somebody brings into the house of another that his planet falls into: {a} brings it to {b}. */
const broughtInto = `
{a}一出现，{b}就更像自己，也更在意自己的样子
{a}会影响{b}怎样赚钱、怎样花钱，也让{b}看见自己值多少 | {a}会影响{b}怎样花钱、看重什么东西 | {a}会影响{b}怎样赚钱、怎样花钱，也让{b}看见自己值多少
{a}让{b}话变多，消息、学习和短途出门都常在一起 | {a}让{b}话变多，消息、学习和短途出门都常在一起 | {a}让{b}话变多，消息和主意都来得快
{a}走得进{b}的家和旧事，{b}在{a}面前会露出在家的样子 | {b}在{a}面前像在自己家里，不用端着
{a}让{b}想玩、想动手做点什么，日子变得轻快 | {a}让{b}想玩、想动手做点什么，日子变得轻快 | {a}让{b}点子变多，也敢动手试一试
{a}会插手{b}的日常，帮忙和唠叨都在小事里 | {b}每天的安排常跟着{a}变，帮忙和操心都在小事里
{a}站在{b}与人结伴的位置上，{b}有事会先想到和{a}一起 | {b}有事会先想到和{a}一起，分开了会念着 | {b}遇事会先找{a}商量，适合做搭档
{a}碰到{b}不轻易给人看的地方，信任和钱的事会牵在一起 | {b}平日藏着的一面，多半瞒不过{a} | {a}碰到{b}不轻易给人看的地方，信任和钱的事会牵在一起
{a}带{b}往远处看，一起旅行、学习、谈信念都合适 | {a}带{b}往远处看，一起出远门、学新东西都合适 | {a}带{b}往远处看，出差、进修、定方向都合适
{a}会影响{b}的前程和名声，{b}愿意在人前提到{a} | {a}会影响{b}在人前的样子，{b}愿意提到{a} | {a}会影响{b}的事业和名声，{b}愿意在人前提到{a}
{a}先是{b}的朋友，也把{b}带进新的圈子 | {a}把{b}带进新的圈子，认识的人也多了起来 | {a}把{b}带进新的圈子，门路也多了起来
{a}看得到{b}藏起来的一面，很体贴，也有些说不清 | {b}没说出口的话，{a}多半懂得，很体贴，也有些说不清
`
  .trim()
  .split('\n')
  .map((each) => lineOf(each))
  // Whoever has retired is told nothing of earning money.
  .map((line): Line => ({ ...line, lateFrom: 61 }))

export const broughtText = (listener: Listener, house: number, a: string, b: string): Said =>
  fillIn(say(listener, broughtInto[house - 1]!), { a, b })
