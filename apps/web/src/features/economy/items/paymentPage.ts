import { API_BASE_URL, isDesktopApp } from '../../../core/host/config'

/** Longer than a payment page takes to load. */
const LEAVING_MS = 10_000

/** The address of the payment page; null for an address that cannot be one. */
export function paymentAddress(url: string): string | null {
  if (!URL.canParse(url, API_BASE_URL)) return null
  const { protocol, origin, href } = new URL(url, API_BASE_URL)
  return protocol === 'https:' || origin === new URL(API_BASE_URL).origin ? href : null
}

/**
 * Shows the payment page: the desktop app in the system's browser, everything else instead of this page. Resolves when
 * this page goes on: when the user comes back to it, or when it was never left, because the user stopped the navigation
 * or the phone shows the payment in another app.
 */
export async function openPaymentPage(url: string): Promise<void> {
  const address = paymentAddress(url)
  if (!address) return
  if (isDesktopApp) {
    window.open(address, '_blank', 'noopener,noreferrer')
    return
  }
  const isBack = new Promise<void>((resolve) => {
    addEventListener('pageshow', ({ persisted }) => persisted && resolve())
    setTimeout(resolve, LEAVING_MS)
  })
  location.assign(address)
  await isBack
}
