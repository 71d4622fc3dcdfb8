// `npm start`: the application with the local platform, built as for production. `--dev`: the same with hot reloading.
// `--desktop`: the same in the desktop host instead of a browser.
import { spawn, spawnSync } from 'node:child_process'
import { connect } from 'node:net'
import { join } from 'node:path'
import { DIST, ensureBuilt, ensureInstalled, freePort, ROOT } from './prepare.mjs'

const WEB_PORT = 4600
const PLATFORM_PORT = 4700

const dev = process.argv.includes('--dev')
const desktop = process.argv.includes('--desktop')
const children = []

function launch(args, env = {}, program = process.execPath) {
  const child = spawn(program, args, { cwd: ROOT, stdio: 'inherit', env: { ...process.env, ...env } })
  children.push(child)
  child.on('exit', (code) => stop(code ?? 1))
}

/** Ends everything that still runs. Only the first exit code counts. */
function stop(code) {
  for (const child of children) child.kill()
  process.exitCode ??= code
}

/** The host keeps its files apart from those of an installed one. */
async function launchHost(port) {
  const host = join(ROOT, 'apps/desktop')
  if (spawnSync(process.execPath, [join(host, 'build.mjs')], { stdio: 'inherit' }).status !== 0) {
    throw new Error('The desktop host could not be built: see the messages above.')
  }
  // Importing the package downloads the runtime the first time.
  const { default: runtime } = await import('electron')
  await listening(port)
  if (process.exitCode !== undefined) return
  const server = `http://127.0.0.1:${port}`
  const files = join(ROOT, '.cache/desktop')
  launch([host], { KELVA_API_URL: server, KELVA_SITE_URL: server, KELVA_USER_DATA_DIR: files }, runtime)
}

async function listening(port) {
  const answers = () =>
    new Promise((resolve) => {
      const socket = connect(port, '127.0.0.1', () => resolve(true)).on('error', () => resolve(false))
      socket.on('connect', () => socket.destroy())
    })
  while (process.exitCode === undefined && !(await answers())) await new Promise((resolve) => setTimeout(resolve, 100))
}

process.on('SIGINT', () => stop(0))
process.on('SIGTERM', () => stop(0))

try {
  ensureInstalled()
  const web = await freePort(WEB_PORT)
  if (web !== WEB_PORT) console.log(`Port ${WEB_PORT} is taken, using ${web}.`)
  if (dev) {
    const platform = await freePort(PLATFORM_PORT)
    const address = `http://127.0.0.1:${web}`
    const server = ['--import', 'tsx', '--watch-path=sandbox/src', 'sandbox/src/main.ts']
    launch([...server, '--port', String(platform), '--address', address])
    const site = ['node_modules/vite/bin/vite.js', 'apps/web', '--logLevel', 'warn']
    const platformAddress = `http://127.0.0.1:${platform}`
    launch([...site, '--port', String(web), '--strictPort'], {
      KELVA_SANDBOX_URL: platformAddress,
      VITE_SITE_URL: platformAddress,
    })
  } else {
    ensureBuilt()
    launch(['--import', 'tsx', 'sandbox/src/main.ts', '--port', String(web), '--static', DIST])
    if (desktop) await launchHost(web)
  }
} catch (error) {
  console.error(error.message)
  stop(1)
}
