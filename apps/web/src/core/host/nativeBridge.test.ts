import { afterEach, expect, test, vi } from 'vitest'

/** The modules as a page with these globals sees them. */
async function openPage(globals: object = {}) {
  vi.resetModules()
  for (const [name, value] of Object.entries(globals)) vi.stubGlobal(name, value)
  return { ...(await import('./config')), ...(await import('./nativeBridge')) }
}

afterEach(() => {
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
})

test.each([undefined, { platform: 'watch' }])('with kelvaNative %j the page runs in a browser', async (kelvaNative) => {
  const page = await openPage({ kelvaNative })
  expect([page.isPhoneApp, page.isNativeShell, page.CLIENT_PLATFORM]).toEqual([false, false, 'web'])
  expect(page.linkOrigin).toBe(location.origin)
  await expect(page.callNative('getSecret')).rejects.toThrow('not in a KELVA phone app')
  await expect(page.getNativeSecret('refreshToken')).resolves.toBeNull()
  expect(page.onNativeEvent('deepLink', () => {})()).toBeUndefined()
})

test('in the phone shell only calls that may be refused reject', async () => {
  const nativePromise = vi.fn(async (_plugin: string, method: string) => {
    if (method !== 'getSecret') throw new Error('microphone-denied')
    return { value: 'token' }
  })
  const page = await openPage({ kelvaNative: { platform: 'ios' }, Capacitor: { nativePromise } })
  expect([page.CLIENT_PLATFORM, page.isIosDevice]).toEqual(['ios', true])
  await expect(page.getNativeSecret('refreshToken')).resolves.toBe('token')
  expect(nativePromise).toHaveBeenCalledWith('KelvaNative', 'getSecret', { key: 'refreshToken' })
  await expect(page.nativePushStatus()).resolves.toBe('prompt')
  await expect(page.setNativeSecret('refreshToken', null)).resolves.toBeUndefined()
  await expect(page.nativeVoice.setMicrophone(true)).rejects.toThrow(page.MICROPHONE_DENIED_MARKER)
})

test('a REST interface elsewhere has its gateway beside it', async () => {
  vi.stubEnv('VITE_API_URL', 'https://api.test/')
  expect((await openPage()).GATEWAY_URL).toBe('wss://api.test/gateway')
})

test('the desktop host says where the servers are, and its links still open elsewhere', async () => {
  const config = { apiUrl: 'https://api.test/', gatewayUrl: 'wss://api.test/gateway', siteUrl: 'https://site.test' }
  vi.stubGlobal('location', new URL('app://kelva/home'))
  const page = await openPage({ kelvaDesktop: { platform: 'linux', config, auth: {} } })
  expect(page).toMatchObject({
    API_BASE_URL: 'https://api.test',
    GATEWAY_URL: 'wss://api.test/gateway',
    CLIENT_PLATFORM: 'desktop-win',
    linkOrigin: 'https://api.test',
  })
})
