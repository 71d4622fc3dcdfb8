/** What the voice panel shows, where it stands and when. Rules only; the window is in `overlay`. */
import { type DesktopPrefs, OVERLAY_LABELS, type OverlayPerson, type OverlayState } from '@kelva/shared/desktopBridge'
import type { Rectangle } from 'electron'

export const OVERLAY_WIDTH = 248
const MIN_HEIGHT = 56
const MAX_HEIGHT = 520
/** From the screen's upper right corner. */
const MARGIN = 16
const MAX_PEOPLE = 99
const MAX_URL = 2048
/** Where the system reports no screen at all. */
const SOME_AREA: Rectangle = { x: 0, y: 0, width: 1280, height: 800 }

type Fields = Record<string, unknown>
const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const textOr = <Fallback>(value: unknown, maxLength: number, fallback: Fallback) =>
  typeof value === 'string' ? value.slice(0, maxLength) : fallback

function imageOf(value: unknown): string | null {
  if (typeof value !== 'string' || value.length > MAX_URL || !URL.canParse(value)) return null
  const { protocol, href } = new URL(value)
  return protocol === 'http:' || protocol === 'https:' ? href : null
}

/** The value becomes part of a style, so it must not contain anything that could end it. */
const colorOf = (value: unknown) => (typeof value === 'string' && /^[#\w\s(),.%-]{1,64}$/.test(value) ? value : null)

function personOf(raw: unknown): OverlayPerson[] {
  if (!isRecord(raw)) return []
  const id = textOr(raw.id, 32, '')
  if (!id) return []
  return [
    {
      id,
      name: textOr(raw.name, 64, '?'),
      avatar: imageOf(raw.avatar),
      initials: textOr(raw.initials, 3, '?'),
      color: colorOf(raw.color),
      speaking: raw.speaking === true,
      muted: raw.muted === true,
      deafened: raw.deafened === true,
      self: raw.self === true,
      streaming: raw.streaming === true,
      camera: raw.camera === true,
    },
  ]
}

/** Null for what cannot be a state: the person then counts as being in no room. */
export function sanitizeOverlayState(raw: unknown): OverlayState | null {
  if (!isRecord(raw) || !Array.isArray(raw.people) || typeof raw.channel !== 'string') return null
  const labels = isRecord(raw.labels) ? raw.labels : {}
  return {
    channel: textOr(raw.channel, 100, ''),
    place: textOr(raw.place, 100, null),
    people: raw.people.slice(0, MAX_PEOPLE).flatMap(personOf),
    muted: raw.muted === true,
    deafened: raw.deafened === true,
    labels: Object.fromEntries(OVERLAY_LABELS.map((key) => [key, textOr(labels[key], 80, key)])),
  }
}

/** Its last place if that is still visible; else the upper right corner of the first area. */
export function overlayPosition(saved: unknown, areas: readonly Rectangle[], height: number): { x: number; y: number } {
  if (isRecord(saved) && Number.isFinite(saved.x) && Number.isFinite(saved.y)) {
    const x = Math.round(saved.x as number)
    const y = Math.round(saved.y as number)
    const bottom = y + Math.min(height, MIN_HEIGHT)
    const holds = (area: Rectangle) =>
      x >= area.x && y >= area.y && x + OVERLAY_WIDTH <= area.x + area.width && bottom <= area.y + area.height
    if (areas.some(holds)) return { x, y }
  }
  const area = areas[0] ?? SOME_AREA
  return { x: area.x + area.width - OVERLAY_WIDTH - MARGIN, y: area.y + MARGIN }
}

interface Situation {
  inVoice: boolean
  /** Hidden by the person, for this call only. */
  hidden: boolean
  main: { exists: boolean; visible: boolean; minimized: boolean; focused: boolean }
}

export function shouldShowOverlay(prefs: DesktopPrefs, { inVoice, hidden, main }: Situation): boolean {
  if (!prefs.voiceOverlay || !inVoice || hidden) return false
  if (!main.exists || !main.visible || main.minimized) return true
  return !main.focused && prefs.voiceOverlayWhen === 'background'
}

export const clampOverlayHeight = (height: unknown): number =>
  Number.isFinite(height) ? Math.round(Math.min(MAX_HEIGHT, Math.max(MIN_HEIGHT, height as number))) : MIN_HEIGHT
