// `npm start`: the application with the local platform, built as for production. `--dev`: the same with hot reloading.
import { spawn } from 'node:child_process'
import { DIST, ensureBuilt, ensureInstalled, freePort, ROOT } from './prepare.mjs'

const WEB_PORT = 4600
const PLATFORM_PORT = 4700

const dev = process.argv.includes('--dev')
const children = []

function launch(args, env = {}) {
  const child = spawn(process.execPath, args, { cwd: ROOT, stdio: 'inherit', env: { ...process.env, ...env } })
  children.push(child)
  child.on('exit', (code) => stop(code ?? 0))
}

function stop(code) {
  for (const child of children) child.kill()
  process.exitCode = code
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
    launch([...site, '--port', String(web), '--strictPort'], { KELVA_SANDBOX_URL: `http://127.0.0.1:${platform}` })
  } else {
    ensureBuilt()
    launch(['--import', 'tsx', 'sandbox/src/main.ts', '--port', String(web), '--static', DIST])
  }
} catch (error) {
  console.error(error.message)
  stop(1)
}
