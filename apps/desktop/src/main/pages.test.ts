import { EventEmitter } from 'node:events'
import type { WebContents } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import type { DesktopContext } from './context'
import { lockNavigation } from './pages'

const opened = vi.hoisted(() => [] as string[])
vi.mock('electron', () => ({ shell: { openExternal: async (address: string) => void opened.push(address) } }))

beforeEach(() => {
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
  const page = Object.assign(new EventEmitter(), { setWindowOpenHandler() {} })
  lockNavigation({ appOrigins: ['app://kelva'] } as unknown as DesktopContext, page as unknown as WebContents)
  const preventDefault = vi.fn()
  page.emit(event, { url, isMainFrame, preventDefault })
  expect([preventDefault.mock.calls.length === 0, opened]).toEqual([goes, outside])
})
