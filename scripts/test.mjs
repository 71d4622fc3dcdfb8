// `npm test`: everything that must hold before a change lands. Checks that don't depend on each other run side by
// side; the first stage that fails ends the run with a sentence, and the last line counts all tests that were run.
import { spawn } from 'node:child_process'
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { ensureChromium, ensureInstalled, ROOT } from './prepare.mjs'

const REPORTS = join(ROOT, '.cache/reports')
const UNIT_REPORT = join(REPORTS, 'unit.json')
const JOURNEY_REPORT = join(REPORTS, 'journeys.json')

/** Runs a command quietly and shows its output only when it fails, so that side by side runs stay readable. */
function stage(name, command, args, { env, live } = {}) {
  const started = Date.now()
  return new Promise((resolve) => {
    const child = spawn(command, args, {
      cwd: ROOT,
      env: { ...process.env, NO_COLOR: '1', ...env },
      stdio: ['ignore', 'pipe', 'pipe'],
    })
    let output = ''
    const collect = (data) => {
      if (live) process.stdout.write(data)
      else output += data
    }
    child.stdout.on('data', collect)
    child.stderr.on('data', collect)
    child.on('close', (code) => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1)
      console.log(`${code === 0 ? '✓' : '✗'} ${name} (${seconds} s)`)
      if (code !== 0) process.stdout.write(output)
      resolve({ name, ok: code === 0 })
    })
  })
}

const readReport = (file) => {
  try {
    return JSON.parse(readFileSync(file, 'utf8'))
  } catch {
    return null // the stage did not get as far as writing it
  }
}

function count() {
  const unit = readReport(UNIT_REPORT)
  const journeys = readReport(JOURNEY_REPORT)?.stats
  return {
    passed: (unit?.numPassedTests ?? 0) + (journeys?.expected ?? 0) + (journeys?.flaky ?? 0),
    failed:
      (unit?.numFailedTests ?? 0) +
      (unit?.numFailedTestSuites && !unit.numFailedTests ? 1 : 0) +
      (journeys?.unexpected ?? 0),
  }
}

async function main() {
  ensureInstalled()
  const chromium = await ensureChromium()
  rmSync(REPORTS, { recursive: true, force: true })
  mkdirSync(REPORTS, { recursive: true })

  const checks = await Promise.all([
    stage('format and lint', 'npx', ['biome', 'check', '.']),
    stage('import directions', process.execPath, ['scripts/check-imports.mjs']),
    stage('borrowed styles', process.execPath, ['scripts/check-styles.mjs']),
    stage('types', 'npm', ['run', '--silent', 'types']),
    stage('unit tests', 'npx', [
      'vitest',
      'run',
      '--reporter=dot',
      '--reporter=json',
      `--outputFile.json=${UNIT_REPORT}`,
    ]),
    // The desktop host contains the web application, so this builds both; the web application only if it has changed.
    stage('web and desktop builds', process.execPath, ['apps/desktop/build.mjs']),
  ])
  const broken = checks.filter((check) => !check.ok).map((check) => check.name)
  if (broken.length) return `Stopped: ${broken.join(', ')} failed.`

  if (!(await stage('size budgets', process.execPath, ['scripts/budgets.mjs'])).ok) {
    return 'Stopped: the production build is larger than its budget.'
  }
  const journeys = await stage('browser journeys', 'npx', ['playwright', 'test', '--reporter=line,json'], {
    env: { PLAYWRIGHT_JSON_OUTPUT_NAME: JOURNEY_REPORT, ...(chromium && { KELVA_CHROMIUM: chromium }) },
  })
  return journeys.ok ? null : 'Stopped: a browser journey failed; its trace and screenshot are in test-results/.'
}

let problem
try {
  problem = await main()
} catch (error) {
  problem = error.message
}
if (problem) console.log(problem)
const { passed, failed } = count()
console.log(`${passed} passed, ${failed} failed`)
process.exit(problem ? 1 : 0)
