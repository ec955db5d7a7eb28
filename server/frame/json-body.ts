import { isRecord } from '../../contracts/read.ts'
import { badField, Refusal } from './call.ts'
import { inPieces } from './turns.ts'

/** Some releases of Node take 10 ms for a megabyte. */
const pieceBytes = 1024 * 1024

export async function textOf(bytes: Uint8Array, pause?: () => Promise<void>): Promise<string> {
  const decoder = new TextDecoder()
  // Ten times as fast as in pieces.
  if (bytes.length <= pieceBytes) return decoder.decode(bytes)
  let text = ''
  for (let at = 0; at < bytes.length; at += pieceBytes) {
    if (at) await pause?.()
    text += decoder.decode(bytes.subarray(at, at + pieceBytes), { stream: true })
  }
  return text + decoder.decode()
}

/** Twice as many as the largest upload of records has. Empty lists take twenty times as much memory as they are long. */
const usualMembers = 3_000_000

/** With `pause` a long one is read while others are served in between. */
export async function bodyOf(
  json: string,
  pause?: () => Promise<void>,
  mostMembers = usualMembers,
): Promise<Record<string, unknown>> {
  if (!json) return {}
  try {
    let body: unknown = null
    if (!isTooTangled(json, mostMembers)) {
      if (pause)
        await inPieces(
          reading(json, (read) => (body = read)),
          pause,
          () => {},
        )
      else body = JSON.parse(json)
    }
    if (isRecord(body)) return body
  } catch (error) {
    // Also from `pause`, when a login has ended meanwhile.
    if (error instanceof Refusal) throw error
  }
  throw new Refusal('请求内容不是有效的 JSON 对象')
}

/** Characters that are read at a stretch, in some milliseconds. */
const stretch = 200_000

function* reading(json: string, tell: (value: unknown) => void): Generator<void> {
  tell(yield* valueOf(json))
}

/** Like JSON.parse, but of a long list or record some members at a time, with a yield behind them. */
function* valueOf(text: string): Generator<void, unknown> {
  const json = text.trim()
  const isList = json.startsWith('[') && json.endsWith(']')
  const isRecord = json.startsWith('{') && json.endsWith('}')
  if (json.length < 4 * stretch || !(isList || isRecord)) return JSON.parse(json)

  const whole: unknown[] | object = isList ? [] : {}
  const add = (members: object) => {
    if (!Array.isArray(whole)) Object.assign(whole, members)
    else for (const member of members as unknown[]) whole.push(member)
  }
  /** Where the members begin that aren't read yet, and the last of them. */
  let from = 1
  let memberFrom = 1
  let levels = 0
  for (let at = 0; at < json.length; at += 1) {
    const sign = json.charCodeAt(at)
    if (sign === signs.quote) at = endOfText(json, at)
    else if (sign === signs.list || sign === signs.record) levels += 1
    else if (sign === signs.listEnd || sign === signs.recordEnd) levels -= 1
    const isEnd = levels === 0
    if (isEnd && at < json.length - 1) break
    if (!isEnd && !(levels === 1 && sign === signs.comma)) continue

    if (at - memberFrom > stretch) {
      if (from < memberFrom) add(membersIn(json.slice(from, memberFrom - 1), isList))
      add(yield* longMember(json.slice(memberFrom, at), isList))
    } else if (at - from > stretch || isEnd) {
      add(membersIn(json.slice(from, at), isList))
    } else {
      memberFrom = at + 1
      continue
    }
    if (isEnd) return whole
    from = memberFrom = at + 1
    yield
  }
  throw new SyntaxError()
}

function membersIn(json: string, isList: boolean): object {
  // Behind a comma that nothing follows.
  if (!json.trim()) throw new SyntaxError()
  return JSON.parse(isList ? `[${json}]` : `{${json}}`)
}

function* longMember(json: string, isList: boolean): Generator<void, object> {
  if (isList) return [yield* valueOf(json)]
  const colon = json.indexOf(':', endOfText(json, json.indexOf('"')))
  return { [JSON.parse(json.slice(0, colon))]: yield* valueOf(json.slice(colon + 1)) }
}

/**
 * No chart has ten levels. A million of them would take longer to read than others can wait, and some thousand end
 * whatever goes through them level by level.
 */
const mostLevels = 100

function isTooTangled(json: string, mostMembers: number): boolean {
  let levels = 0
  let members = 0
  for (let at = 0; at < json.length; at += 1) {
    const sign = json.charCodeAt(at)
    if (sign === signs.quote) at = endOfText(json, at)
    else if (sign === signs.comma) members += 1
    else if (sign === signs.listEnd || sign === signs.recordEnd) levels -= 1
    else if (sign === signs.list || sign === signs.record) {
      levels += 1
      members += 1
    }
    if (levels > mostLevels || members > mostMembers) return true
  }
  return false
}

const signs = { quote: 34, comma: 44, list: 91, listEnd: 93, record: 123, recordEnd: 125 }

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
