// What the other scripts need before they can run: packages, a browser, a fresh build. Node's own modules only,
// since nothing else may be installed yet.
import { execFileSync, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { delimiter, join, resolve } from 'node:path'

export const ROOT = join(import.meta.dirname, '..')
/** Relative to where the command was typed: npm changes to the package's folder, but passes the first one on. */
export const DIST = resolve(process.env.INIT_CWD ?? '', process.env.KELVA_OUT_DIR || join(ROOT, 'apps/web/dist'))

const LOCK_MARK = join(ROOT, 'node_modules/.installed-lock')
const BUILD_MARK = join(DIST, '.built-from')
/** Variables that a build writes into the application. */
const BUILD_SETTINGS = /^(VITE|KELVA_IOS|KELVA_ANDROID)_/
const BUILD_SOURCES = ['apps/web', 'design-system', 'packages', 'locales', 'scripts', 'package-lock.json']
// The headless shell renders the same pages with half the work.
const BROWSERS = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

function run(command, args, options = {}) {
  return spawnSync(command, args, { cwd: ROOT, stdio: 'inherit', ...options }).status === 0
}

const hash = (text) => createHash('sha256').update(text).digest('hex')

/** Installs the packages when the lock file has changed since the last time. */
export function ensureInstalled() {
  const lock = () => hash(readFileSync(join(ROOT, 'package-lock.json')))
  if (existsSync(LOCK_MARK) && readFileSync(LOCK_MARK, 'utf8') === lock()) return
  console.log('Installing packages …')
  const flags = ['--no-audit', '--no-fund', '--loglevel=error']
  // `npm ci` refuses a lock file that another npm version wrote differently; `npm install` mends it.
  if (!run('npm', ['ci', ...flags]) && !run('npm', ['install', ...flags])) {
    throw new Error('The packages could not be installed: see the messages of npm above.')
  }
  writeFileSync(LOCK_MARK, lock())
}

/** The browser for the journeys: KELVA_CHROMIUM, one on the path, or null. */
export function findChromium() {
  if (process.env.KELVA_CHROMIUM) return process.env.KELVA_CHROMIUM
  for (const folder of (process.env.PATH ?? '').split(delimiter)) {
    for (const name of BROWSERS) {
      const file = join(folder, name)
      if (existsSync(file)) return file
    }
  }
  return null
}

/** Makes sure that there is a browser; null means Playwright's own download. */
export async function ensureChromium() {
  const found = findChromium()
  if (found) return found
  const { chromium } = await import('@playwright/test')
  if (existsSync(chromium.executablePath())) return null
  console.log('Installing Chromium …')
  const options = { stdio: ['ignore', 'ignore', 'inherit'], env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }
  if (process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    run('apt-get', ['update', '-qq'], options)
    for (const name of ['chromium-headless-shell', 'chromium']) {
      if (run('apt-get', ['install', '-y', '-qq', name], options)) return findChromium()
    }
  }
  if (run('npx', ['playwright', 'install', 'chromium'])) return null
  throw new Error('No Chromium was found or could be installed: set KELVA_CHROMIUM to the path of one.')
}

/**
 * The commit that is built, and its time: not that of the build, so that the same commit makes the same files. Changes that
 * are not committed make new ones.
 */
export function buildStamp() {
  const git = (...args) =>
    execFileSync('git', args, { cwd: ROOT, encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim()
  try {
    const [commit, seconds] = git('log', '-1', '--format=%H %ct').split(' ')
    const isChanged = git('status', '--porcelain', '--untracked-files=no') !== ''
    return { commit: commit.slice(0, 7), at: isChanged ? Date.now() : seconds * 1000 }
  } catch {
    return { commit: 'dev', at: Date.now() }
  }
}

/**
 * Changes with every file or setting that the web build reads. For files, times and sizes are enough and take
 * milliseconds.
 */
function sourceMark() {
  const names = existsSync(join(ROOT, '.git'))
    ? execFileSync('git', ['ls-files', '-co', '--exclude-standard', ...BUILD_SOURCES], { cwd: ROOT, encoding: 'utf8' })
    : String(Date.now())
  const parts = names.split('\n').map((name) => {
    const file = join(ROOT, name)
    if (!name || !existsSync(file)) return name
    const { mtimeMs, size } = statSync(file)
    return `${name} ${mtimeMs} ${size}`
  })
  const settings = Object.entries(process.env).filter(([name]) => BUILD_SETTINGS.test(name))
  return hash(JSON.stringify([parts, settings.sort()]))
}

/**
 * Builds the web application when one of its sources has changed since the last build. One that others will install is
 * always built, since the build tells what its settings lack.
 */
export function ensureBuilt({ forOthers = false } = {}) {
  const mark = sourceMark()
  if (!forOthers && existsSync(BUILD_MARK) && readFileSync(BUILD_MARK, 'utf8') === mark) return
  console.log('Building the web application …')
  const env = { ...process.env, KELVA_OUT_DIR: DIST }
  const quietly = forOthers ? [] : ['--logLevel', 'warn']
  if (!run('npx', ['vite', 'build', 'apps/web', ...quietly], { env })) {
    throw new Error('The web application could not be built: see the messages above.')
  }
  mkdirSync(DIST, { recursive: true })
  writeFileSync(BUILD_MARK, mark)
}

/** The first free port from the given one on. */
export async function freePort(from) {
  for (let port = from; port < from + 100; port++) {
    const free = await new Promise((resolve) => {
      const server = createServer()
      server.once('error', () => resolve(false))
      server.listen(port, '127.0.0.1', () => server.close(() => resolve(true)))
    })
    if (free) return port
  }
  throw new Error(`No free port from ${from} on.`)
}
