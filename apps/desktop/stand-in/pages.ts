/** `webContents`: a page of the browser with the bridge script in a world of its own. */
import { EventEmitter } from 'node:events'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type Electron from 'electron'
import type { Session } from './chromium'
import { ipcMain } from './ipcMain'
import { chromium, runtimeEvents } from './runtime'
import { strict } from './strict'
import { inside, session, type WebSession } from './webSessions'

const BRIDGE_WORLD = 'bridge'
const START_PAGE = 'about:blank'
const HANDOVER_MS = 10

const text = (name: string) => readFileSync(join(import.meta.dirname, 'page', `${name}.js`), 'utf8')
const CROSSING = text('crossing')
/**
 * The crossing text goes first because preparePage() calls it. The browser runs this in every
 * frame, and the comparison with top leaves embedded frames as they are.
 */
const PAGE_WORLD = `{ ${CROSSING} ${text('pageWorld')} if (window === top) preparePage() }`
const BRIDGE = `${CROSSING} ${text('bridgeWorld')}`

/** The settings that keep a page isolated. With weaker ones, no journey would prove anything. */
const SAFE: Partial<Record<keyof Electron.WebPreferences, boolean>> = {
  contextIsolation: true,
  sandbox: true,
  nodeIntegration: false,
  webSecurity: true,
  allowRunningInsecureContent: false,
}

/**
 * One shape for four kinds of message, each of which fills only its own fields: channel and args
 * for send and invoke, permission and details for permission, video and audio for capture. A send
 * has no id, as nobody waits for an answer.
 */
interface FromPage {
  kind: 'send' | 'invoke' | 'permission' | 'capture'
  id?: number
  channel: string
  args: unknown[]
  permission: string
  details: object
  video: boolean
  audio: boolean
}

type WindowOpenHandler = Parameters<Electron.WebContents['setWindowOpenHandler']>[0]

/**
 * The pages that are not closed, across all sessions. setZoomFactor() goes through them to find
 * those that share a session.
 */
const all = new Set<Page>()

export class Page extends EventEmitter {
  readonly session: WebSession
  readonly mainFrame: Electron.WebFrameMain
  readonly navigationHistory: Electron.NavigationHistory
  private readonly preferences: Electron.WebPreferences
  /**
   * The constructor cannot wait for the browser, so it stores this promise, and whatever sends a
   * command to the page awaits it first.
   */
  private readonly opened: Promise<Session>
  private targetId = ''
  private url = ''
  private destroyed = false
  private focused = false
  private size = { width: 800, height: 600 }
  /**
   * The browser's ids of the entries and the place of the present one, without the empty first
   * page. moved() renews both after a navigation.
   */
  private history = { index: 0, ids: [] as number[] }
  private openHandler?: WindowOpenHandler
  /** Whether the host itself opens another page, in which case it is not asked for permission. */
  private led = false
  /**
   * The bridge script's context in the top frame's present document. It is undefined between two
   * documents, and toBridge() drops messages then.
   */
  private bridgeContext?: number

  constructor(preferences: Electron.WebPreferences = {}) {
    super()
    // A setting that is absent counts as its strict value. Only one that is given and differs,
    // such as sandbox: false, throws.
    for (const [name, value] of Object.entries(SAFE)) {
      const given = preferences[name as keyof typeof preferences] ?? value
      if (given !== value) throw new Error(`The page would not be isolated: ${name} is ${given}`)
    }
    // The set, the getters and the listeners of 'page' get this object rather than the bare
    // instance, so that they hold the same one as the host.
    const self = strict('webContents', this)
    this.preferences = preferences
    this.session = preferences.partition ? session.fromPartition(preferences.partition) : session.defaultSession
    this.mainFrame = strict('mainFrame', {
      get url() {
        return self.url
      },
    }) as Electron.WebFrameMain
    const go = (steps: number) => {
      // A step beyond either end finds no id and does nothing.
      const entryId = self.history.ids[self.history.index + steps]
      if (entryId === undefined) return
      self.led = true
      self.tell('Page.navigateToHistoryEntry', { entryId })
    }
    this.navigationHistory = strict('navigationHistory', {
      canGoBack: () => self.history.index > 0,
      canGoForward: () => self.history.index < self.history.ids.length - 1,
      goBack: () => go(-1),
      goForward: () => go(1),
    }) as Electron.NavigationHistory
    all.add(self)
    this.opened = self.open()
    // Logs the failure and keeps it from being an unhandled rejection. The stored promise stays
    // rejected for everyone who awaits it.
    this.opened.catch((error) => console.error('The page could not be opened:', error))
    runtimeEvents.emit('page', self)
    // biome-ignore lint/correctness/noConstructorReturn: the host gets the strict one, which is also who the sender is
    return self
  }

  getURL = () => this.url
  /** Whether the page's window is the one in front. */
  setFocused(focused: boolean) {
    this.focused = focused
    this.toBridge({ focused })
  }
  isDestroyed = () => this.destroyed
  toggleDevTools() {}

  setWindowOpenHandler(handler: WindowOpenHandler) {
    this.openHandler = handler
  }

  /** Messages to a page that is not there yet are lost, as they are in the runtime. */
  send(channel: string, ...args: unknown[]) {
    this.toBridge({ channel, args: structuredClone(args) })
  }

  async loadURL(url: string): Promise<void> {
    const page = await this.opened
    // Both the mark and the listener must be in place before the command: the browser asks about
    // the request while the command is still running, and the load could end before anyone
    // listens.
    this.led = true
    const loaded = new Promise((resolve) => this.once('did-finish-load', resolve))
    const { errorText } = await page.send('Page.navigate', { url: this.session.outside(url) })
    if (errorText) throw new Error(`${errorText} loading '${url}'`)
    await loaded
  }

  /**
   * Zoom belongs to an origin within a session, so pages of the same origin share it, and it
   * outlasts a single page.
   */
  getZoomFactor = () => this.session.zoom.get(this.origin()) ?? 1
  setZoomFactor(factor: number) {
    this.session.zoom.set(this.origin(), factor)
    for (const page of all) if (page.session === this.session) page.resize()
  }

  /**
   * Zoom makes the layout smaller and the pixels denser: 800 by 600 at a factor of 2 becomes 400
   * by 300 with a scale of 2, which fills the same area.
   */
  resize(size = this.size) {
    this.size = size
    const zoom = this.getZoomFactor()
    this.tell('Emulation.setDeviceMetricsOverride', {
      width: Math.round(size.width / zoom),
      height: Math.round(size.height / zoom),
      deviceScaleFactor: zoom,
      mobile: false,
    })
  }

  /** A key as the person presses it: the host sees it before the page does. */
  async press(input: Partial<Electron.Input> & { key: string }) {
    const { key, control = false, shift = false, alt = false, meta = false } = input
    let prevented = false
    const preventDefault = () => {
      prevented = true
    }
    // Listeners run before emit() returns, so the host's decision is known on the next line.
    // Fields of the input come last and replace the defaults.
    this.emit('before-input-event', { preventDefault }, { type: 'keyDown', control, shift, alt, meta, ...input })
    if (prevented) return false
    // The browser's bit mask: Alt 1, Control 2, Meta 4, Shift 8. Control with Shift gives 10.
    const modifiers = Number(alt) + 2 * Number(control) + 4 * Number(meta) + 8 * Number(shift)
    const page = await this.opened
    await page.send('Input.dispatchKeyEvent', { type: 'keyDown', key, modifiers })
    await page.send('Input.dispatchKeyEvent', { type: 'keyUp', key, modifiers })
    return true
  }

  async crash() {
    // Does not wait for a reply. The crash shows itself through 'Inspector.targetCrashed', which
    // follow() passes on as 'render-process-gone'.
    this.tell('Page.crash', undefined)
  }

  /** Whether the page lets itself be closed: it may hold what nobody has saved, and only the host can overrule it. */
  async mayClose(): Promise<boolean> {
    const page = await this.opened
    // dispatchEvent() returns false when a listener cancelled the event. Only then is the host
    // asked, and its preventDefault() cancels the page's objection, so it means that the page may
    // close.
    const { result } = await page.send('Runtime.evaluate', {
      expression: `dispatchEvent(new Event('beforeunload', { cancelable: true }))`,
    })
    if (result.value !== false) return true
    let overruled = false
    this.emit('will-prevent-unload', {
      preventDefault: () => {
        overruled = true
      },
    })
    return overruled
  }

  async close() {
    if (this.destroyed) return
    // Set before the first wait, so that a second call returns at once and moved() stops trying
    // again.
    this.destroyed = true
    all.delete(this)
    // The target's id is empty until open() has received it from the browser.
    await this.opened
    await chromium().browser.send('Target.closeTarget', { targetId: this.targetId })
    this.emit('destroyed')
  }

  private origin = () => /^[\w-]+:\/\/[^/]*/.exec(this.url)?.[0] ?? ''

  private async open(): Promise<Session> {
    const { browser } = chromium()
    const browserContextId = await this.session.contextId()
    const { targetId } = await browser.send('Target.createTarget', { url: START_PAGE, browserContextId })
    this.targetId = targetId
    const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: true })
    const page = chromium().session(sessionId)
    // Listeners come before the commands that switch the events on, or the first events would be
    // missed. As `opened` resolves only after all these commands, loadURL() cannot navigate before
    // the scripts and the interception are in place.
    this.follow(page)
    await Promise.all([
      page.send('Page.enable'),
      page.send('Runtime.enable'),
      page.send('Inspector.enable'),
      page.send('Page.setLifecycleEventsEnabled', { enabled: true }),
      page.send('Fetch.enable', { patterns: [{ urlPattern: '*', resourceType: 'Document' }] }),
      page.send('Runtime.addBinding', { name: 'toHost', executionContextName: BRIDGE_WORLD }),
      page.send('Page.addScriptToEvaluateOnNewDocument', { source: PAGE_WORLD }),
      page.send('Page.addScriptToEvaluateOnNewDocument', { source: this.bridgeScript(), worldName: BRIDGE_WORLD }),
    ])
    return page
  }

  private bridgeScript(): string {
    const { preload, additionalArguments = [] } = this.preferences
    // The bridge compares the outside address with location.origin, which has no slash at its end,
    // so that slash is removed here.
    const origin = 'app://kelva'
    const facts = {
      addresses: [this.session.outside(origin).replace(/\/$/, ''), origin],
      argv: [process.execPath, ...additionalArguments],
      platform: process.platform,
      versions: process.versions,
    }
    const script = preload ? readFileSync(preload, 'utf8') : ''
    // The order must match the arguments with which startBridge() calls the script.
    const parameters = 'require, process, location, module, exports'
    // The line break after the script keeps a line comment at its end from swallowing the closing
    // brackets. Without a preload the bridge still starts, since permissions and capture pass
    // through it.
    return `if (window === top) { ${BRIDGE}
      startBridge(${JSON.stringify(facts)}, function (${parameters}) { ${script}\n }) }`
  }

  private follow(page: Session) {
    // The browser gives a page's top frame the same id as its target.
    const isTop = (frameId: string | undefined) => frameId === this.targetId

    // A paused request waits until it is continued or failed, so each one needs exactly one of the
    // two answers.
    page.on('Fetch.requestPaused', ({ requestId, frameId, request, redirectedRequestId }) => {
      const goes = this.mayGo(inside(request.url), isTop(frameId), redirectedRequestId !== undefined)
      if (!goes) page.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
      else page.send('Fetch.continueRequest', { requestId })
    })
    page.on('Page.windowOpen', ({ url }) => {
      // Only a refusal is supported. A missing handler counts as consent and throws as well.
      const answer = this.openHandler?.({ url: inside(url) } as Electron.HandlerDetails)
      if (answer?.action !== 'deny') throw new Error(`The host lets the page open a window for ${url}`)
    })

    page.on('Page.frameNavigated', ({ frame }) => {
      if (!isTop(frame.id)) return
      // The address must be set before resize(), which looks up the zoom by origin. Clearing the
      // mark makes the next navigation count as the page's own again.
      this.url = inside(frame.url)
      this.led = false
      this.resize()
      this.moved(page, 'did-navigate')
    })
    page.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (!isTop(frameId)) return
      this.url = inside(url)
      this.led = false
      // A move within the document causes no request, so mayGo() never hears of it and its start
      // is announced here.
      this.emit('did-start-navigation', { url: this.url, isMainFrame: true, isSameDocument: true })
      this.moved(page, 'did-navigate-in-page')
    })
    page.on('Page.lifecycleEvent', ({ frameId, name }) => {
      // Leaves out frames and the empty start page, whose load would otherwise pass for that of
      // the address that loadURL() waits for.
      if (!isTop(frameId) || !this.url || this.url === START_PAGE) return
      if (name === 'firstPaint') this.emit('stand-in:painted')
      if (name === 'load') this.emit('did-finish-load')
    })

    page.on('Runtime.executionContextsCleared', () => {
      this.bridgeContext = undefined
    })
    page.on('Runtime.executionContextCreated', ({ context }) => {
      if (context.name !== BRIDGE_WORLD || !isTop(context.auxData?.frameId)) return
      this.bridgeContext = context.id
      // A new document's bridge knows nothing of the focus, so it is told again.
      this.setFocused(this.focused)
    })
    page.on('Runtime.bindingCalled', ({ payload, executionContextId }) => {
      // A message may come from a document that has been replaced since. Its context then differs
      // from the present one, and the host gets null as the sender's frame.
      this.receive(JSON.parse(payload), executionContextId === this.bridgeContext)
    })
    page.on('Inspector.targetCrashed', () => this.emit('render-process-gone', {}, { reason: 'crashed', exitCode: 1 }))
  }

  /** Asks the host whether a page may open; for frames within a page only at redirects. */
  private mayGo(url: string, isMainFrame: boolean, redirected: boolean): boolean {
    let prevented = false
    const event = {
      url,
      isMainFrame,
      isSameDocument: false,
      preventDefault: () => {
        prevented = true
      },
    }
    // A redirect is put to the host in any frame and whoever began it. Otherwise only the top
    // frame's own navigation is, not one that the host leads. The start is not announced again at
    // a redirect, as the first request already did so.
    if (redirected) this.emit('will-redirect', event)
    else if (isMainFrame && !this.led) this.emit('will-navigate', event)
    if (!prevented && !redirected) this.emit('did-start-navigation', event)
    return !prevented
  }

  private async moved(page: Session, event: string) {
    const history = await page.send('Page.getNavigationHistory').catch(() => null)
    if (!history) {
      // The browser is just handing the page over to another of its processes.
      if (!this.destroyed) setTimeout(() => this.moved(page, event), HANDOVER_MS)
      return
    }
    const { currentIndex, entries } = history
    // Every page of the browser begins with an empty one, which the host must not find in the history.
    const first = entries[0]?.url === START_PAGE ? 1 : 0
    // With the entries blank, A and B and a current index of 2, first is 1: the index becomes 1
    // and the ids are those of A and B. The event follows only now, so a listener that asks
    // canGoBack() gets the new state.
    this.history = { index: currentIndex - first, ids: entries.slice(first).map(({ id }) => id) }
    this.emit(event, {}, this.url)
  }

  private async receive(message: FromPage, isPresent: boolean) {
    const { kind, id, channel, args, permission, details } = message
    const contents = this as unknown as Electron.WebContents
    const event = { sender: this, senderFrame: isPresent ? this.mainFrame : null } as never
    if (kind === 'send') {
      ipcMain.emit(channel, event, ...args)
      return
    }
    try {
      // The three kinds that expect an answer share one way back: value or error returns under the
      // id of the question, by which the bridge finds its promise.
      const value = await (kind === 'invoke'
        ? ipcMain.answer(event, channel, args)
        : kind === 'capture'
          ? this.session.capture(contents, message)
          : this.session.mayUse(contents, permission, details))
      this.toBridge({ id, value })
    } catch (error) {
      this.toBridge({ id, error: (error as Error).message })
    }
  }

  private toBridge(message: object) {
    if (this.bridgeContext === undefined) return
    // JSON is also a valid JavaScript expression, so the message can stand in the code as it is.
    const expression = `fromHost(${JSON.stringify(message)})`
    this.tell('Runtime.evaluate', { expression, contextId: this.bridgeContext })
  }

  /** Sends a command to the page, unless it is gone by then. */
  private tell: Session['send'] = async (method, parameters) => {
    const page = await this.opened
    // A command that fails gives undefined instead of an error, so this suits only callers that do
    // not need the result.
    return page.send(method, parameters).catch(() => undefined) as never
  }
}
