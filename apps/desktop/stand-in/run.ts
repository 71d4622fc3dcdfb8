/**
 * Starts the built host without its runtime: the real main process in plain Node.js, its windows as pages of a browser.
 * Only this folder knows that the runtime is simulated; the host cannot tell.
 */
import Module from 'node:module'
import type { AddressInfo } from 'node:net'
import { connect } from 'node:net'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import runtime from 'electron/package.json' with { type: 'json' }
import { app } from './app'
import { Chromium } from './chromium'
import { computer } from './computer'
import { uIOhook } from './devices'
import { electron } from './electron'
import { type Hands, hands } from './hands'
import { useChromium } from './runtime'
import { pageServer } from './webSessions'

const HOST = join(import.meta.dirname, '../dist/main.cjs')

const given = process.argv.slice(2)
// Drops Node's own two entries and rebuilds the list. A packaged app has its arguments right after
// the executable; otherwise the app's path stands between them, so the first real argument is at
// index 1 or 2.
process.argv = app.isPackaged ? [process.execPath, ...given] : [process.execPath, app.getAppPath(), ...given]
// `process.platform` is read-only, so a plain assignment would not do. This has to precede loading
// the host, whose modules may read the platform as they load.
if (computer.platform) Object.defineProperty(process, 'platform', { value: computer.platform })
Object.defineProperty(process, 'versions', { value: { ...process.versions, electron: runtime.version, chrome: '' } })

const loader = Module as unknown as { _load: (name: string, ...rest: unknown[]) => unknown }
const load = loader._load
const replaced = new Map<string, unknown>([
  ['electron', electron],
  ['uiohook-napi', { uIOhook }],
])
// `require` calls go through `_load`, so the host gets the two simulated modules by name, and any
// other name reaches Node's loader. It must be in place before the host is required.
loader._load = (name, ...rest) => replaced.get(name) ?? load.call(Module, name, ...rest)

Module.createRequire(import.meta.url)(HOST)

// The host's top level has run by now, before the runtime is ready. If it has already quit, no
// browser is started.
if (!app.quitting) await start()

async function start() {
  await new Promise<void>((resolve) => pageServer.listen(0, '127.0.0.1', resolve))
  const { port } = pageServer.address() as AddressInfo
  // From here on `isReady()` is true and `chromium()` stops throwing, so this comes before
  // `app.start()`.
  useChromium(await Chromium.start(join(app.getPath('userData'), 'Chromium'), port))
  if (computer.socket) listenToTest(computer.socket)
  app.start()
}

function listenToTest(address: string) {
  const test = connect(address)
  const say = (message: object) => test.write(`${JSON.stringify(message)}\n`)
  say({ version: app.getVersion(), pid: process.pid })
  createInterface(test).on('line', async (line) => {
    const { id, hand, args } = JSON.parse(line)
    try {
      // An unknown hand is undefined here, and calling it throws inside the `try`, so the test
      // gets an error under its `id`. Answers may overtake each other, which is why they carry
      // that `id`.
      const act = hands[hand as keyof Hands] as (...args: unknown[]) => unknown
      say({ id, value: await act(...args) })
    } catch (error) {
      say({ id, error: String(error) })
    }
  })
  // If the test is gone, nothing else would end this process.
  test.on('error', () => {}).on('close', () => app.exit())
}
