// Runs every measurement in apps/web/bench. They print ratios within one run, since times differ from machine to machine.
import { spawnSync } from 'node:child_process'
import { readdirSync } from 'node:fs'
import { join } from 'node:path'

const folder = join(import.meta.dirname, '../apps/web/bench')

for (const file of readdirSync(folder).filter((name) => name.endsWith('.ts'))) {
  const { status } = spawnSync(process.execPath, ['--import', 'tsx', join(folder, file)], { stdio: 'inherit' })
  if (status !== 0) process.exitCode = 1
}
