import type { LunduanTone } from '../../../../contracts/bazi/lunduan.ts'
import type { Line } from '../../../classics/listener.ts'
import { careerOf } from '../estimates.ts'
import type { Judged, Pattern } from '../judged.ts'
import { isHeavy, isThere, isVisible } from '../judged.ts'
import { tellSelf } from '../plain-words.ts'
import { signsNamed, tellWeight, tellWhere } from '../telling.ts'
import type { Draft } from '../themes.ts'

/** Work: the trades of the pattern, what the stars do together, and office. */

const roads: Record<Pattern['grade'], [LunduanTone, string, late: string]> = {
  成格: ['ji', '专注一条路，成绩看得见', '认准一条路走下来，成绩大家都看得见'],
  破而有救: ['ji', '中途会遇到难处，找对帮手就能过去', '中途有过难处，靠对的人帮着过来了'],
  // The trades are good all the same.
  破格: ['zhong', '多备一门手艺，多一条路', '路换过几回，会的也就比别人多'],
  平常: ['zhong', '成绩靠一年一年积累，急不来', '成绩是一年一年攒下来的'],
}

function path(judged: Judged): Draft {
  const { pattern, special } = judged
  const { titles, industry } = careerOf(judged)
  const trade = `${titles.join('、')}一类的工作，多见于${industry}`
  const [tone, road, roadBehind] = special ? roads.成格 : roads[pattern.grade]
  return {
    theme: 'career',
    subCategory: 'path',
    tone,
    title: special ? special.name : pattern.name,
    text: {
      text: `适合${trade}。${road}。`,
      child: `将来适合${trade}。${road}。`,
      late: `当年最合适的是${trade}。${roadBehind}。`,
    },
    basis: special
      ? special.basis
      : [
          ...pattern.basis,
          ...[...pattern.ok, ...pattern.bad].slice(0, 2),
          `${pattern.name}：${pattern.grade}`,
        ],
    source: '格局分析',
  }
}

/** Two stars that work on each other. */
const teams: [one: string, other: string, title: string, tone: LunduanTone, text: Line][] = [
  [
    '食神',
    '七杀',
    '食神制杀',
    'ji',
    {
      text: '越是棘手的事越显本事，别人避开的难题可以接。',
      child: '长大后越是棘手的事越显本事，别人避开的难题也敢接。',
      late: '越是棘手的事越显本事，别人避开的难题，那些年多半是你接下的。',
    },
  ],
  [
    '正印',
    '伤官',
    '伤官佩印',
    'ji',
    {
      text: '有才气又肯下功夫，拿专业说话最服人。',
      child: '有才气又肯下功夫，日后靠专长服人。',
      late: '有才气又肯下功夫，那些年靠专长服人。',
    },
  ],
  [
    '印',
    '七杀',
    '杀印相生',
    'ji',
    {
      text: '压力能变成资历，越难的事越长本事。',
      child: '不怕难题，越难的事越长本事。',
      late: '本事是在难事里练出来的，吃过的苦都成了资历。',
    },
  ],
  [
    '正印',
    '正官',
    '官印相生',
    'ji',
    {
      text: '上司信得过你，按规矩一步步往上走最稳。',
      child: '工作以后上面的人信得过你，按规矩一步步走最稳。',
      late: '那些年上司信得过你，一步一步走得很稳。',
    },
  ],
  [
    '食',
    '财',
    '食伤生财',
    'ji',
    {
      text: '会做也会卖，自己的作品和手艺能养活自己。',
      child: '手巧也会说，日后凭作品和手艺能养活自己。',
      late: '会做也会卖，那些年凭手艺就能养家。',
    },
  ],
  [
    '伤官',
    '正官',
    '伤官见官',
    'xiong',
    {
      text: '看不惯的事，写成建议比当场顶回去有用。',
      child: '看不惯的事，好好说比当场顶回去有用。',
      late: '年轻时看不惯就顶回去；如今话放缓些，更有人听。',
    },
  ],
]

const abilities = (judged: Judged): Draft[] =>
  teams
    .filter(([one, other]) => isVisible(judged, one) && isVisible(judged, other))
    .slice(0, 2)
    .map(([one, other, title, tone, text]) => ({
      theme: 'career',
      subCategory: 'ability',
      tone,
      title,
      text,
      basis: [...tellWhere(judged, one, 1), ...tellWhere(judged, other, 1)],
      source: '十神分析',
    }))

const manners: Record<'severe' | 'frank' | 'mild', [text: string, child: string, late: string]> = {
  severe: ['敢管事，带队打硬仗能出头', '胆子大，日后能带着大家做难事', '当年敢管事，硬仗也带得下来'],
  frank: ['管事有章法，话放缓些更服众', '日后管事有章法，话放缓些更服众', '当年管事有章法，就是话直了些'],
  mild: ['做事有分寸，管人管事都服众', '做事有分寸，日后管人管事都服众', '当年做事有分寸，管人管事都服众'],
}

function inOffice(manner: keyof typeof manners, isHigh: boolean): Line {
  const [text, child, late] = manners[manner]
  return {
    text: `${text}，${isHigh ? '适合在明处担责任' : '位置来得低调，实权比名头多'}。`,
    child: `${child}，${isHigh ? '适合站到前面担责任' : '名头不大，说话管用'}。`,
    late: `${late}，${isHigh ? '担过的责任大家都记得' : '名头不大，说话管用'}。`,
  }
}

const burdened = (isSevere: boolean, isHigh: boolean): Line => ({
  text: `${isSevere ? '担子重的岗位很磨人' : '责任来得比准备早'}，${isHigh ? '接任务时要谈好人手和时限' : '做副手比当头省心'}。`,
  child: `${isSevere ? '日后担子太重会很累' : '日后责任来得早'}，${isHigh ? '答应之前先找好帮手' : '给人当帮手比当头省心'}。`,
  late: `${isSevere ? '当年担子重，很磨人' : '当年早早就担了责任'}，${isHigh ? '扛过来很不容易' : '给人当帮手的日子反而省心'}。`,
})

function office(judged: Judged): Draft {
  const statement = (tone: LunduanTone, title: string, text: Line, basis: string[]): Draft => ({
    theme: 'career',
    subCategory: 'title',
    tone,
    title,
    text,
    basis,
    source: '事业高度',
  })
  const [star] = signsNamed(judged, '官')
  if (!star || !isThere(judged, '官'))
    return statement(
      'zhong',
      '官星不显',
      {
        text: '不靠头衔靠本事，手艺和口碑比职位重要。',
        child: '日后不靠头衔靠本事，先把一样学精。',
        late: '不靠头衔靠本事，当年的口碑到今天还在。',
      },
      tellWhere(judged, '官', 1),
    )
  if (isVisible(judged, '正官') && isVisible(judged, '七杀'))
    return statement(
      'xiong',
      '官杀混杂',
      {
        text: '容易同时听两个人的指挥，动手前问一句谁说了算。',
        child: '大人说法不一时容易为难，问一句听谁的就好。',
        youth: '一件事两个人管时容易为难，动手前问一句听谁的。',
        late: '当年常夹在两头中间；如今家里的事，也先定好谁说了算。',
      },
      [...tellWhere(judged, '正官', 1), ...tellWhere(judged, '七杀', 1)],
    )
  // Who follows the stream of a special pattern isn't burdened by it.
  const { strength, special } = judged
  const helper = teams.find(
    ([one, other, , tone]) =>
      tone === 'ji' && ['七杀', '正官'].includes(other) && isVisible(judged, one) && isVisible(judged, other),
  )
  const bears = strength.isStrong || !!special || !!helper
  const isHigh = star.layer === 'visible'
  const isSevere = star.god === '七杀'
  return statement(
    bears ? 'ji' : 'zhong',
    `${star.god}${isHigh ? '透出' : '在支'}`,
    bears
      ? inOffice(isSevere ? 'severe' : isVisible(judged, '伤官') ? 'frank' : 'mild', isHigh)
      : burdened(isSevere, isHigh),
    [
      ...tellWhere(judged, '官', 1),
      special
        ? `${special.name}，顺势而行`
        : strength.isStrong || !helper
          ? `${tellSelf(judged)}，${bears ? '担得起官杀' : '要借力才担得起官杀'}`
          : `${tellSelf(judged)}，有${helper[2]}才担得起官杀`,
    ],
  )
}

/** Peers on top and heavy: partners come by themselves. */
const partners = (judged: Judged): Draft[] =>
  isHeavy(judged, '比') && isVisible(judged, '比')
    ? [
        {
          theme: 'career',
          subCategory: 'event',
          tone: judged.strength.isStrong ? 'xiong' : 'ji',
          title: '比劫透出',
          text: judged.strength.isStrong
            ? {
                text: '创业不缺伙伴，股份、分工和退出的办法要写明。',
                child: '日后不缺一起做事的人，怎么分工、怎么分成要先说好。',
                late: '当年不缺一起做事的人；老交情留着，旧账就不提了。',
              }
            : {
                text: '一个人做吃力，找同行搭伙，事情就转得动。',
                child: '一个人做吃力，找几个伙伴一起，事情就成了。',
                late: '当年一个人做吃力，有同行搭伙才转得动。',
              },
          basis: [...tellWhere(judged, '比', 1), tellWeight(judged, '比'), tellSelf(judged)],
          source: '十神分析',
        },
      ]
    : []

export const statements = (judged: Judged): Draft[] => [
  path(judged),
  ...abilities(judged),
  office(judged),
  ...partners(judged),
]
