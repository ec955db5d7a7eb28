import type { CastTime } from '@contracts/calendar'
import type { LiurenOptions, LiurenViewRequest } from '@contracts/liuren'
import type { JsonRecord } from '@contracts/read'
import { figure, oneOf, words } from '@contracts/shape'
import { castTimeOf, castTimeQuery, readCastTime, type TrueSolarInfo } from '@/utils/dates/cast-time'

/** What is cast in 大六壬, as the casting page hands it over and a record keeps it. */
export interface LiurenCast extends CastTime, LiurenOptions {
  gender: LiurenViewRequest['gender']
  /** Of the person who asks; 0 when he hasn't said it. */
  birthYear: number
  panMode: LiurenViewRequest['panMode']
  matter: string
}

/** The hand-over from the casting page, see utils/charts/result-params. */
export interface LiurenResultParams extends LiurenCast {
  trueSolarInfo: TrueSolarInfo | null
  huoshiType: '' | 'baoshu' | 'suiji'
  baoshuNumber: number
  /** The record that the chart got, so that a reload finds it again. */
  historyRecordId?: unknown
}

export const liurenParamsKey = 'liuren_result_params'
export const liurenHistoryKey = 'liurenRecords'

/** The first choice of each setting stands last: a reader falls back on it. */
const readSettings = {
  gender: oneOf('female', 'male'),
  panMode: oneOf('yinpan', 'normal'),
  guishenType: oneOf('day', 'night', 'maoyou'),
  huanJiangType: oneOf('jiaojie', 'zhongqi'),
  guirenQiufa: oneOf('jianniuyang', 'jiawugeng'),
  shehaiType: oneOf('shenqian', 'mengzhongji'),
}

/** Before a cast is known. */
export const emptyCast = (): LiurenCast => ({
  ...castTimeOf([0, 0, 0, 0, 0]),
  ...readRest({}),
})

/** Null without a moment. The values are decoded; `m` is the short form in which addresses name the plate. */
export function readLiurenCast(from: JsonRecord): LiurenCast | null {
  const moment = readCastTime(from)
  if (!moment.year || !moment.month || !moment.day || words(from.hour) === '') return null
  return { ...moment, ...readRest(from) }
}

const readRest = (from: JsonRecord): Omit<LiurenCast, keyof CastTime> => ({
  gender: readSettings.gender(from.gender),
  birthYear: figure(from.birthYear),
  panMode: from.m === 'y' ? 'yinpan' : from.m === 'n' ? 'normal' : readSettings.panMode(from.panMode),
  guishenType: readSettings.guishenType(from.guishenType),
  huanJiangType: readSettings.huanJiangType(from.huanJiangType),
  guirenQiufa: readSettings.guirenQiufa(from.guirenQiufa),
  shehaiType: readSettings.shehaiType(from.shehaiType),
  matter: words(from.matter),
})

/** The query by which a record opens its chart again. Takes a page as well. */
export function liurenParams(cast: LiurenCast): string {
  const { gender, birthYear, panMode, matter } = cast
  const { guishenType, huanJiangType, guirenQiufa, shehaiType } = cast
  const values = {
    ...castTimeQuery(cast),
    gender,
    birthYear,
    panMode,
    guishenType,
    huanJiangType,
    guirenQiufa,
    shehaiType,
    m: panMode === 'yinpan' ? 'y' : 'n',
    ...(matter ? { matter: encodeURIComponent(matter) } : {}),
  }
  return Object.entries(values)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `${name}=${value}`)
    .join('&')
}
