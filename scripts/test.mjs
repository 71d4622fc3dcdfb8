// `npm test`: everything that must hold before a change lands. What does not depend on each other runs side by side: the
// journeys begin as soon as there is a build to walk through, and end when one of the checks fails. The run ends with a
// sentence that says what failed, and with the number of all tests that were run.
import { spawn } from 'node:child_process'
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { ensureChromium, ensureInstalled, ROOT } from './prepare.mjs'

const REPORTS = join(ROOT, '.cache/reports')
const UNIT_REPORT = join(REPORTS, 'unit.json')
const JOURNEY_REPORT = join(REPORTS, 'journeys.json')
const PLAYWRIGHT = join(ROOT, 'node_modules/@playwright/test/cli.js')

/**
 * Runs a command quietly and shows its output only when it fails, so that side by side runs stay readable. One that the
 * signal ends has not failed.
 */
function stage(name, command, args, { env, signal } = {}) {
  const started = Date.now()
  return new Promise((resolve) => {
    const child = spawn(command, args, {
      cwd: ROOT,
      env: { ...process.env, NO_COLOR: '1', ...env },
      stdio: ['ignore', 'pipe', 'pipe'],
    })
    let output = ''
    const collect = (data) => {
      output += data
    }
    child.stdout.on('data', collect)
    child.stderr.on('data', collect)
    // As by the keys that end a command, so that it closes its browsers.
    signal?.addEventListener('abort', () => child.kill('SIGINT'))
    child.on('close', (code) => {
      if (signal?.aborted) return resolve({ name, ok: true })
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

  // The desktop host carries the web application and builds it first, where nothing has since the last change.
  const build = stage('web and desktop builds', process.execPath, ['apps/desktop/build.mjs'])
  const failure = new AbortController()
  const checks = [
    build,
    build.then(({ ok }) => ok && stage('size budgets', process.execPath, ['scripts/budgets.mjs'])),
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
  ]
  const journeys = build.then(({ ok }) => ok && walk(chromium, failure.signal))
  const broken = (await Promise.all(checks)).filter((check) => check && !check.ok).map((check) => check.name)
  if (broken.length) {
    failure.abort()
    await journeys
    return `Stopped: ${broken.join(', ')} failed.`
  }
  const { ok } = await journeys
  return ok ? null : 'Stopped: a browser journey failed; its trace and screenshot are in test-results/.'
}

const walk = (chromium, signal) =>
  stage('browser journeys', process.execPath, [PLAYWRIGHT, 'test', '--reporter=line,json'], {
    env: { PLAYWRIGHT_JSON_OUTPUT_NAME: JOURNEY_REPORT, ...(chromium && { KELVA_CHROMIUM: chromium }) },
    signal,
  })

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
