import { UnreadableField } from '@contracts/read'
import { beforeEach, expect, test, vi } from 'vitest'
import { ComputeError, computeApi } from '@/services/api/compute-api'
import { unlessBug, type CrashRecord } from '@/utils/app/crash-reporter'
import { safeGet, safeRemove } from '@/utils/storage/safe-storage'

import { computeChart } from './chart-compute'
import { failureText, pageFailureText } from './failure-text'

const bug = '程序出错了，请重新打开应用再试'
const reports = () => safeGet<CrashRecord[]>('crash_report_queue', []).map(({ message }) => message)

beforeEach(() => {
  safeRemove('crash_report_queue')
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

const seen = Object.assign(new ComputeError('网络连接失败'), { handled: true })

test.each([
  ['a refusal', new ComputeError('日期超出范围', { business: true }), '日期超出范围'],
  ['a sentence for the user', new Error('请先登录'), '请先登录'],
  ['what he has seen', seen, ''],
  ['words of a platform', new Error('plugin is not implemented'), '没有打开'],
  ['an unreadable answer', new UnreadableField('pillars'), '没有打开'],
  [
    'a page that the network lost',
    new TypeError('Failed to fetch dynamically imported module: /a.js'),
    '没有打开',
  ],
  ['nothing', undefined, '没有打开'],
])('%s is told without a report', (_name, error, words) => {
  expect(failureText(error, '没有打开')).toBe(words)
  expect(reports()).toEqual([])
})

test('a page with words of its own says them when the connection is lost, and passes on a refusal', () => {
  const told = (business: boolean) =>
    pageFailureText(new ComputeError('服务器的话', { business }), '牌组没有打开，请检查网络')
  expect([told(false), told(true)]).toEqual(['牌组没有打开，请检查网络', '服务器的话'])
})

test('a bug in reading an answer is called one and reported once, and nobody is asked to try again', async () => {
  vi.spyOn(computeApi, 'requestOnce').mockResolvedValue({ pillars: null })
  const read = (answer: unknown) => (answer as { pillars: string[] }).pillars.length
  const error: unknown = await computeChart('tuting', {} as never, { read }).catch(
    (reason: unknown) => reason,
  )
  expect(failureText(error, '请检查网络')).toBe(bug)
  expect(failureText(error, '请检查网络')).toBe(bug)
  expect(reports()).toEqual([expect.stringContaining('length')])
  // The picture of the failure appears next.
  expect(unlessBug('请检查网络')).toBe(bug)
})
