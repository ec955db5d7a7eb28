import type { FourPillarSayings, RizhuAnalysis } from '../../../contracts/bazi/lunduan.ts'
import { text } from '../../../contracts/read.ts'
import { figure } from '../../../contracts/shape.ts'
import { growthStage, hiddenStems, pillarPosition, stems, tenGod } from '../../calendar/ganzhi.ts'
import { afterLabel, ofGrownUps, say, traitOf, wordingFor, type Said } from '../../classics/listener.ts'
import { Refusal } from '../../frame/call.ts'
import { dayPillarLines } from './day-pillar-lines.ts'
import { listenerIn, type Judged } from './judged.ts'
import { seatTexts } from './plain-words.ts'
import { tellSeat } from './telling.ts'
import { childrenIn } from './themes/children.ts'
import { parentsIn } from './themes/family.ts'

/** Short portraits of single pillars, which stand below the judgement. */

/** What the star below the day is good at. */
const gifts: Record<string, string> = {
  比肩: '独当一面的事',
  劫财: '带队闯市场的事',
  食神: '手艺与服务',
  伤官: '表达与创意',
  偏财: '经营与销售',
  正财: '理财与管理',
  七杀: '攻坚与应急',
  正官: '管理与公务',
  偏印: '研究与专门技术',
  正印: '教学与文字',
}

/** For `age`, as the luck cycles count it. */
export function portrayDay(
  dayPillar: string,
  age: number | null = null,
): RizhuAnalysis & { xingge: Said; tianfu: Said } {
  if (pillarPosition(dayPillar) < 0) throw new Refusal('日柱不是有效的干支')
  const [stem, branch] = dayPillar as unknown as [string, string]
  const main = hiddenStems[branch]![0]!
  const { verse, character } = dayPillarLines.get(dayPillar)!
  const listener = { ages: [age], hearsWholeLife: true }
  return {
    dayPillar,
    xingge: say(listener, traitOf(listener, character)),
    nengliangDesc: `${seatTexts[growthStage(stem, branch)]}（${tellSeat(dayPillar)}${verse && `，古诀“${verse}”`}）。`,
    // The trade goes by the useful element, which one pillar doesn't tell.
    tianfu: say(listener, ofGrownUps(`拿手的是${gifts[tenGod(stem, main)]}。`)),
    // Nothing tells how much somebody loves, nor through what hardship he grows.
    lianaiNao: '',
    lianaiCore: '',
    chikuName: '',
    chikuDesc: '',
    chikuGrow: '',
  }
}

/**
 * By the stem's god. Year: inheritance, childhood, manner; month: work, society; hour: age, heart. Behind a stroke stands
 * what is said to a child, and behind another what the old hear.
 */
const sayings: Record<string, [year: string, month: string, hour: string]> = {
  比肩: [
    '家产要和兄弟姐妹一起分/好东西要和兄弟姐妹一起分 早早学会自己拿主意/凡事爱自己拿主意 独立，不喜欢麻烦别人',
    '与同辈合作谋事，账目宜清 朋友多，彼此不分高低',
    '有老友作伴，开销要有计划 心里不服输',
  ],
  劫财: [
    '祖业分薄，靠自己另起炉灶/祖业不多，将来靠自己 玩伴多，磕碰也多 爽快，容易和人打成一片',
    '竞争激烈的行业里才有劲头 应酬多，替人作保要慎重//当年应酬多',
    '手头要留一份不外借的钱 好胜，也很讲义气',
  ],
  食神: [
    '家里衣食宽裕，底子平稳 小时候有口福，有人疼/有口福，有人疼 随和，让人没有压力',
    '靠手艺和耐心立身 人缘温和，少有对头',
    '晚年清闲有福 容易满足，会给自己找乐子',
  ],
  伤官: [
    '家道有过变化，不靠祖荫 聪明早熟，不太听话 有才气，说话直',
    '有才名，适合不受拘束的工作 敢说真话，容易被人记住',
    '闲不住，晚年还在学新东西 心气高，不愿意将就',
  ],
  偏财: [
    '祖辈做过买卖或走南闯北 见的人多，很早就懂人情 大方，出手爽快',
    '财路活，适合经营和对外的工作 交游广，消息灵通',
    '晚年手头宽裕，自己做主 向往自由，喜欢新鲜',
  ],
  正财: [
    '家业安稳，有东西可以守 家教节俭，从小懂得珍惜 踏实，给人可靠的印象',
    '勤俭可依，收入稳定 做事有交代，口碑好',
    '有积蓄，晚年不慌 求安稳，凡事心里有数',
  ],
  七杀: [
    '出身不算宽裕，靠自己走出来/家里不算宽裕，将来靠自己走出来 管教严，吃过苦/管教严，胆子也大 有威严，别人不敢随便开玩笑',
    '压力中成事，适合攻坚的岗位 对手多，也因此成长快//当年对手多，也因此成长快',
    '晚年仍有事业心，要学会放手 警醒，很难真正放松',
  ],
  正官: [
    '家世清白，重规矩 家教严谨，从小懂礼 端正，有分寸',
    '任职有序，一步一步上升 守信用，受人尊重',
    '晚年受人敬重 责任感重，怕让人失望',
  ],
  偏印: [
    '早离荫庇，祖业帮得不多/祖业不多，将来靠自己的本事 爱独处，喜欢冷门的东西 话不多，有神秘感',
    '专门技艺是立身之本 圈子小而精',
    '晚年清静，有自己的研究 想得深，常和自己对话',
  ],
  正印: [
    '书香之家，或有长辈庇护 受宠爱，读书有人管 温和，有书卷气',
    '适合讲学问的工作，有人愿意教 名声好，贵人多',
    '晚年有依靠 心善，需要安静的时间',
  ],
}

/** Older apps don't send the age. */
export function portrayPillars(body: Record<string, unknown>): FourPillarSayings {
  const stem = (name: string) => text(body, name, '')
  const dayStem = stem('dayGan')
  if (!stems.includes(dayStem)) throw new Refusal('日干不正确')
  const listener = { ages: [figure(body.age) || null], hearsWholeLife: true }
  /** The phrases of a pillar; null when its stem isn't known. */
  const read = (name: string, at: 0 | 1 | 2) => {
    if (!stems.includes(stem(name))) return null
    const god = tenGod(dayStem, stem(name))
    const phrases = sayings[god]![at].split(' ').map((phrase, row) => {
      const [text = '', child, late] = phrase.split('/').map((part) => part && `${part}。`)
      // The year tells of the house that somebody was born into, the hour of his old age: at any age it is said so.
      if (at !== 1) return say({ ages: [] }, wordingFor(listener, { text, child: child || text }))
      const formerly = row ? text : afterLabel(text, '年轻时，')
      const ahead = { child: `长大以后，${text}`, youth: `将来，${text}` }
      return say(listener, { text, ...ahead, late: late || formerly })
    })
    return { god, phrases }
  }
  const [year, month, hour] = [read('yearGan', 0), read('monthGan', 1), read('hourGan', 2)]
  return {
    yearPillar: year && {
      image: year.god,
      zuye: year.phrases[0]!,
      tongNian: year.phrases[1]!,
      waiZai: year.phrases[2]!,
    },
    // One stem knows too little of parents and children: what `kinOf` says stands there.
    monthPillar: month && { shiye: month.phrases[0]!, sheHui: month.phrases[1]!, fuMu: '' },
    hourPillar: hour && { ziNv: '', wanNian: hour.phrases[0]!, neiXin: hour.phrases[1]! },
  }
}

/** Parents and children in the portrait of the pillars, as the judgement sees them. */
export function kinOf(judged: Judged): { parents: Said; children: Said } {
  const listener = { ...listenerIn(judged, judged.nowYear), hearsWholeLife: true }
  return {
    parents: say(listener, ...parentsIn(judged)),
    children: say(listener, childrenIn(judged)),
  }
}
