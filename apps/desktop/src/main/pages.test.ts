/*
 * Checks how a page is kept at its address and whose messages the host accepts. A bare event
 * emitter stands for the page and plain objects for windows and frames, so no Electron runs. What
 * would open in the system's browser is collected in one shared list that is emptied before each
 * test.
 */
import { EventEmitter } from 'node:events'
import type { BrowserWindow, WebContents } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import type { DesktopContext } from './context'
import { isFrom, lockNavigation } from './pages'

/**
 * `vi.mock` is moved above the imports, so the list its factory uses must be hoisted as well.
 */
const opened = vi.hoisted(() => [] as string[])
vi.mock('electron', () => ({ shell: { openExternal: async (address: string) => void opened.push(address) } }))

const ctx = { appOrigins: ['app://kelva'] } as unknown as DesktopContext

beforeEach(() => {
  // Emptied in place, because the mock holds on to this very array.
  opened.length = 0
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

test.each([
  [
    'a page that leaves the application',
    'will-navigate',
    'https://kelva.example/',
    true,
    false,
    ['https://kelva.example/'],
  ],
  ['a page that leaves for a file', 'will-navigate', 'file:///etc/passwd', true, false, []],
  ['a route of the application', 'will-navigate', 'app://kelva/home', true, true, []],
  ['a page that is led elsewhere by a server', 'will-redirect', 'https://kelva.example/', true, false, []],
  ['a frame that shows what lies elsewhere', 'will-redirect', 'https://kelva.example/', false, true, []],
])('%s', (_, event, url, isMainFrame, goes, outside) => {
  // `lockNavigation` also installs a window-open handler, which an emitter lacks, hence the empty
  // method.
  const page = Object.assign(new EventEmitter(), { setWindowOpenHandler() {} })
  lockNavigation(ctx, page as unknown as WebContents)
  const preventDefault = vi.fn()
  page.emit(event, { url, isMainFrame, preventDefault })
  // A page goes on when nobody called `preventDefault`. A blocked redirect opens nothing outside,
  // unlike a blocked navigation to a web address.
  expect([preventDefault.mock.calls.length === 0, opened]).toEqual([goes, outside])
})

const frameAt = (url: string) => ({ url })
/**
 * Frames are compared by identity, not by address: a second `frameAt` with the same address is
 * another frame, as in the row about a frame within the page.
 */
const pageAt = (url: string) => ({ mainFrame: frameAt(url) })
const launcher = pageAt('app://kelva/_desktop/splash.html')

test.each<[string, { url?: string; sender?: object; senderFrame?: object | null }, boolean]>([
  ['its own page', {}, true],
  ['a frame within its page', { senderFrame: frameAt('app://kelva/home') }, false],
  ['another window’s page', { sender: launcher, senderFrame: launcher.mainFrame }, false],
  ['a page that has gone elsewhere', { url: 'https://kelva.example/' }, false],
  ['an address that only begins like its own', { url: 'app://kelva.evil/' }, false],
  ['a page that is gone', { senderFrame: null }, false],
])('whether the host listens to %s', (_, { url = 'app://kelva/home', ...message }, isHeard) => {
  const own = pageAt(url)
  const window = { webContents: own, isDestroyed: () => false } as unknown as BrowserWindow
  // By default the message comes from the window's own top frame. Each row's `message` is spread
  // last and overrides the sender, the frame or both.
  expect(isFrom(ctx, window, { sender: own, senderFrame: own.mainFrame, ...message } as never)).toBe(isHeard)
})
