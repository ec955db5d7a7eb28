import {
  readSukuyoChart,
  readSukuyoMansions,
  readSukuyoMatch,
  type SukuyoChart,
  type SukuyoMansions,
  type SukuyoMatchInput,
  type SukuyoMatchReport,
  type SukuyoPerson,
  type SukuyoRequests,
} from '@contracts/sukuyo'
import { computeChart, type ChartReader } from '@/services/charts/chart-compute'
import { currentDateParts, isoDate } from '@/utils/dates/dates'

/** What the 宿曜 pages ask. Each call rejects with an error whose message can be shown. */

interface Answers {
  chart: SukuyoChart
  mansions: SukuyoMansions
  match: SukuyoMatchReport
}

const readers: { [Action in keyof Answers]: ChartReader<Answers[Action]> } = {
  chart: readSukuyoChart,
  mansions: readSukuyoMansions,
  match: readSukuyoMatch,
}

const requestSukuyo = <Action extends keyof Answers>(
  action: Action,
  request: SukuyoRequests[Action],
): Promise<Answers[Action]> =>
  computeChart(
    'sukuyo',
    { action, ...request },
    { silent: true, read: readers[action], unreadable: '宿曜数据加载失败，请重试' },
  )

const today = () => isoDate(currentDateParts())

export const requestSukuyoChart = ({ date, name }: SukuyoPerson): Promise<SukuyoChart> =>
  requestSukuyo('chart', { date, name, today: today() })

export const requestSukuyoMansions = (): Promise<SukuyoMansions> => requestSukuyo('mansions', {})

export const requestSukuyoMatch = ({ a, b, scene, senior }: SukuyoMatchInput): Promise<SukuyoMatchReport> =>
  requestSukuyo('match', { a, b, scene, senior, today: today() })
