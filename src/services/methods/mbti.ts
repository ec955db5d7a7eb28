import {
  readMbtiGroup,
  readMbtiPair,
  readMbtiQuestions,
  readMbtiReport,
  readMbtiScore,
  type MbtiGroup,
  type MbtiMember,
  type MbtiPair,
  type MbtiQuestions,
  type MbtiReport,
  type MbtiRequest,
  type MbtiScore,
} from '@contracts/mbti'
import { computeChart, type ChartOptions, type ChartReader } from '@/services/charts/chart-compute'

/** What the pages of the sixteen types ask. Each call rejects with an error whose message can be shown. */

const requestMbti = <Answer>(
  request: MbtiRequest,
  read: ChartReader<Answer>,
  options: ChartOptions = {},
): Promise<Answer> =>
  computeChart('mbti', request, {
    silent: true,
    unreadable: 'MBTI 数据加载失败，请重试',
    ...options,
    read,
  })

export const fetchMbtiQuestions = (): Promise<MbtiQuestions> =>
  requestMbti({ action: 'questions' }, readMbtiQuestions)

export const scoreMbtiAnswers = (answers: number[], version: string): Promise<MbtiScore> =>
  requestMbti({ action: 'score', answers, version }, readMbtiScore, { noCache: true })

/** `counts` are those of a test's record, as they were stored. */
export const fetchMbtiProfile = (mbtiType: string, counts?: unknown): Promise<MbtiReport> =>
  requestMbti({ action: 'profile', mbtiType, ...(counts ? { counts } : {}) }, readMbtiReport)

export const matchMbtiPair = (a: MbtiMember, b: MbtiMember): Promise<MbtiPair> =>
  requestMbti({ action: 'match', a, b }, readMbtiPair)

export const matchMbtiGroup = (members: MbtiMember[]): Promise<MbtiGroup> =>
  requestMbti({ action: 'group', members }, readMbtiGroup)
