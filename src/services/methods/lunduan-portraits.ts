import {
  readFourPillarSayings,
  readRizhuAnalysis,
  type FourPillarSayings,
  type RizhuAnalysis,
} from '@contracts/bazi/lunduan'
import { isRecord } from '@contracts/read'
import { http } from '@/host/http'
import { computeBaseUrl } from '@/services/api/api-base'
import { reportBug } from '@/utils/app/crash-reporter'
import { logWithSource } from '@/utils/logger'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'

/**
 * What the books say of single pillars. It is the same for everybody who has them at that age, so the device keeps what
 * it read last, for all accounts: a portrait shows at once and is then renewed.
 */

const storedKey = 'baziSubApiCache'
const maxEntries = 12
const maxSize = 512 * 1024
const timeoutMs = 12_000

interface Portrait<T> {
  read: (answer: unknown) => T
  path: string
  /** Without one the portrait is fetched by its address alone. */
  body?: object
}

interface Entry {
  key: string
  value: unknown
}

export const rizhuPortrait = (dayPillar: string, age: number): Portrait<RizhuAnalysis> => ({
  read: readRizhuAnalysis,
  path: `?dayPillar=${encodeURIComponent(dayPillar)}&age=${age}`,
})

export const pillarsPortrait = (
  stems: Record<'yearGan' | 'monthGan' | 'dayGan' | 'hourGan', string> & { age: number },
): Portrait<FourPillarSayings> => ({ read: readFourPillarSayings, path: '/four-pillars', body: stems })

/** Calls `show` with what is on the device, and with the server's answer. False when that didn't come in two tries. */
export async function loadPortrait<T>(
  { read, path, body }: Portrait<T>,
  show: (portrait: T) => void,
): Promise<boolean> {
  const url = `${computeBaseUrl()}/v2/bazi/rizhu-analysis${path}`
  const key = JSON.stringify([url, body ? 'POST' : 'GET', body ?? null])
  const kept = keptEntries().find((entry) => entry.key === key)
  if (kept) show(read(kept.value))
  const value = (await fetchData(url, body)) ?? (await fetchData(url, body))
  if (value === undefined) return false
  show(read(value))
  const others = keptEntries().filter((entry) => entry.key !== key)
  safeSet(storedKey, [{ key, value }, ...others].slice(0, maxEntries), { maxSize })
  return true
}

function keptEntries(): Entry[] {
  const stored = safeGet<unknown>(storedKey)
  return Array.isArray(stored)
    ? stored.filter((entry) => isRecord(entry) && typeof entry.key === 'string')
    : []
}

async function fetchData(url: string, body?: object): Promise<unknown> {
  try {
    const answer = await http.request({
      url,
      method: body ? 'POST' : 'GET',
      ...(body && { headers: { 'Content-Type': 'application/json' }, body }),
      timeoutMs,
    })
    if (
      answer.status === 200 &&
      isRecord(answer.body) &&
      answer.body.code === 0 &&
      isRecord(answer.body.data)
    )
      return answer.body.data
    logWithSource('warn', 'services/lunduan-portraits', '[lunduan-sub] 返回异常:', url, answer.status)
  } catch (error) {
    if (!reportBug(error))
      logWithSource('warn', 'services/lunduan-portraits', '[lunduan-sub] 请求失败:', url, error)
  }
}
