import type { Answer } from '@contracts/answer'
import type { ChartType } from '@contracts/chart-requests'
import {
  readQimenChart,
  readQimenChartWithFlying,
  type QimenChartAnswer,
  type QimenChartRequest,
} from '@contracts/qimen/chart'
import {
  readDoorSayings,
  type QimenDoorSayings,
  type QimenDoorSayingsRequest,
} from '@contracts/qimen/door-sayings'
import type { CastTime } from '@contracts/calendar'
import {
  readQimenDateHeader,
  readQimenGuishen,
  readQimenMinggong,
  readQimenSurface,
  readQimenYuejiang,
  type QimenGuishenMap,
  type QimenMinggongMap,
  type QimenPalaceSurface,
  type QimenSurfaceRequest,
  type QimenYuejiangDisplay,
  type QimenYuejiangRequest,
} from '@contracts/qimen/layers'
import type { QimenLuckRequest } from '@contracts/qimen/luck-cycles'
import { asRecord, isRecord } from '@contracts/read'
import { request } from '@/services/api/transfers'
import { usePaipanCache } from '@/services/charts/chart-cache'
import {
  computeChart,
  keepAnswer,
  type ChartOptions,
  type ChartReader,
} from '@/services/charts/chart-compute'
import {
  readSchoolPreparation,
  type QimenBoardSettings,
  type QimenPanType,
  type QimenSchoolPreparation,
  type QimenSchoolType,
} from '@contracts/qimen/schools'
import { deviceTimeZone } from '@/utils/dates/device-clock'
import type { QimenPlateSettings } from '@/utils/methods/qimen-cast'
import {
  layChart,
  layChartInfo,
  type QimenChartInfo,
  type QimenChartRecord,
  type QimenPalace,
} from '@/utils/methods/qimen-chart'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import { genderBit } from '@/utils/people/genders'

/** Charts of all Qimen schools, as the server computes them. */

/** `variant` names the page or card that asks; the schools differ in the tomb of 乙. */
function fetchQimenSurface(
  { info, palaces }: Pick<QimenChartAnswer, 'info' | 'palaces'>,
  variant: string,
  options: ChartOptions = {},
): Promise<QimenPalaceSurface[]> {
  return computeChart('qimen-surface', surfaceRequest({ info, palaces }, variant), {
    ...options,
    read: readQimenSurface,
  })
}

const surfaceRequest = (
  { info, palaces }: Pick<QimenChartAnswer, 'info' | 'palaces'>,
  variant: string,
): QimenSurfaceRequest => ({
  action: 'display',
  variant,
  tablesLoaded: !variant.endsWith('card'),
  info: { xun: info.xun },
  palaces: palaces.map(({ id, stemSky, stemEarth, door, god }) => ({ id, stemSky, stemEarth, door, god })),
})

interface QimenChartOptions extends ChartOptions {
  variant?: string
}

/** A board of any school: without a `panType` that of the yin plate. */
export interface QimenBoardRequest extends QimenChartRequest, Partial<QimenBoardSettings> {
  qiJu?: string
  panType?: QimenPanType
  /** 鸣法 and 茅山 have a ju and a plate of their own for each moment. */
  schoolType?: QimenSchoolType | ''
}

/** What to ask for a board that is cast like others of its page. Empty settings mean the yin plate. */
export function boardRequestOf(
  { panType, schoolType, jiGong, anGan, feiGongMode, qiJu }: QimenPlateSettings & { qiJu: string },
  { year, month, day, hour, minute, sunAhead }: CastTime,
  { customJu = '', panMode = '时盘' } = {},
): QimenBoardRequest & { qiJu: string } {
  const request = { year, month, day, hour, minute, customJu, panMode, qiJu, ...(sunAhead && { sunAhead }) }
  if (!panType) return request
  // A ju is chosen for one moment. Any other has its own.
  const isChosenBefore = qiJu === 'custom' && !customJu && !schoolType
  return {
    ...request,
    panType,
    schoolType,
    jiGong,
    anGan,
    feiGongMode,
    qiJu: isChosenBefore ? 'zhirun' : qiJu,
  }
}

interface BoardAnswer {
  answer: QimenChartAnswer
  /** How the school came to the ju. */
  school: QimenSchoolPreparation | null
}

/** A whole chart with its growth stages, and with its flying stars when the request says so. */
export async function fetchQimenChart(
  request: QimenBoardRequest,
  options: QimenChartOptions = {},
): Promise<QimenChartRecord> {
  const { answer, surface } = await fetchAnswers(request, options)
  return layChart(answer, surface)
}

async function fetchAnswer(
  { panType, schoolType, ...request }: QimenBoardRequest,
  options: QimenChartOptions,
): Promise<BoardAnswer> {
  const school = schoolType ? await prepareSchool(schoolType, request, options) : null
  const plate = school?.panType ?? panType
  const asked = school ? { ...request, qiJu: school.qiJu, customJu: school.customJu } : request
  const variant = variantOf({ ...request, panType }, options)
  const read = (value: unknown): QimenChartAnswer => {
    const chart = request.withFlying ? readQimenChartWithFlying(value) : readQimenChart(value)
    keepSurroundings(asRecord(value).around, chart, request, variant)
    return chart
  }
  const answer = await computeChart(
    plate ? `qimen-${plate as QimenPanType}` : 'qimen',
    { ...asked, withChangSheng: true, aroundFor: variant },
    { ...options, read },
  )
  return { answer, school }
}

/** They came with the chart: the layers around the board ask the server no more. An older server sends none. */
function keepSurroundings(
  around: unknown,
  chart: QimenChartAnswer,
  { year, month, day, hour, minute, sunAhead = 0 }: QimenBoardRequest,
  variant: string,
): void {
  if (!isRecord(around)) return
  const moment = { year, month, day, hour, minute, sunAhead }
  keepAnswer('qimen-surface', surfaceRequest(chart, variant), around.surface)
  keepAnswer('qimen-calendar', headerRequest(moment), around.header)
  keepAnswer('qimen-yuejiang', generalsRequest(layChartInfo(chart.info), moment), around.generals)
}

function prepareSchool(
  schoolType: QimenSchoolType,
  { year, month, day, hour, minute, sunAhead = 0 }: QimenBoardRequest,
  options: ChartOptions,
): Promise<QimenSchoolPreparation> {
  const dateParts = { year, month, day, hour, minute }
  const asked = { action: 'prepare', schoolType, dateParts, sunAhead, timeZone: deviceTimeZone() }
  return computeChart('qimen-schools', asked, { ...options, read: readSchoolPreparation(schoolType) })
}

const variantOf = ({ panType }: QimenBoardRequest, { variant }: QimenChartOptions) =>
  variant ?? (panType ? 'qimen-chuantong-result' : 'qimen-result')

async function fetchAnswers(request: QimenBoardRequest, options: QimenChartOptions) {
  const { answer, school } = await fetchAnswer(request, options)
  return { answer, school, surface: await fetchQimenSurface(answer, variantOf(request, options), options) }
}

/** A chart with all that can stand around its board. */
export interface QimenPlate extends QimenChartRecord {
  moment: CastTime
  /** "2024年3月05日 9时07分 (农历正月廿五)" */
  dateStr: string
  liurenGuishen: QimenGuishenMap
  shierMinggong: QimenMinggongMap
  yuejiangDisplay: QimenYuejiangDisplay
}

/** For a plate that stands beside a page's own chart. */
export async function fetchQimenPlate(
  request: QimenBoardRequest,
  options: QimenChartOptions = {},
): Promise<QimenPlate> {
  const { year, month, day, hour, minute, sunAhead = 0 } = request
  const moment = { year, month, day, hour, minute, sunAhead }
  const { answer } = await fetchAnswer(request, options)
  const info = layChartInfo(answer.info)
  const ask = <Answer>(type: ChartType, asked: object, read: ChartReader<Answer>) =>
    computeChart(type, { action: 'display', ...asked }, { ...options, read })
  const [surface, { dateStr }, liurenGuishen, shierMinggong, yuejiangDisplay] = await Promise.all([
    fetchQimenSurface(answer, variantOf(request, options), options),
    ask('qimen-calendar', headerRequest(moment), readQimenDateHeader),
    ask('qimen-guishen', { dayGan: info.dayGan, hour }, readQimenGuishen),
    ask('qimen-minggong', { date: [year, month, day, hour] }, readQimenMinggong),
    ask('qimen-yuejiang', generalsRequest(info, moment), readQimenYuejiang),
  ])
  return { ...layChart(answer, surface), moment, dateStr, liurenGuishen, shierMinggong, yuejiangDisplay }
}

/** For the date line of a chart. */
export const headerRequest = ({ sunAhead, ...date }: CastTime) => ({
  action: 'header',
  date,
  sunAhead,
  timeZone: deviceTimeZone(),
})

/** For 月将 and 建除 around a chart. */
export const generalsRequest = (
  { monthZhi, hourZhi }: Pick<QimenChartInfo, 'monthZhi' | 'hourZhi'>,
  { sunAhead, ...date }: CastTime,
): QimenYuejiangRequest => ({ action: 'display', monthZhi, hourZhi, date, sunAhead })

export const luckRequest = (
  { year, month, day, hour, minute, sunAhead }: CastTime,
  gender: string,
): QimenLuckRequest => ({
  action: 'chart',
  date: [year, month, day, hour, minute],
  sunAhead,
  gender: genderBit(gender),
})

const { getCache, setCache } = usePaipanCache()

/** The same, kept on the device for a week. A changed rule of the server takes another name. */
export async function fetchKeptQimenChart(
  request: QimenBoardRequest,
  options: QimenChartOptions = {},
): Promise<QimenChartRecord & Pick<BoardAnswer, 'school'>> {
  const { panType, schoolType } = request
  const keptAs = panType ? 'qimen_chuantong_v10' : 'qimen_v4'
  if (!options.noCache) {
    const kept = getCache(keptAs, request)
    try {
      if (isRecord(kept))
        return {
          ...layChart(readQimenChart(kept.answer), readQimenSurface({ rows: kept.surface })),
          school: schoolType ? readSchoolPreparation(schoolType)(kept.school) : null,
        }
    } catch {
      // Another version of the app wrote it.
    }
  }
  const answers = await fetchAnswers(request, options)
  // Storage takes longer than the server: the board is drawn first.
  const session = captureSession()
  setTimeout(() => isSessionCurrent(session) && setCache(keptAs, request, answers))
  return { ...layChart(answers.answer, answers.surface), school: answers.school }
}

const sayingsTimeoutMs = 8000

/** 八门克应 of a board. None when they can't be had: nobody waits for them. */
export async function fetchDoorSayings(
  palaces: readonly QimenPalace[],
  chiefPalace: number,
  asked: Answer | null,
): Promise<QimenDoorSayings> {
  const data: QimenDoorSayingsRequest = {
    palaces: palaces.map(({ id, stemSky, stemEarth, door, diDoor, god }) => ({
      id,
      stemSky,
      stemEarth,
      door,
      diDoor,
      god,
    })),
    ...(chiefPalace && { yongshenPalaceId: chiefPalace }),
    ...(asked && { answer: asked }),
  }
  const answer = await request({ url: '/api/paipan/qimen-keying-duanyu', data, timeout: sayingsTimeoutMs })
  return readDoorSayings(answer.success ? answer.data : null)
}
