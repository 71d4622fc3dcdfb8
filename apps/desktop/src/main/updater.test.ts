/*
 * Drives the updater with an event emitter in place of electron-updater, and with fake timers.
 * Each test emits the events that a real update would cause, then looks at the state, at
 * ctx.quitting and at how often the library was called. The cases cover one shared download, an
 * installer that fails or hangs, and a restart that installs on its way.
 */
import { EventEmitter } from 'node:events'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { DesktopContext } from './context'
import { restart } from './lifecycle'
import { createUpdater } from './updater'

/**
 * Hoisted because vi.mock factories run before the imports. The getter reads the current object on
 * each access, so every test can bring a fresh one.
 */
const facility = vi.hoisted(() => ({ current: null as unknown }))
vi.mock('electron-updater', () => ({
  get autoUpdater() {
    return facility.current
  },
}))

const app = vi.hoisted(() => ({ relaunch: vi.fn(), quit: vi.fn() }))
vi.mock('electron', () => ({ app }))

let auto: EventEmitter &
  Record<'checkForUpdates' | 'downloadUpdate' | 'quitAndInstall' | 'setFeedURL', ReturnType<typeof vi.fn>>
let ctx: DesktopContext

beforeEach(() => {
  vi.useFakeTimers()
  // On Linux the updater counts as supported only with this variable; without it every call here
  // would do nothing.
  vi.stubEnv('APPIMAGE', '/programs/KELVA.AppImage')
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // The check reports its find before it resolves, so check() already sees 'available'. The
  // download never settles and thus stays under way.
  auto = Object.assign(new EventEmitter(), {
    checkForUpdates: vi.fn(async () => void auto.emit('update-available', { version: '1.1.0' })),
    downloadUpdate: vi.fn(() => new Promise<void>(() => {})),
    quitAndInstall: vi.fn(),
    setFeedURL: vi.fn(),
  })
  facility.current = auto
  ctx = {
    store: false,
    packaged: true,
    platform: 'linux',
    config: { updateFeedUrl: 'https://kelva.example/feed' },
    prefs: { updateChannel: 'stable', autoInstallUpdates: true },
    quitting: false,
    events: new EventEmitter(),
  } as unknown as DesktopContext
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
})

test('everybody who wants the update waits for one download, and no check disturbs it', async () => {
  const updater = createUpdater(ctx)
  updater.startPeriodic()
  await updater.check({ download: true })
  // Joins the promise that the check has started, hence the single call expected below.
  updater.download()
  auto.emit('download-progress', { percent: 1, transferred: 1, total: 100, bytesPerSecond: 1 })
  // Five hours include one tick of the four-hour timer, which returns early because the phase is
  // 'downloading'.
  await vi.advanceTimersByTimeAsync(5 * 60 * 60 * 1000)
  await updater.check({ download: true })
  expect(auto.downloadUpdate).toHaveBeenCalledTimes(1)
  expect(auto.checkForUpdates).toHaveBeenCalledTimes(1)
  expect(ctx.update).toMatchObject({ phase: 'downloading', version: '1.1.0' })
})

test.each([
  ['that fails', () => auto.emit('error', new Error('no rights'))],
  ['that never begins', () => vi.advanceTimersByTime(30_000)],
])('after an installer %s the host continues and can try again', (_, happens) => {
  const updater = createUpdater(ctx)
  const failed = vi.fn()
  // Nothing is downloaded yet, so this must not mark the host as quitting.
  updater.install()
  expect(ctx.quitting).toBe(false)

  auto.emit('update-downloaded', { version: '1.1.0' })
  updater.install(failed)
  expect(ctx.quitting).toBe(true)
  happens()
  expect(ctx.quitting).toBe(false)
  expect(failed).toHaveBeenCalledTimes(1)
  expect(updater.state()).toEqual({ phase: 'downloaded', version: '1.1.0' })

  // Accepted again only because giving up has cleared the pending installation.
  updater.install(failed)
  expect(auto.quitAndInstall).toHaveBeenCalledTimes(2)
})

test('a restart installs the update that waits, and happens also when that fails', () => {
  const updater = createUpdater(ctx)
  auto.emit('update-downloaded', { version: '1.1.0' })
  restart(ctx, updater)
  expect(auto.quitAndInstall).toHaveBeenCalledTimes(1)
  expect(app.relaunch).not.toHaveBeenCalled()
  auto.emit('error', new Error('no rights'))
  expect(app.relaunch).toHaveBeenCalledTimes(1)
  // Giving up sets this to false before it calls back, so the restart has to set it again.
  expect(ctx.quitting).toBe(true)
})
