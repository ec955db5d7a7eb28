import { directions, elementSenses } from '../element-senses.ts'
import { ageIn, isRetired, type Judged } from '../judged.ts'
import type { Draft } from '../themes.ts'

/** Directions and trades by the useful element. Whoever is settled is told of neither. */
export function statements(judged: Judged): Draft[] {
  const { useful, pillars, nowYear } = judged
  const { yong, xi, ji, basis } = useful
  const age = nowYear ? ageIn(judged, nowYear) : null
  const [best, good, poor] = [elementSenses[yong]!, elementSenses[xi]!, elementSenses[ji]!]
  const reason = basis[0]!
  if (isRetired(age))
    return [
      {
        theme: 'environment',
        subCategory: 'place',
        tone: 'ji',
        title: `用${yong}`,
        text: `住处宜选${best.places}；出门散步，${yong === '土' ? '就在家附近' : `往${best.side}`}走最舒服。`,
        basis: [reason, `五行配方位：${yong}为${directions[yong]}`],
        source: '五行方位',
      },
    ]
  return [
    {
      theme: 'environment',
      subCategory: 'place',
      tone: 'ji',
      title: `用${yong}`,
      text: `${best.move}最顺，${good.side}次之；住处宜选${best.places}。`,
      basis: [reason, `五行配方位：${yong}为${directions[yong]}，${xi}为${directions[xi]}`],
      source: '五行方位',
    },
    {
      theme: 'environment',
      subCategory: 'place',
      tone: 'zhong',
      title: `忌${ji}`,
      text:
        ji === '土' ? '守在家乡发展慢些，走出去路更宽。' : `往${poor.side}去发展慢些，落脚的地方要先定好。`,
      basis: [
        `${ji}克${yong}，为忌；五行配方位：${ji}为${directions[ji]}`,
        `日主${pillars.day[0]}生在${pillars.month[1]}月`,
      ],
      source: '五行方位',
    },
    {
      theme: 'environment',
      subCategory: 'industry',
      tone: 'ji',
      title: `${yong}与${xi}`,
      text: `同样的本事，放在${best.trades.slice(0, 3).join('、')}这类行业里最顺手，${good.trades.slice(0, 2).join('、')}也合适。`,
      basis: [reason, `${yong}为用，${xi}为喜`],
      source: '五行行业',
    },
  ]
}
