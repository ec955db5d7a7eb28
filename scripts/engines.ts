import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join, resolve } from 'node:path'
import { startServer } from '../server/start.ts'
import { findOldChromium, openChromium } from './engines/chromium.ts'
import { openFirefox } from './engines/firefox.ts'
import type { Tab } from './engines/tab.ts'
import { tryApp } from './engines/tour.ts'
import { openOldWebKit, openWebKit } from './engines/webkit.ts'
import { findFreePort } from './free-port.ts'
import { signIn } from './signed-in.ts'

/**
 * `npm run engines`: tries the built app in the engine of iPhones, in Firefox and in a Chromium of 2020, as far as this
 * machine has them; `-- chromium` in this one only. Ends with an error when something is wrong, or when there was none to
 * try.
 */

interface Engine {
  name: string
  /** The paths of all that it needs, as far as this machine has them. */
  find(): (string | undefined)[]
  /** Where to get it. */
  packages: string
  open(program: string, second?: string): Promise<Tab>
}

const findProgram = (...names: string[]): string | undefined =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)))
    .find((path) => existsSync(path))

const wanted = (process.argv[2] ?? '').toLowerCase()

const allEngines: Engine[] = [
  {
    name: 'WebKit',
    find: () => [findProgram('WebKitWebDriver'), findProgram('Xvfb')],
    packages: 'Debian: webkit2gtk-driver, xvfb',
    open: openWebKit,
  },
  {
    name: 'WebKit of iOS 16.0',
    find: () => [findProgram('WPEWebDriver'), findProgram('cog')],
    packages: 'Debian: wpewebkit-driver, cog',
    open: openOldWebKit,
  },
  {
    name: 'Firefox',
    find: () => [findProgram('firefox-esr', 'firefox')],
    packages: 'Debian: firefox-esr',
    open: (program) => openFirefox(program),
  },
  {
    name: 'Chromium 80',
    find: () => [findOldChromium()],
    packages: 'npm fetches it, on Linux',
    open: openChromium,
  },
]
const engines = allEngines.filter(({ name }) => name.toLowerCase().includes(wanted))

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
    const [program, ...others] = engine.find()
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
    `This machine lacks ${missing.map(({ name, packages }) => `${name} (${packages})`).join(' and ')}.`,
  )
process.exit(faults || !tried.length ? 1 : 0)
