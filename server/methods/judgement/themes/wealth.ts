import type { LunduanTone } from '../../../../contracts/bazi/lunduan.ts'
import { growthStage, stemElement, stems } from '../../../calendar/ganzhi.ts'
import { ofGrownUps, type Line } from '../../../classics/listener.ts'
import { calledLevel, wealthWaysOf } from '../estimates.ts'
import type { Judged, Position } from '../judged.ts'
import { isHeavy, isThere, isVisible, weightOf } from '../judged.ts'
import { tellSelf } from '../plain-words.ts'
import { kindOf, knownPillars } from '../signs.ts'
import { positionNames, signsNamed, tellWeight, tellWhere } from '../telling.ts'
import type { Draft } from '../themes.ts'

/** Money: how much a chart bears, where it comes from, and who takes a share. */

type Wealth = Extract<Draft, { theme: 'wealth' }>['subCategory']

const statement = (
  subCategory: Wealth,
  tone: LunduanTone,
  title: string,
  text: Line,
  basis: string[],
): Draft => ({ theme: 'wealth', subCategory, tone, title, text, basis, source: '十神分析' })

function level(judged: Judged): Draft {
  const { level, told } = wealthWaysOf(judged)
  const text = `${told.join('；')}。`
  return {
    ...statement(
      'level',
      level === '平' ? 'zhong' : 'ji',
      calledLevel('财富', level),
      // Saving little by little is for every age.
      level === '平' ? text : ofGrownUps(text),
      [`${tellWeight(judged, '财')}，${tellSelf(judged)}`, ...tellWhere(judged, '财')],
    ),
    source: '财富等级',
  }
}

/** Behind what grown-ups hear stands what children do, then the old. */
type Times = Record<Position, [text: string, child: string, late: string]>

const steadyTimes: Times = {
  year: ['家里给的底子和早年的人脉是起点', '家里给的底子是起点', '家里给的底子帮了忙'],
  month: ['主要来自工作', '主要来自工作', '主要来自工作'],
  day: ['和另一半一起攒得更快', '成家以后攒得更快', '成家以后才攒得快'],
  hour: ['前半程打底，后半程才见丰厚', '前半程打底，后半程才见丰厚', '前半生打底，后半生才见丰厚'],
}

const chanceTimes: Times = {
  year: ['老家和早年认识的人是起点', '老家和从小认识的人是起点', '靠的是老家和早年认识的人'],
  month: [
    '门路多半从工作里认识的人那里来',
    '门路多半从工作里认识的人那里来',
    '门路多半从工作里认识的人那里来',
  ],
  day: ['和另一半一起留意更稳', '成家以后有人一起留意更稳', '家里有人一起留意才稳'],
  hour: ['前半程铺路，后半程才见丰厚', '前半程铺路，后半程才见丰厚', '前半生铺路，后半生才见丰厚'],
}

function source(judged: Judged): Draft {
  const [star] = signsNamed(judged, '财')
  if (!star)
    return statement(
      'source',
      'zhong',
      '不见财星',
      {
        text: '财跟着本事来，急着追钱追不到；账目请可靠的人帮忙管。',
        child: '日后财跟着本事来，急着追钱追不到。',
        late: '这一生财跟着本事来，不是追来的。',
      },
      tellWhere(judged, '财'),
    )
  const isSteady = star.god === '正财'
  const [time, timeAhead, timeBehind] = (isSteady ? steadyTimes : chanceTimes)[star.position]
  const way = isSteady ? '稳定的收入最养你' : '固定的收入以外，机会和人情也带来进账'
  const text = {
    text: `${way}，${time}。`,
    child: `日后${way}，${timeAhead}。`,
    late: `当年${isSteady ? '靠的是稳定的收入' : way}，${timeBehind}。`,
  }
  return statement('source', 'ji', star.god, text, tellWhere(judged, '财'))
}

/** Whether the day bears its money. */
function bearing(judged: Judged): Draft[] {
  const { strength, special } = judged
  // A special pattern follows the stream, and its strength is no measure.
  if (special) return []
  const basis = [tellWeight(judged, '财'), ...strength.basis.slice(0, 1), tellSelf(judged)]
  if (strength.isStrong && weightOf(judged, '财') >= 1.5)
    return [
      statement(
        'stability',
        'ji',
        '身强担财',
        {
          text: '挣得到也守得住，大一点的目标可以放心定。',
          child: '工作以后挣得到，也守得住。',
          late: '年轻时挣得到，也守得住，晚年心里有底。',
        },
        basis,
      ),
    ]
  if (!strength.isStrong && weightOf(judged, '财') >= 3)
    return [
      statement(
        'stability',
        'xiong',
        '财多身弱',
        {
          text: '经手的钱多，落到口袋的少；摊子收小一点，请人分担，反而剩得多。',
          child: '日后经手的钱多，落到口袋的少，先学着留一份。',
          late: '当年经手的钱多，落到口袋的少；如今开销小了，反而留得住。',
        },
        basis,
      ),
    ]
  return []
}

/** The branch in which money's element is stored (财库). */
function store({ pillars }: Judged): Draft[] {
  const element = stems.find((stem) => kindOf(pillars.day[0]!, stem).family === '财')!
  const found = knownPillars(pillars).find(
    ([, pillar]) => '辰戌丑未'.includes(pillar[1]!) && growthStage(element, pillar[1]!) === '墓',
  )
  if (!found) return []
  const [position, pillar] = found
  const places: Record<Position, string> = {
    year: '老家的房子、土地这类家底',
    month: '公积金、股份这类跟着工作来的积累',
    day: '小家的共同积蓄',
    hour: '长期的储蓄和养老的安排',
  }
  const savings: Record<Position, string> = {
    year: '老家的房子和土地',
    month: '退休金和工作时攒下的钱',
    day: '家里一起攒下的钱',
    hour: '长期存款和养老钱',
  }
  return [
    statement(
      'asset',
      'ji',
      '财库',
      {
        text: `钱放进${places[position]}最留得住，放得越久越值。`,
        child: `日后钱放进${places[position]}最留得住。`,
        late: `${savings[position]}最留得住，不急着动。`,
      },
      [
        `${positionNames[position]}支${pillar[1]}是${stemElement(element)}的墓库，${stemElement(element)}为日主${pillars.day[0]}的财`,
      ],
    ),
  ]
}

function sharing(judged: Judged): Draft[] {
  if (!isVisible(judged, '比') || !isThere(judged, '财')) return []
  const isGuarded = isVisible(judged, '官')
  return [
    statement(
      'risk',
      isGuarded ? 'zhong' : 'xiong',
      isGuarded ? '比劫见财有官' : '比劫见财',
      isGuarded
        ? {
            text: '有人来分钱，也有规矩拦着；合同写清楚，就不伤和气。',
            child: '好东西有人来分，先说好怎么分，就不伤和气。',
            late: '有人来借来分，也有规矩拦着；写个字据，就不伤和气。',
          }
        : judged.strength.isStrong
          ? {
              text: '合伙的账要分清，借贷和担保要慎重，借出去的钱当作不会回来的钱。',
              child: '东西借出去不容易回来，贵的先问过大人。',
              youth: '钱和东西借出去不容易回来，贵重的不外借。',
              late: '不替人担保；借出去的钱，当作不会回来的钱。',
            }
          : {
              text: '搭伙做事可以，借钱和担保不行；账目要当天记。',
              child: '跟伙伴一起做事可以，零花钱各归各。',
              late: '结伴走动可以，借钱和担保不行。',
            },
      [
        ...tellWhere(judged, '比', 1),
        ...tellWhere(judged, '财', 1),
        isGuarded ? tellWhere(judged, '官', 1)[0]! : '天干不见官杀护财',
      ],
    ),
  ]
}

/** 食 bears 财: what one makes turns into money. */
function making(judged: Judged): Draft[] {
  if (!isThere(judged, '食') || !isThere(judged, '财')) return []
  const [maker] = signsNamed(judged, '食')
  const isOpen = isVisible(judged, '食') && isVisible(judged, '财')
  const way = maker!.god === '食神' ? '靠手艺和耐心换钱，回头客最要紧' : '靠点子和表达换钱，名声就是招牌'
  return [
    {
      theme: 'resource',
      subCategory: 'path',
      tone: isHeavy(judged, '食') || isOpen ? 'ji' : 'zhong',
      title: `${maker!.god}生财`,
      text: {
        text: `${way}；${isOpen ? '成果多让人看见，价钱会自己涨' : '有了固定的买家，往外扩就稳'}。`,
        late: `当年${way}。`,
      },
      basis: [...tellWhere(judged, '食', 1), ...tellWhere(judged, '财', 1), '食伤生财'],
      source: '十神分析',
    },
  ]
}

export const statements = (judged: Judged): Draft[] => [
  level(judged),
  source(judged),
  ...bearing(judged),
  ...store(judged),
  ...sharing(judged),
  ...making(judged),
]
