import { directions, elementSenses } from '../element-senses.ts'
import type { Judged } from '../judged.ts'
import type { Statement } from '../themes.ts'

/** Directions and trades by the useful element. */
export function statements({ useful, pillars }: Judged): Statement[] {
  const { yong, xi, ji, basis } = useful
  const [best, good, poor] = [elementSenses[yong]!, elementSenses[xi]!, elementSenses[ji]!]
  const reason = basis[0]!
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
      text: `在${poor.side}能借的力少些，先把工作和住处定下来。`,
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
