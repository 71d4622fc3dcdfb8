// Runs every measurement in apps/web/bench, or with `--browser` those in its browser folder, which drive the built
// application. They print ratios within one run, since times differ from machine to machine.
import { spawnSync } from 'node:child_process'
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { ensureBuilt, ensureChromium, ensureInstalled, ROOT } from './prepare.mjs'

const inBrowser = process.argv.includes('--browser')
const folder = join(ROOT, 'apps/web/bench', inBrowser ? 'browser' : '')
const files = readdirSync(folder).filter((name) => name.endsWith('.ts'))

ensureInstalled()
if (inBrowser) {
  await ensureChromium()
  ensureBuilt()
  for (const file of files) {
    const { status } = spawnSync(process.execPath, ['--import', 'tsx', join(folder, file)], { stdio: 'inherit' })
    if (status !== 0) process.exitCode = 1
  }
} else {
  // The unit tests' own page and loader: whatever those can load can be measured too.
  const { runnerImport } = await import('vite')
  const { builtinEnvironments } = await import('vitest/runtime')
  await builtinEnvironments['happy-dom'].setup(globalThis, {})
  for (const file of files) await runnerImport(join(folder, file), { configFile: false, root: ROOT })
}
