// Packs built files for the server, which then only hands them out: `node scripts/pack.mjs <folder>`.
import { readFileSync, readdirSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { availableParallelism } from 'node:os'
import { basename, join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'

const folder = process.argv[2]
process.env.UV_THREADPOOL_SIZE = availableParallelism()

const { BROTLI_PARAM_QUALITY, BROTLI_PARAM_LGWIN } = constants
const startPage = readFileSync(join(folder, 'index.html'), 'utf8')

// The highest quality takes more than twice as long, for one byte in fifty: only what the first screen needs has it.
const qualityOf = (path) => (startPage.includes(basename(path)) ? 11 : 10)

const packers = {
  br: (content, path) =>
    promisify(brotliCompress)(content, {
      params: { [BROTLI_PARAM_QUALITY]: qualityOf(path), [BROTLI_PARAM_LGWIN]: 18 },
    }),
  gz: (content) => promisify(gzip)(content, { level: 9 }),
}

async function pack(path) {
  const content = await readFile(path)
  for (const [ending, packed] of Object.entries(packers))
    await writeFile(`${path}.${ending}`, await packed(content, path))
}

const names = readdirSync(folder, { recursive: true })
await Promise.all(
  names.filter((name) => /\.(js|css|html|svg)$/.test(name)).map((name) => pack(join(folder, name))),
)
