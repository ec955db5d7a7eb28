import type { ZiweiMutagen } from '../../../contracts/ziwei/chart.ts'
import { mod } from '../../calendar/ganzhi.ts'
import { branchOfIndex, indexOfBranch, palaceAt, reachOf, type ZiweiBoard } from './ring.ts'
import { hardStars } from './senses.ts'
import { birthMutagens, listed, namesOf, palaceTitle } from './telling.ts'

/** 格局: what several stars make together, seen from 命宫. */

export interface FoundPattern {
  name: string
  /** 成格, 减色 or 破格; 凶格 for those that harm, "" for those that only name a kind of life. */
  level: string
  meaning: string
  /** It says itself that it speaks of a whole life. */
  ofWholeLife: boolean
  /** "命宫紫微、天府；财帛宫武曲" */
  evidence: string
  /** An old line on it, with its book. */
  line?: [book: string, line: string]
  /** It concerns another palace than 命宫. */
  isOfOther: boolean
}

interface Pattern {
  name: string
  kind?: 'bad' | 'plain'
  /** Stars that spoil others and make this one. */
  made?: string
  isOfOther?: boolean
  meaning: string
  /** `meaning` says so itself. */
  ofWholeLife?: boolean
  line?: [book: string, line: string]
  /** The stars that make it; none when it isn't there. */
  find: (sky: Sky) => string[] | false | undefined
}

/** The questions that the conditions ask. */
function lookFrom(board: ZiweiBoard) {
  const { soul, palaces, starAt } = board
  const reach = reachOf(soul)
  const mutagens = birthMutagens(board)
  const majors = namesOf(palaces[soul]!.majorStars)
  const at = (star: string) => starAt.get(star) ?? -1
  const inReach = (...stars: string[]) => stars.every((star) => reach.includes(at(star)))
  const flank = (index: number, one: string, other: string) =>
    [1, 11].every((places) => [at(one), at(other)].includes(mod(index + places, 12)))
  const starWith = (tag: ZiweiMutagen) => mutagens.find((each) => each.tag === tag)?.star ?? ''
  const pairs = [
    ['左辅', '右弼'],
    ['文昌', '文曲'],
    ['天魁', '天钺'],
  ]
  const gains = (['禄', '权', '科'] as const).map(starWith)
  return {
    at,
    inReach,
    flank,
    starWith,
    gains,
    majors,
    /** Whether 命宫 has one of these branches. */
    isIn: (branches: string) => branches.includes(branchOfIndex(soul)),
    /** The main stars of 命宫 are these, and no others. */
    areMajors: (...stars: string[]) =>
      majors.length === stars.length && stars.every((star) => majors.includes(star)),
    inSoul: (...stars: string[]) => stars.every((star) => at(star) === soul),
    palace: (name: string) => palaceAt(soul, name),
    flanksSoul: (one: string, other: string) => flank(soul, one, other),
    isHelped:
      inReach('禄存') || gains.some((star) => inReach(star)) || pairs.some((pair) => inReach(...pair)),
    /** 文昌 goes back from 戌 by the hour of birth. */
    hour: mod(indexOfBranch('戌') - at('文昌'), 12),
  }
}
type Sky = ReturnType<typeof lookFrom>

/** The rare ones first. */
const patterns: Pattern[] = [
  {
    name: '日照雷门',
    meaning: '光明磊落，容易早有名声',
    find: ({ isIn, inSoul, hour }) =>
      isIn('卯') && inSoul('太阳', '天梁') && hour >= 3 && hour <= 7 && ['太阳', '天梁'],
  },
  {
    name: '紫府同宫',
    meaning: '稳重又能统领，一生根基厚',
    ofWholeLife: true,
    line: ['骨髓赋', '紫府同宫，终身福厚'],
    find: ({ isIn, inSoul, isHelped }) =>
      isIn('寅申') && inSoul('紫微', '天府') && isHelped && ['紫微', '天府'],
  },
  {
    name: '极向离明',
    meaning: '有领导的气度，适合担当大事',
    find: ({ isIn, inSoul }) => isIn('午') && inSoul('紫微') && ['紫微'],
  },
  {
    name: '月朗天门',
    meaning: '聪明沉静，利文职与积蓄',
    find: ({ isIn, inSoul }) => isIn('亥') && inSoul('太阴') && ['太阴'],
  },
  {
    name: '梁居午地',
    meaning: '为人清正，受人敬重',
    line: ['骨髓赋', '梁居午地，官资清显'],
    find: ({ isIn, inSoul }) => isIn('午') && inSoul('天梁') && ['天梁'],
  },
  {
    name: '天府朝垣',
    meaning: '有才干也守得住，适合管理',
    find: ({ isIn, areMajors, isHelped }) =>
      isIn('戌') && areMajors('廉贞', '天府') && isHelped && ['廉贞', '天府'],
  },
  {
    name: '石中隐玉',
    meaning: '才华藏在里面，钻研越深越显出来',
    find: ({ isIn, areMajors, gains, inReach }) =>
      isIn('子午') &&
      areMajors('巨门') &&
      gains.some((star) => inReach(star)) && ['巨门', ...gains.filter((star) => inReach(star))],
  },
  {
    name: '七杀朝斗',
    meaning: '有魄力，能独当一面',
    find: ({ isIn, areMajors, isHelped }) => isIn('寅申') && areMajors('七杀') && isHelped && ['七杀'],
  },
  {
    name: '七杀仰斗',
    meaning: '有魄力，能独当一面',
    find: ({ isIn, areMajors, isHelped }) => isIn('子午') && areMajors('七杀') && isHelped && ['七杀'],
  },
  {
    name: '火贪',
    made: '火星',
    meaning: '机会来得突然，抓得住就有大进展；来得快，也要守得住',
    find: ({ inSoul }) => inSoul('贪狼', '火星') && ['贪狼', '火星'],
  },
  {
    name: '铃贪',
    made: '铃星',
    meaning: '蓄势之后忽然得机会；来得快，也要守得住',
    find: ({ inSoul }) => inSoul('贪狼', '铃星') && ['贪狼', '铃星'],
  },
  {
    name: '权禄巡逢',
    meaning: '有实权，也有实利',
    find: ({ inSoul, starWith }) => {
      const gain = [starWith('禄'), '禄存'].filter((star) => inSoul(star))
      return inSoul(starWith('权')) && gain.length > 0 && [starWith('权'), ...gain]
    },
  },
  {
    name: '日月照壁',
    meaning: '利家业与房产',
    find: ({ isIn, inSoul, at, palace }) =>
      isIn('辰戌') &&
      inSoul('破军') &&
      at('太阳') === palace('田宅') &&
      at('太阴') === palace('田宅') && ['破军', '太阳', '太阴'],
  },
  {
    name: '辅弼拱主',
    meaning: '有能力又有帮手，适合带队',
    line: ['太微赋', '紫微天府，全依辅弼之功'],
    find: ({ inSoul, inReach, flanksSoul }) =>
      inSoul('紫微') && (inReach('左辅', '右弼') || flanksSoul('左辅', '右弼')) && ['紫微', '左辅', '右弼'],
  },
  {
    name: '日月夹命',
    meaning: '左右有人照应，一生少孤立',
    ofWholeLife: true,
    find: ({ flanksSoul }) => flanksSoul('太阳', '太阴') && ['太阳', '太阴'],
  },
  {
    name: '魁钺夹命',
    meaning: '常有长辈与贵人在关键时帮一把',
    find: ({ flanksSoul }) => flanksSoul('天魁', '天钺') && ['天魁', '天钺'],
  },
  {
    name: '三奇加会',
    meaning: '利益、权力与名声互相成就，多能在本行出头',
    find: ({ gains, inReach }) => inReach(...gains) && gains,
  },
  {
    name: '双禄朝垣',
    meaning: '财源不止一条，出外也有收获',
    find: ({ at, starWith, palace }) => {
      const places = ['财帛', '官禄', '迁移'].map(palace)
      const stars = ['禄存', starWith('禄')]
      return stars.every((star) => places.includes(at(star))) && at(stars[0]!) !== at(stars[1]!) && stars
    },
  },
  {
    name: '府相朝垣',
    meaning: '衣食丰足，做事有人支持',
    line: ['骨髓赋', '天府天相，乃为衣禄之神'],
    find: ({ isIn, majors, inSoul, inReach }) =>
      ((!majors.length && isIn('丑未卯酉')) || (isIn('子午') && inSoul('紫微'))) &&
      inReach('天府', '天相') && ['天府', '天相'],
  },
  {
    name: '紫府朝垣',
    meaning: '得有力的人扶持，衣食丰厚',
    find: ({ isIn, areMajors, inReach, isHelped, majors }) =>
      isHelped &&
      inReach('紫微', '天府') &&
      ((isIn('寅申') && (areMajors('廉贞') || areMajors('武曲', '天相'))) ||
        (isIn('子午') && areMajors('廉贞', '天相')) ||
        (isIn('丑未') && areMajors('天相'))) && [...majors, '紫微', '天府'],
  },
  {
    name: '坐贵向贵',
    meaning: '在家出外都有贵人',
    find: ({ at, palace }) => {
      const places = [at('天魁'), at('天钺')]
      return ['命', '迁移'].every((name) => places.includes(palace(name))) && ['天魁', '天钺']
    },
  },
  {
    name: '禄马交驰',
    meaning: '越走动越有财，适合出外经营',
    line: ['太微赋', '禄马最喜交驰'],
    find: ({ at, starWith, palace }) => {
      const places = ['命', '迁移'].map(palace)
      const gain = ['禄存', starWith('禄')].filter((star) => places.includes(at(star)))
      return places.includes(at('天马')) && gain.length > 0 && ['天马', ...gain]
    },
  },
  {
    name: '机月同梁',
    meaning: '心细守规矩，适合公职、文书与大机构',
    find: ({ inReach }) => {
      const stars = ['天机', '太阴', '天同', '天梁']
      return inReach(...stars) && stars
    },
  },
  {
    name: '日月夹财',
    isOfOther: true,
    meaning: '财来有人照应，利积蓄',
    line: ['太微赋', '日月夹财，不权则富'],
    find: ({ flank, palace }) => flank(palace('财帛'), '太阳', '太阴') && ['太阳', '太阴'],
  },
  {
    name: '马头带箭',
    kind: 'plain',
    meaning: '先经一番拼搏，能在压力与竞争中立住',
    find: ({ isIn, inSoul, majors }) => isIn('午') && inSoul('擎羊') && [...majors, '擎羊'],
  },
  {
    name: '刑囚夹印',
    kind: 'bad',
    meaning: '文书、合同与规章上容易出事，签字前看清楚',
    line: ['太微赋', '刑囚夹印，刑杖惟司'],
    find: ({ isIn, inSoul }) => isIn('子午') && inSoul('廉贞', '天相', '擎羊') && ['廉贞', '天相', '擎羊'],
  },
  {
    name: '铃昌陀武',
    kind: 'bad',
    meaning: '一步走急便牵连多处，大额投入与担保要特别谨慎',
    find: ({ inReach }) => {
      const stars = ['铃星', '文昌', '陀罗', '武曲']
      return inReach(...stars) && stars
    },
  },
  {
    name: '空劫夹命',
    kind: 'bad',
    meaning: '想法多而落实难，钱财宜留底',
    find: ({ flanksSoul }) => flanksSoul('地空', '地劫') && ['地空', '地劫'],
  },
  {
    name: '劫空临财福',
    kind: 'bad',
    isOfOther: true,
    meaning: '钱财来去快，先存后花才稳',
    find: ({ at, palace }) => {
      const places = [at('地空'), at('地劫')]
      return ['财帛', '福德'].every((name) => places.includes(palace(name))) && ['地空', '地劫']
    },
  },
  {
    name: '杀破狼',
    kind: 'plain',
    meaning: '一生变动多，越闯越有路',
    ofWholeLife: true,
    find: ({ inReach }) => inReach('七杀', '破军', '贪狼') && ['七杀', '破军', '贪狼'],
  },
  {
    name: '命无正曜',
    kind: 'plain',
    meaning: '可塑性强，受环境与同伴影响大',
    find: ({ majors }) => !majors.length && [],
  },
]

export function findPatterns(board: ZiweiBoard): FoundPattern[] {
  const sky = lookFrom(board)
  return patterns.flatMap(
    ({ name, kind, made, meaning, line, ofWholeLife = false, isOfOther = false, find }) => {
      const stars = find(sky)
      if (!stars) return []
      const [level, loss] = kind === 'bad' ? ['凶格', ''] : kind === 'plain' ? ['', ''] : levelOf(board, made)
      return [
        {
          name,
          level,
          line,
          isOfOther,
          meaning: meaning + loss,
          ofWholeLife,
          evidence: evidenceOf(board, stars),
        },
      ]
    },
  )
}

/**
 * The books call a pattern broken by any hard star or 忌 in reach. Taken literally that breaks nine of ten, so their
 * number tells how much of it is left. Answers the level, and what takes away from the pattern.
 */
function levelOf(board: ZiweiBoard, made?: string): [level: string, loss: string] {
  const { soul, starAt } = board
  const blocked = birthMutagens(board).find(({ tag }) => tag === '忌')
  const spoilers = [
    ...hardStars.filter((star) => star !== made).map((star) => ({ told: star, at: starAt.get(star) ?? -1 })),
    ...(blocked ? [{ told: `${blocked.star}化忌`, at: blocked.index }] : []),
  ].filter(({ at }) => reachOf(soul).includes(at))
  if (!spoilers.length) return ['成格', '']
  const isBroken = spoilers.length > 2 || spoilers.some(({ at }) => at === soul)
  const names = listed(spoilers.map(({ told }) => told))
  return isBroken
    ? ['破格', `；三方四正有${names}，只应一小部分`]
    : ['减色', `；三方四正有${names}，要打些折扣`]
}

function evidenceOf(board: ZiweiBoard, stars: readonly string[]): string {
  if (!stars.length) return '命宫没有主星'
  const mutagens = birthMutagens(board)
  const shown = (star: string) => {
    const changed = mutagens.find((each) => each.star === star)
    return star + (changed ? `化${changed.tag}` : '')
  }
  const unique = [...new Set(stars)]
  const places = [...new Set(unique.map((star) => board.starAt.get(star)!))]
  return places
    .map(
      (index) =>
        palaceTitle(board, index) +
        listed(unique.filter((star) => board.starAt.get(star) === index).map(shown)),
    )
    .join('；')
}
