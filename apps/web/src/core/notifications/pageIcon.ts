/** The unread count on the page's icon. */

const BADGE_SIZE = 64
const MOST_SHOWN = 99
const FALLBACK_ICON = '/favicon-32x32.png'
const VECTOR_TYPE = 'image/svg+xml'

export interface BadgeColors {
  fill: string
  ring: string
  text: string
}

// A canvas does not know custom properties; these are used until the theme has loaded.
const DEFAULT_COLORS: BadgeColors = { fill: '#D4364F', ring: '#0B0D16', text: '#FFFFFF' }

export function badgeCountText(count: number): string {
  return count > MOST_SHOWN ? `${MOST_SHOWN}+` : String(Math.max(0, Math.floor(count)))
}

export function findPageIcon(): HTMLLinkElement | null {
  return typeof document === 'undefined' ? null : document.querySelector<HTMLLinkElement>('link[rel*="icon"]')
}

/** The icon's address before the first badge. */
export let originalFaviconHref: string | null = null

let baseImage: Promise<HTMLImageElement | null> | null = null

/** The icon under the badge, loaded once a page; null when it cannot be loaded. */
export function loadBadgeBaseImage(): Promise<HTMLImageElement | null> {
  baseImage ??= new Promise((resolve) => {
    const image = new Image()
    image.onload = () => resolve(image)
    image.onerror = () => resolve(null)
    image.src = originalFaviconHref ?? FALLBACK_ICON
  })
  return baseImage
}

/** The value of a custom property of the root element. */
export function readCssColor(property: string, fallback: string): string {
  try {
    return getComputedStyle(document.documentElement).getPropertyValue(property).trim() || fallback
  } catch {
    return fallback
  }
}

/** Paints an icon with a count in its upper right corner. */
export function drawCountBadge(
  context: CanvasRenderingContext2D,
  image: CanvasImageSource | null | undefined,
  count: number,
  size: number = BADGE_SIZE,
  colors: BadgeColors = DEFAULT_COLORS,
): void {
  context.clearRect(0, 0, size, size)
  if (image) context.drawImage(image, 0, 0, size, size)
  if (count <= 0) return

  const radius = 0.32 * size
  const centre = { x: size - radius, y: radius }
  context.beginPath()
  context.arc(centre.x, centre.y, radius, 0, 2 * Math.PI)
  context.fillStyle = colors.fill
  context.fill()
  context.lineWidth = 0.05 * size
  context.strokeStyle = colors.ring
  context.stroke()

  const text = badgeCountText(count)
  const fontSize = Math.round(size * (text.length >= 3 ? 0.24 : text.length === 2 ? 0.32 : 0.4))
  context.font = `700 ${fontSize}px Geist, system-ui, sans-serif`
  context.textAlign = 'center'
  context.textBaseline = 'middle'
  context.fillStyle = colors.text
  context.fillText(text, centre.x, centre.y + 0.015 * size)
}

let latestCount = 0

/** Shows the count on the page's icon, or the icon alone for 0. The last count asked for wins. */
export async function setFaviconBadge(count: number): Promise<void> {
  latestCount = count
  const icon = findPageIcon()
  if (!icon) return
  originalFaviconHref ??= icon.getAttribute('href')
  if (count <= 0) {
    if (!originalFaviconHref) return
    icon.type = VECTOR_TYPE
    icon.setAttribute('href', originalFaviconHref)
    return
  }

  const canvas = document.createElement('canvas')
  canvas.width = BADGE_SIZE
  canvas.height = BADGE_SIZE
  const context = canvas.getContext('2d')
  if (!context) return
  const image = await loadBadgeBaseImage()
  if (count !== latestCount) return
  try {
    drawCountBadge(context, image, count, BADGE_SIZE, {
      fill: readCssColor('--danger-fill', DEFAULT_COLORS.fill),
      ring: readCssColor('--bg-base', DEFAULT_COLORS.ring),
      text: DEFAULT_COLORS.text,
    })
    const address = canvas.toDataURL('image/png')
    // Chrome and Edge would show any other icon of the page instead.
    for (const other of document.querySelectorAll('link[rel~="icon"]')) if (other !== icon) other.remove()
    icon.type = 'image/png'
    icon.setAttribute('href', address)
  } catch {
    // The icon stays as it was; the title shows the count as well.
  }
}
