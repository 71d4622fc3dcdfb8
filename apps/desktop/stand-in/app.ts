/** `app`: the start, one instance for each folder, and the runtime's order of events at the end. */
import { spawn } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import type Electron from 'electron'
import manifest from '../package.json' with { type: 'json' }
import { computer, systemFile } from './computer'
import { chromium, isReady, runtimeEvents } from './runtime'
import { strict } from './strict'
import { BrowserWindow } from './windows'

const APP_FOLDER = join(import.meta.dirname, '..')
const START = join(import.meta.dirname, 'run.ts')

/**
 * Signal 0 is not delivered; it only tests whether the process can be reached. For an unknown pid
 * `kill` throws, which counts as not alive.
 */
const isAlive = (pid: number) => {
  try {
    return process.kill(pid, 0)
  } catch {
    return false
  }
}

/**
 * These settings live in files, so they outlast the process; one that was never written reads as
 * an empty object.
 */
const remembered = (name: string) => {
  const file = systemFile(`${name}.json`)
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {}
}
const remember = (name: string, value: unknown) => writeFileSync(systemFile(`${name}.json`), JSON.stringify(value))

/**
 * An orderly end passes through several steps: `quit` asks the `before-quit` listeners and closes
 * the windows, the last `closed` event leads to `leave`, which asks the `will-quit` listeners, and
 * `end` cleans up. A listener or a window that refuses stops this and resets `quitting`, so that a
 * later attempt asks again.
 */
class App extends EventEmitter {
  readonly isPackaged = computer.packaged ?? false
  readonly recorded: Record<string, unknown> = {}
  readonly dock = strict('dock', {
    setBadge: (text: string) => {
      this.recorded.dockBadge = text
    },
    bounce: (type = 'informational') => {
      this.recorded.bounce = type
    },
  })
  private name: string = manifest.name
  /**
   * `userData` is absent until it is set; `getPath` then derives it from `appData` and the current
   * name.
   */
  private readonly paths: Record<string, string> = {
    appData: join(computer.folder, 'programs'),
    temp: tmpdir(),
    exe: process.execPath,
  }
  /**
   * Must stand before `whenStarted`, whose callback runs at once and stores the real `resolve`
   * here; the other way round this empty function would overwrite it.
   */
  private ready = () => {}
  private readonly whenStarted = new Promise<void>((resolve) => {
    this.ready = resolve
  })
  /**
   * What `end` waits for before the process exits, such as the arguments on their way to the first
   * instance.
   */
  private readonly farewells: Promise<unknown>[] = []
  private lock?: { file: string; socket: string }
  private next?: Electron.RelaunchOptions
  /** Also before the runtime is ready, as a second instance does. */
  quitting = false
  private ending = false

  getName = () => this.name
  setName(name: string) {
    this.name = name
  }
  getVersion = () => computer.version ?? manifest.version
  getLocale = () => computer.locale ?? 'tr'
  getAppPath = () => APP_FOLDER
  getPath(name: string): string {
    if (name === 'userData') return this.paths.userData ?? join(this.paths.appData!, this.name)
    const path = this.paths[name]
    if (!path) throw new Error(`Failed to get '${name}' path`)
    return path
  }
  setPath(name: string, path: string) {
    this.paths[name] = path
  }

  whenReady = () => this.whenStarted
  isReady = isReady

  /** One process a folder; another one hands its arguments to the first. */
  requestSingleInstanceLock(): boolean {
    // The path follows from the name and `userData`, so both have to be set before the lock is
    // requested.
    const file = join(this.getPath('userData'), 'instance.lock')
    mkdirSync(dirname(file), { recursive: true })
    const first = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : null
    // A lock file whose process has died does not count; it is overwritten below.
    if (first && isAlive(first.pid)) {
      const told = new Promise((resolve) => {
        // An error settles the promise as well, so a first instance that does not answer cannot
        // hold up the exit.
        connect(first.socket).on('close', resolve).on('error', resolve).end(JSON.stringify(process.argv))
      })
      this.farewells.push(told)
      return false
    }
    const socket = join(tmpdir(), `kelva-instance-${process.pid}.sock`)
    // A socket file left by an earlier process with the same pid would make `listen` fail.
    rmSync(socket, { force: true })
    // The arguments may arrive in several parts, so they are parsed only once the other side has
    // finished.
    const server = createServer((other) => {
      let said = ''
      other
        .on('data', (part) => {
          said += part
        })
        .on('end', () => this.emit('second-instance', {}, JSON.parse(said), process.cwd(), null))
    })
    // Without `unref` the waiting server would keep the process alive.
    server.listen(socket).unref()
    writeFileSync(file, JSON.stringify({ pid: process.pid, socket }))
    this.lock = { file, socket }
    return true
  }

  disableHardwareAcceleration() {
    if (isReady()) throw new Error('app.disableHardwareAcceleration() can only be called before app is ready')
    this.recorded.hardwareAcceleration = false
  }
  setAppUserModelId(id: string) {
    this.recorded.appUserModelId = id
  }
  setBadgeCount(count = 0) {
    this.recorded.badge = count
    return true
  }
  setAsDefaultProtocolClient(scheme: string) {
    // `remember` replaces the whole file, so the schemes stored earlier are carried over.
    remember('protocols', { ...remembered('protocols'), [scheme]: true })
    return true
  }
  isDefaultProtocolClient = (scheme: string) => remembered('protocols')[scheme] === true
  setLoginItemSettings(settings: Electron.Settings) {
    remember('login', settings)
  }
  getLoginItemSettings = (_options?: Electron.LoginItemSettingsOptions) => ({
    openAtLogin: false,
    wasOpenedAtLogin: false,
    ...remembered('login'),
  })

  /**
   * Only notes the wish; the new process is started in `end`.
   */
  relaunch(options: Electron.RelaunchOptions = {}) {
    this.next = options
  }

  quit() {
    if (this.quitting) return
    this.quitting = this.asks('before-quit')
    if (!this.quitting) return
    const windows = BrowserWindow.getAllWindows()
    // With no window open no `closed` event will follow, so the end is started here, after the
    // caller's own code has run.
    if (windows.length === 0) setImmediate(() => this.leave())
    for (const window of windows) window.close()
  }

  /** Ends without asking anybody. */
  exit(code = 0) {
    this.end(code)
  }

  /** Called when the browser runs; from now on what the host has prepared applies. */
  start() {
    // Callbacks waiting on this promise run only after `start` has returned, when the events below
    // are connected; `ready` listeners run immediately.
    this.ready()
    this.emit('ready')
    runtimeEvents.on('page', (page) => this.emit('web-contents-created', {}, page))
    runtimeEvents.on('refused', () => {
      this.quitting = false
    })
    runtimeEvents.on('closed', () => {
      if (BrowserWindow.getAllWindows().length > 0) return
      // `emit` returns false when nobody listens, and then the last window's closing quits the
      // program.
      if (this.quitting) this.leave()
      else if (!this.emit('window-all-closed')) this.quit()
    })
  }

  /** Returns false if a listener has prevented it. */
  private asks(event: string): boolean {
    // Listeners run during `emit`, so only a `preventDefault` called before they return counts.
    let goesOn = true
    this.emit(event, {
      preventDefault: () => {
        goesOn = false
      },
    })
    return goesOn
  }

  private leave() {
    if (this.asks('will-quit')) this.end(0)
    else this.quitting = false
  }

  /**
   * The order matters: farewells are delivered and the browser is closed before the process exits,
   * and the lock is removed before a successor starts, which would otherwise find this process
   * alive and give way to it.
   */
  private async end(code: number) {
    if (this.ending) return
    this.ending = true
    this.emit('quit', {}, code)
    await Promise.all(this.farewells)
    // A second instance can end before the runtime is ready, with no browser to close.
    if (isReady()) await chromium().close()
    for (const file of Object.values(this.lock ?? {})) rmSync(file, { force: true })
    if (this.next) this.startAgain(this.next)
    process.exit(code)
  }

  private startAgain({ execPath, args = process.argv.slice(1) }: Electron.RelaunchOptions) {
    // Unpackaged, the first argument names the program's folder.
    const own = this.isPackaged ? args : args.slice(1)
    // Unpackaged, the arguments [".", "--x"] become "--x" after the start script; with an
    // `execPath` they are passed on unchanged.
    const [program, given] = execPath ? [execPath, args] : [process.execPath, ['--import', 'tsx', START, ...own]]
    // Detached, without shared streams and unreferenced, the new process outlives this one.
    spawn(program, given, { detached: true, stdio: 'ignore' }).unref()
  }
}

export const app = strict('app', new App())
