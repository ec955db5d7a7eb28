import type { JieyouQiazhiPan } from '../../../contracts/jieyou.ts'
import { hourBranch } from '../../calendar/ganzhi.ts'
import { lunarDateAt } from '../../calendar/lunar-date.ts'
import { lifePalace } from '../../calendar/quick-formulas.ts'
import {
  fortuneLevels,
  groupOf,
  palacesFrom,
  sayingOf,
  starOn,
  trigramOf,
} from '../../methods/qiazhi/palm.ts'
import type { Asked, CastChart } from '../charts.ts'

const grades = { green: 1, yellow: 0, red: -1 }

export function cast({ moment }: Asked): CastChart<JieyouQiazhiPan, null> {
  const hour = hourBranch(moment.hour)
  const base = lifePalace(lunarDateAt(moment).month, hour)
  const bagua = trigramOf(base)
  const saying = `${sayingOf(base)}。`
  return {
    pan: {
      base: { gongName: base, shiChenName: hour, category: { label: groupOf(base) }, bagua },
      palaces: palacesFrom(base),
      fortuneLevel: fortuneLevels(),
    },
    display: null,
    said: { grade: grades[fortuneLevels()[base]!], reason: saying, line: saying },
    facts: `${hour}时落${base}宫 · ${bagua}卦，${starOn(base).name}`,
  }
}
