import { canonicalJson } from '../../../contracts/records/canonical-json.ts'
import type { JsonRecord } from '../../../contracts/read.ts'
import type {
  ZiweiCenter,
  ZiweiChartView,
  ZiweiPalace,
  ZiweiProfile,
} from '../../../contracts/ziwei/chart.ts'
import { branches } from '../../calendar/ganzhi.ts'
import { lunarDateInWords } from '../../calendar/lunar-date.ts'
import { beijingNow, clockMs, isoDate, readDateText, readWhole, twoDigits } from '../../calendar/moment.ts'
import { castZiwei, type ZiweiCast } from './cast.ts'
import { displayOf } from './display.ts'
import { horoscopeOf, runningAt, withScopes, type ZiweiRunning } from './running.ts'

/** The answer of "ziwei-view": a birth's chart with what runs over it on a day. */
export function ziweiView(input: JsonRecord): ZiweiChartView {
  const cast = castZiwei(input)
  const date = input.horoscopeDate ? readDateText(input.horoscopeDate, '运限日期') : beijingNow()
  const hour = readWhole(input.horoscopeHourIndex ?? cast.birth.timeIndex, '运限时辰', 0, 12)
  const running = runningAt(cast, date, hour)
  const palaces = withScopes(cast.palaces, running)
  return {
    palaces,
    center: centerOf(cast),
    layout: layoutOf(palaces),
    horoscope: horoscopeOf(running, cast),
    input: echoOf(cast, running),
    config: cast.birth.config,
    calculationProfile: profileOf(cast),
    palaceDetails: {},
    display: displayOf(cast, running),
  }
}

/** Row by row from 巳, around the centre. */
function layoutOf(palaces: ZiweiPalace[]): ZiweiChartView['layout'] {
  const at = (...indexes: number[]) => indexes.map((index) => palaces[index]!)
  return { top: at(3, 4, 5, 6), left: at(2, 1), right: at(7, 8), bottom: at(0, 11, 10, 9) }
}

function centerOf(cast: ZiweiCast): ZiweiCenter {
  const { birth, palaces, pillars } = cast
  const from = (birth.hour * 2 + 23) % 24
  return {
    solarDate: isoDate(birth.day),
    lunarDate: lunarDateInWords(cast.lunar),
    chineseDate: [pillars.year, pillars.month, pillars.day, pillars.hour].join(' '),
    fiveElementsClass: cast.fiveElementsClass,
    soul: cast.soulStar,
    body: cast.bodyStar,
    soulPalace: palaces[cast.soul]!.earthlyBranch,
    bodyPalace: palaces[cast.body]!.earthlyBranch,
    time: `${branches[birth.hour]}时`,
    timeRange: `${twoDigits(from)}:00~${twoDigits((from + 2) % 24)}:00`,
    gender: birth.isMale ? '男' : '女',
  }
}

/** Told by the day that counts: 0:30 and 23:30 of one date may be two charts, and must not share a name. */
function echoOf({ birth }: ZiweiCast, running: ZiweiRunning): ZiweiChartView['input'] {
  const day = isoDate(birth.day)
  return {
    birthDate: day,
    gender: birth.isMale ? 'male' : 'female',
    hourZhi: branches[birth.hour]!,
    hourIndex: birth.timeIndex,
    clientName: birth.name,
    horoscopeDate: isoDate(running.day),
    horoscopeHourIndex: running.timeIndex,
    solarDate: day,
    timeIndex: birth.timeIndex,
    fixLeap: birth.fixLeap,
    astroType: 'heaven',
    dayDivide: birth.config.dayDivide,
    originalInput: birth.originalInput,
  }
}

function profileOf({ birth }: ZiweiCast): ZiweiProfile {
  const { algorithm, dayDivide } = birth.config
  const clockText = birth.zoneAhead ? '当地时间' : '北京时间'
  const { trueSolarTime = false, longitude, zoneAhead } = birth.originalInput
  return {
    algorithm,
    dayDivide,
    fingerprint: canonicalJson({
      algorithm,
      dayDivide,
      fixLeap: birth.fixLeap,
      trueSolarTime,
      longitude,
      zoneAhead,
    }),
    displayRows: [
      { label: '排盘流派', value: algorithm === 'zhongzhou' ? '中州' : '默认' },
      { label: '子时分界', value: dayDivide === 'current' ? '23点仍按当天排盘' : '23点起按次日排盘' },
      { label: '时间', value: trueSolarTime ? `真太阳时${birth.place && `（${birth.place}）`}` : clockText },
    ],
    chartDate: isoDate(birth.day),
    calculationDate: isoDate(birth.clock),
    calculationTime: `${twoDigits(birth.clock.hour)}:${twoDigits(birth.clock.minute)}`,
    sunAhead: (clockMs(birth.clock) - clockMs(birth.standard)) / 60_000,
    zoneAhead: birth.zoneAhead,
  }
}
