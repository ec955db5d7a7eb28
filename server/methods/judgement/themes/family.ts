import type { LunduanTone } from '../../../../contracts/bazi/lunduan.ts'
import { lineOf, type Line } from '../../../classics/listener.ts'
import type { Judged, Position } from '../judged.ts'
import { isHeavy, isThere, isVisible, parentsAreOld, weightOf } from '../judged.ts'
import { kindOf } from '../signs.ts'
import { standingOf } from '../standing.ts'
import { tellWeight, tellWhere } from '../telling.ts'
import type { Draft } from '../themes.ts'

/**
 * Parents, brothers and sisters, by their stars and places (三命通会, 论六亲). Old people read this too, whose parents
 * are dead: no sentence asks for a visit or a call.
 */

/** In the words of a grown-up, of a child, and of somebody whom they no longer bring up. */
type Words = Record<LunduanTone | 'none', [text: string, child: string, late: string]>

const relatives: [title: string, star: string, subCategory: 'parents' | 'peer', words: Words][] = [
  [
    '父亲',
    '偏财',
    'parents',
    {
      ji: [
        '父亲有担当，家里的事他撑得起来',
        '父亲有担当，有他在家里就稳',
        '父亲当年有担当，家里的事都是他撑着',
      ],
      zhong: [
        '父亲能干，也有为难的时候，你懂事得早',
        '父亲能干，也有累的时候，你陪着他就高兴',
        '父亲当年能干，也有为难的时候，你懂事得早',
      ],
      xiong: [
        '父亲操劳，聚少离多，他的不容易值得你记着',
        '父亲忙，在家的时间少，在一起的日子更要紧',
        '父亲当年操劳，聚少离多，他的不容易你都记着',
      ],
      none: [
        '父亲管得不多，愿意让你自己拿主意',
        '父亲管得不多，愿意让你自己试',
        '父亲当年管得不多，愿意让你自己拿主意',
      ],
    },
  ],
  [
    '母亲',
    '正印',
    'parents',
    {
      ji: [
        '母亲是你的靠山，读书做事都得她支持',
        '母亲是你的靠山，有她在你就安心',
        '母亲当年是你的靠山，读书做事都得她支持',
      ],
      zhong: [
        '母亲疼你，操心也多，唠叨里都是惦记',
        '母亲疼你，操心也多',
        '母亲当年疼你，操心也多，唠叨里都是惦记',
      ],
      xiong: [
        '母亲付出多、歇得少，她的辛苦值得你放在心上',
        '母亲付出多、歇得少，家里人多替她分担',
        '母亲当年付出多、歇得少，她的辛苦你都看在眼里',
      ],
      none: [
        '母亲的照顾不挂在嘴上，多半落在实际的事里',
        '母亲的照顾不挂在嘴上，多半落在吃穿里',
        '母亲当年的照顾不挂在嘴上，多半落在实际的事里',
      ],
    },
  ],
  [
    '兄弟姐妹',
    '比',
    'peer',
    {
      ji: [
        '兄弟姐妹和老朋友各有本事，有事能互相撑一把',
        '和兄弟姐妹、小伙伴处得好，会互相护着',
        '兄弟姐妹和老朋友各有本事，一辈子互相撑着',
      ],
      zhong: [
        '手足之间有帮衬也有计较，钱上的事当面讲明',
        '和兄弟姐妹会抢东西，也会互相护着',
        '手足之间有帮衬也有计较，年纪大了都看淡了',
      ],
      xiong: [
        '手足各忙各的，帮忙要开口才有',
        '兄弟姐妹各玩各的，想一起玩要先开口',
        '手足各忙各的，来往少些，情分还在',
      ],
      none: [
        '兄弟姐妹少，或者来往不多，朋友就是家人',
        '兄弟姐妹少，小伙伴就像家里人',
        '兄弟姐妹少，或者来往不多，老友就是家人',
      ],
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
    month: '二三十岁来往最多',
    day: '到了中年最见真心',
    hour: '老来还常走动',
  },
}

/** When it shows is told to nobody to whom it has shown already. */
const wordsFor = ([text, child, late]: Words[LunduanTone], lateFrom?: number, time?: string): Line => ({
  text: `${text}${time ? `；${time}` : ''}。`,
  child: `${child}。`,
  youth: `${text}。`,
  late: `${late}。`,
  lateFrom,
})

/** The same in short, for the portrait of the pillars. */
export const parentsIn = (judged: Judged): Line[] =>
  relatives
    .filter(([, , subCategory]) => subCategory === 'parents')
    .map(([, name, , words]) => {
      const { tone, star } = standingOf(judged, name)
      return wordsFor(words[star ? tone : 'none'], parentsAreOld)
    })

const relative = (judged: Judged, [title, name, subCategory, words]: (typeof relatives)[number]): Draft => {
  const { tone, star, basis } = standingOf(judged, name)
  return {
    theme: 'family',
    subCategory,
    tone,
    title,
    text: wordsFor(
      words[star ? tone : 'none'],
      subCategory === 'parents' ? parentsAreOld : undefined,
      star && times[title]![star.position],
    ),
    basis: [`${title}看${name === '比' ? '比肩与劫财' : name}`, ...basis],
    source: '十神分析',
  }
}

const busyYears: Line = {
  text: '忙着挣钱的年头，容易顾不上母亲和长辈，给家里人的时间要先留出来。',
  child: '长大以后一忙起来，容易顾不上母亲和长辈，给家里人的时间要先留出来。',
  late: '忙着挣钱的那些年，陪母亲和长辈的时间少，他们多半懂你。',
}

function strains(judged: Judged): Draft[] {
  const found: Draft[] = []
  if (isHeavy(judged, '财') && isThere(judged, '印') && weightOf(judged, '财') > weightOf(judged, '印'))
    found.push({
      theme: 'family',
      subCategory: 'parents',
      tone: 'xiong',
      title: '财与印',
      text: busyYears,
      basis: ['财克印，印为母', `${tellWeight(judged, '财')}，${tellWeight(judged, '印')}`],
      source: '十神分析',
    })
  if (isHeavy(judged, '比') && isThere(judged, '偏财') && weightOf(judged, '比') > weightOf(judged, '财'))
    found.push({
      theme: 'family',
      subCategory: 'parents',
      tone: 'xiong',
      title: '比劫与财',
      text: {
        text: '和父亲都有主见，年轻时谈事情容易顶起来，年纪越长越懂他。',
        child: '和父亲都有主见，长大以后谈事情容易顶起来，年纪越长越懂他。',
        late: '和父亲都有主见，年轻时谈事情容易顶起来，后来才懂他。',
      },
      basis: ['比劫克财，偏财为父', `${tellWeight(judged, '比')}，${tellWeight(judged, '财')}`],
      source: '十神分析',
    })
  return found
}

const places = {
  year: [
    'parents',
    {
      text: '早年家里有过变动，你比同龄人更早学会自立。',
      child: '换环境的时候多，你比同龄人更早学会自己来。',
    },
    '年上伤官',
  ],
  month: ['peer', '和兄弟姐妹各有各的脾气，不挤在一处反而亲。', '月上伤官'],
} as const

const outspoken = ({ pillars }: Judged): Draft[] =>
  (['year', 'month'] as const)
    .filter((position) => kindOf(pillars.day[0]!, pillars[position][0]!).god === '伤官')
    .map((position) => {
      const [subCategory, text, title] = places[position]
      return {
        theme: 'family',
        subCategory,
        tone: 'xiong',
        title,
        text,
        basis: [`${title.slice(0, 1)}干${pillars[position][0]}是日主${pillars.day[0]}的伤官`],
        source: '十神分析',
      }
    })

/** 正印 on top of the year or the month: an elder who opens doors. */
function elder(judged: Judged): Draft[] {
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
          ? lineOf('祖辈或老师里有人看重你，早年的机会多从他们那里来。 | 祖辈里有人最疼你，肯教你本事。')
          : {
              text: '身边有年长的人愿意带你，遇到难处先去请教。',
              late: '年轻时常有年长的人愿意带你，少走了不少弯路。',
              lateFrom: 51,
            },
      basis: [...tellWhere(judged, '正印', 1), '不见财星来克'],
      source: '十神分析',
    },
  ]
}

export const statements = (judged: Judged): Draft[] => [
  ...relatives.map((each) => relative(judged, each)),
  ...strains(judged),
  ...outspoken(judged),
  ...elder(judged),
]
