import type { XiaoliurenPalace } from '../../../contracts/qiazhi.ts'
import { elementRelation, type ElementRelation } from '../../calendar/element-relation.ts'
import { branches } from '../../calendar/ganzhi.ts'
import type { LunarDate } from '../../calendar/lunar-date.ts'
import { smallSixRen } from '../../calendar/quick-formulas.ts'
import { relativeAmong, type Relative } from '../../classics/hexagram-layout.ts'

/** 小六壬 for all pages that cast it: month, day and hour counted over six palaces; the hour's answers the question. */

interface PalaceText {
  element: string
  spirit: string
  /** The joint of the palm, by its branch. */
  joint: string
  verdict: string
  spiritSense: string
  lostThing: string
  traveller: string
}

/** In the order of the count. Luck, lost things and travellers are those of the old verses, the sentences are ours. */
const palaceTexts: Record<string, PalaceText> = {
  大安: {
    element: '木',
    spirit: '青龙',
    joint: '寅',
    verdict: '安稳。照原来的打算做，不用急，也不用改。',
    spiritSense: '青龙管喜事和进财，来得正当。',
    lostThing: '没有走远，先在近处找。',
    traveller: '还没有动身。',
  },
  留连: {
    element: '水',
    spirit: '玄武',
    joint: '巳',
    verdict: '拖延。事情一时办不成，催也没用，多留几天时间。',
    spiritSense: '玄武管暗处的事，话要问清楚，东西要收好。',
    lostThing: '往南边找，要费些时间。',
    traveller: '已在回来的路上，会晚到。',
  },
  速喜: {
    element: '火',
    spirit: '朱雀',
    joint: '午',
    verdict: '很快有好消息。要办的事今天就去办。',
    spiritSense: '朱雀管消息和文书，电话信件会带来结果。',
    lostThing: '往南边到西南边找，向路上的人打听。',
    traveller: '很快有音信。',
  },
  赤口: {
    element: '金',
    spirit: '白虎',
    joint: '未',
    verdict: '防口角。话说一半就好，争执和官司先放一放。',
    spiritSense: '白虎性急，容易冲撞，走路开车都慢一点。',
    lostThing: '马上去找，晚了就难了。',
    traveller: '路上有惊扰，打个电话问问。',
  },
  小吉: {
    element: '木',
    spirit: '六合',
    joint: '子',
    verdict: '顺利。有人帮忙，约人商量最合适。',
    spiritSense: '六合管撮合，合伙、说媒、谈合同都有帮手。',
    lostThing: '往西南边找。',
    traveller: '已经离得不远。',
  },
  空亡: {
    element: '土',
    spirit: '勾陈',
    joint: '丑',
    verdict: '落空。这件事眼下没有着落，不宜投钱和许诺。',
    spiritSense: '勾陈主牵绊，旧事没有了结，新事难起头。',
    lostThing: '多半找不回来。',
    traveller: '路上遇到麻烦，要多联系。',
  },
}

const smallSixRenNames = Object.keys(palaceTexts)

const relativeSenses: Record<Relative, string> = {
  兄弟: '同辈和朋友，能出力，也会分走一份',
  子孙: '晚辈和帮手，能解忧',
  妻财: '钱财和伴侣，由自己做主',
  官鬼: '上司和压力，有人管着',
  父母: '长辈和文书，有人照应',
}

/** The day's palace to the hour's: what the question began with, and where it goes. */
const courses: Record<ElementRelation, string> = {
  same: '日与时同气，事情照现在的样子走下去。',
  bears: '日生时，前面做的事不会白做。',
  rules: '日克时，中间会有人或事来打岔。',
  isRuledBy: '时克日，结果和当初想的不一样，要肯改主意。',
  isBornBy: '时生日，往后会松一些，不必抢先。',
}

export interface SmallSixRenCast {
  month: string
  day: string
  /** The hour's palace, which answers. */
  body: string
  /** 子 is 1. */
  hourNumber: number
  hourName: string
  verdict: string
  /** 日加时, 六神 and 六亲. */
  course: string
  spirit: string
  relatives: string
  /** From 大安 on. */
  palaces: XiaoliurenPalace[]
}

/** `hour` is a branch. */
export function castSmallSixRen(lunar: Pick<LunarDate, 'month' | 'day'>, hour: string): SmallSixRenCast {
  const { month, day, hour: body } = smallSixRen(lunar, hour)
  const own = palaceTexts[body]!
  const relativeOf = (palace: string) => relativeAmong(own.element, palaceTexts[palace]!.element)
  const tell = (label: string, palace: string) =>
    palace === body
      ? `${label}落${palace}，与身宫同位。`
      : `${label}落${palace}，是身宫的${relativeOf(palace)}：${relativeSenses[relativeOf(palace)]}。`
  const falls = { 月: month, 日: day, 时: body }
  return {
    month,
    day,
    body,
    hourNumber: branches.indexOf(hour) + 1,
    hourName: `${hour}时`,
    verdict: `${own.verdict}\n找东西：${own.lostThing}\n等人：${own.traveller}`,
    course: courses[elementRelation(palaceTexts[day]!.element, own.element)],
    spirit: own.spiritSense,
    relatives: month === day ? tell('月、日同', month) : `${tell('月', month)}\n${tell('日', day)}`,
    palaces: smallSixRenNames.map((name) => ({
      name,
      liushen: palaceTexts[name]!.spirit,
      wuxing: palaceTexts[name]!.element,
      liuqin: relativeOf(name),
      dizhi: palaceTexts[name]!.joint,
      markers: Object.entries(falls)
        .filter(([, palace]) => palace === name)
        .map(([mark]) => mark),
    })),
  }
}
