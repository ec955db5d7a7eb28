import { promisify } from 'node:util'
import { gzip } from 'node:zlib'

const pack = promisify(gzip)

/** Less than that fits into two packets of the network anyway. */
const leastLength = 2500

const headers = { 'Content-Type': 'application/json', Vary: 'Accept-Encoding' }

/** Many casts take a third of the time on a slow network. `accepted` is what the request says in Accept-Encoding. */
export async function jsonAnswer(
  json: string | Uint8Array<ArrayBuffer>,
  accepted = '',
  status = 200,
): Promise<Response> {
  if (json.length < leastLength || !/\bgzip\b/.test(accepted)) return new Response(json, { status, headers })
  // The higher levels take three times as long for a tenth less.
  const packed = await pack(json, { level: 5 })
  return new Response(packed, { status, headers: { ...headers, 'Content-Encoding': 'gzip' } })
}
