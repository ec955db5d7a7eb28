import type { BigFiveDimension } from '../../../contracts/personality.ts'
import { inTurns, lettersOf, readAnswers, spread, versionOf, type Answers } from './sheet.ts'

/** Ten statements for each trait. Agreeing with those in `against` lowers it. */
interface Trait {
  key: string
  icon: string
  name: string
  color: string
  for: string[]
  against: string[]
  /** What a low, a middling and a high share of the scale may mean. */
  told: [string, string, string]
}

const traits: Trait[] = [
  {
    key: 'O',
    icon: '🎨',
    name: '开放性',
    color: '#7b5ea7',
    for: [
      '我脑子里常有画面和故事。',
      '听到一种新说法，我想弄明白它从哪儿来。',
      '我喜欢换一条没走过的路回家。',
      '一首曲子能让我停下来听很久。',
      '我常琢磨没有标准答案的问题。',
      '我爱用自己想出来的比方。',
      '给我一样旧东西，我能想出几种新用法。',
    ],
    against: ['抽象的道理，我听一会儿就走神。', '我很少去想换一种活法会怎样。', '看展览对我来说没什么意思。'],
    told: [
      '你信得过用得上的东西，喜欢话说得明白。偶尔听一个没用的故事，也不亏。',
      '你肯试新的，也用惯旧的，看它值不值得再决定换不换。',
      '新道理、新花样、说不清的美，都能让你停下来。找个人帮你挑一挑，点子才不会互相挤掉。',
    ],
  },
  {
    key: 'C',
    icon: '🎯',
    name: '尽责性',
    color: '#3b78b8',
    for: [
      '说好的日子以前，我会把事情做完。',
      '出门前，我会检查该带的东西。',
      '东西用完，我会放回原处。',
      '我做事喜欢列个单子，一样样来。',
      '小地方做得不对，我会重来。',
      '账单来了，我当天就付。',
    ],
    against: [
      '我常找不到刚放下的东西。',
      '该做的事，我容易一拖再拖。',
      '事情做到一半，我常被别的吸引走。',
      '我的抽屉里总是一团乱。',
    ],
    told: [
      '你不爱被表格框住，转弯很快。把最要紧的一件交给提醒和朋友，其余照你的来。',
      '要紧的事你盯得住，不要紧的就随它去。分得清这两样，省了很多力气。',
      '你做事有始有终，别人把钥匙交给你很放心。也给自己留一个可以乱的抽屉。',
    ],
  },
  {
    key: 'E',
    icon: '💬',
    name: '外向性',
    color: '#b3641d',
    for: [
      '聚会上，我常是先开口的那个。',
      '认识新朋友让我高兴。',
      '大家都看着我的时候，我挺自在。',
      '一群人里，我说话算多的。',
      '人多的地方让我来劲。',
    ],
    against: [
      '在一群人里，我多半待在边上。',
      '和不熟的人，我不知道聊什么。',
      '我不喜欢引人注意。',
      '热闹了一天，我只想快点回家。',
      '想说的话，我常常咽回去。',
    ],
    told: [
      '你靠安静充电。两三个人慢慢聊最适合你，不用逼自己去每一场。',
      '你能聊，也能独处，看那天见的是谁。累了就先走，不必解释。',
      '和人在一起，你最有精神。热闹过后留一小段安静，话会说得更准。',
    ],
  },
  {
    key: 'A',
    icon: '🤝',
    name: '宜人性',
    color: '#2f7d57',
    for: [
      '别人难过，我心里也跟着不好受。',
      '我愿意放下手里的事，帮人一把。',
      '我会留意身边的人自不自在。',
      '别人的近况，我是真的想知道。',
      '开口以前，我会想想对方听了怎样。',
      '对陌生人，我一开始就抱着善意。',
    ],
    against: [
      '别人的麻烦，我没什么兴趣听。',
      '争起来，我说话不留情面。',
      '要我先让一步，很难。',
      '有人需要安慰时，我多半让别人去。',
    ],
    told: [
      '你说话直，不怕别人不高兴，谈条件时不吃亏。对亲近的人，语气软一点更有用。',
      '你愿意帮忙，也守得住自己的意思。什么时候该软、什么时候该硬，你有数。',
      '你心里总给别人留着座位。答应之前先看看自己的日程，好意才走得远。',
    ],
  },
  {
    key: 'N',
    icon: '🌊',
    name: '情绪敏感度',
    color: '#a8475a',
    for: [
      '一点小事，也会让我心烦很久。',
      '我常担心还没发生的事。',
      '我的心情一天里起伏好几回。',
      '一句重话，能让我想到半夜。',
      '事情一多，我就慌。',
      '我比身边的人更容易着急。',
      '有时说不上为什么，我就提不起劲。',
      '计划被打乱，我要过很久才平静下来。',
    ],
    against: ['大多数时候，我都很放松。', '别人慌张的时候，我还稳得住。'],
    told: [
      '你不容易慌，乱的时候别人愿意看着你。别人着急，未必是小题大做，多问一句。',
      '你会紧张，也会过去。知道哪几件事最容易惹到你，就好办了。',
      '风一动你就知道。睡够、走动、把担心写下来，都能让心歇一歇。要是连着几周都不好受，找专业的人聊聊，是很平常的事。',
    ],
  },
]

/** The furthest trait, then the one furthest behind. */
const together: Record<string, string> = {
  OC: '新主意来得比收尾快。身边有个爱列单子的人，你会飞得更稳。',
  OE: '你的热闹多半在脑子里，书、画和长长的散步比聚会更养你。',
  OA: '你看重一个想法真不真，不管它好不好听，适合做敢问的人。',
  ON: '新鲜的事你敢试，试砸了也不太往心里去。',
  CO: '熟悉的路你走得又稳又好。偶尔拐进一条小巷，就当散心。',
  CE: '你不声不响把事做完。记得也让人看见，那是谁做的。',
  CA: '事情要对，是你的第一条。批评之前谢谢做事的人，更容易被听进去。',
  CN: '你有章法，又沉得住气，乱的时候大家会来问你下一步。',
  EO: '你爱和人在一起，聊的是身边的真人真事，不绕弯。',
  EC: '你一招呼，人就来了。散场后的账单和钥匙，请专人负责。',
  EA: '你敢说敢争，桌上少不了你的声音。留一轮给最安静的人。',
  EN: '你开朗，走到哪儿聊到哪儿，少有隔夜的愁。',
  AO: '你关心眼前的人，照顾多过讲道理。',
  AC: '别人一叫，你就放下手里的活。自己的那件做完了去，也不迟。',
  AE: '你的好意很安静，常常在人散了以后才被想起。',
  AN: '你待人和气，自己又不容易乱，别人累了爱来你这儿歇脚。',
  NO: '你对风吹草动很敏感，熟悉的人和地方最能让你安下来。',
  NC: '心里担着事，手上却容易拖。挑最小的一件先做，心会跟着松。',
  NE: '你感受到的很多，说出来的很少。找一个人，或者一个本子，替你分着装。',
  NA: '你容易着急，又不愿迁就。气头上不谈事，吃过饭就好说了。',
}

const edition = 1

export const keys = traits.map(({ key }) => key)

/** A small letter marks a statement that speaks against its trait. They are spread, so that nobody falls into always agreeing. */
const statements = inTurns(
  traits.map((trait) =>
    spread(
      trait.for.map((q) => ({ q, letter: trait.key })),
      trait.against.map((q) => ({ q, letter: trait.key.toLowerCase() })),
    ),
  ),
  2,
)

export const version = versionOf(
  edition,
  statements.map(({ letter }) => letter),
)
export const questions = statements.map(({ q }) => ({ q }))

/** Percent of the scale for each trait: no rank among people, there are no norms for them. */
export type BigFiveScores = Record<string, number>

export function score(answers: Answers, answered: unknown): BigFiveScores {
  const letters = lettersOf(
    answered,
    keys.map((key) => key + key.toLowerCase()),
  )
  const read = readAnswers(answers, letters.length, [1, 5])
  return Object.fromEntries(
    traits.map(({ key }) => {
      const steps = letters.flatMap((letter, place) =>
        letter === key ? [read[place]! - 1] : letter === key.toLowerCase() ? [5 - read[place]!] : [],
      )
      const sum = steps.reduce((total, step) => total + step, 0)
      return [key, Math.round((sum / (steps.length * 4)) * 100)]
    }),
  )
}

const levelOf = (percent: number) => (percent < 35 ? 0 : percent <= 65 ? 1 : 2)

export function report(scores: BigFiveScores) {
  const bigFiveResult: BigFiveDimension[] = traits.map(({ key, icon, name, color, told }) => {
    const level = levelOf(scores[key]!)
    return {
      key,
      icon,
      name,
      score: scores[key]!,
      color,
      level: ['偏低', '居中', '偏高'][level]!,
      desc: told[level],
    }
  })
  const [first, ...others] = [...bigFiveResult].sort((one, other) => other.score - one.score)
  const last = others.at(-1)!
  const isMiddling = bigFiveResult.every(({ level }) => level === '居中')
  const isLevel = isMiddling || first!.score - last.score < 10
  const withScore = (wanted: number) =>
    bigFiveResult
      .filter(({ score }) => score === wanted)
      .map(({ name }) => name)
      .join('和')
  return {
    mbtiType: 'OCEAN',
    typeName: isLevel ? '五项均衡' : `${first!.name}最突出`,
    bigFiveResult,
    bigFiveSummary: isLevel
      ? `五项${isMiddling ? '都在中间' : '得分很接近'}，没有哪一项特别抢眼：你多半看场合、看对象，来决定用哪一面。`
      : `五项之中，你的${withScore(first!.score)}最高，${withScore(last.score)}最低。${together[first!.key + last.key]}`,
  }
}
