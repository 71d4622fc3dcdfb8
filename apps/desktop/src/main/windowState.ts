/** The place of the main window and the zoom of its page: the stored ones, adapted to the present displays. */
import { WINDOW_SIZE_PRESETS, type WindowSize } from '@kelva/shared/desktopBridge'
import type { Rectangle } from 'electron'

export const MIN_WIDTH = 940
export const MIN_HEIGHT = 600
const DEFAULT_WIDTH = 1600
const DEFAULT_HEIGHT = 1000
/** A first window leaves a tenth of the screen's width free, and this much above and below. */
const DEFAULT_MAX_SHARE = 0.9
const DEFAULT_EDGE = 20

/** The title bar is what people drag a window by: this much of it has to be on a display. */
const TITLE_HEIGHT = 36
const TITLE_SEEN_WIDTH = 120
const TITLE_SEEN_HEIGHT = 24

const ZOOM_STEPS = [0.67, 0.75, 0.8, 0.9, 1, 1.1, 1.25, 1.5, 1.75, 2]
const MIN_ZOOM = ZOOM_STEPS[0]!
const MAX_ZOOM = ZOOM_STEPS.at(-1)!
const ZOOM_TOLERANCE = 0.001

export interface SavedWindowState extends Rectangle {
  maximized: boolean
  zoomFactor: number
  size: WindowSize
}

/** Without a position the system places the window. */
export type RestoredWindow = Omit<SavedWindowState, 'x' | 'y'> & { x?: number; y?: number }

const clamp = (value: number, min: number, max: number) => Math.min(max, Math.max(min, value))

export const parseWindowSize = (value: unknown): WindowSize =>
  WINDOW_SIZE_PRESETS.find((preset) => preset === value) ?? 'auto'

const centred = (width: number, height: number, area: Rectangle): Rectangle => ({
  width,
  height,
  x: Math.round(area.x + (area.width - Math.min(width, area.width)) / 2),
  y: Math.round(area.y + (area.height - Math.min(height, area.height)) / 2),
})

/** A preset's place in the middle of a display; null for "auto", which leaves the size to the person. */
export function sizeBounds(size: WindowSize, area: Rectangle): Rectangle | null {
  if (size === 'auto') return null
  const [width = 0, height = 0] = size.split('x').map(Number)
  return centred(
    Math.max(MIN_WIDTH, Math.min(width, area.width)),
    Math.max(MIN_HEIGHT, Math.min(height, area.height)),
    area,
  )
}

const holds = (area: Rectangle, x: number, y: number) =>
  x >= area.x && x < area.x + area.width && y >= area.y && y < area.y + area.height

const overlap = (start: number, length: number, otherStart: number, otherLength: number) =>
  Math.min(start + length, otherStart + otherLength) - Math.max(start, otherStart)

/** The work areas are those of all displays, the primary one first. */
export function restoreWindowState(raw: unknown, areas: readonly Rectangle[]): RestoredWindow {
  const saved = (typeof raw === 'object' && raw !== null ? raw : {}) as Record<keyof SavedWindowState, unknown>
  const whole = (value: unknown) => (Number.isFinite(value) ? Math.round(value as number) : undefined)

  const primary = areas[0] ?? { x: 0, y: 0, width: DEFAULT_WIDTH, height: DEFAULT_HEIGHT }
  const displays = areas.length > 0 ? areas : [primary]
  const widest = Math.max(MIN_WIDTH, ...displays.map((area) => area.width))
  const tallest = Math.max(MIN_HEIGHT, ...displays.map((area) => area.height))
  const width = clamp(
    whole(saved.width) ?? Math.min(DEFAULT_WIDTH, Math.floor(DEFAULT_MAX_SHARE * primary.width)),
    MIN_WIDTH,
    widest,
  )
  const height = clamp(
    whole(saved.height) ?? Math.min(DEFAULT_HEIGHT, primary.height - 2 * DEFAULT_EDGE),
    MIN_HEIGHT,
    tallest,
  )
  const [x, y] = [whole(saved.x), whole(saved.y)]
  const placed = x !== undefined && y !== undefined

  const size = parseWindowSize(saved.size)
  const maximized = saved.maximized === true
  const zoomFactor = Number.isFinite(saved.zoomFactor) ? clamp(saved.zoomFactor as number, MIN_ZOOM, MAX_ZOOM) : 1

  const home = placed && displays.find((area) => holds(area, x + width / 2, y + height / 2))
  const preset = sizeBounds(size, home || primary)
  if (preset) return { ...preset, size, zoomFactor, maximized: false }

  const withinReach = (area: Rectangle) =>
    placed &&
    overlap(x, width, area.x, area.width) >= TITLE_SEEN_WIDTH &&
    overlap(y, TITLE_HEIGHT, area.y, area.height) >= TITLE_SEEN_HEIGHT
  if (displays.some(withinReach)) return { x, y, width, height, size, zoomFactor, maximized }

  const roomy = displays.find((area) => area.width >= width && area.height >= height) ?? primary
  const bounds = centred(
    Math.min(width, Math.max(MIN_WIDTH, roomy.width)),
    Math.min(height, Math.max(MIN_HEIGHT, roomy.height)),
    roomy,
  )
  return { ...bounds, size, zoomFactor, maximized }
}

export type ZoomDirection = 'in' | 'out' | 'reset'

export function nextZoom(current: number, direction: ZoomDirection): number {
  if (direction === 'reset') return 1
  const factor = clamp(current, MIN_ZOOM, MAX_ZOOM)
  return direction === 'in'
    ? (ZOOM_STEPS.find((step) => step > factor + ZOOM_TOLERANCE) ?? MAX_ZOOM)
    : (ZOOM_STEPS.findLast((step) => step < factor - ZOOM_TOLERANCE) ?? MIN_ZOOM)
}
