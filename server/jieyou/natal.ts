import type {
  JieyouBaziColumn,
  JieyouNatalBazi,
  JieyouNatalQimen,
  JieyouNatalZiwei,
  JieyouQimenPlateDisplay,
  JieyouZiweiOptions,
} from '../../contracts/jieyou.ts'
import { standardTime } from '../calendar/birth-clock.ts'
import { branchElement, elements, stemElement, stems, voidBranches } from '../calendar/ganzhi.ts'
import { lunarDateInWords } from '../calendar/lunar-date.ts'
import { isoDate, twoDigits, type Moment } from '../calendar/moment.ts'
import type { UserRow } from '../accounts/users.ts'
import { castBazi, type BaziCast } from '../methods/bazi/cast.ts'
import { baziChart } from '../methods/bazi/chart.ts'
import { castYin } from '../methods/qimen/yin-plate.ts'
import { castZiwei } from '../methods/ziwei/cast.ts'
import { horoscopeOf, runningAt } from '../methods/ziwei/running.ts'
import { showPlate, signsOf } from './qimen-plate.ts'

/** Who asks, as far as his profile says. */
export interface Person {
  /** On standard time, as charts count it. */
  birth: Moment
  isHourKnown: boolean
  isMale: boolean
  /** The clock was an hour ahead. */
  isSummer?: boolean
}

type Profile = Pick<
  UserRow,
  | 'gender'
  | 'birth_year'
  | 'birth_month'
  | 'birth_day'
  | 'birth_hour'
  | 'birth_minute'
  | 'province'
  | 'city'
  | 'district'
>

/** Null without a whole date and a sex: no natal chart can do without them. */
export function personOf(user: Profile): Person | null {
  const { birth_year: year, birth_month: month, birth_day: day, birth_hour: hour, gender } = user
  if (!year || !month || !day || !gender) return null
  const isHourKnown = hour !== null
  const clock = { year, month, day, hour: hour ?? 12, minute: isHourKnown ? (user.birth_minute ?? 0) : 0 }
  const place = [user.province, user.city, user.district].filter(Boolean).join(' ')
  const { isSummer, ...standard } = standardTime(clock, place)
  return {
    birth: isHourKnown ? standard : clock,
    isHourKnown,
    isMale: gender === 1,
    isSummer: isHourKnown && isSummer,
  }
}

export interface NatalCharts {
  natalQimen: JieyouNatalQimen | null
  mingli: {
    birthTime: string
    gender: string
    bazi: JieyouNatalBazi
    ziwei: JieyouNatalZiwei | null
  }
  /** What the board draws of them. */
  plate: JieyouQimenPlateDisplay | null
  baziCols: JieyouBaziColumn[]
}

export function castNatal(person: Person, now: Moment, options: JieyouZiweiOptions): NatalCharts {
  const { birth, isHourKnown, isMale, isSummer } = person
  const gender = isMale ? '男' : '女'
  const bazi = castBazi(birth, isMale ? 1 : 2, 1, !isHourKnown, now)
  const plate = isHourKnown ? castYin(birth) : null
  const shown = plate && showPlate(plate)
  // The luck cycles are asked for by exactly this form.
  const clock = `${isoDate(birth)} ${twoDigits(birth.hour)}:${twoDigits(birth.minute)}`
  return {
    natalQimen: shown && {
      pan: shown.pan,
      ganzhi: signsOf(plate.pillars),
      birthTime: clock,
      zoneAhead: birth.sunAhead ?? 0,
    },
    mingli: {
      // Else the asker would miss an hour of what he has entered.
      birthTime: isHourKnown ? clock + (isSummer ? ' 已减夏令时' : '') : isoDate(birth),
      gender,
      bazi: baziOf(bazi, gender),
      ziwei: isHourKnown ? castStars(person, now, options) : null,
    },
    plate: shown?.display ?? null,
    baziCols: columnsOf(bazi),
  }
}

function baziOf({ pillars }: BaziCast, gender: string): JieyouNatalBazi {
  const day = pillars.day[0]!
  const signs = [pillars.year, pillars.month, pillars.day, pillars.hour].flatMap((pillar) => [...pillar])
  const found = signs.map((sign) => (stems.includes(sign) ? stemElement(sign) : branchElement(sign)))
  return {
    sizhu: { ...pillars },
    dayGan: day,
    dayGanWuxing: stemElement(day),
    kongWang: [...voidBranches(pillars.day)],
    wuxingCount: Object.fromEntries(
      elements.map((element) => [element, found.filter((each) => each === element).length]),
    ),
    gender,
  }
}

const columnNames = { year: '年柱', month: '月柱', day: '日柱', time: '时柱' }

/** As the BaZi page has them. An unknown hour has no column. */
function columnsOf(cast: BaziCast): JieyouBaziColumn[] {
  const { year, month, day, hour: time } = cast.pillars
  const pillars = { year, month, day, time }
  const { shiShen, hiddenGan, naYin, changSheng } = baziChart(cast)
  const places = (['year', 'month', 'day', 'time'] as const).filter((place) => pillars[place])
  return places.map((place) => {
    const [gan, zhi] = [pillars[place][0]!, pillars[place][1]!]
    return {
      label: columnNames[place],
      isDay: place === 'day',
      gan,
      zhi,
      shiShen: shiShen[place].ganSimple,
      ganWx: stemElement(gan),
      zhiWx: branchElement(zhi),
      cangGan: hiddenGan[place].map(({ gan: stem }) => ({ ch: stem, wx: stemElement(stem) })),
      cangSs: hiddenGan[place].map(({ shiShenSimple }) => shiShenSimple),
      naYin: naYin[place],
      changSheng: changSheng[place],
    }
  })
}

function castStars({ birth, isMale }: Person, now: Moment, options: JieyouZiweiOptions): JieyouNatalZiwei {
  const cast = castZiwei({
    birthDate: isoDate(birth),
    birthHour: birth.hour,
    birthMinute: birth.minute,
    sex: isMale ? 1 : 0,
    ...options,
  })
  const { decadal, yearly } = horoscopeOf(runningAt(cast, now, cast.birth.timeIndex), cast)
  return {
    astrolabe: {
      palaces: cast.palaces,
      fiveElementsClass: cast.fiveElementsClass,
      soul: cast.soulStar,
      body: cast.bodyStar,
      lunarDate: lunarDateInWords(cast.lunar),
    },
    horoscope: { decadal, yearly },
    calculationProfile: options,
  }
}
