/**
 * `npm run smoke`: what only a machine with a screen and the real runtime can show. Starts the packaged program, signs in,
 * ends it, and finds the person still signed in at the next start. Another program's path may follow.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { chromium, type Page } from '@playwright/test'
import { createSandbox } from '../sandbox/src/index'
import { expect, signIn } from './desktopHost'

const RELEASE = join(import.meta.dirname, '../apps/desktop/release')
const PROGRAMS: Partial<Record<NodeJS.Platform, string>> = {
  darwin: `mac${process.arch === 'arm64' ? '-arm64' : ''}/KELVA.app/Contents/MacOS/KELVA`,
  linux: 'linux-unpacked/kelva',
  win32: 'win-unpacked/KELVA.exe',
}
/**
 * A path given as the first argument wins. Without one, the platform must have an entry in the
 * table above, as join throws on undefined.
 */
const program = process.argv[2] ?? join(RELEASE, PROGRAMS[process.platform]!)

/**
 * Port 0 lets the system choose a free one, so the address is known only from platform.url.
 */
const platform = await createSandbox({ port: 0 })
/**
 * Both starts get this same folder through the environment, and that is what lets the second start
 * find what the first one stored.
 */
const files = mkdtempSync(join(tmpdir(), 'kelva-smoke-'))
const environment = { KELVA_API_URL: platform.url, KELVA_USER_DATA_DIR: files, KELVA_SKIP_LAUNCHER: '1' }

async function start(): Promise<{ host: ChildProcess; page: Page }> {
  const host = spawn(program, ['--remote-debugging-port=0'], {
    env: { ...process.env, ...environment },
    stdio: ['ignore', 'ignore', 'pipe'],
  })
  // The debugging port is 0 as well, so the real address has to be read from what the program
  // prints. Lines before it are passed over.
  for await (const line of createInterface(host.stderr!)) {
    const address = /DevTools listening on (\S+)/.exec(line)?.[1]
    if (!address) continue
    host.stderr!.resume()
    const browser = await chromium.connectOverCDP(address)
    const found = () => browser.contexts().flatMap((context) => context.pages())
    await expect.poll(() => found().some((page) => page.url().includes('kelva'))).toBe(true)
    return { host, page: found().find((page) => page.url().includes('kelva'))! }
  }
  // Reached when the error output closes without an address having been printed.
  throw new Error(`${program} ended before it had a window`)
}

async function end({ host, page }: Awaited<ReturnType<typeof start>>) {
  // Listening begins before the program is told to end, since an exit in between would be missed
  // and the wait would last forever.
  const ended = once(host, 'exit')
  if (process.platform === 'darwin') host.kill()
  else {
    await page.evaluate(async () => {
      const { applySettings, settings, window: frame } = window.kelvaDesktop!
      // With closeToTray left on, closing would only hide the window and the exit would not come.
      // The other preferences are sent along as they are.
      applySettings({ ...(await settings.get()).prefs, closeToTray: false })
      frame.close()
    })
  }
  await ended
}

const first = await start()
await signIn(first.page)
await end(first)
const second = await start()
// Nobody signs in this time: arriving at /home is the proof that the session outlived the first
// run.
await second.page.waitForURL('**/home')
await end(second)
await platform.close()
rmSync(files, { recursive: true, force: true })
console.log('Signed in, ended, started again and still signed in.')
// The connections to the browsers are not closed above, so the script ends here without waiting
// for them.
process.exit()
