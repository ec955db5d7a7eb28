import type { JieyouQiazhiPan } from '../../../contracts/jieyou.ts'
import { hourBranch } from '../../calendar/ganzhi.ts'
import { lunarDateAt } from '../../calendar/lunar-date.ts'
import { lifePalace } from '../../calendar/quick-formulas.ts'
import { fortuneLevels, groupOf, palacesFrom, starOn, trigramOf } from '../../methods/qiazhi/palm.ts'
import type { Asked, CastChart } from '../charts.ts'

const grades = { green: 1, yellow: 0, red: -1 }

/** The book names matters for each palace, which are seldom the one that was asked about. */
const senses = {
  吉: '是颗吉星，事情有人帮、走得顺',
  中: '不好不坏，看自己怎么做',
  凶: '主波折，要多花些心力',
}

export function cast({ moment }: Asked): CastChart<JieyouQiazhiPan, null> {
  const hour = hourBranch(moment.hour)
  const base = lifePalace(lunarDateAt(moment).month, hour)
  const bagua = trigramOf(base)
  const star = starOn(base)
  const saying = `命宫落在${base}，${star.name}星当值，${senses[star.luck]}。`
  return {
    pan: {
      base: { gongName: base, shiChenName: hour, category: { label: groupOf(base) }, bagua },
      palaces: palacesFrom(base),
      fortuneLevel: fortuneLevels(),
    },
    display: null,
    said: { grade: grades[fortuneLevels()[base]!], reason: saying, line: saying },
    facts: `${hour}时落${base}宫 · ${bagua}卦，${star.name}`,
  }
}
