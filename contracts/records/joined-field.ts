import { canonicalJson } from './canonical-json.ts'

/**
 * Two devices, or two tabs of one browser, changed the same field of a cast or a case. The later one counts, but never by
 * wiping out what somebody wrote.
 */
export function joinedField(name: string, stored: unknown, sent: unknown): unknown {
  if (name === 'aiChatHistory' && Array.isArray(stored) && Array.isArray(sent))
    return joinedChat(stored, sent)
  return isBlank(sent) ? stored : sent
}

const isBlank = (value: unknown): boolean =>
  value === undefined || value === null || (typeof value === 'string' && !value.trim())

/** Both went on with the same conversation: what the one asked follows what the other did. */
export function joinedChat(stored: unknown[], sent: unknown[]): unknown[] {
  const lines = stored.map(canonicalJson)
  const firstNew = sent.findIndex((line, index) => canonicalJson(line) !== lines[index])
  if (firstNew < 0) return stored
  const since = new Set(lines.slice(firstNew))
  return [...stored, ...sent.slice(firstNew).filter((line) => !since.has(canonicalJson(line)))]
}
