/** Keeps the phone's status bar readable over the page. */
import { THEME_GROUNDS, type Theme } from '@kelva/tokens/themes'
import { isAndroidApp } from '../../core/host/config'
import { callNative } from '../../core/host/nativeBridge'

const CHANNEL = /^rgba?\(\s*(\d+)[\s,]+(\d+)[\s,]+(\d+)(?:[\s,/]+([\d.]+%?))?\s*\)$/

/** A computed colour as `#RRGGBB`; null when something would shine through it. */
export function opaqueHexColor(color: string): string | null {
  const [, red, green, blue, alpha = '1'] = CHANNEL.exec(color) ?? []
  const opacity = alpha.endsWith('%') ? Number.parseFloat(alpha) / 100 : Number(alpha)
  if (!red || !green || !blue || !(opacity >= 1)) return null
  const hex = [red, green, blue].map((value) => Math.min(255, Number(value)).toString(16).padStart(2, '0'))
  return `#${hex.join('').toUpperCase()}`
}

let sent = ''

function syncStatusBar(): void {
  const root = document.documentElement
  const background = isAndroidApp ? opaqueHexColor(getComputedStyle(document.body ?? root).backgroundColor) : null
  // The style names the colour of the bar's own signs.
  const bar = {
    style: THEME_GROUNDS[root.dataset.theme as Theme] === 'light' ? 'dark' : 'light',
    ...(background && { background }),
  }
  const text = JSON.stringify(bar)
  if (text === sent) return
  sent = text
  // An older shell may not know the call; the next change of theme tries again.
  callNative('setStatusBarStyle', bar).catch(() => {})
}

/** Follows the theme as long as the page exists. */
export function followThemeInStatusBar(): void {
  syncStatusBar()
  new MutationObserver(syncStatusBar).observe(document.documentElement, { attributeFilter: ['data-theme'] })
}
