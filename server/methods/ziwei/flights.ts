import type { ZiweiFlight, ZiweiMutagen } from '../../../contracts/ziwei/chart.ts'
import type { ZiweiHeluo } from '../../../contracts/ziwei/readings.ts'
import { mod } from '../../calendar/ganzhi.ts'
import { afterLabel, firstWorkingAge, say, type Line } from '../../classics/listener.ts'
import { isChild, isRetired } from '../judgement/judged.ts'
import { fliesFrom, palaceAt, shortPalaceName, type ZiweiBoard } from './ring.ts'
import { palaceTitle, type HeardBoard } from './telling.ts'

/** 飞星: what the stem of one palace does to another, and the method of 河洛, which builds on it. */

/** Who or what a palace is, in a sentence about two of them. */
const parties: Record<string, Line> = {
  命: '自己',
  兄弟: { text: '手足与合伙人', child: '手足与同伴', late: '手足与老友' },
  夫妻: { text: '伴侣', child: '亲近的人', late: '身边的人' },
  子女: { text: '子女与晚辈', child: '手上的爱好' },
  财帛: { text: '钱财', child: '吃穿用度' },
  疾厄: { text: '身心状态', child: '身体' },
  迁移: { text: '外面的际遇', child: '出门见识' },
  交友: { text: '朋友与客户', child: '伙伴', late: '老友' },
  官禄: { text: '工作', child: '学本事', youth: '学业', late: '日常安排' },
  田宅: { text: '家庭与产业', child: '家里', late: '家里' },
  福德: { text: '心境与爱好', child: '心情' },
  父母: { text: '长辈与上司', child: '长辈', late: '家里的旧事' },
}

const effects: Record<string, (from: string, to: string) => string> = {
  禄: (from, to) => `${from}给${to}带来好处`,
  权: (from, to) => (from === '自己' ? `为${to}出力多，也有压力` : `${to}受${from}推动，也有压力`),
  科: (from, to) => `${from}给${to}添一份从容`,
  忌: (from, to) => (from === '自己' ? `为${to}操心，放不下` : `${from}牵动${to}，要多费心`),
}

/** 自化: the star stands in the palace itself. */
const ownEffects: Record<string, string> = {
  禄: '好处来得随意，也散得随意',
  权: '抓得紧，也松得快',
  科: '看着体面，实处要自己补',
  忌: '时好时坏，要多留心',
}

const partyOf = (board: HeardBoard, index: number) =>
  say(board.listener, parties[shortPalaceName(board.palaces[index]!.name)]!)

export function tellFlight(
  board: HeardBoard,
  index: number,
  { starName, type, targetIndex }: ZiweiFlight,
): string {
  const from = `${palaceTitle(board, index)}${board.palaces[index]!.heavenlyStem}干`
  return targetIndex === index
    ? `${from}使本宫${starName}自化${type}：${partyOf(board, index)}方面${ownEffects[type]}。`
    : `${from}使${starName}化${type}入${palaceTitle(board, targetIndex)}：${effects[type]!(
        partyOf(board, index),
        partyOf(board, targetIndex),
      )}。`
}

// ---- 河洛 ----

/** The palaces that the method asks about, and what a 忌 that they send out costs. */
const asked = [
  ['命', '钱财'],
  ['财帛', '生意与进财'],
  ['官禄', '事业与前程'],
] as const

const flightOf = (board: ZiweiBoard, index: number, type: ZiweiMutagen): ZiweiFlight | undefined =>
  fliesFrom(board, index).find((flight) => flight.type === type)

export function heluoOf(board: HeardBoard): ZiweiHeluo {
  const palaces = asked.map(([name, stake]) => ({ index: palaceAt(board.soul, name), stake }))
  const { ages } = board.listener
  // Posts and gains are what the method asks about.
  const words = ages.some(isChild) ? '长大以后，' : ages.some(isRetired) ? '年轻时，' : ''
  const ofPosts = <T extends { description: string }>(told: T[]) =>
    told.map((each, at) => ({
      ...each,
      // The first line of a list says for all of them of which time they tell.
      description:
        words && at
          ? say({ ages: [] }, each.description)
          : say(board.listener, words ? afterLabel(each.description, words) : each.description),
    }))
  return {
    qishuwei: ofPosts(palaces.map(({ index }) => answerOfSeat(board, index))),
    sanxiong: ofPosts(palaces.flatMap(({ index, stake }) => harmOf(board, index, stake))),
    topics: topicsOf(board),
    zhuanji: palaces.flatMap(({ index }) => chainOf(board, index)),
  }
}

/** 气数位 is the ninth palace. What its stem changes matters on two lines only. */
function answerOfSeat(board: ZiweiBoard, index: number) {
  const seat = mod(index + 4, 12)
  const lines = [
    { name: '父疾线', places: [1, 7], concerns: '名誉与文书' },
    { name: '兄友线', places: [11, 5], concerns: '能力与钱财' },
  ]
  const found = fliesFrom(board, seat).flatMap(({ starName, type, targetIndex }) =>
    lines
      .filter(({ places }) => places.includes(mod(targetIndex - index, 12)))
      .map(
        ({ name, concerns }) =>
          `${starName}化${type}入${palaceTitle(board, targetIndex)}，落在${name}，${concerns}${
            type === '忌' ? '受阻' : '得力'
          }`,
      ),
  )
  const name = palaceTitle(board, index)
  const told = found.length ? found.join('；') : '平常（四化都不在父疾线与兄友线）'
  return {
    name,
    description: `${name}的气数位是${palaceTitle(board, seat)}（${board.palaces[seat]!.heavenlyStem}干）：${told}。`,
  }
}

function harmOf(board: ZiweiBoard, index: number, stake: string) {
  const flight = flightOf(board, index, '忌')
  if (!flight) return []
  const [seat, opposite, third] = [0, 6, 11].map((places) =>
    palaceTitle(board, mod(flight.targetIndex + places, 12)),
  )
  const from = palaceTitle(board, index)
  return [
    {
      name: `同步断诀·${from}忌入${seat}`,
      description: `${from}使${flight.starName}化忌入${seat}，关系${stake}：${seat}受累，对面的${opposite}较重，${third}最重。`,
    },
  ]
}

function chainOf(board: ZiweiBoard, index: number) {
  const gain = flightOf(board, index, '禄')
  const loss = gain && flightOf(board, gain.targetIndex, '忌')
  if (!loss) return []
  const [from, by, to] = [index, gain.targetIndex, loss.targetIndex].map((at) => palaceTitle(board, at))
  return [
    {
      name: `${from}禄入${by}`,
      description: `${gain.starName}化禄带来的好处，经${by}的${loss.starName}化忌，最后归到${to}。`,
    },
  ]
}

function topicsOf(board: HeardBoard): ZiweiHeluo['topics'] {
  const lands = (from: string, type: ZiweiMutagen, ...palaces: string[]) => {
    const flight = flightOf(board, palaceAt(board.soul, from), type)
    const isThere = palaces.some((name) => palaceAt(board.soul, name) === flight?.targetIndex)
    return flight && isThere
      ? `${from}宫使${flight.starName}化${type}入${palaceTitle(board, flight.targetIndex)}`
      : ''
  }
  const rules: [topic: string, basis: string, means: Line][] = [
    ['事业', lands('财帛', '禄', '兄弟', '交友'), { text: '职位与名声来得自然', late: '名声来得自然' }],
    ['事业', lands('财帛', '权', '兄弟', '交友'), { text: '职位要靠自己争取', late: '名声靠自己争来' }],
    [
      '事业',
      lands('财帛', '忌', '兄弟', '交友'),
      { text: '升迁多阻，先把本职做稳', late: '名声来得慢，不必在意' },
    ],
    ['名誉', lands('官禄', '禄', '父母'), { text: '工作能带来好名声', late: '做过的事留下好名声' }],
    [
      '官讼',
      lands('官禄', '忌', '疾厄'),
      { text: '工作上的文书与规章要谨慎，以免纠纷', late: '文书与手续要谨慎，以免纠纷' },
    ],
    ['投资', lands('财帛', '忌', '迁移', '福德', '夫妻'), '不宜投入大额资金'],
    [
      '合伙',
      lands('财帛', '忌', '交友'),
      { text: '合伙容易因人损财，账目要分明', late: '钱上的来往容易因人受损，账目要分明' },
    ],
  ]
  const isAhead = board.listener.ages.some((age) => age !== null && age < firstWorkingAge)
  return rules
    .filter(([, basis]) => basis)
    .map(([topic, basis, means], at) => ({
      topic,
      description: `${basis}：${say(isAhead && at ? { ages: [] } : board.listener, means)}。`,
    }))
}
