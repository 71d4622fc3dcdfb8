/** The web session of the pages: what they may ask of the system, and where their files come from. */
import { buildCsp, isLoopback } from '@kelva/shared/contentPolicy'
import { net, type Session, session, systemPreferences } from 'electron'
import { APP_SCHEME, createAppProtocolHandler } from './appProtocol'
import { type DesktopContext, isAppUrl } from './context'
import { SMALL_PAGES } from './pages'

const PERMISSIONS = [
  'media',
  'notifications',
  'clipboard-read',
  'clipboard-sanitized-write',
  'fullscreen',
  'display-capture',
  'speaker-selection',
]

/** Chromium asks before a page may reach a server on this computer, as the local platform is one. */
const LOCAL_SERVER_PERMISSIONS = ['local-network-access', 'loopback-network']

const SPELLING = ['tr', 'en-US']

export function setupSession(ctx: DesktopContext) {
  const policy = buildCsp(ctx.config.apiUrl, ctx.config.gatewayUrl)
  const servePages = createAppProtocolHandler({ ...ctx.paths, policy, fetchFile: (url) => net.fetch(url) })

  const permissions = new Set([...PERMISSIONS, ...(isLoopback(ctx.config.apiUrl) ? LOCAL_SERVER_PERMISSIONS : [])])

  const main = session.defaultSession
  main.protocol.handle(APP_SCHEME, servePages)
  main.setPermissionRequestHandler((page, permission, answer, details) => {
    const granted =
      permissions.has(permission) && isAppUrl(ctx, details.requestingUrl) && page === ctx.main?.webContents
    const devices = permission === 'media' && 'mediaTypes' in details ? (details.mediaTypes ?? []) : []
    if (granted && ctx.platform === 'darwin') askSystem(devices).then(answer)
    else answer(granted)
  })
  // When a frame requests microphone or camera, the origin is that of the page around it.
  main.setPermissionCheckHandler(
    (_page, permission, origin, { securityOrigin = origin }) =>
      permissions.has(permission) && isAppUrl(ctx, origin) && isAppUrl(ctx, securityOrigin),
  )
  refuseDevices(main)
  try {
    main.setSpellCheckerLanguages(SPELLING)
  } catch {}

  const small = session.fromPartition(SMALL_PAGES)
  small.protocol.handle(APP_SCHEME, servePages)
  small.setPermissionRequestHandler((_page, _permission, answer) => answer(false))
  small.setPermissionCheckHandler(() => false)
  refuseDevices(small)
}

/** HID, serial, USB and the like. */
const refuseDevices = (pages: Session) => pages.setDevicePermissionHandler(() => false)

/** macOS grants microphone and camera to the program, which then may grant them to its page. */
async function askSystem(devices: readonly ('audio' | 'video')[]): Promise<boolean> {
  try {
    for (const device of devices) {
      if (!(await systemPreferences.askForMediaAccess(device === 'audio' ? 'microphone' : 'camera'))) return false
    }
    return true
  } catch {
    return false
  }
}
