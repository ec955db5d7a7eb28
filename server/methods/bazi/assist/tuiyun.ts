import type { BaziTuiyunPage, TuiyunYear } from '../../../../contracts/bazi/assist.ts'
import { yearPillar } from '../../../calendar/pillars.ts'
import { lunarAge } from '../../../calendar/lunar-date.ts'
import { say } from '../../../classics/listener.ts'
import type { Told, ToldReadings } from '../assist.ts'
import type { BaziCast } from '../cast.ts'
import { firstToldYear } from '../cast.ts'
import { yearSpiritAt } from '../year-spirits.ts'

function fortuneOf(cast: BaziCast, year: number): Told<TuiyunYear> {
  const spirit = yearSpiritAt(cast.pillars.year[1]!, yearPillar(year)[1]!)
  const age = lunarAge(cast.lunar, year)
  return {
    year,
    age,
    // 运气数 has no rule in any book at hand; the page leaves its place out.
    yunqiNum: '',
    liunianName: spirit.name,
    yunqiGuaci: '',
    liunianGuaci: say({ ages: [age] }, { ...spirit, text: spirit.text + spirit.advice }),
  }
}

export function compute(cast: BaziCast): ToldReadings {
  const { month: lunarMonth, day: lunarDay } = cast.lunar
  return { tuiyunData: { ...fortuneOf(cast, firstToldYear(cast)), lunarMonth, lunarDay } }
}

export function years(cast: BaziCast, startYear: number): Told<BaziTuiyunPage> {
  return {
    tuiyunYearsTitle: `${startYear}—${startYear + 4}年`,
    tuiyunYearsList: Array.from({ length: 5 }, (_, at) => fortuneOf(cast, startYear + at)),
  }
}
