/** Links out of the application: web sites, mail and the system's own pages. Nothing else is ever opened. */
import { shell } from 'electron'
import { originOf } from './context'
import { log } from './log'

const SCHEMES = new Set(['https:', 'http:', 'mailto:'])

/** The Windows pages that the settings lead to. */
const SYSTEM_PAGES: ReadonlyMap<unknown, string> = new Map([
  ['startup-apps', 'ms-settings:startupapps'],
  ['store-updates', 'ms-windows-store://downloadsandupdates'],
])

const staysInside = () => process.env.KELVA_DISABLE_OPEN_EXTERNAL === '1'

const open = (address: string) =>
  shell.openExternal(address).catch((error) => log.warn('the system could not open an address', error))

export function openExternalSafe(address: string) {
  if (!URL.canParse(address)) return
  const { protocol, href } = new URL(address)
  if (!SCHEMES.has(protocol)) log.warn(`blocked external url with scheme ${protocol}`)
  else if (staysInside()) log.info(`external link not opened (KELVA_DISABLE_OPEN_EXTERNAL): ${originOf(href)}`)
  else open(href)
}

export function openSystemPage(key: unknown) {
  const address = process.platform === 'win32' && SYSTEM_PAGES.get(key)
  if (!address) return
  if (staysInside()) log.info(`system page not opened (KELVA_DISABLE_OPEN_EXTERNAL): ${key}`)
  else open(address)
}
