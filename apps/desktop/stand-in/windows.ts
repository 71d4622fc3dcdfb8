/** `BrowserWindow`: one page each, and among them one consistent state of what is shown, focused and where. */
import { EventEmitter } from 'node:events'
import type Electron from 'electron'
import { displays } from './devices'
import { Page } from './pages'
import { runtimeEvents } from './runtime'
import { strict } from './strict'

type Recorded = 'setOpacity' | 'setAlwaysOnTop' | 'setVisibleOnAllWorkspaces' | 'setOverlayIcon' | 'flashFrame'

const open = new Set<BrowserWindow>()
/**
 * At most one window has the focus. It changes only in `focus` and `blur`, which keep the pages
 * and the events in step with it.
 */
let focused: BrowserWindow | null = null

export class BrowserWindow extends EventEmitter {
  static getAllWindows = () => [...open]
  static getFocusedWindow = () => focused
  static fromWebContents = (page: unknown) => [...open].find((window) => window.webContents === page) ?? null

  readonly webContents: Page
  /** Values whose effect only a real system can show, as last set. */
  readonly recorded: Partial<Record<Recorded, unknown[]>> = {}
  private bounds: Electron.Rectangle
  private visible = false
  private minimized = false
  private maximized = false
  private fullScreen = false
  private destroyed = false
  private closing = false

  constructor(private readonly options: Electron.BrowserWindowConstructorOptions = {}) {
    super()
    const { width = 800, height = 600, webPreferences, show = true } = options
    const area = displays.primary().workArea
    // Centres the window in the work area unless the host gave a position: 800 wide in an area of
    // 1440 starting at 0 gives x = 320.
    const x = options.x ?? Math.round(area.x + (area.width - width) / 2)
    const y = options.y ?? Math.round(area.y + (area.height - height) / 2)
    this.bounds = { x, y, width, height }
    this.webContents = new Page(webPreferences)
    const self = strict('BrowserWindow', this)
    // The strict object has to be registered, not `this`: the host compares windows by identity,
    // and the two are different objects.
    open.add(self)
    self.webContents.resize(this.bounds)
    self.webContents.once('stand-in:painted', () => self.emit('ready-to-show'))
    // Runs within the constructor, so the host cannot yet hear the `show` and `focus` of a window
    // that starts visible.
    if (show) self.show()
    // biome-ignore lint/correctness/noConstructorReturn: the host gets the strict one, which is also the one among all
    return self
  }

  loadURL = (url: string) => this.webContents.loadURL(url)
  isDestroyed = () => this.destroyed
  isVisible = () => this.visible
  isMinimized = () => this.minimized
  isMaximized = () => this.maximized
  isFullScreen = () => this.fullScreen
  /**
   * A method, unlike its neighbours: an arrow function would hold the bare object, while `focused`
   * holds the strict one, so the two would never be equal.
   */
  isFocused() {
    return focused === this
  }
  getTitle = () => this.options.title ?? ''

  show() {
    this.showInactive()
    this.focus()
  }
  showInactive() {
    if (this.visible) return
    this.visible = true
    this.emit('show')
  }
  hide() {
    if (!this.visible) return
    this.blur()
    this.visible = false
    this.emit('hide')
  }
  focus() {
    // A hidden, minimized or unfocusable window leaves the focus where it is.
    if (!this.visible || this.minimized || this.options.focusable === false || focused === this) return
    // The previous window emits `blur` before this one emits `focus`, so two windows never claim
    // the focus at once.
    focused?.blur()
    focused = this
    this.webContents.setFocused(true)
    this.emit('focus')
  }
  blur() {
    if (focused !== this) return
    focused = null
    this.webContents.setFocused(false)
    this.emit('blur')
  }

  minimize() {
    if (this.minimized) return
    this.blur()
    this.minimized = true
    this.emit('minimize')
  }
  restore() {
    if (!this.minimized) return
    // Cleared before `focus()`, which ignores minimized windows.
    this.minimized = false
    this.emit('restore')
    this.focus()
  }
  /** Shows a hidden window too, as in the runtime. */
  maximize() {
    // Shows the window without giving it the focus.
    this.showInactive()
    if (this.maximized) return
    this.maximized = true
    this.emit('maximize')
    this.resized()
  }
  unmaximize() {
    if (!this.maximized) return
    this.maximized = false
    this.emit('unmaximize')
    this.resized()
  }
  /** The system takes its time for it. */
  setFullScreen(on: boolean) {
    setTimeout(() => {
      // Checked when the time is up, not at the call. The window may be gone by then, and of two
      // equal requests only the first has an effect.
      if (this.fullScreen === on || this.destroyed) return
      this.fullScreen = on
      this.emit(on ? 'enter-full-screen' : 'leave-full-screen')
      this.resized()
    }, 50)
  }

  /**
   * The stored bounds survive maximizing and full screen, which only change what `getBounds`
   * answers.
   */
  getNormalBounds = () => ({ ...this.bounds })
  getBounds() {
    // Full screen goes before maximized, so a maximized window that leaves full screen is
    // maximized again.
    if (this.fullScreen) return displays.matching(this.bounds).bounds
    return this.maximized ? displays.matching(this.bounds).workArea : { ...this.bounds }
  }
  setBounds(bounds: Partial<Electron.Rectangle>) {
    const before = this.bounds
    // Missing fields keep their values. `{ x: 10 }` can only emit `move`, and equal bounds emit
    // nothing.
    this.bounds = { ...before, ...bounds }
    const { x, y, width, height } = this.bounds
    if (x !== before.x || y !== before.y) this.emit('move')
    if (width !== before.width || height !== before.height) this.resized()
  }
  getPosition = () => [this.bounds.x, this.bounds.y]
  getSize = () => [this.bounds.width, this.bounds.height]
  setPosition(x: number, y: number) {
    this.setBounds({ x, y })
  }
  setSize(width: number, height: number) {
    this.setBounds({ width, height })
  }

  setOpacity = this.recorder('setOpacity')
  setAlwaysOnTop = this.recorder('setAlwaysOnTop')
  setVisibleOnAllWorkspaces = this.recorder('setVisibleOnAllWorkspaces')
  setOverlayIcon = this.recorder('setOverlayIcon')
  flashFrame = this.recorder('flashFrame')

  /** The host may keep the window, and so may its page. */
  close() {
    // While the page is being asked, a further `close()` does nothing, so it is not asked twice.
    if (this.destroyed || this.closing) return
    let kept = false
    this.emit('close', {
      preventDefault: () => {
        kept = true
      },
    })
    // Listeners run synchronously within `emit`, so the host's decision is final here. The page is
    // asked only if the host agrees.
    if (kept) return void runtimeEvents.emit('refused')
    this.closing = true
    this.webContents.mayClose().then((may) => {
      this.closing = false
      if (may) this.destroy()
      else runtimeEvents.emit('refused')
    })
  }

  destroy() {
    // Asks neither the host nor the page. The window leaves `open` and loses the focus at once,
    // but `closed` follows only when its page has closed.
    if (this.destroyed) return
    this.blur()
    this.visible = false
    this.destroyed = true
    open.delete(this)
    this.webContents.close().then(() => {
      // The window's own listeners run before `runtimeEvents` hears of it, so the host has
      // finished its cleanup by then.
      this.emit('closed')
      runtimeEvents.emit('closed')
    })
  }

  private resized() {
    // Uses the effective size, so the callers must change `maximized`, `fullScreen` or `bounds`
    // first.
    this.webContents.resize(this.getBounds())
    this.emit('resize')
  }

  private recorder(name: Recorded) {
    return (...args: unknown[]) => {
      this.recorded[name] = args
    }
  }
}
