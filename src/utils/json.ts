import { isRecord, type JsonRecord } from '@contracts/read'

export { canonicalJson } from '@contracts/records/canonical-json'

/** A copy that shares nothing with the original. What JSON can't hold is left out. */
export const copyJson = <T>(value: T): T => JSON.parse(JSON.stringify(value))

/** A record out of an address, which anybody can write or cut. Null for anything else. */
export function readRecord(text: string): JsonRecord | null {
  try {
    const value: unknown = JSON.parse(text)
    return isRecord(value) ? value : null
  } catch {
    return null
  }
}
