import type { MinuteDate } from './calendar.ts'
import { UnreadableField, asRecord, flag, list, record, text } from './read.ts'
import { figure, many, maybe, members, named, oneOf, words, yes, type Of } from './shape.ts'

/**
 * 掐指速占: the compute type "qiazhi" with its actions, and the requests /paipan/nianyuerishi… and
 * /paipan/qiazhi-kangshi. A plate is a record by earth branch.
 */

/** How a branch is lit: green good, red bad. */
const colorKey = oneOf('green', 'red', 'yellow')

/**
 * The clock of the moment. The server takes everything from it, also where older fields say the same: pillars, terms
 * and lunar day then belong to one minute.
 */
interface OfMinute {
  date?: MinuteDate
}

export interface QiazhiRequests {
  meta: object
  minggong: OfMinute & { lunarMonth: number; hour: number; minute: number }
  sishi: OfMinute & {
    yearBranch: string
    lunarMonth: number
    lunarDay: number
    hour: number
    minute: number
    gender: PalmGender
  }
  xiaoliuren: OfMinute & { lunarMonth: number; lunarDay: number; hour: number; view: 'client-v2' }
  /** The names of the twelve palaces from any branch on. */
  palaces: { baseName: string }
}

export type PalmGender = 'male' | 'female'

const meta = members({ fortuneLevel: named(colorKey) })
export type QiazhiMeta = Of<typeof meta>

// ---- 命宫占 and 四时占 ----

const fortuneDetail = members({
  name: words,
  desc: words,
  shixiang: words,
  yuanjin: words,
  zaiE: words,
  jibing: words,
  dili: words,
  xingge: words,
  shiwu: words,
  hunyin: words,
  ji: words,
})

const palaceResult = members({
  /** The branch of the 命宫. */
  minggong: words,
  color: colorKey,
  fortuneLabel: words,
  /** 刻命, of the quarter of an hour; 命宫占 alone has it. */
  timeMinggong: words,
  timeColor: colorKey,
  /** 四时占 counts by sex and says so. */
  genderLabel: words,
  fortuneDetail,
  groupDesc: words,
  character: words,
  career: words,
  branchInfo: members({
    wuxing: words,
    shengxiao: words,
    bagua: words,
    fangwei: words,
    changso: words,
    jibing: words,
  }),
  branchFortune: members({ ji: words, xiong: words }),
  baguaFortune: members({ gua: words, branches: words, ji: words, xiong: words, bing: words, zai: words }),
  chongBranch: words,
  heBranch: words,
  /** Names by branch. */
  palaces: named(words),
  timePalaces: named(words),
})
export type QiazhiPalaceResult = Of<typeof palaceResult>

function readPalaceResult(answer: unknown): QiazhiPalaceResult {
  text(asRecord(answer), 'minggong')
  return palaceResult(answer)
}

// ---- 小六壬 ----

export const xiaoliurenPalace = members({
  name: words,
  liushen: words,
  wuxing: words,
  liuqin: words,
  dizhi: words,
  /** "月", "日", "时" where they fall. */
  markers: many(words),
})
export type XiaoliurenPalace = Of<typeof xiaoliurenPalace>

const tables = {
  dcInfo: maybe(
    members({
      wuxing: words,
      color: words,
      fangwei: words,
      liushen: words,
      guiren: words,
      chongsha: words,
      hanyi: words,
    }),
  ),
  dcFenlei: maybe(
    members({
      yunshi: words,
      caifu: words,
      ganqing: words,
      shiye: words,
      shenti: words,
      shengui: words,
      xingren: words,
    }),
  ),
  dcLiufa: maybe(
    members({ xunren: words, shiwu: words, bingren: words, xingren: words, guanfei: words, dubo: words }),
  ),
  dcZhangjue: words,
  jsLiushen: maybe(members({ meaning: words })),
  jsLiushenLingong: words,
}

const xiaoliuren = members({
  /** The double hour, 1 to 12. */
  hourShiChen: figure,
  /** "辰时" */
  hourName: words,
  /** The hour's palace, which answers the question. */
  bodyPalaceName: words,
  bodyDuanyu: words,
  rijiashiDuanyu: words,
  liushenDuanyu: words,
  liuqinDuanyu: words,
  dayPalaceName: words,
  daochuanKeshi: maybe(members({ monthGong: words, dayGong: words, hourGong: words })),
  /** Tables that only some servers have. */
  enrichment: members(tables),
  /** From 大安 on, in the order of the count. */
  gongwei: many(xiaoliurenPalace),
})
export type XiaoliurenAnswer = Of<typeof xiaoliuren>

/** Null when the server declined to cast. */
function readXiaoliuren(answer: unknown): XiaoliurenAnswer | null {
  const raw = asRecord(answer)
  if (!flag(raw, 'ok', true)) return null
  text(raw, 'bodyPalaceName')
  list(raw, 'gongwei')
  return xiaoliuren(raw)
}

const palaceNames = members({ palaces: named(words) })

export const qiazhiReaders = {
  meta,
  minggong: readPalaceResult,
  sishi: readPalaceResult,
  xiaoliuren: readXiaoliuren,
  palaces: palaceNames,
}
export type QiazhiAnswers = { [Action in keyof typeof qiazhiReaders]: Of<(typeof qiazhiReaders)[Action]> }

// ---- 年月日时法 ----

const topics = members({
  TOPICS: many(
    members({
      key: words,
      /** "占寻物" */
      name: words,
      group: words,
      /** It can be asked for another person. */
      subjectSwitch: yes,
    }),
  ),
  TOPIC_GROUPS: many(members({ key: words, name: words })),
})
export const readNyrsTopics = topics
export type NyrsTopics = Of<typeof topics>
export type NyrsTopic = NyrsTopics['TOPICS'][number]

interface Signs {
  gan: string
  zhi: string
}

export interface NyrsRequest extends OfMinute {
  gender: PalmGender
  yearBranch: string
  lunarMonth: number
  lunarDay: number
  hour: number
  topic: string
  /** 配偶, 子女, 父母 or 兄弟; null for oneself. */
  subject: string | null
  sizhu: Record<'year' | 'month' | 'day' | 'hour', Signs>
}

const described = members({ desc: words })

const nyrsResult = members({
  /** What the question is judged by. Without it nothing is shown. */
  yongshen: maybe(members({ palace: words, branch: words, wuxing: words, subjectNote: words })),
  tier: members({ key: colorKey, level: words }),
  topic: members({ name: words, useDesc: words }),
  conclusion: members({
    tierText: words,
    rules: many(words),
    summary: words,
    topicJudge: maybe(
      members({
        judgments: many(members({ label: words, text: words, tone: oneOf('ji', 'xiong', 'zhong') })),
        extraSections: many(members({ title: words, lines: many(words) })),
      }),
    ),
  }),
  analysis: members({
    wangShuai: described,
    mgUse: described,
    kunJiu: words,
    jibingNote: words,
    kong: members({ kong: yes, desc: words }),
    muku: members({ rumu: yes, desc: words }),
    faDong: members({ dong: yes, desc: words }),
    sizhuZuoyong: members({
      pairWise: many(members({ items: many(members({ text: words })) })),
      sanXing: many(words),
      siJue: many(words),
      sanHe: many(words),
    }),
    yingqi: many(words),
  }),
})
export const readNyrsResult = nyrsResult
export type NyrsResult = Of<typeof nyrsResult>

// ---- 三盘占 ----

export interface KangshiRequest extends MinuteDate {
  gender: PalmGender
  reportNumber?: number
}

const general = maybe(
  members({
    name: words,
    ganzhi: words,
    wuxing: words,
    jiXiong: words,
    zhushi: words,
    jiXiang: words,
    xiongXiang: words,
    bing: words,
  }),
)

const kangshi = members({
  mode: words,
  gender: words,
  sizhu: members({ year: words, month: words, day: words, hour: words }),
  yuejiang: members({ name: words, qiName: words }),
  /** 伏吟, 返吟 or nothing. */
  panXing: words,
  direction: words,
  /** Empty where no rule is known. */
  zhushi: members({ gongName: words, method: words }),
  bianshi: members({ gongName: words }),
  dingpanInfo: maybe(members({ guirenZhi: words, type: words })),
  /** The heavenly branch above each earth branch, and the general above that. */
  tianpan: named(words),
  dingpan: named(words),
  xunKong: many(words),
  liuqin: named(words),
  tuiduan: maybe(
    members({
      zongduan: many(words),
      shixiang: many(members({ key: words, label: words, items: many(words) })),
    }),
  ),
  keyFacts: many(words),
  tianjiang: maybe(members({ zhushiJiang: general, bianshiJiang: general })),
})
export type KangshiResult = Of<typeof kangshi>

export function readKangshiResult(answer: unknown): KangshiResult {
  const raw = asRecord(answer)
  if (!Object.keys(record(raw, 'tianpan')).length) throw new UnreadableField('tianpan')
  return kangshi(raw)
}
