import type { LunduanTone } from '../../../../contracts/bazi/lunduan.ts'
import type { Judged, Position } from '../judged.ts'
import { isHeavy, isThere, isVisible, stageOf, weightOf } from '../judged.ts'
import { kindOf } from '../signs.ts'
import { standingOf } from '../standing.ts'
import { tellWeight, tellWhere } from '../telling.ts'
import type { Statement } from '../themes.ts'

/**
 * Parents, brothers and sisters, by their stars and places (三命通会, 论六亲). Old people read this too, whose parents
 * are dead: no sentence asks for a visit or a call.
 */

type Words = Record<LunduanTone | 'none', string>

const relatives: [title: string, star: string, subCategory: 'parents' | 'peer', words: Words][] = [
  [
    '父亲',
    '偏财',
    'parents',
    {
      ji: '父亲有担当，家里的事他撑得起来',
      zhong: '父亲能干，也有为难的时候，你懂事得早',
      xiong: '父亲操劳，聚少离多，他的不容易值得你记着',
      none: '父亲管得不多，愿意让你自己拿主意',
    },
  ],
  [
    '母亲',
    '正印',
    'parents',
    {
      ji: '母亲是你的靠山，读书做事都得她支持',
      zhong: '母亲疼你，操心也多，唠叨里都是惦记',
      xiong: '母亲付出多、歇得少，她的辛苦值得你放在心上',
      none: '母亲的照顾不挂在嘴上，多半落在实际的事里',
    },
  ],
  [
    '兄弟姐妹',
    '比',
    'peer',
    {
      ji: '兄弟姐妹和老朋友各有本事，有事能互相撑一把',
      zhong: '手足之间有帮衬也有计较，钱上的事当面讲明',
      xiong: '手足各忙各的，帮忙要开口才有',
      none: '兄弟姐妹少，或者来往不多，朋友就是家人',
    },
  ],
]

/** When it shows most, by the pillar of the star. */
const times: Record<string, Record<Position, string>> = {
  父亲: {
    year: '童年里最明显',
    month: '成家立业前后体会最深',
    day: '中年以后走得更近',
    hour: '年纪越大越亲',
  },
  母亲: {
    year: '这份缘分从小就看得出来',
    month: '二三十岁时最明显',
    day: '人到中年更能体谅她',
    hour: '越往后越懂得她的好',
  },
  兄弟姐妹: {
    year: '从小一起长大的情分在',
    month: '年轻时来往最多',
    day: '到了中年最见真心',
    hour: '老来还常走动',
  },
}

const relative = (
  judged: Judged,
  [title, name, subCategory, words]: (typeof relatives)[number],
): Statement => {
  const { tone, star, basis } = standingOf(judged, name)
  return {
    theme: 'family',
    subCategory,
    tone,
    title,
    text: star ? `${words[tone]}；${times[title]![star.position]}。` : `${words.none}。`,
    basis: [`${title}看${name === '比' ? '比肩与劫财' : name}`, ...basis],
    source: '十神分析',
  }
}

const busyYears = {
  child: '长大以后一忙起来，容易顾不上母亲和长辈，给家里人的时间要先留出来。',
  grown: '忙着挣钱的年头，容易顾不上母亲和长辈，给家里人的时间要先留出来。',
  late: '忙着挣钱的那些年，陪母亲和长辈的时间少，他们多半懂你。',
}

function strains(judged: Judged): Statement[] {
  const found: Statement[] = []
  if (isHeavy(judged, '财') && isThere(judged, '印') && weightOf(judged, '财') > weightOf(judged, '印'))
    found.push({
      theme: 'family',
      subCategory: 'parents',
      tone: 'xiong',
      title: '财与印',
      text: busyYears[stageOf(judged)],
      basis: ['财克印，印为母', `${tellWeight(judged, '财')}，${tellWeight(judged, '印')}`],
      source: '十神分析',
    })
  if (isHeavy(judged, '比') && isThere(judged, '偏财') && weightOf(judged, '比') > weightOf(judged, '财'))
    found.push({
      theme: 'family',
      subCategory: 'parents',
      tone: 'xiong',
      title: '比劫与财',
      text: '和父亲都有主见，年轻时谈事情容易顶起来，年纪越长越懂他。',
      basis: ['比劫克财，偏财为父', `${tellWeight(judged, '比')}，${tellWeight(judged, '财')}`],
      source: '十神分析',
    })
  return found
}

const places = {
  year: ['parents', '早年家里有过变动，你比同龄人更早学会自立', '年上伤官'],
  month: ['peer', '和兄弟姐妹各有各的脾气，不挤在一处反而亲', '月上伤官'],
} as const

const outspoken = ({ pillars }: Judged): Statement[] =>
  (['year', 'month'] as const)
    .filter((position) => kindOf(pillars.day[0]!, pillars[position][0]!).god === '伤官')
    .map((position) => {
      const [subCategory, text, title] = places[position]
      return {
        theme: 'family',
        subCategory,
        tone: 'xiong',
        title,
        text: `${text}。`,
        basis: [`${title.slice(0, 1)}干${pillars[position][0]}是日主${pillars.day[0]}的伤官`],
        source: '十神分析',
      }
    })

/** 正印 on top of the year or the month: an elder who opens doors. */
function elder(judged: Judged): Statement[] {
  const { signs } = judged
  const star = signs.find(
    ({ god, layer, position }) => god === '正印' && layer === 'visible' && position !== 'hour',
  )
  if (!star || isVisible(judged, '财')) return []
  return [
    {
      theme: 'family',
      subCategory: 'elder',
      tone: 'ji',
      title: '长辈缘',
      text:
        star.position === 'year'
          ? '祖辈或老师里有人看重你，早年的机会多从他们那里来。'
          : '身边有年长的人愿意带你，遇到难处先去请教。',
      basis: [...tellWhere(judged, '正印', 1), '不见财星来克'],
      source: '十神分析',
    },
  ]
}

export const statements = (judged: Judged): Statement[] => [
  ...relatives.map((each) => relative(judged, each)),
  ...strains(judged),
  ...outspoken(judged),
  ...elder(judged),
]
