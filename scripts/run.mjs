// The one entry of every npm command. Uses only Node's own modules, since it runs before anything is installed.
import { execFileSync, spawn, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
  watch,
  writeFileSync,
} from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'

const root = join(dirname(fileURLToPath(import.meta.url)), '..')
const inRoot = (...path) => join(root, ...path)
const [command = 'start', ...args] = process.argv.slice(2)
process.chdir(root)

function run(file, fileArgs, { mayFail, ...options } = {}) {
  try {
    execFileSync(file, fileArgs, { cwd: root, stdio: 'inherit', ...options })
  } catch (error) {
    if (!mayFail) process.exit(error.status ?? 1)
  }
}

const tool = (name, ...toolArgs) => run(process.execPath, [binOf(name), ...toolArgs])

function binOf(name) {
  const folder = inRoot('node_modules', name)
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  return join(folder, typeof bin === 'string' ? bin : (bin[name] ?? Object.values(bin)[0]))
}

function end(reason) {
  console.error(reason)
  process.exit(1)
}

/** As the build tool needs it. */
function needNode() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  if ((major === 20 && minor >= 19) || (major === 22 && minor >= 12) || major > 22) return
  end(`This needs Node 20.19, 22.12 or newer; here is ${process.versions.node}.`)
}

/** Installs when the wanted packages, Node or the machine differ from what was installed last. */
function install() {
  const wanted = () =>
    createHash('sha256')
      .update(readFileSync(inRoot('package.json')))
      .update(existsSync(inRoot('package-lock.json')) ? readFileSync(inRoot('package-lock.json')) : '')
      .update(`${process.version} ${process.platform} ${process.arch}`)
      .digest('hex')
  const stamp = inRoot('node_modules/.fits')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted()) return
  console.log('Installing packages, about a minute the first time…')
  // Copies of this folder may share their packages by hard links. What one of them notes about its own must not count for
  // the others: neither this stamp nor npm's list of what is there.
  for (const note of [stamp, inRoot('node_modules/.package-lock.json')]) rmSync(note, { force: true })
  // Not "npm ci": it would delete node_modules and compile the database again each time.
  // The database is the only package with a script of its own that counts, and npm's words for its failure fill a screen.
  runNpm(['install', '--ignore-scripts', '--loglevel=error'])
  buildDatabase()
  // After the install, because that may have written the lock file.
  writeFileSync(stamp, wanted())
}

function runNpm(npmArgs, options) {
  const npm = process.env.npm_execpath
  if (npm) return run(process.execPath, [npm, ...npmArgs], options)
  const isWindows = process.platform === 'win32'
  return run(isWindows ? 'npm.cmd' : 'npm', npmArgs, { shell: isWindows, ...options })
}

/** Its binary is made for one version of Node: npm leaves the old one when another Node comes along. */
function buildDatabase() {
  const works = () => {
    const open = `new (require('better-sqlite3'))(':memory:')`
    return spawnSync(process.execPath, ['-e', open], { cwd: root, stdio: 'ignore' }).status === 0
  }
  if (works()) return
  console.log('Fetching the database for this version of Node…')
  runNpm(['rebuild', 'better-sqlite3'], { stdio: 'ignore', mayFail: true })
  if (works()) return
  end(
    'The database (better-sqlite3) could be neither fetched nor compiled: connect this machine to the internet, or install ' +
      'Python 3, make and a C++ compiler.',
  )
}

/** Builds the app when a source changed, came or went since the last build. */
function build({ always = false } = {}) {
  const sources = createHash('sha256')
  const add = (path) => {
    const found = statSync(path)
    if (found.isDirectory()) for (const name of readdirSync(path).sort()) add(join(path, name))
    else sources.update(`${path} ${found.size} ${found.mtimeMs}\n`)
  }
  for (const path of ['src', 'contracts', 'public', 'index.html', 'vite.config.ts', 'package.json']) add(path)
  const key = sources.digest('hex')
  const stamp = inRoot('dist/.sources')
  if (!always && existsSync(stamp) && readFileSync(stamp, 'utf8') === key) return
  console.log('Building the app…')
  mkdirSync(inRoot('.cache'), { recursive: true })
  const aside = mkdtempSync(inRoot('.cache/build-'))
  // Also when the build fails, which ends this process.
  process.once('exit', () => rmSync(aside, { recursive: true, force: true }))
  const began = new Date()
  tool('vite', 'build', '--logLevel', 'warn', '--outDir', aside)
  run(process.execPath, [inRoot('scripts/pack.mjs'), aside])
  writeFileSync(join(aside, '.sources'), key)
  // The stamp is as old as the oldest of its build's files.
  utimesSync(join(aside, '.sources'), began, began)
  exchange(aside, inRoot('dist'))
}

/**
 * Puts a new build in the place of the old one while a server hands it out. The old one's files stay until the next
 * build, for pages that are open.
 */
function exchange(aside, dist) {
  const filesOf = (folder) =>
    readdirSync(folder, { recursive: true }).filter((name) => !statSync(join(folder, name)).isDirectory())
  const stamp = join(dist, '.sources')
  const lastBegan = existsSync(stamp) ? statSync(stamp).mtimeMs : Infinity
  const outdated = existsSync(dist)
    ? filesOf(dist).filter((name) => statSync(join(dist, name)).mtimeMs < lastBegan)
    : []
  // The page names all other files, and the stamp says that everything is there.
  const last = ['index.html.br', 'index.html.gz', 'index.html', '.sources']
  const others = filesOf(aside).filter((name) => !last.includes(name))
  for (const name of [...others, ...last]) {
    mkdirSync(dirname(join(dist, name)), { recursive: true })
    renameSync(join(aside, name), join(dist, name))
  }
  const isNew = new Set(others)
  for (const name of outdated) if (!isNew.has(name) && !last.includes(name)) rmSync(join(dist, name))
}

async function loadTypeScript(path, name) {
  const { register } = await import('tsx/esm/api')
  register()
  return (await import(pathToFileURL(inRoot(path))))[name]
}

/** Who stops npm by a signal stops only its shell, and the server would keep the port. */
function endWithNpm() {
  if (!process.env.npm_lifecycle_event) return
  const parent = process.ppid
  const watching = setInterval(() => {
    if (process.ppid === parent) return
    clearInterval(watching)
    process.kill(process.pid, 'SIGTERM')
  }, 500).unref()
}

/** Starts the server anew whenever one of its files changes; the pages reload themselves. */
function dev() {
  endWithNpm()
  let child
  let timer
  const start = () => {
    child = spawn(process.execPath, ['--import', 'tsx', 'server/start.ts', '--dev'], { stdio: 'inherit' })
    child.on(
      'exit',
      (code) => code && console.log('The server ended. It starts again after the next change.'),
    )
  }
  const restart = () => {
    clearTimeout(timer)
    timer = setTimeout(() => {
      if (child.exitCode !== null) return start()
      child.once('exit', start)
      child.kill('SIGTERM')
    }, 150)
  }
  start()
  for (const folder of ['server', 'contracts']) watch(folder, { recursive: true }, restart)
  for (const signal of ['SIGINT', 'SIGTERM']) {
    process.on(signal, () => {
      child.once('exit', () => process.exit(0))
      child.kill('SIGTERM')
      if (child.exitCode !== null) process.exit(0)
    })
  }
}

function findChromium() {
  const named = process.env.CHROMIUM
  if (named) return named
  for (const folder of (process.env.PATH ?? '').split(process.platform === 'win32' ? ';' : ':'))
    for (const name of ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'])
      if (existsSync(join(folder, name))) return join(folder, name)
  return undefined
}

const noChromium = 'The browser tests need Chromium: install it, or set CHROMIUM to its path.'

/** Asked before anything is installed: whoever has to do something about it should hear it at once. */
function hasChromium() {
  let path = findChromium()
  if (!path && process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    console.log('Installing Chromium for the browser tests…')
    const quiet = {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    }
    const packages = ['chromium', 'fonts-noto-cjk', 'fonts-noto-color-emoji']
    run('apt-get', ['update'], { ...quiet, mayFail: true })
    run('apt-get', ['install', '-y', '--no-install-recommends', ...packages], { ...quiet, mayFail: true })
    path = findChromium()
  }
  if (path) process.env.CHROMIUM = path
  return path !== undefined
}

const needsChromium = ['test', 'shots', 'bench', 'art'].includes(command)

const commands = {
  async start() {
    build()
    endWithNpm()
    await (
      await loadTypeScript('server/start.ts', 'start')
    )()
  },
  dev,
  test() {
    if (withBrowser) {
      build()
      return tool('vitest', 'run', ...args)
    }
    tool('vitest', 'run', '--project', 'modules', ...args)
    end(`Not all tests ran. ${noChromium}`)
  },
  build: () => build({ always: true }),
  typecheck: () => {
    mkdirSync(inRoot('.cache'), { recursive: true })
    tool('vue-tsc', '--noEmit', ...args)
  },
  lint: () => tool('eslint', '--cache', '--cache-location', '.cache/eslint', ...(args.length ? args : ['.'])),
  format: () => tool('oxfmt', ...args),
  'format:check': () => tool('oxfmt', '--check', ...args),
  async shots() {
    await (
      await loadTypeScript('scripts/shots.ts', 'shots')
    )(args)
  },
  async bench() {
    build()
    await (
      await loadTypeScript('scripts/bench.ts', 'bench')
    )(args)
  },
  async attacks() {
    build()
    await (
      await loadTypeScript('scripts/attacks.ts', 'attacks')
    )(args)
  },
  engines() {
    build()
    // Firefox is driven through a WebSocket, which Node 20 has only when asked for it.
    run(process.execPath, [
      '--experimental-websocket',
      '--import',
      'tsx',
      inRoot('scripts/engines.ts'),
      ...args,
    ])
  },
  async art() {
    await (
      await loadTypeScript('scripts/draw-art.ts', 'drawArt')
    )(args)
  },
  blocks: async () => (await loadTypeScript('scripts/blocks.ts', 'blocks'))(args),
  sms: async () => (await loadTypeScript('scripts/sms.ts', 'sms'))(args),
  agent: async () => (await loadTypeScript('scripts/roles.ts', 'agent'))(args),
  admin: async () => (await loadTypeScript('scripts/roles.ts', 'admin'))(args),
  wechat: async () => (await loadTypeScript('scripts/roles.ts', 'wechat'))(args),
  'delete-accounts': async () => (await loadTypeScript('scripts/delete-accounts.ts', 'deleteAccounts'))(args),
  samples: async () => (await loadTypeScript('scripts/samples.ts', 'samples'))(args),
  backup: async () => (await loadTypeScript('scripts/backup.ts', 'backup'))(args),
}

if (!commands[command]) {
  console.error(`Unknown command "${command}". There are: ${Object.keys(commands).join(', ')}`)
  process.exit(2)
}
needNode()
const withBrowser = needsChromium && hasChromium()
if (needsChromium && !withBrowser) {
  if (command !== 'test') end(noChromium.replace('The browser tests need', 'This needs'))
  console.log(`${noChromium} The others run now.`)
}
install()
try {
  await commands[command]()
} catch (error) {
  if (error.name !== 'StorageTrouble') throw error
  end(error.message)
}
