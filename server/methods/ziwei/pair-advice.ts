import type { Relation } from '../../../contracts/relation.ts'
import type { Line } from '../../classics/listener.ts'
import type { ZiweiCast } from './cast.ts'
import { mainStarsOf, palaceAt } from './ring.ts'
import { hardStars } from './senses.ts'
import { listed, namesOf } from './telling.ts'

/** What two people of such a relation can do, and what they want to know of each other. */

export interface Person {
  name: string
  cast: ZiweiCast
  /** By lunar years. */
  age: number
}

/** 化忌 and hard stars in a palace. */
export function troubleIn({ cast }: Person, palace: string): { blocked: string[]; hard: string[] } {
  const { majorStars, minorStars } = cast.palaces[palaceAt(cast.soul, palace)]!
  const stars = [...majorStars, ...minorStars]
  return {
    blocked: stars.filter(({ mutagen }) => mutagen === '忌').map(({ name }) => `${name}化忌`),
    hard: namesOf(stars).filter((name) => hardStars.includes(name)),
  }
}

type Point = 'fuqi' | 'sanfang' | 'xingxi' | 'nianzhi' | 'shaji'

const tempo = '做事的节奏不同：急的等一等，慢的先说一声。'
const habits = '两边的习惯差得多：各让一点，照顾到对方的老习惯。'

/** For those whose charts don't meet in a point. */
export const pairAdvice: Record<Relation, Record<Point, Line>> = {
  couple: {
    fuqi: '对方未必是自己心里预想的样子：想要怎样的相处，说出来比等对方猜好。',
    sanfang: '各人有各人的圈子：每周留一件一起做的事。',
    xingxi: tempo,
    nianzhi: habits,
    shaji: '夫妻宫见煞忌的一方容易急，也容易往心里去：争执不过夜，先说事再说感受。',
  },
  parent: {
    fuqi: {
      text: '两代人盼的不一样：问一句想怎么过，比替对方安排好。',
      child: '两代人盼的不一样：穿什么、玩什么，留一样让孩子自己挑。',
      youth: '两代人盼的不一样：先问问自己是怎么打算的，再出主意。',
    },
    sanfang: {
      text: '各人有各人的圈子：每周留一顿饭，或者一通电话。',
      child: '各人有各人的圈子：在一起时留一会儿，只陪着玩。',
      youth: '各人有各人的圈子：吃饭时听听对方那边的新鲜事。',
    },
    xingxi: tempo,
    nianzhi: {
      text: habits,
      child: '两边的习惯差得多：吃饭和睡觉的时候先定好，别的随孩子。',
      youth: '两边的习惯差得多：各让一点，房间各管各的。',
    },
    shaji: '见煞忌的一方容易急，也容易往心里去：一次只提一件要求，做到了就夸。',
  },
  kin: {
    fuqi: '对方未必是自己盼的那种帮手：要帮什么，直接开口。',
    sanfang: {
      text: '各人有各人的圈子：除了过节，平时也约一顿饭。',
      child: '各人有各人的伙伴：周末留半天一起玩。',
    },
    xingxi: tempo,
    nianzhi: { text: habits, child: '两边的习惯差得多：东西各放各的，要用先问一声。' },
    shaji: {
      text: '兄弟宫见煞忌的一方容易觉得吃亏：出钱出力都记一笔，谁也不用猜。',
      child: '兄弟宫见煞忌的一方容易觉得吃亏：东西轮着用，就不争。',
    },
  },
  friend: {
    fuqi: '对方不是自己常交的那类朋友：不必事事同路，聊得来的那一样留住就好。',
    sanfang: '各人有各人的圈子：隔一阵约一次，别等有事才找。',
    xingxi: tempo,
    nianzhi: {
      text: '从小养成的习惯不同：谁定地方、谁定时间，轮着来。',
      child: '两边的习惯不同：玩什么、去哪里，轮着挑。',
    },
    shaji: '交友宫见煞忌的一方防心重些：答应的事按时做到，比解释管用。',
  },
  work: {
    fuqi: '对方不是自己用惯的那类人：要什么结果、哪天要，写下来最省事。',
    sanfang: '各人有各人的门路：手上的消息隔几天对一次。',
    xingxi: tempo,
    nianzhi: '做事的老习惯差得多：先定一套两人都用的流程。',
    shaji: '交友宫见煞忌的一方容易替人担责：谁管哪块、出了错算谁的，先写下来。',
  },
}

/** Those who like to decide; the others advise, assist and mend. */
const leaders = ['紫微', '天府', '太阳', '武曲', '廉贞', '七杀', '破军']

const soulOf = ({ cast }: Person) => namesOf(mainStarsOf(cast, cast.soul).stars)

type ByTrouble = [none: string, some: string, much: string]

/**
 * What a palace of both says, with whoever has trouble there. Children hear nothing of money, and small ones book no
 * journeys.
 */
function bothAt(people: Person[], palace: string, about: string, texts: ByTrouble): Line {
  const found = people.map((person) => ({ person, ...troubleIn(person, palace) }))
  const isMuch = found.some(({ blocked, hard }) => blocked.length || hard.length > 1)
  const reasons = found.flatMap(({ person, blocked, hard }) => {
    const stars = [...blocked, ...hard]
    return stars.length ? [`${person.name}的${palace}有${listed(stars)}`] : []
  })
  const text = texts[isMuch ? 2 : reasons.length ? 1 : 0]
  const line = `${about}：${text}（${reasons.join('，') || `两人的${palace}都没有煞忌`}）。`
  return { text: line, child: '', youth: palace === '财帛宫' ? '' : line }
}

function whoDecides(people: Person[]): string {
  const [one, other] = people.map((person) => {
    const stars = soulOf(person)
    return {
      leads: stars.some((star) => leaders.includes(star)),
      told: `${person.name}命宫有${listed(stars)}`,
    }
  }) as [{ leads: boolean; told: string }, { leads: boolean; told: string }]
  const told = `${one.told}，${other.told}`
  if (one.leads === other.leads)
    return one.leads
      ? `谁拿主意：两人都想做主（${told}），把事情分成两块，各管各的。`
      : `谁拿主意：两人都等对方开口（${told}），每件事先说好由谁拍板。`
  const [leader, helper] = one.leads ? people : people.toReversed()
  return `谁拿主意：${leader!.name}敢拍板，${helper!.name}会出主意、查漏洞（${told}）。`
}

/** What people ask of somebody who is no partner: the elder of the two comes first. */
export const pairAnswers: Record<Relation, (people: Person[]) => Line[]> = {
  couple: () => [],
  parent: ([, younger]) => {
    const { name } = younger!
    const stars = soulOf(younger!)
    const because = `（${name}命宫有${listed(stars)}）`
    const [text, child] = stars.some((star) => leaders.includes(star))
      ? [`${name}要自己做主，大事商量，小事放手`, `${name}主意大，给两个办法，让${name}自己挑`]
      : [`${name}听得进劝，话说一遍就够`, `${name}好说话，别样样都替${name}定`]
    return [
      {
        text: `管多少：${text}${because}。`,
        child: `管多少：${child}${because}。`,
        youth: `管多少：${text}${because}。`,
      },
    ]
  },
  kin: (people) => [
    bothAt(people, '财帛宫', '钱上的往来', [
      '互相接济没有负担',
      '帮忙时说明是送还是借',
      '各管各的，真有急用再帮，帮了就不算账',
    ]),
  ],
  friend: (people) => [
    bothAt(people, '财帛宫', '借钱', [
      '可以借，数目和日子说定就行',
      '小数目可以借，写明哪天还',
      '少借，手头容易一时周转不开，别超过自己亏得起的数',
    ]),
    bothAt(people, '迁移宫', '结伴出门', [
      '合适，远一点也行',
      '合适，先走近处，行程订宽一些',
      '计划容易变，票订能退的，路上留半天空着',
    ]),
  ],
  work: (people) => [
    whoDecides(people),
    // They may share a firm, an office or an order.
    bothAt(people, '财帛宫', '钱怎么算', [
      '谁该得多少能当面谈，谈好照办就行',
      '谁该得多少先写下来，每月对一次账',
      '账上容易起误会，数目和日子都写明，付了的留好凭据',
    ]),
  ],
}
