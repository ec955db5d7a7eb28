// Packs built files for the server, which then only hands them out: `node scripts/pack.mjs <folder>`.
import { readdirSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { availableParallelism } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'

const folder = process.argv[2]
process.env.UV_THREADPOOL_SIZE = availableParallelism()

const { BROTLI_PARAM_QUALITY, BROTLI_PARAM_LGWIN } = constants
// The highest quality takes more than twice as long, for one byte in fifty.
const brotli = { params: { [BROTLI_PARAM_QUALITY]: 10, [BROTLI_PARAM_LGWIN]: 18 } }

const packers = {
  br: (content) => promisify(brotliCompress)(content, brotli),
  gz: (content) => promisify(gzip)(content, { level: 9 }),
}

async function pack(path) {
  const content = await readFile(path)
  for (const [ending, packed] of Object.entries(packers))
    await writeFile(`${path}.${ending}`, await packed(content))
}

const names = readdirSync(folder, { recursive: true })
await Promise.all(
  names.filter((name) => /\.(js|css|html|svg)$/.test(name)).map((name) => pack(join(folder, name))),
)
