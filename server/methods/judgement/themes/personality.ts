import { lineOf, type Line } from '../../../classics/listener.ts'
import { growthStage, stemElement } from '../../../calendar/ganzhi.ts'
import { isHeavy, weightOf, type Family, type Judged, type Position, type Sign } from '../judged.ts'
import { markedPillars } from '../marked-pillars.ts'
import { calledStar, signsNamed, tellMissing, tellSeat, tellWeight, tellWhere } from '../telling.ts'
import { calledStrength, seatTexts } from '../plain-words.ts'
import type { Draft } from '../themes.ts'

/** Temper by the day's element and by the star that fills the chart (三命通会, 论性情相貌). */

/** An element in its right measure, with too much of it, with too little. Behind a bar stands what a small child hears. */
const tempers: Record<string, [virtue: string, right: string, much: string, little: string]> = {
  木: [
    '仁',
    '心软，见人有难会伸手，说话做事都直 | 心软，看见别人哭会去哄，有话就说',
    '好心而固执，认定的事不肯改，听完别人的理由再坚持也不迟 | 心好，脾气倔，慢慢讲道理就听',
    '爱比较，容易偏向自己喜欢的人 | 爱跟别的孩子比，只跟喜欢的人玩',
  ],
  火: [
    '礼',
    '待人客气，反应快，脾气来得急去得也快，不记仇 | 爱笑，反应快，脾气来得急去得也快',
    '性子急，闲不住，慢半拍会顺得多 | 性子急，一刻也闲不住',
    '开头热、后劲不足，小目标更容易做完 | 新东西热一阵就放下，一次只玩一样更长久',
  ],
  土: [
    '信',
    '说到做到，肚量大，别人愿意把事情交给你 | 说好的事记得牢，东西也肯分给人',
    '踏实而守旧，习惯了的做法很难换，每年学一样新东西最合适 | 恋旧，换了新地方要慢慢熟',
    '答应得多、做到的少，心事又爱闷着，少答应一点，多说出来一点 | 答应了常常忘，有心事也不说，睡前聊几句最好',
  ],
  金: [
    '义',
    '讲义气，决定下得快，也知道分寸 | 护着小伙伴，做事干脆，也懂规矩',
    '胆子大过打算，容易硬碰硬，动手之前先找人商量 | 胆子大，爱硬碰硬，先说一声再动手',
    '想得多、定得慢，给自己定个期限就不怕了 | 挑来挑去定不下，只给两样选就快了',
  ],
  水: [
    '智',
    '主意多，学东西快，懂得绕开难处 | 主意多，学东西快',
    '心思多，爱走动，也容易招来闲话 | 好奇，爱到处跑，问题一个接一个',
    '想法变得快，临到头胆子小，先做一小步，胆子就有了 | 主意变得快，临到头胆子小，有人陪着就敢',
  ],
}

/**
 * Which way a text leans, so that nobody reads of his courage beside his fears as if one of them were wrong: the second
 * one is then told as his other side. Only within one text: the page sorts them. Each pair of signs is one of opposites.
 */
const opposites = ['快慢', '敢怯', '直闷', '稳拖', '变守', '宽苛']
const leans: Record<string, string> = {
  木right: '直',
  木much: '守',
  火right: '快',
  火much: '快',
  火little: '拖',
  土right: '稳宽',
  土much: '守',
  土little: '拖闷',
  金right: '快敢',
  金much: '快敢',
  金little: '慢怯',
  水little: '怯',
  长生: '稳',
  帝旺: '敢',
  衰: '慢',
  绝: '变',
  胎: '变',
}

const isAgainst = (one = '', other = ''): boolean =>
  opposites.some(
    ([first, second]) =>
      (one.includes(first!) && other.includes(second!)) || (one.includes(second!) && other.includes(first!)),
  )

/** An element in its right measure, or not. */
function measureOf({ strength, special }: Judged): 'right' | 'much' | 'little' {
  if (strength.level === '身旺') return 'much'
  // Who follows the others lacks nothing of his own.
  return !special && strength.points < -2 ? 'little' : 'right'
}

const temperLean = (judged: Judged) => leans[stemElement(judged.pillars.day[0]!) + measureOf(judged)]

function temper(judged: Judged): Draft {
  const { pillars } = judged
  const [stem, branch] = [pillars.day[0]!, pillars.day[1]!]
  const [virtue, right, much, little] = tempers[stemElement(stem)]!
  const measure = measureOf(judged)
  const seat = growthStage(stem, branch)
  return {
    theme: 'personality',
    subCategory: 'structure',
    tone: measure === 'right' ? 'ji' : 'zhong',
    title: '天性',
    text: lineOf(
      { right, much, little }[measure],
      `。${isAgainst(temperLean(judged), leans[seat]) ? '另一面，' : ''}骨子里${seatTexts[seat]}。`,
    ),
    basis: [
      `日主${stem}属${stemElement(stem)}，主${virtue}；生在${pillars.month[1]}月，${calledStrength(judged)}`,
      tellSeat(pillars.day),
    ],
    source: '五行性格',
  }
}

/** A star that helps the chart, and the same star when there is too much of it. */
const gods: Record<string, [helping: string, pressing: string]> = {
  比肩: [
    '自己的事自己扛，和朋友平起平坐 | 自己的事自己来',
    '要强，不肯先低头，合作容易变成较劲 | 要强，玩什么都要争第一',
  ],
  劫财: ['朋友一招呼就到，出力不计较 | 伙伴一叫就去，肯出力', '爱替人出头，常为别人的事忙 | 爱替小伙伴出头'],
  食神: [
    '性子平和，会过日子，也会照顾人 | 性子平和，吃得香，爱笑',
    '图舒服，想好的事常常往后拖 | 图舒服，收拾东西总往后拖',
  ],
  伤官: ['有才气，看见不对的就敢说 | 机灵，看见不对的就说', '嘴快，话一急就伤人面子 | 嘴快，一急就说重话'],
  偏财: [
    '大方，懂人情，机会来了接得住 | 大方，见人就熟',
    '心里装的事太多，样样都想试 | 样样都想试，一样没玩完又换一样',
  ],
  正财: [
    '勤快，账算得清，做事踏实 | 勤快，自己的东西收得清楚',
    '算得太细，容易为小事操心 | 护东西，少一样都要找',
  ],
  七杀: ['有胆量，事情越急越清醒 | 有胆量，摔了也不哭', '绷得太紧，对自己和别人都苛刻 | 做不好就跟自己生气'],
  正官: [
    '守规矩，重名声，别人放心 | 守规矩，让人放心',
    '顾虑多，怕出错，放不开手脚 | 怕做错，多夸几句就敢了',
  ],
  偏印: ['想法独特，爱钻研别人不懂的东西 | 想法特别，一个人也能玩很久', '心思重，有事闷着不说'],
  正印: [
    '心善，爱学习，听得进劝 | 心善，爱听故事，听得进劝',
    '习惯有人安排，动手慢半拍 | 等着大人帮，自己动手慢半拍',
  ],
}

const where: Record<Position, [text: string, youth?: string]> = {
  year: ['第一次见面的人就看得出来'],
  month: ['做事和同辈往来里最明显', '和同学一起时最明显'],
  day: ['在家里、在亲近的人面前最明显'],
  hour: ['年纪越大越明显'],
}

/** What small children do, they do everywhere. */
function traitAt(trait: string, position: Position): Line {
  const [text, youth = text] = where[position]
  const [grown, child = grown] = trait.split(' | ')
  return { text: `${grown}，${text}。`, child: `${child}。`, youth: `${grown}，${youth}。` }
}

const families: Family[] = ['比', '食', '财', '官', '印']
const placeOf = (family: Family) => (family === '官' || family === '比' ? 'action' : 'social')

/** The heaviest star of a family. */
function starOf(judged: Judged, family: Family): Sign {
  return signsNamed(judged, family).reduce((most, each) =>
    weightOf(judged, each.god) > weightOf(judged, most.god) ? each : most,
  )
}

/** The family that fills the chart, and a second one when that is heavy too. */
const heavy = (judged: Judged): Draft[] =>
  [...families]
    .sort((one, other) => weightOf(judged, other) - weightOf(judged, one))
    .slice(0, 2)
    .filter((family, place) => !place || isHeavy(judged, family))
    .map((family) => ({ family, star: starOf(judged, family) }))
    .map(({ family, star: { god, position, element } }, place, [first]) => {
      const tag = judged.useful.tags[element]!
      const isPressing = tag === '忌' || tag === '仇'
      const trait = gods[god]![isPressing ? 1 : 0]
      return {
        theme: 'personality',
        subCategory: placeOf(family),
        tone: isPressing ? 'xiong' : 'ji',
        title: god,
        // Not twice in a row that it shows in the same place.
        text: place && first!.star.position === position ? lineOf(trait, '。') : traitAt(trait, position),
        basis: [
          `${tellWeight(judged, family)}，在五类十神里${place ? '居第二' : '最重'}`,
          ...tellWhere(judged, god),
          `${element}在本盘为${tag}`,
        ],
        source: '十神性格',
      }
    })

const leanings: Record<string, [place: 'action' | 'social', text: string]> = {
  魁罡: ['action', '平时看不出，真到紧要关头压得住场 | 平时看不出，真遇到事倒不慌'],
  将星: ['action', '有主见，自然而然就成了拿主意的人 | 有主见，小伙伴都听你的'],
  驿马: ['action', '闲不住，换个地方就有新劲头'],
  华盖: ['social', '忙完爱独处和思考，知心的朋友在精不在多 | 爱一个人安静地玩，要好的伙伴一两个就够'],
  红艳: ['social', '有吸引力，一笑就能拉近距离 | 爱笑，谁见了都喜欢'],
}

const marked = (judged: Judged): Draft[] =>
  markedPillars(judged, Object.keys(leanings))
    .slice(0, 2)
    .map(({ star, basis }) => {
      const [subCategory, text] = leanings[star]!
      return {
        theme: 'personality',
        subCategory,
        tone: 'zhong',
        title: star,
        text: lineOf(text, '。'),
        basis,
        source: '核心参数',
      }
    })

const missing: Record<Family, Line> = {
  比: lineOf(
    '习惯一个人拿主意，不太会开口求人，找个信得过的伙伴能省一半力气。 | 遇到难处不太会开口，多问一句要不要帮忙。',
  ),
  食: lineOf('心里有数，嘴上不说，多表达一点，别人才知道你的好。 | 心里明白，嘴上不说，多聊几句就开口了。'),
  财: {
    text: '对钱和实际的安排不上心，请会算账的人帮着看一看。',
    child: '对东西不上心，丢了也不找，用完放回原处就好。',
    youth: '花钱没有数，零花钱记一记就清楚。',
  },
  官: lineOf('不喜欢被管，自己给自己定规矩才走得远。 | 不喜欢被管，规矩一起定就肯守。'),
  印: {
    text: '靠自己摸索，少有人手把手教，遇事多问一句前辈。',
    child: '爱自己摸索，弄不懂的多问一句。',
  },
}

const lacking = (judged: Judged): Draft[] =>
  families
    .filter((family) => !weightOf(judged, family))
    .map((family) => ({
      theme: 'personality',
      subCategory: placeOf(family),
      tone: 'zhong',
      title: `不见${calledStar(family)}`,
      text: missing[family],
      basis: [tellMissing(judged, family)],
      source: '十神性格',
    }))

export const statements = (judged: Judged): Draft[] => [
  temper(judged),
  ...heavy(judged),
  ...lacking(judged),
  ...marked(judged),
]
