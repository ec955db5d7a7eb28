import { beforeTrait, type Line } from '../../classics/listener.ts'
import { tradeStarOf } from './estimates.ts'
import { ageIn, isChild, isRetired, type Judged } from './judged.ts'
import { calledStar, signsNamed, tellSign, tellWhere } from './telling.ts'
import type { Draft } from './themes.ts'

/**
 * Work, money, love and children lie ahead of a child and behind the old. What each of them is about today stands first:
 * by the same star, what already shows, or what has stayed.
 */

type Words = Record<string, [child: string, youth: string, late: string]>

/** By the star of the work. */
const knownFor: Words = {
  官: [
    '守规矩，交代的事会做完',
    '做事有交代，老师放心把事交给你',
    '大家提起你，先说办事公道，有话也愿意请你来说',
  ],
  七杀: ['胆子大，别人不敢试的先试', '敢出头，难题先动手', '谁家遇到难事，还会想到你，知道你敢拿主意'],
  印: ['爱听故事，爱问为什么', '坐得住，喜欢的书能看一下午', '后辈有不懂的还来问你，你的话有人记'],
  食: [
    '爱动手，画画、唱歌、拼东西停不下来',
    '手巧，点子多，爱把想法做出来',
    '你的手艺还有人惦记，教给谁，谁就得了好处',
  ],
  财: ['心里有数，东西放在哪里都记得', '会打算，班里的事安排得妥当', '家里怎么安排最划算，还是先问你'],
  比: ['爱当头，身边总有一群伙伴', '有主见，朋友都愿意跟着你', '老朋友还听你招呼，你一开口，人就齐了'],
}

/** By the star of money. */
const savings: Words = {
  正财: [
    '东西收得好，压岁钱舍不得乱花',
    '花钱有数，存得下来',
    '积蓄自己管最踏实，放在哪里，告诉一个信得过的家里人',
  ],
  偏财: [
    '大方，有好吃的分给大家',
    '对朋友大方，零花钱分几次拿更够用',
    '对晚辈大方；大头存成定期，手边留够用的',
  ],
  '': [
    '不计较钱，有个存钱罐，慢慢就有数了',
    '不计较钱，记一个月的账，心里就有数了',
    '不爱管钱，交给信得过的家里人打理，自己留个数',
  ],
}

/** By what the day's branch holds: the place of whoever is closest. */
const company: Words = {
  比: [
    '有个形影不离的伙伴，谁也不让谁',
    '跟朋友合得来，又各有各的主意',
    '有老朋友常来，又不必事事迁就，日子最舒心',
  ],
  食: ['爱说爱笑，跟谁都玩得来', '会说笑，朋友爱围着你', '有人一起吃饭、逛逛，日子就有滋味'],
  财: [
    '会疼人，有好吃的先想着家里人',
    '会照顾人，朋友的事放在心上',
    '家里收拾得妥帖，来的人都愿意多坐一会儿',
  ],
  官: [
    '认准一两个好朋友，说好的事记得牢',
    '朋友不多，个个信得过',
    '看重说话算话，家里人说好哪天来，你就安心',
  ],
  印: ['爱黏着家里人，熟了才开口', '熟了才开口，心里话先跟家里人说', '有人陪着说说话，你就安心'],
}

/** By the star of children; whoever has grown up ones hears of them anyway. */
const withSmaller: Record<string, [child: string, youth?: string]> = {
  食神: ['会让着比自己小的孩子'],
  伤官: ['花样多，小一点的孩子都爱跟着玩'],
  正官: ['带着小的玩，也看着他们守规矩'],
  七杀: ['护着比自己小的，谁欺负他们都不行'],
  '': ['跟比自己小的孩子玩，熟了才放得开', '跟比自己小的孩子，熟了才亲'],
}

export function presentOf(judged: Judged): Draft[] {
  const age = judged.nowYear ? ageIn(judged, judged.nowYear) : null
  if (!isChild(age) && !isRetired(age)) return []
  const before = beforeTrait(age) || '现在就看得出：'
  const told = ([child, youth = child, late = '']: [child: string, youth?: string, late?: string]): Line => ({
    text: `如今${late}。`,
    child: `${before}${child}。`,
    youth: `${before}${youth}。`,
  })
  const common = { tone: 'ji', source: '十神分析' } as const

  const trade = tradeStarOf(judged)
  const [money] = signsNamed(judged, '财')
  const seat = judged.signs.find(({ position, layer }) => position === 'day' && layer === 'main')!
  const [child] = signsNamed(judged, judged.isMale ? '官' : '食')
  return [
    {
      ...common,
      theme: 'career',
      subCategory: 'ability',
      title: calledStar(trade),
      text: told(knownFor[trade]!),
      basis: tellWhere(judged, trade),
    },
    {
      ...common,
      theme: 'wealth',
      subCategory: 'asset',
      title: money?.god ?? '不见财星',
      text: told(savings[money?.god ?? '']!),
      basis: tellWhere(judged, '财', 1),
    },
    {
      ...common,
      theme: 'marriage',
      subCategory: 'after',
      title: '日支',
      text: told(company[seat.family]!),
      basis: [tellSign(judged.pillars, seat)],
    },
    ...(isChild(age)
      ? [
          {
            ...common,
            theme: 'children',
            subCategory: 'edu',
            title: child?.god ?? '不见子女星',
            text: told(withSmaller[child?.god ?? '']!),
            basis: tellWhere(judged, judged.isMale ? '官' : '食', 1),
          } as const,
        ]
      : []),
  ]
}
