import type { AstrologyPointKey } from '../../../../../contracts/astrology.ts'
import {
  lineOf,
  say,
  wordingFor,
  type Line,
  type Listener,
  type Said,
} from '../../../../classics/listener.ts'
import { mannerOf, manners } from './contacts.ts'
import { lines } from './lines.ts'

/** What a time is like: which planet works in it, and which part of life it is about. */

export type Touched = AstrologyPointKey | 'Descendant' | 'ImumCoeli'

/** What is touched when something reaches a planet or an angle. */
const touched: Partial<Record<Touched, Line>> = {
  Sun: '主见和信心',
  Moon: '心情',
  Mercury: '想法和说话',
  Venus: { text: '感情和喜好', child: '喜好和人缘', others: '喜好和人缘' },
  Mars: '干劲和脾气',
  Jupiter: '机会',
  Saturn: '责任和规矩',
  Uranus: '想改变的事',
  Neptune: '理想和想象',
  Pluto: '放不下的事',
  Ascendant: '精神和样子',
  Midheaven: { text: '事业和名声', child: '本事和名声', late: '名声' },
  Descendant: { text: '伴侣和合作', child: '玩伴', youth: '同学和搭档', late: '身边人' },
  ImumCoeli: '家和住处',
}

/** Whoever hears a text: a chart of one, or two people beside each other. */
interface Heard {
  listener: Listener
}

export const touchedIn = ({ listener }: Heard, key: Touched): Said => say(listener, touched[key]!)

/** What a planet does to a matter: when it meets it, helps it, and goes against it. */
const effects: Partial<Record<AstrologyPointKey, Line[]>> = {
  Sun: lines(`
会摆到明面上，别人看得见，适合说出来。 | 大家都看得见，想要什么就说出来。
很顺，见人、办事都合适。 | 很顺，见人、出门都高兴。
容易和别人的安排冲突，让一步不吃亏。 | 你想这样，别人想那样，轮着来就好。`),
  Moon: lines(`
起伏快，今天的决定明天再看一遍。 | 起伏快，今天喜欢的，明天未必喜欢。
心里松快，做起来不勉强。 | 心里松快，吃得香，玩得好。
提不起劲，缓一缓再定。 | 提不起劲，多歇一会儿。`),
  Mercury: lines(`
消息和谈话多起来，听完再回答。 | 话多起来，也爱听人说话。
谈得通，想说的话可以说了。 | 想说的话说得清，大人也听得懂。
容易说岔，问明白再答应。 | 容易听岔，慢慢再说一遍。`),
  Venus: lines(`
人缘好，适合约人、和好。 | 人缘好，大家愿意陪你玩。
有人配合，气氛温和。 | 有人陪着玩，和和气气。
怕扫别人的兴，容易委屈自己。 | 想要又不好意思说，大人多问一句。`),
  Mars: lines(`
来得急，力气大，火气也大。 | 力气大，脾气也大，跑一跑就好。
有力可用，拖着的事可以动手。 | 力气足，多跑多动。
容易起争执，急话隔一夜再说。 | 容易争起来，分开歇一会儿就好。`),
  Jupiter: lines(`
路子变宽，也有人愿意帮；想开始的事可以开口，量力而行。 | 新鲜事多，也有人愿意陪你试。
有人支持，主动开口就有用。 | 有人肯帮忙，开口说就有用。
容易贪多，答应之前先算一算。 | 容易贪多，一样一样来。`),
  Saturn: lines(`
要经受考验，扎实的会留下；少开新头，做好要紧的一件。 | 学得慢一些，学会了就忘不掉。 | 会沉一些，按平日的作息过最稳。
稳得下来，适合立规矩、养成习惯。 | 稳得下来，适合养成一个好习惯。
进度慢，要求多；减掉一件事，比硬撑有用。 | 进展慢，少安排一样就轻松。`),
  Uranus: lines(`
会有突然的变化，老办法不再合用。 | 会有突然的变化，过几天就习惯。
有新的可能，改掉一个老习惯正合适。 | 新花样多，换着玩正合适。
容易被打断，计划要留余地。 | 说好的事容易变，早一点告诉你就好。 | 容易被打断，日子安排得松一些。`),
  Neptune: lines(`
一时看不清，灵感多，误会也多；要紧的事多问一遍。 | 想象多，真的假的一时分不清。
会缓下来一些，适合歇一歇、写点东西，也适合和解。 | 会缓下来一些，适合画画、听故事。
容易想当然，听来的话再核对一遍。 | 容易想当然，不懂就问。`),
  Pluto: lines(`
旧的回不去，新的还没成形，急不来。 | 变得多，急不来。 | 变得慢，也急不来，有事和家里人商量。
后劲很足，认准的事可以做到底。 | 喜欢的事能玩很久，一遍一遍都不腻。
会遇到较劲的人，不必样样都赢。 | 有人跟你抢、跟你争，不必样样都赢。`),
  NorthNode: lines(`
转到新的方向，机会多，选定一样就够。 | 新东西多，选一样就够。
有新机会，适合去没去过的地方、见没见过的人。 | 适合去没去过的地方，见没见过的人。
和新的方向有冲突，手上的事不要丢。 | 新的旧的都想要，一次一样。`),
  SouthNode: lines(`
淡下来一些，旧习惯可以放下了。 | 旧玩具玩腻了，可以收起来了。
靠老本事就顾得住，适合收尾和整理。 | 熟悉的事做得最好，适合收拾整理。
容易被旧事拖住，了结一件就轻松一件。 | 舍不得旧东西，慢慢放下。`),
}

export const effectOf = (heard: Heard, by: AstrologyPointKey, angle: number, on: Touched): string =>
  `${touchedIn(heard, on)}：${wordingFor(heard.listener, effects[by]![manners.indexOf(mannerOf(angle))]!)}`

/** The same in a few words, for the line above all of them. Only the slow ones stay long enough for it. */
const news: Partial<Record<AstrologyPointKey, string[]>> = {
  Jupiter: ['有新的机会', '比较顺利', '容易过头'],
  Saturn: ['担子变重', '能稳定下来', '会受限制'],
  Uranus: ['会有变动', '有新的可能', '有突然的变化'],
  Neptune: ['一时看不清', '比较柔和', '容易有误会'],
  Pluto: ['会慢慢转变', '有力量支持', '会有较量'],
}

export const newsOf = (by: AstrologyPointKey, angle: number): string =>
  news[by]?.[manners.indexOf(mannerOf(angle))] ?? '会有变化'

/** A time that belongs to a planet. */
const reigns: Partial<Record<AstrologyPointKey, Line>> = {
  Sun: lineOf(
    '这段时间由自己拿主意，露面的场合多。 | 这段时间爱自己拿主意，也爱让大家看见。 | 这段时间由自己拿主意，精神也好。',
  ),
  Moon: lineOf('这段时间变动多，重心在家人和自己的心情上。 | 这段时间心情变得快，最要家里人陪。'),
  Mercury: lineOf(
    '这段时间忙着学习、沟通和来回跑，消息多，选择也多。 | 这段时间问得多，说得多，学什么都快。 | 这段时间来往多，消息多，挑要紧的听。',
  ),
  Venus: {
    text: '这段时间人缘好，感情和合作的事变多。',
    child: '这段时间人缘好，玩得来的朋友变多。',
    late: '这段时间人缘好，来走动的人多。',
  },
  Mars: lineOf(
    '这段时间节奏快，事情推得动，脾气也容易急。 | 这段时间爱跑爱跳，脾气也容易急。 | 这段时间精神足，脾气也容易急。',
  ),
  Jupiter: lineOf(
    '这段时间机会多，有人帮，有得学，要防一次铺得太大。 | 这段时间新鲜事多，有人教，有得玩。 | 这段时间好事多，有人帮，一样一样来就好。',
  ),
  Saturn: lineOf(
    '这段时间责任重，进展慢但扎实，适合把一件事做到底。 | 这段时间学得慢但扎实，一样一样来。 | 这段时间走得慢，日子有规律就踏实。',
  ),
  Uranus: lineOf(
    '这段时间变化多，计划常被打乱，新的方向也会出现。 | 这段时间变化多，说好的事常要改，新花样也多。 | 这段时间变化多，安排得松一些，新鲜事也会有。',
  ),
  Neptune: lineOf(
    '这段时间灵感多，误会也多，重要的事留下文字。 | 这段时间想象多，爱听故事，真的假的要分一分。',
  ),
  Pluto: lineOf(
    '这段时间有一件事要彻底了结，越舍不得越累。 | 这段时间有一样旧习惯要改，慢慢来。 | 这段时间有一件旧事可以放下，放下就轻松。',
  ),
  NorthNode: lineOf(
    '这段时间会遇到新的人和新的机会，选定一个方向最要紧。 | 这段时间会遇到新的人和新的玩法，一样一样试。 | 这段时间会遇到新的人和新鲜事，挑一样喜欢的就好。',
  ),
  SouthNode: lineOf(
    '这段时间适合收尾，热闹的事提不起劲，老本事用得上。 | 这段时间爱安静，熟悉的东西最安心。 | 这段时间爱清静，老本事用得上。',
  ),
}

export const reignIn = ({ listener }: Heard, key: AstrologyPointKey): Said => say(listener, reigns[key]!)

/** A time whose weight lies on a house. */
const seasons: Line[] = [
  {
    text: '重点是你自己：形象、节奏和决定都会变，别人等你先开始。',
    child: '重点是你自己：个子、样子和本事都在变。',
    late: '重点是你自己：身体和心情都照顾到，日子按自己的意思过。',
  },
  {
    text: '重点是钱：收入来源和开支会重新安排。',
    child: '重点是自己的东西：学着保管，也学着分给别人。',
    youth: '重点是零花钱：怎么花、怎么存，学着自己安排。',
    late: '重点是钱：开支会重新安排。',
  },
  {
    text: '重点是学习和来往：课程、文书、搬动和兄弟姐妹的事多起来。',
    child: '重点是学习和来往：要学的东西多，和兄弟姐妹、小伙伴也走得近。',
    youth: '重点是学习和来往：功课多，和同学、兄弟姐妹也走得近。',
    late: '重点是学习和来往：证件、书信和亲戚的来往多起来。',
  },
  {
    text: '重点是家：住处、家人、装修或搬迁，家里安顿好了，外面才顺。',
    child: '重点是家：有新样子要习惯，有大人陪着就安心。',
    late: '重点是家：住处和家人的事多些，家里安顿好了，心里才踏实。',
  },
  {
    text: '重点是喜欢的人和事：感情、兴趣和玩乐都在其中。',
    child: '重点是玩和兴趣：喜欢什么，这时最看得出来。',
    youth: '重点是兴趣：喜欢什么，这时最看得出来。',
    late: '重点是喜欢的人和事：晚辈和兴趣都在其中。',
  },
  {
    text: '重点是日常：工作方法和作息改好一处，天天受益。',
    child: '重点是日常：吃饭、睡觉定好时间，天天受益。',
    youth: '重点是日常：作息和学习方法改好一处，天天受益。',
    late: '重点是日常：作息改好一处，天天受益。',
  },
  {
    text: '重点是另一个人：伴侣、合伙人或对手，很多事要两个人谈。',
    child: '重点是玩伴：学着轮流，也学着商量。',
    youth: '重点是身边的同学和朋友，很多事要两个人商量。',
    late: '重点是身边最近的人，很多事要两个人谈。',
  },
  {
    text: '重点是共同的钱和亲密关系：贷款、保险、分担，账要谈透。',
    child: '重点是信任：心里的怕和不高兴，肯对大人说就好。',
    youth: '重点是信任：心事找信得过的人说，答应保密的要守住。',
    late: '重点是家人之间的钱和信任，账要谈透。',
  },
  {
    text: '重点是远处：旅行、进修、没去过的地方，眼界会变。',
    child: '重点是远处：出门走走、多读多看，眼界会变。',
    late: '重点是远处：旅行、读书、见老朋友，眼界会变。',
  },
  {
    text: '重点是事业：职位、名声和上司，做的事会被看见。',
    child: '重点是本事：会做的事有人看见。',
    late: '重点是名声：做过的事有人记得。',
  },
  {
    text: '重点是朋友和圈子：有人加入，有人离开，愿望也会变。',
    child: '重点是伙伴：会有新朋友，玩的花样也会变。',
    youth: '重点是朋友和圈子：会有新朋友，愿望也会变。',
    late: '重点是朋友：和老友多联系，也会有聊得来的新朋友。',
  },
  {
    text: '重点是休息和收尾：看着慢，其实在为下一段作准备。',
    child: '重点是休息：少安排，睡足了长得好。',
    youth: '重点是休息：少安排一些，睡足了再用功。',
    late: '重点是休息：少安排，心静下来，人也舒服。',
  },
]

export const seasonIn = ({ listener }: Heard, house: number): Said => say(listener, seasons[house - 1]!)
