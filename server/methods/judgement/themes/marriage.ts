import type { LunduanTone } from '../../../../contracts/bazi/lunduan.ts'
import type { Line } from '../../../classics/listener.ts'
import { branchRelation } from '../../../calendar/branch-relations.ts'
import { branchElement, hiddenStems, voidBranches } from '../../../calendar/ganzhi.ts'
import type { Judged, Position } from '../judged.ts'
import { isHeavy, isLight, isThere, isVisible, weightOf } from '../judged.ts'
import { kindOf, knownPillars } from '../signs.ts'
import { markedPillars } from '../marked-pillars.ts'
import { standingOf } from '../standing.ts'
import { positionNames, signsNamed, tellWeight, tellWhere } from '../telling.ts'
import type { Draft } from '../themes.ts'

/** The partner by star (财 for men, 官 for women) and by the day's branch (三命通会, 论六亲). */

const characters: Record<string, string> = {
  正财: '踏实顾家，会过日子',
  偏财: '大方活络，朋友多',
  正官: '稳重守信，讲分寸',
  七杀: '有主见，脾气直，做事利落',
}

const meetings: Record<Position, string> = {
  year: '多半认识得早，或是老家、同学圈子里的人',
  month: '多半是工作里或朋友介绍认识的',
  day: '起初未必起眼，相处越久越投缘',
  hour: '缘分来得晚一些，却更稳',
}

const bonds: Record<LunduanTone, [text: string, late: string]> = {
  ji: ['遇事能帮到你', '遇事帮了你不少'],
  zhong: ['有得力的时候，也有要你多担待的时候', '有得力的时候，也有你多担待的时候'],
  xiong: ['对方操心的事多，你多分担一点，日子就顺了', '对方操心的事多，你分担了不少'],
}

function partner(judged: Judged): Draft {
  const family = judged.isMale ? '财' : '官'
  const { tone, star, basis } = standingOf(judged, family)
  const who = star && `${characters[star.god]}，${meetings[star.position]}`
  const [bond, bondBehind] = bonds[tone]
  return {
    theme: 'marriage',
    subCategory: 'profile',
    tone,
    title: judged.isMale ? '妻星' : '夫星',
    text: who
      ? {
          text: `另一半${who}。${bond}。`,
          child: `将来的另一半${who}。${bond}。`,
          late: `陪你一路走来的人${who}。${bondBehind}。`,
        }
      : {
          text: '另一半不拘是哪一类人，兴趣相同的最合得来。',
          child: '将来的另一半不拘是哪一类人，兴趣相同的最合得来。',
          late: '不拘跟哪一类人作伴，兴趣相同的最合得来。',
        },
    basis: [judged.isMale ? '男命以财星看妻' : '女命以官杀看夫', ...basis],
    source: '十神分析',
  }
}

/** What a pillar brings into the house. */
const concerns: Record<Position, [text: string, late: string]> = {
  year: ['老家和长辈的事', '老家的事'],
  month: ['工作和父母兄弟的事', '兄弟姐妹的事'],
  day: ['', ''],
  hour: ['孩子和往后的打算', '孩子的事'],
}

/** The day's branch is the partner's place. */
function home({ pillars }: Judged): Draft[] {
  const seat = pillars.day[1]!
  const others = knownPillars(pillars)
    .filter(([position]) => position !== 'day')
    .map(([position, pillar]) => ({
      position,
      branch: pillar[1]!,
      relation: branchRelation(seat, pillar[1]!),
    }))
  const statement = (
    tone: LunduanTone,
    subCategory: 'after' | 'risk',
    text: Line,
    basis: string[],
  ): Draft => ({
    theme: 'marriage',
    subCategory,
    tone,
    title: '夫妻宫',
    text,
    basis: [`日支${seat}为夫妻宫`, ...basis],
    source: '地支关系',
  })
  const told = ({ position, branch }: (typeof others)[number], what: string) =>
    `${positionNames[position]}支${branch}${what}日支${seat}`
  /** What these pillars bring in, and what comes of it. */
  const brought = (some: typeof others, then: string, late = then): Line => {
    const [text, behind] = [0, 1].map((at) => {
      const matters = some.map(({ position }) => concerns[position][at]!)
      const last = matters.pop()!
      return matters.length ? `${matters.join('、')}，还有${last}` : last
    })
    return {
      text: `${text}，${then}。`,
      child: `成家以后，${text}，${then}。`,
      late: `${behind}，${late}。`,
    }
  }

  const holding = others.filter(({ relation }) => relation === '六合')
  const clashing = others.filter(({ relation }) => relation === '六冲')
  const punishing = others.filter(({ relation }) => relation === '相刑')
  const found: Draft[] = []
  if (holding.length)
    found.push(
      statement(
        'ji',
        'after',
        brought(holding, '会把两个人拉得更近，有商有量', '会把一家人拉得更近，有商有量'),
        holding.map((each) => told(each, '合')),
      ),
    )
  if (clashing.length)
    found.push(
      statement(
        'xiong',
        'risk',
        brought(clashing, '容易成为拌嘴的由头，分工定了就少争', '容易成为拌嘴的由头，少提几句就清静'),
        clashing.map((each) => told(each, '冲')),
      ),
    )
  if (punishing.length)
    found.push(
      statement(
        'xiong',
        'risk',
        brought(punishing, '容易在心里留下疙瘩，当天说开最好'),
        punishing.map((each) => told(each, '刑')),
      ),
    )
  if (voidBranches(pillars.year).includes(seat))
    found.push(
      statement(
        'xiong',
        'risk',
        {
          text: '两个人各有各的忙，给彼此留出固定的时间。',
          child: '成家以后两个人各有各的忙，要给彼此留出固定的时间。',
          late: '家里人各有各的忙，定个日子一起吃饭。',
        },
        [`年柱${pillars.year}一旬不见${seat}，日支落空亡`],
      ),
    )
  if (kindOf(pillars.day[0]!, hiddenStems[seat]![0]!).god === '伤官')
    found.push(
      statement('xiong', 'risk', '对亲近的人说话太直，同样的意思换个语气，家里就和气。', [
        `日支${seat}的本气${hiddenStems[seat]![0]}是伤官`,
      ]),
    )
  return found
}

/** What disturbs or favours the partner's star. */
function company(judged: Judged): Draft[] {
  const { isMale, pillars } = judged
  const found: Draft[] = []
  const add = (
    tone: LunduanTone,
    subCategory: 'profile' | 'risk',
    title: string,
    text: Line,
    basis: string[],
  ) => found.push({ theme: 'marriage', subCategory, tone, title, text, basis, source: '十神分析' })

  if (isMale) {
    const wives = signsNamed(judged, '正财').filter(({ layer }) => layer !== 'hidden')
    const [wife] = wives
    if (wives.length === 1 && branchElement(pillars.month[1]!) === wife!.element && isThere(judged, '官'))
      add(
        'ji',
        'profile',
        '正财得时',
        {
          text: '成家以后手头更稳，家里的事有人商量。',
          late: '当年一成家，手头就稳了，家里的事有人商量。',
        },
        [
          ...tellWhere(judged, '正财', 1),
          `生在${pillars.month[1]}月，${wife!.element}当令`,
          ...tellWhere(judged, '官', 1),
        ],
      )
    if (wives.length && weightOf(judged, '偏财') > weightOf(judged, '正财'))
      add(
        'xiong',
        'risk',
        '偏财重于正财',
        {
          text: '异性缘好，朋友和伴侣之间的界线由你来划。',
          child: '人缘好，将来认准了一个人，就别让对方猜。',
          late: '人缘好，来约的人多，家里人也要陪。',
        },
        [`${tellWeight(judged, '偏财')}，${tellWeight(judged, '正财')}`],
      )
    if (isHeavy(judged, '比') && isThere(judged, '财') && isLight(judged, '财'))
      add(
        'xiong',
        'risk',
        '比劫重而财轻',
        {
          text: '朋友和应酬分走的时间多，陪伴要排在前面。',
          child: '成家以后朋友分走的时间多，陪伴要排在前面。',
          late: '老朋友常来约，陪家里人的时间也要留足。',
        },
        [`${tellWeight(judged, '比')}，${tellWeight(judged, '财')}`],
      )
  } else {
    if (isVisible(judged, '正官') && isVisible(judged, '七杀'))
      add(
        'xiong',
        'risk',
        '官杀同透',
        {
          text: '欣赏你的人多，心里认准一个，就少些烦恼。',
          child: '将来欣赏你的人多，心里认准一个，就少些烦恼。',
          late: '年轻时欣赏你的人多，烦恼也多；如今清静，反而自在。',
          lateFrom: 45,
        },
        [...tellWhere(judged, '正官', 1), ...tellWhere(judged, '七杀', 1)],
      )
    if (isVisible(judged, '伤官') && isThere(judged, '正官'))
      add(
        'xiong',
        'risk',
        '伤官见官',
        {
          text: '对另一半要求高，夸一句比挑三处管用。',
          child: '对亲近的人要求高，夸一句比挑三处管用。',
          late: '对家里人要求高，夸一句比挑三处管用。',
        },
        [...tellWhere(judged, '伤官', 1), ...tellWhere(judged, '正官', 1)],
      )
  }
  return found
}

/** When somebody attracts others (桃花), and when there is something to celebrate (红鸾, 天喜). */
const seasons: Record<Position, [charm: Line, joy: Line]> = {
  year: [
    { text: '年轻时就讨人喜欢。', child: '从小就讨人喜欢。' },
    { text: '早年家里就有喜事。', child: '从小家里就有喜事。' },
  ],
  month: [
    {
      text: '二三十岁最有人缘，身边容易有人心动。',
      child: '到二三十岁最有人缘。',
      late: '二三十岁那些年最有人缘。',
      lateFrom: 45,
    },
    {
      text: '二三十岁喜事多，身边常有人牵线。',
      child: '到二三十岁喜事多，身边常有人牵线。',
      late: '二三十岁那些年喜事多。',
      lateFrom: 45,
    },
  ],
  day: [
    {
      text: '成家以后，喜欢你的人仍然不少。',
      late: '年纪大了也招人喜欢，穿得精神些，心情就好。',
    },
    {
      text: '和另一半在一起，家里常有喜气。',
      child: '成家以后家里常有喜气。',
      late: '家里常有喜气，过节时人来得齐。',
    },
  ],
  hour: [
    { text: '中年以后更有人缘。', late: '年纪越大越有人缘。' },
    { text: '中年以后家里仍有喜事。', late: '后半生家里仍有喜事。' },
  ],
}

const charm = ({ pillars, isMale }: Judged): Draft[] =>
  markedPillars({ pillars, isMale }, ['桃花', '红鸾', '天喜']).map(({ star, at: [first], basis }) => ({
    theme: 'marriage',
    subCategory: 'time',
    tone: star === '桃花' ? 'zhong' : 'ji',
    title: star,
    text: seasons[first!][star === '桃花' ? 0 : 1],
    basis,
    source: '核心参数',
  }))

export const statements = (judged: Judged): Draft[] => [
  partner(judged),
  ...home(judged),
  ...company(judged),
  ...charm(judged),
]
