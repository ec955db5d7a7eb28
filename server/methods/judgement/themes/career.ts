import type { LunduanTone } from '../../../../contracts/bazi/lunduan.ts'
import { careerOf } from '../estimates.ts'
import type { Judged, Pattern } from '../judged.ts'
import { isHeavy, isThere, isVisible } from '../judged.ts'
import { tellSelf } from '../plain-words.ts'
import { signsNamed, tellWeight, tellWhere } from '../telling.ts'
import type { Draft } from '../themes.ts'

/** Work: the trades of the pattern, what the stars do together, and office. */

const roads: Record<Pattern['grade'], [LunduanTone, string]> = {
  成格: ['ji', '专注一条路，成绩看得见'],
  破而有救: ['ji', '中途会遇到难处，找对帮手就能过去'],
  // The trades are good all the same.
  破格: ['zhong', '多备一门手艺，多一条路'],
  平常: ['zhong', '成绩靠一年一年积累，急不来'],
}

function path(judged: Judged): Draft {
  const { pattern, special } = judged
  const { titles, industry } = careerOf(judged)
  const [tone, road] = special ? roads.成格 : roads[pattern.grade]
  return {
    theme: 'career',
    subCategory: 'path',
    tone,
    title: special ? special.name : pattern.name,
    text: `适合${titles.join('、')}一类的工作，多见于${industry}。${road}。`,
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
const teams: [one: string, other: string, title: string, tone: LunduanTone, text: string][] = [
  ['食神', '七杀', '食神制杀', 'ji', '越是棘手的事越显本事，别人避开的难题可以接。'],
  ['正印', '伤官', '伤官佩印', 'ji', '有才气又肯下功夫，拿专业说话最服人。'],
  ['印', '七杀', '杀印相生', 'ji', '压力能变成资历，越难的事越长本事。'],
  ['正印', '正官', '官印相生', 'ji', '上司信得过你，按规矩一步步往上走最稳。'],
  ['食', '财', '食伤生财', 'ji', '会做也会卖，自己的作品和手艺能养活自己。'],
  ['伤官', '正官', '伤官见官', 'xiong', '看不惯的事，写成建议比当场顶回去有用。'],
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

function office(judged: Judged): Draft {
  const statement = (tone: LunduanTone, title: string, text: string, basis: string[]): Draft => ({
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
    return statement('zhong', '官星不显', '不靠头衔靠本事，手艺和口碑比职位重要。', [
      ...tellWhere(judged, '官', 1),
    ])
  if (isVisible(judged, '正官') && isVisible(judged, '七杀'))
    return statement('xiong', '官杀混杂', '容易同时听两个人的指挥，动手前问一句谁说了算。', [
      ...tellWhere(judged, '正官', 1),
      ...tellWhere(judged, '七杀', 1),
    ])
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
      ? `${isSevere ? '敢管事，带队打硬仗能出头' : isVisible(judged, '伤官') ? '管事有章法，话放缓些更服众' : '做事有分寸，管人管事都服众'}，${isHigh ? '适合在明处担责任' : '位置来得低调，实权比名头多'}。`
      : `${isSevere ? '担子重的岗位很磨人' : '责任来得比准备早'}，${isHigh ? '接任务时要谈好人手和时限' : '做副手比当头省心'}。`,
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
            ? '创业不缺伙伴，股份、分工和退出的办法要写明。'
            : '一个人做吃力，找同行搭伙，事情就转得动。',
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
