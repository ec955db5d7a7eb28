import type { AstrologyPointKey } from '../../../../../contracts/astrology.ts'
import { mannerOf, manners } from './contacts.ts'

/** What a time is like: which planet works in it, and which part of life it is about. */

const lines = (text: string): string[] => text.trim().split('\n')

/** What is touched when something reaches a planet or an angle. */
export const touched: Partial<Record<AstrologyPointKey | 'Descendant' | 'ImumCoeli', string>> = {
  Sun: '方向和自信',
  Moon: '情绪和安全感',
  Mercury: '想法和沟通',
  Venus: '感情和喜好',
  Mars: '干劲和脾气',
  Jupiter: '信心和机会',
  Saturn: '责任和界限',
  Uranus: '求变的心',
  Neptune: '理想和想象',
  Pluto: '最深的执念',
  Ascendant: '样子和步调',
  Midheaven: '事业和名声',
  Descendant: '伴侣和合作',
  ImumCoeli: '家和根基',
}

/** What a planet does to the matter in the braces: when it meets it, helps it, and goes against it. */
const effects: Partial<Record<AstrologyPointKey, string[]>> = {
  Sun: lines(`
{}被照到台面上，适合让人看见。
{}很顺，见人、办事都合适。
{}和别人的安排撞在一起，让一步不吃亏。`),
  Moon: lines(`
{}和心情绑在一起，起落都快。
{}有感受托着，做起来不别扭。
{}和当时的心情不在一处，缓一缓再定。`),
  Mercury: lines(`
消息和谈话都绕着{}转。
{}谈得通，适合写信、签字。
{}容易说岔，多问一句再答。`),
  Venus: lines(`
{}有甜头，适合约人、和好。
{}多一点温柔，别人也愿意配合。
为了讨好会委屈{}，先想想值不值。`),
  Mars: lines(`
{}来了火也来了劲，先动手做，再开口争。
{}有力可用，拖着的事可以动手。
{}容易和人顶起来，急话隔一夜再说。`),
  Jupiter: lines(`
{}被放大一圈，有人愿意给机会；想开始的事现在开口，量别贪多。
{}有人搭一把手，开口比等着有用。
{}要的比给得出的多，答应之前先数一遍时间和钱。`),
  Saturn: lines(`
{}到了交卷的时候，虚的会掉，实的留下；少开新头，把要紧的一件做扎实。
{}能定下来，适合立规矩、签长约、养成习惯。
{}碰到现实的边，进度慢，要求多；先减一件事，比硬撑有用。`),
  Uranus: lines(`
{}待不住旧样子了，变化会突然来；自己先松开一点，比等它断开好。
{}有新路可试，改一个老习惯正合适。
{}容易被意外打断，计划留出余地，别在气头上一刀切。`),
  Neptune: lines(`
{}像隔着一层雾，灵感多，界线少；要紧的约定写下来，过几周再定。
{}变得柔软，适合创作、休息和原谅。
{}容易想当然，事实再核一遍，钱和承诺尤其如此。`),
  Pluto: lines(`
{}在换底子，旧的回不去，新的还没长好；一次只放下一样。
{}有一股深的力气可用，适合彻底整理。
{}会遇到较劲的人或放不下的事；不必赢，先分清哪些真归你管。`),
  NorthNode: lines(`
{}被推着走新路，胃口会变大；想清楚只要哪一样。
{}借得上新机会，多去生地方、见生人。
{}和想去的新方向互相拉扯，别图新鲜丢了手上的。`),
  SouthNode: lines(`
{}会淡下来一些，旧习惯到了该放的时候。
{}靠老本事就撑得住，适合收尾和整理。
{}容易被旧事拖住，了结一件，路才空得出来。`),
}

export const effectOf = (by: AstrologyPointKey, angle: number, on: keyof typeof touched): string =>
  effects[by]![manners.indexOf(mannerOf(angle))]!.replace('{}', touched[on]!)

/** A time that belongs to a planet. */
export const reigns: Partial<Record<AstrologyPointKey, string>> = {
  Sun: '这段时间轮到你自己拿主意，站出来的场合多，躲着反而累。',
  Moon: '这段时间跟着感受和家里的节奏走，变动多，照顾人，也要有人照顾你。',
  Mercury: '这段时间忙在学、说、写和来回跑动上，消息多，选择也多。',
  Venus: '这段时间人情暖一些，感情、合作和好看的东西分量变重。',
  Mars: '这段时间要争、要动、要快，事情推得动，火气也压不住。',
  Jupiter: '这段时间路子变宽，有人帮、有得学，要防的是摊子铺大。',
  Saturn: '这段时间担子实在，进得慢却留得住，适合把一件事做到底。',
  Uranus: '这段时间不按计划来，能松手的先松手，新路就在岔口上。',
  Neptune: '这段时间界线变淡，灵感和误会都多，重要的事留下文字。',
  Pluto: '这段时间有东西要彻底了结，越握越紧的那一件，多半就是。',
  NorthNode: '这段时间会被推向没走过的路，胃口变大，贵人和新场合都多；先选一个方向。',
  SouthNode: '这段时间适合放下和收尾，热闹的事提不起劲，旧本事反而派上用场。',
}

/** A time whose weight lies on a house. */
export const seasons = lines(`
重头戏是你自己：换样子、定步调、做决定，别人都在等你先动。
重头戏是钱和底气：收入的来路、该花不该花，都会重新排一遍。
重头戏是学习和来往：课程、文书、搬动和兄弟姐妹的事会多起来。
重头戏是家：住处、父母、装修或搬迁，把后院理好，前面才稳。
重头戏是喜欢的人和事：恋爱、孩子、作品，让自己开心不是浪费。
重头戏是日常：工作方法、作息和手上的琐事，改好一处，天天受用。
重头戏是另一个人：伴侣、合伙、对手，很多事要两个人谈了才算。
重头戏是牵扯在一起的东西：共同的钱、贷款、亲密和放手，账和话都要说透。
重头戏是远处：旅行、进修、考试和想通一个道理，视野会先变。
重头戏是事业：位置、名声和上面的人，做的事会被看见。
重头戏是朋友和圈子：加入谁、离开谁，会改变你接下来几年的愿望。
重头戏在幕后：休息、收尾和独处，看着慢，其实在给下一程腾地方。`)
