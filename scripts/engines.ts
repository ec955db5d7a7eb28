import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join, resolve } from 'node:path'
import { startServer } from '../server/start.ts'
import { openFirefox } from './engines/firefox.ts'
import type { Tab } from './engines/tab.ts'
import { tryApp } from './engines/tour.ts'
import { openOldWebKit, openWebKit } from './engines/webkit.ts'
import { findFreePort } from './free-port.ts'
import { signIn } from './signed-in.ts'

/**
 * `npm run engines`: tries the built app in the engine of iPhones and in Firefox, as far as this machine has them. Ends
 * with an error when something is wrong, or when there was none to try.
 */

interface Engine {
  name: string
  /** Each of them is needed, under one of its names. */
  programs: string[][]
  packages: string
  open(program: string, second?: string): Promise<Tab>
}

const engines: Engine[] = [
  {
    name: 'WebKit',
    programs: [['WebKitWebDriver'], ['Xvfb']],
    packages: 'webkit2gtk-driver, xvfb',
    open: openWebKit,
  },
  {
    name: 'WebKit of iOS 16.0',
    programs: [['WPEWebDriver'], ['cog']],
    packages: 'wpewebkit-driver, cog',
    open: openOldWebKit,
  },
  {
    name: 'Firefox',
    programs: [['firefox-esr', 'firefox']],
    packages: 'firefox-esr',
    open: (program) => openFirefox(program),
  },
]

const findProgram = (names: string[]): string | undefined =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)))
    .find((path) => existsSync(path))

const pictures = resolve('.cache/engines')
const dataDir = mkdtempSync(join(tmpdir(), 'quelvan-engines-'))
const signedIn = signIn(dataDir)
const port = await findFreePort()
const server = await startServer({
  port,
  host: '127.0.0.1',
  dataDir,
  standIns: false,
  dev: false,
  quiet: true,
})
rmSync(pictures, { recursive: true, force: true })
mkdirSync(pictures, { recursive: true })
const missing: Engine[] = []
let faults = 0
try {
  for (const engine of engines) {
    const [program, ...others] = engine.programs.map(findProgram)
    if (!program || others.includes(undefined)) {
      missing.push(engine)
      continue
    }
    const tab = await engine.open(program, others[0])
    try {
      const keep = (name: string, picture: Buffer) =>
        writeFileSync(join(pictures, `${engine.name}-${name}`), picture)
      for await (const fault of tryApp(tab, port, signedIn, keep)) {
        faults += 1
        console.log(`${engine.name}: ${fault}`)
      }
    } finally {
      await tab.close()
    }
  }
} finally {
  await server.close()
  rmSync(dataDir, { recursive: true, force: true })
}
const tried = engines.filter((engine) => !missing.includes(engine)).map(({ name }) => name)
if (tried.length) console.log(`${tried.join(' and ')}: ${faults || 'no'} faults. Pictures: ${pictures}`)
if (missing.length)
  console.log(
    `This machine lacks ${missing.map(({ name, packages }) => `${name} (Debian: ${packages})`).join(' and ')}.`,
  )
process.exit(faults || !tried.length ? 1 : 0)
