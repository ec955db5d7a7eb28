import { UnreadableField, asRecord, isRecord, list, record, type JsonRecord } from '../read.ts'
import {
  asItStands,
  figure,
  many,
  maybe,
  members,
  named,
  oneOf,
  words,
  yes,
  type Of,
  type Shape,
} from '../shape.ts'

/**
 * 紫微斗数: the compute type "ziwei-view". Palaces are told by their index, which follows the branches from 寅 (0) to
 * 丑 (11). Double hours count from 子 (0) to 亥 (11); 12 is the hour before midnight when it still belongs to its day.
 */

/** 四化, in the order in which every list of four has them. */
export const ziweiMutagens = ['禄', '权', '科', '忌'] as const
export type ZiweiMutagen = (typeof ziweiMutagens)[number]

/** "命", "兄弟" … "交友": charts write the end differently, and call 交友 by older names. */
export const shortPalaceName = (name: string): string =>
  name.replace(/宫$/, '').replace(/^(仆役|奴仆)$/, '交友')

/** The moments that run over a chart: decade, small limit, year, month, day and hour. */
export const ziweiScopes = ['decadal', 'age', 'yearly', 'monthly', 'daily', 'hourly'] as const
export type ZiweiScope = (typeof ziweiScopes)[number]

/** Its JSON text tells records apart, so the members keep this order. */
export interface ZiweiConfig {
  /** 中州 has 四化 of its own for three stems, and places a few small stars otherwise. */
  algorithm: 'default' | 'zhongzhou'
  /** "forward": from 23:00 on the next day counts. "current": the day lasts until midnight. */
  dayDivide: 'forward' | 'current'
}

// ---- What is asked ----

/** A birth as it was entered. With "lunar", year, month and day of `birthDate` are those of the lunar calendar. */
export interface ZiweiBirthInput {
  /** "1990-05-12" */
  birthDate: string
  birthdayType: 'solar' | 'lunar'
  isLeapMonth: boolean
  birthHour: number
  birthMinute: number
}

export interface ZiweiCastInput extends ZiweiBirthInput, ZiweiConfig {
  gender: 'male' | 'female'
  /** 1 for a man, 0 for a woman. */
  sex: 0 | 1
  clientName: string
  birthTimeZone: 'Asia/Shanghai'
  /** By how many minutes the clocks of a birthplace abroad are ahead of Beijing's. */
  zoneAhead?: number
  trueSolarTime: boolean
  /** Degrees east. Both only with true solar time. */
  longitude?: number
  locationName?: string
  fixLeap: true
  language: 'zh-CN'
}

/**
 * The birth of a chart that is on the screen (its `originalInput`), or what an old record still knows of it, with what
 * is to change.
 */
export interface ZiweiRecastInput extends Partial<Omit<ZiweiCastInput, 'sex'>> {
  sex?: number | string
  hourIndex?: number
  /** Branch of the birth hour. */
  hourZhi?: string
  configOptions?: Partial<ZiweiConfig>
  /** The day for which decade, year and month are read, today when absent. */
  horoscopeDate?: string
  horoscopeHourIndex?: number
  /** Moves the birth; 2 for each double hour. The answer's `originalInput` is the moved one. */
  birthTimeShiftHours?: number
}

export type ZiweiViewRequest =
  | { mode: 'remote'; input: ZiweiCastInput }
  /** A kept chart that lacks `display` is completed. */
  | { mode: 'saved'; payload: object; input: { birthDate: string; sex: string } }
  | { mode?: undefined; input: ZiweiRecastInput }

// ---- What is answered ----

const fullStar = members({
  name: words,
  /** 庙, 旺, 得, 利, 平, 陷 or 不; "" for small stars. */
  brightness: words,
  /** The birth year's 四化 of the star: 禄, 权, 科, 忌 or "". */
  mutagen: words,
  /** "major", "soft" (helps), "tough" (harms), "lucun", "tianma", "flower", "helper" or "adjective". */
  type: words,
})
export type ZiweiStar = Of<typeof fullStar>

/** Some lists hold bare names. */
export const ziweiStar: Shape<ZiweiStar> = (value) => fullStar(isRecord(value) ? value : { name: value })

export const ziweiPalace = members({
  index: figure,
  /** "命宫", "兄弟" … "仆役" (shown as 交友) … "父母" */
  name: words,
  heavenlyStem: words,
  earthlyBranch: words,
  isSoulPalace: yes,
  isBodyBranchPalace: yes,
  /** 来因宫 */
  isOriginalPalace: yes,
  majorStars: many(ziweiStar),
  minorStars: many(ziweiStar),
  adjectiveStars: many(ziweiStar),
  boshi12: words,
  jiangqian12: words,
  suiqian12: words,
  changsheng12: words,
  /** At which ages the small limit is here. */
  ages: many(figure),
  /** The same, joined by ",". */
  agesText: words,
  /** First and last age of its decade. */
  decadal: members({ range: many(figure) }),
  /** "6-15" */
  decadalRangeText: words,
  /** What the running decade, year … call this palace, and their own stars in it. */
  scopeState: many(members({ key: words, stars: many(ziweiStar), palaceName: words })),
})
export type ZiweiPalace = Of<typeof ziweiPalace>

const scopeMembers = {
  solarDate: words,
  lunarDate: words,
  heavenlyStem: words,
  earthlyBranch: words,
  /** "大限", "小限", "流年" … */
  name: words,
  /** The palace that it has as 命宫. */
  index: figure,
  /** The stars that its stem gives 禄, 权, 科 and 忌. */
  mutagen: many(words),
}
const scope = members(scopeMembers)
export type ZiweiScopeInfo = Of<typeof scope>

const center = members({
  /** The day that the chart counts, "1990-05-12". */
  solarDate: words,
  /** "一九九〇年四月十八" */
  lunarDate: words,
  /** The four pillars, "庚午 辛巳 丁卯 甲辰". */
  chineseDate: words,
  /** 五行局, "火六局" */
  fiveElementsClass: words,
  /** The stars 命主 and 身主. */
  soul: words,
  body: words,
  /** Branches of 命宫 and 身宫. */
  soulPalace: words,
  bodyPalace: words,
  /** "辰时" */
  time: words,
  /** "07:00~09:00" */
  timeRange: words,
  gender: oneOf('女', '男'),
})
export type ZiweiCenter = Of<typeof center>

const input = members({
  /** The solar day that the chart counts: born at 23:30, it may be the one after. */
  birthDate: words,
  gender: oneOf('female', 'male'),
  hourZhi: words,
  hourIndex: maybe(figure),
  clientName: words,
  horoscopeDate: words,
  horoscopeHourIndex: maybe(figure),
  solarDate: words,
  timeIndex: maybe(figure),
  fixLeap: ((value) => value !== false) as Shape<boolean>,
  astroType: words,
  dayDivide: words,
  /** What every later request about this chart starts from; it goes back as it came. */
  originalInput: maybe(asItStands),
})
export type ZiweiInputEcho = Of<typeof input>

const profile = members({
  algorithm: words,
  dayDivide: words,
  /** The same for charts that were cast by the same settings. */
  fingerprint: words,
  /** The settings in words. */
  displayRows: many(members({ label: words, value: words })),
  /** The day that counts. */
  chartDate: words,
  /** The clock at birth, after its correction for true solar time: "1990-05-12", "08:12". */
  calculationDate: words,
  calculationTime: words,
  /** By how many minutes that is ahead of Beijing's standard time, by which solar terms begin. */
  sunAhead: figure,
  /** And by how many the clocks of the birthplace, beside the sun's time too. */
  zoneAhead: figure,
})
export type ZiweiProfile = Of<typeof profile>

const decade = members({
  /** "6-15"; "" for the years before the first decade (童限). */
  range: words,
  stem: words,
  branch: words,
  startAge: figure,
  name: words,
  /** -1 when it is over on the day asked for: the first one with a palace is running. */
  palaceIndex: figure,
})
export type ZiweiDecade = Of<typeof decade>

const yearOfDecade = members({ branch: words, year: figure, age: figure, stemBranch: words })
export type ZiweiYear = Of<typeof yearOfDecade>

/** What the board draws when a decade is picked. */
const decadeView = members({
  /** From a star's name to 禄, 权, 科 or 忌. */
  decadalMutagenMap: named(words),
  liuNianList: many(yearOfDecade),
  /** From a palace's index to its name in the decade, "大命". */
  daLabelMap: named(words),
})
export type ZiweiDecadeView = Of<typeof decadeView>

const flight = members({ starName: words, type: words, targetIndex: figure })
export type ZiweiFlight = Of<typeof flight>

const display = members({
  /** Year, month, day and hour. */
  correctFourPillars: many(members({ stem: words, branch: words })),
  /** "阳男", "阴男", "阳女" or "阴女" */
  yinYangGenderLabel: words,
  timelineData: members({
    decadals: many(decade),
    /** Nobody shows these: the years stand with each decade. */
    liuNians: many(words),
    liuYue: many(words),
    liuRi: many(words),
    liuShi: many(words),
    /** The days that the texts of `liuYue` and `liuRi` stand for; "" for those before the birth. */
    liuYueDays: many(words),
    liuRiDays: many(words),
  }),
  /** Parallel to `timelineData.decadals`. */
  decadals: many(decadeView),
  /** By the palace's index: where the four stars stand that its stem changes (飞星). */
  flyTargetsByPalace: named(many(flight)),
  /** By the palace's index: at which ages the year is here. */
  flowYearsByPalace: named(words),
})
export type ZiweiDisplay = Of<typeof display>

const view = members({
  palaces: many(ziweiPalace),
  center,
  /** As the board has them, row by row from 巳. */
  layout: members({
    top: many(ziweiPalace),
    left: many(ziweiPalace),
    right: many(ziweiPalace),
    bottom: many(ziweiPalace),
  }),
  horoscope: maybe(
    members({
      decadal: maybe(scope),
      age: maybe(members({ ...scopeMembers, nominalAge: figure })),
      yearly: maybe(scope),
      monthly: maybe(scope),
      daily: maybe(scope),
      hourly: maybe(scope),
    }),
  ),
  input,
  config: members({
    algorithm: oneOf('zhongzhou', 'default'),
    dayDivide: oneOf('current', 'forward'),
  }),
  calculationProfile: maybe(profile),
  palaceDetails: asItStands,
  display,
})
export type ZiweiChartView = Of<typeof view>
export type ZiweiHoroscope = NonNullable<ZiweiChartView['horoscope']>

export function readZiweiView(answer: unknown): ZiweiChartView {
  const raw = asRecord(answer)
  if (!list(raw, 'palaces').length) throw new UnreadableField('palaces')
  record(raw, 'display')
  return view(raw)
}

/**
 * The solar date on the clock at birth, as people read it: born at 23:30 somebody counts as a child of the next day.
 * Charts are known and cast again by `birthDate`.
 */
export function bornOn(
  birthDate: string,
  profile: Partial<
    Pick<ZiweiProfile, 'calculationDate' | 'calculationTime' | 'sunAhead' | 'zoneAhead'>
  > | null,
): string {
  const { calculationDate, calculationTime, sunAhead = 0, zoneAhead = 0 } = profile ?? {}
  const clock = Date.parse(`${calculationDate}T${calculationTime}Z`) - (sunAhead - zoneAhead) * 60_000
  return Number.isNaN(clock) ? birthDate : new Date(clock).toISOString().slice(0, 10)
}

/** Whether a kept chart can be shown as it is, or has to be completed by the server first. */
export const isWholeZiweiView = (kept: JsonRecord): boolean =>
  Array.isArray(kept.palaces) && kept.palaces.length > 0 && isRecord(kept.display)

/** The life book's chapter on these ten years and this one: pages and the AI look for it by name. */
export const chapterOfLuck = '大限流年运势'
