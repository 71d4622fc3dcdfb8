/** The one guard for links that people wrote, on every page. */
import { isAllowedLinkUrl } from '@kelva/contract/validators'
import type { GuardLink } from '@kelva/ui'
import { create } from 'zustand'
import { OWN_STORAGE } from '../../core/account/ownStorage'
import { linkOrigin, SITE_URL } from '../../core/host/config'
import { readStoredJson, writeStoredJson } from '../../core/host/storage'
import { isInAppPath } from '../../core/routes/inAppPath'
import { hasPage } from '../../core/routes/pages'

const MAX_TRUSTED = 200
/** Of the letters outside ASCII only those that Turkish readers cannot confuse with another one. */
const SHOWN_HOST = /^(?:https?:\/\/)?([a-z\dçğöşü.-]+)(?::\d+)?(?:[/?#]|$)/i

/** The link that waits for the user's answer; one for the whole page. */
export interface LinkGuard {
  url: string | null
  ask(url: string): void
  close(): void
}

export const useLinkGuard = create<LinkGuard>()((set) => ({
  url: null,
  ask: (url) => set({ url }),
  close: () => set({ url: null }),
}))

/** The host name of an address in lower case; nothing for what is no address. */
export function linkHost(url: string): string | undefined {
  return URL.canParse(url) ? new URL(url).hostname.toLowerCase() : undefined
}

/** Whether a text shows its reader which host the address opens. */
export function showsHost(text: string, url: string): boolean {
  const shown = SHOWN_HOST.exec(text.trim())?.[1]
  return !!shown && linkHost(`https://${shown}`) === linkHost(url)
}

let openPage: ((path: string) => void) | null = null

/** For apps: their pages have other addresses than the links that people copy in them, which would open a browser. */
export function openOwnPagesWith(open: typeof openPage): void {
  openPage = open
}

/** Opens a page of ours where the user is; false for every other address. */
function opensHere(url: string): boolean {
  const path = url.startsWith(`${linkOrigin}/`) ? url.slice(linkOrigin.length) : ''
  if (!openPage || !isInAppPath(path) || !hasPage(path)) return false
  openPage(path)
  return true
}

/** Opens a link. With `ask`, the user confirms a host that is neither ours nor trusted. */
export function openGuardedLink(url: string, ask: boolean): void {
  if (!isAllowedLinkUrl(url) || opensHere(url)) return
  const host = linkHost(url)
  if (ask && host && !isTrustedHost(host)) useLinkGuard.getState().ask(url)
  else openInNewWindow(url)
}

/** Asks before a link is followed whose text does not show where it leads. */
export const guardLink: GuardLink = (event) => {
  const { href, textContent } = event.currentTarget
  const isPressed = event.button < 2
  if (!isPressed) return
  if (opensHere(href)) return event.preventDefault()
  if (showsHost(textContent, href)) return
  event.preventDefault()
  openGuardedLink(href, true)
}

export function openInNewWindow(url: string): void {
  window.open(url, '_blank', 'noopener,noreferrer')
}

/** Trusts a host and its subdomains, for this person on this device. */
export function trustHost(host: string): void {
  const trusted = trustedHosts()
  if (!trusted.includes(host)) writeStoredJson(OWN_STORAGE.trustedHosts, [...trusted, host].slice(-MAX_TRUSTED))
}

/** Read every time, so that a host trusted in one window is trusted in all. */
function trustedHosts(): string[] {
  return readStoredJson<unknown[]>(OWN_STORAGE.trustedHosts, []).filter((host) => typeof host === 'string')
}

function isTrustedHost(host: string): boolean {
  return [linkHost(SITE_URL), location.hostname, ...trustedHosts()].some(
    (trusted) => !!trusted && (host === trusted || host.endsWith(`.${trusted}`)),
  )
}
