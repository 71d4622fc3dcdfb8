// Runs every measurement in apps/web/bench, or with `--browser` those in its browser folder, which drive the built
// application. They print ratios within one run, since times differ from machine to machine.
import { spawnSync } from 'node:child_process'
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { ensureBuilt, ensureChromium, ensureInstalled } from './prepare.mjs'

const inBrowser = process.argv.includes('--browser')
const folder = join(import.meta.dirname, '../apps/web/bench', inBrowser ? 'browser' : '')

if (inBrowser) {
  ensureInstalled()
  await ensureChromium()
  ensureBuilt()
}

for (const file of readdirSync(folder).filter((name) => name.endsWith('.ts'))) {
  const { status } = spawnSync(process.execPath, ['--import', 'tsx', join(folder, file)], { stdio: 'inherit' })
  if (status !== 0) process.exitCode = 1
}
