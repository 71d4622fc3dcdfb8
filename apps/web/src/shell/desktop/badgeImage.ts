import { badgeCountText } from '../../core/notifications/pageIcon'

const SIZE = 32
const FONT_SIZES = [20, 16, 12]

/** The unread count as the small picture that Windows lays over the taskbar button; null for 0. */
export function drawOverlay(count: number): string | null {
  if (count <= 0 || typeof document === 'undefined') return null
  const canvas = document.createElement('canvas')
  canvas.width = SIZE
  canvas.height = SIZE
  const context = canvas.getContext('2d')
  if (!context) return null
  const text = badgeCountText(count)
  context.fillStyle = '#D4364F'
  context.beginPath()
  context.arc(SIZE / 2, SIZE / 2, SIZE / 2, 0, 2 * Math.PI)
  context.fill()
  context.fillStyle = '#FFFFFF'
  context.font = `700 ${FONT_SIZES[Math.min(text.length, 3) - 1]}px Geist, "Segoe UI", system-ui, sans-serif`
  context.textAlign = 'center'
  context.textBaseline = 'middle'
  // Digits have no descenders, so their middle is above the line's.
  context.fillText(text, SIZE / 2, SIZE / 2 + 1)
  try {
    return canvas.toDataURL('image/png')
  } catch {
    return null
  }
}
