import type {
  BaziChart,
  BaziElement,
  BaziHiddenStem,
  BaziPerPillar,
  BaziTimingColumns,
} from '../../../contracts/bazi/chart.ts'
import { seasonalStates } from '../../calendar/element-relation.ts'
import {
  branchElement,
  branches,
  growthStage,
  hiddenStems,
  mod,
  nayin,
  stemElement,
  stems,
  tenGod,
  voidBranches,
} from '../../calendar/ganzhi.ts'
import { lunarDayName, lunarMonthName } from '../../calendar/lunar-date.ts'
import { monthPillar, yearPillar } from '../../calendar/pillars.ts'
import { lifeListener, type BaziCast } from './cast.ts'
import { explainStars, passingStarMarks, starMarks } from './star-marks.ts'

/** Lays a cast out as the chart that the result page shows. */

export const zodiac = [...'鼠牛虎兔龙蛇马羊猴鸡狗猪']

const elementKeys: Record<string, BaziElement> = { 金: 'jin', 木: 'mu', 水: 'shui', 火: 'huo', 土: 'tu' }
const keysOf = (signs: string[], elementOf: (sign: string) => string) =>
  Object.fromEntries(signs.map((sign) => [sign, elementKeys[elementOf(sign)]!]))
const stemElements = keysOf(stems, stemElement)
const branchElements = keysOf(branches, branchElement)

/** In one sign, for the small type below the hidden stems. */
const shortGods: Record<string, string> = {
  比肩: '比',
  劫财: '劫',
  食神: '食',
  伤官: '伤',
  偏财: '才',
  正财: '财',
  七杀: '杀',
  正官: '官',
  偏印: '枭',
  正印: '印',
}

const hiddenOf = (dayStem: string, branch: string): BaziHiddenStem[] =>
  (hiddenStems[branch] ?? []).map((gan) => ({ gan, shiShenSimple: shortGods[tenGod(dayStem, gan)]! }))

/** 胎元, 命宫 and 身宫. The two palaces are counted by the month pillar and need the hour. */
export function specialPillars({ pillars }: Pick<BaziCast, 'pillars'>): BaziChart['specialPillars'] {
  const conception = stemThreeBranchesOn(pillars.month)
  if (!pillars.hour) return { taiYuan: conception, mingGong: '', shenGong: '' }
  const [month, hour] = [branches.indexOf(pillars.month[1]!), branches.indexOf(pillars.hour[1]!)]
  const palace = (position: number) => monthPillar(pillars.year[0]!, branches[mod(position, 12)]!)
  return { taiYuan: conception, mingGong: palace(5 - month - hour), shenGong: palace(month + hour + 1) }
}

const stemThreeBranchesOn = ([stem, branch]: string) =>
  stems[(stems.indexOf(stem!) + 1) % 10]! + branches[(branches.indexOf(branch!) + 3) % 12]!

function timingColumns(cast: BaziCast): BaziTimingColumns {
  const day = cast.pillars.day[0]!
  const { luck } = cast
  const period = luck?.daYun[luck.selected.dayun]
  const year = luck?.liuNian[luck.selected.liunian]
  const column = ({ gan, zhi, shiShen } = { gan: '', zhi: '', shiShen: '' }) => {
    const pillar = gan + zhi
    return {
      pillar: { gan, zhi, ganSs: shiShen },
      hidden: hiddenOf(day, zhi),
      nayin: pillar && nayin(pillar),
      stage: pillar && growthStage(day, zhi),
      ownStage: pillar && growthStage(gan, zhi),
      empty: pillar && voidBranches(pillar),
      stars: passingStarMarks(cast, pillar),
    }
  }
  const [dayun, liunian] = [column(period), column(year)]
  return {
    curDayun: dayun.pillar,
    curLiunian: liunian.pillar,
    dayunCanggan: dayun.hidden,
    liunianCanggan: liunian.hidden,
    dayunNayin: dayun.nayin,
    liunianNayin: liunian.nayin,
    dayunChangSheng: dayun.stage,
    liunianChangSheng: liunian.stage,
    dayunZiZuo: dayun.ownStage,
    liunianZiZuo: liunian.ownStage,
    dayunKongWang: dayun.empty,
    liunianKongWang: liunian.empty,
    dayunShensha: dayun.stars,
    liunianShensha: liunian.stars,
    ganColors: stemElements,
    zhiColors: branchElements,
  }
}

export function baziChart(cast: BaziCast): BaziChart {
  const { pillars, lunar, luck, birth } = cast
  const day = pillars.day[0]!
  /** Empty for the hour pillar of an unknown hour. */
  const each = <T>(of: (pillar: string) => T, none: T): BaziPerPillar<T> => ({
    year: of(pillars.year),
    month: of(pillars.month),
    day: of(pillars.day),
    time: pillars.hour ? of(pillars.hour) : none,
  })
  const { hour: time, ...otherStars } = starMarks(cast)
  const shenSha = { ...otherStars, time }
  const special = specialPillars(cast)
  const change = luck?.begins
  // The date that stands beside it is of the civil calendar: one in January is of the year that has begun.
  const changeStem = change ? stems.indexOf(yearPillar(change.year)[0]!) : 0

  return {
    basic: {
      yearGan: pillars.year.charAt(0),
      yearZhi: pillars.year.charAt(1),
      monthGan: pillars.month.charAt(0),
      monthZhi: pillars.month.charAt(1),
      dayGan: pillars.day.charAt(0),
      dayZhi: pillars.day.charAt(1),
      timeGan: pillars.hour.charAt(0),
      timeZhi: pillars.hour.charAt(1),
      zodiac: zodiac[branches.indexOf(pillars.year[1]!)]!,
      lunarMonth: lunarMonthName(lunar).slice(0, -1),
      lunarDay: lunarDayName(lunar.day),
      unknownHour: !pillars.hour,
      birthYear: birth.year,
      lunarYear: lunar.year,
    },
    ganWuxing: each(([stem]) => stemElements[stem!]!, ''),
    zhiWuxing: each(([, branch]) => branchElements[branch!]!, ''),
    shiShen: {
      ...each(([stem]) => ({ ganSimple: tenGod(day, stem!) }), { ganSimple: '' }),
      day: { ganSimple: '日元' },
    },
    hiddenGan: each(([, branch]) => hiddenOf(day, branch!), []),
    naYin: each(nayin, ''),
    changSheng: each(([, branch]) => growthStage(day, branch!), ''),
    ziZuo: each(([stem, branch]) => growthStage(stem!, branch!), ''),
    kongWang: each(voidBranches, ''),
    shenSha,
    shenshaDetailList: explainStars(Object.values(shenSha).flat(), lifeListener(cast)),
    specialPillars: special,
    taiYuanNayin: nayin(special.taiYuan),
    mingGongNayin: special.mingGong && nayin(special.mingGong),
    shenGongNayin: special.shenGong && nayin(special.shenGong),
    wangxiang: seasonalStates(pillars.month[1]!),

    qiYun: {
      startYear: luck?.years ?? null,
      startMonth: luck?.months ?? null,
      startDay: luck?.days ?? null,
    },
    // A cycle is ten years, and its stem gives way to its branch after five.
    qiYunTiangan: change ? stems[changeStem]! + stems[(changeStem + 5) % 10]! : '',
    qiYunMonth: change ? String(change.month) : '',
    qiYunDay: change ? String(change.day) : '',
    currentYear: cast.thisYear,
    daYun: luck?.daYun ?? [],
    liuNian: luck?.liuNian ?? [],
    liuYue: luck?.liuYue ?? [],
    liuRiList: luck?.liuRi ?? [],
    currentDayunIndex: luck?.selected.dayun ?? 0,
    currentLiunianIndex: luck?.selected.liunian ?? 0,
    currentLiuyueIndex: luck?.selected.liuyue ?? 0,
    currentLiuriIndex: luck?.selected.liuri ?? 0,
    currentDayun: luck?.daYun[luck.selected.dayun] ?? null,
    currentLiunian: luck?.liuNian[luck.selected.liunian] ?? null,
    currentLiuyue: luck?.liuYue[luck.selected.liuyue] ?? null,
    currentLiuri: luck?.liuRi[luck.selected.liuri] ?? null,
    timingColumns: timingColumns(cast),

    lunarInfoEnhanced: {
      lunarYear: lunar.year,
      lunarMonth: lunar.month,
      lunarDay: lunar.day,
      isLeapMonth: lunar.isLeap,
    },
    birthYear: birth.year,
    birthLunarMonth: lunar.month,
    birthLunarDay: lunar.day,
  }
}
