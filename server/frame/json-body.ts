import { isRecord } from '../../contracts/read.ts'
import { badField, Refusal } from './call.ts'

export function bodyOf(json: string): Record<string, unknown> {
  if (!json) return {}
  try {
    const body: unknown = isTooDeep(json) ? null : JSON.parse(json)
    if (isRecord(body)) return body
  } catch {
    // Falls through to the refusal.
  }
  throw new Refusal('请求内容不是有效的 JSON 对象')
}

/**
 * No chart has ten levels. A million of them would take longer to read than others can wait, and some thousand end
 * whatever goes through them level by level.
 */
const mostLevels = 100

function isTooDeep(json: string): boolean {
  let levels = 0
  for (let at = 0; at < json.length; at += 1) {
    const sign = json.charCodeAt(at)
    if (sign === signs.quote) at = endOfText(json, at)
    else if (sign === signs.list || sign === signs.record) levels += 1
    else if (sign === signs.listEnd || sign === signs.recordEnd) levels -= 1
    if (levels > mostLevels) return true
  }
  return false
}

const signs = { quote: 34, list: 91, listEnd: 93, record: 123, recordEnd: 125 }

function endOfText(json: string, start: number): number {
  for (let at = json.indexOf('"', start + 1); at > 0; at = json.indexOf('"', at + 1)) {
    let slashes = 0
    while (json[at - 1 - slashes] === '\\') slashes += 1
    if (slashes % 2 === 0) return at
  }
  return json.length
}

/** Methods go through texts sign by sign, some of them more than once. No question to a chart has 200 signs. */
const longestText = 2000
const longestName = 100

export function limitTexts(value: unknown, name = ''): void {
  if (typeof value === 'string') {
    if (value.length > longestText) throw badField('文字', `不能超过${longestText}个字`)
    if (value.length > longestName && /names?$/i.test(name))
      throw badField('姓名', `不能超过${longestName}个字`)
  } else if (Array.isArray(value)) {
    for (const item of value) limitTexts(item, name)
  } else if (isRecord(value)) {
    for (const [key, member] of Object.entries(value)) {
      limitTexts(key)
      limitTexts(member, key)
    }
  }
}
