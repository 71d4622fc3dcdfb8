/*
 * Runs setupSession on fake sessions and puts one address to both permission handlers of the
 * default session, which must come to the same verdict. The platform is Linux, so the request is
 * answered at once, without the detour through the system's own question on macOS.
 */
import { expect, test, vi } from 'vitest'
import type { DesktopContext } from './context'
import { setupSession } from './session'

type Handlers = Record<'setPermissionRequestHandler' | 'setPermissionCheckHandler', (...args: unknown[]) => unknown>

const electron = vi.hoisted(() => {
  const makeSession = () => {
    const handlers: Record<string, unknown> = {}
    // Whatever setter is called on the session, its argument is stored under the setter's name.
    // Only protocol has to be an object with a handle method.
    const take = (_: object, name: string) =>
      name === 'protocol' ? { handle() {} } : (given: unknown) => (handlers[name] = given)
    return { handlers, session: new Proxy({}, { get: take }) }
  }
  return { main: makeSession(), small: makeSession() }
})
vi.mock('electron', () => ({
  session: { defaultSession: electron.main.session, fromPartition: () => electron.small.session },
}))

test.each([
  ['the application', 'app://kelva/home', true],
  ['a frame from elsewhere', 'https://evil.example/', false],
  ['a frame whose address only begins like the application’s', 'app://kelva.evil/', false],
])('whether %s may use microphone and camera', (_, url, granted) => {
  const config = { apiUrl: 'https://api.example', gatewayUrl: 'wss://api.example' }
  const main = { webContents: {} }
  setupSession({ appOrigins: ['app://kelva'], platform: 'linux', config, paths: {}, main } as unknown as DesktopContext)
  const { setPermissionRequestHandler: ask, setPermissionCheckHandler: check } = electron.main.handlers as Handlers
  const answer = vi.fn()
  // The page must be the very object held in ctx.main, since the handler compares by identity.
  ask(main.webContents, 'media', answer, { requestingUrl: url, mediaTypes: ['audio', 'video'] })
  expect(answer).toHaveBeenCalledExactlyOnceWith(granted)
  // The origin passed here is the application's own, so securityOrigin alone decides the result.
  expect(check(main.webContents, 'media', 'app://kelva/', { securityOrigin: url })).toBe(granted)
})
