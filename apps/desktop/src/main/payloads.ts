/** Checks the data that the page sends. Invalid values become a harmless default or are dropped. */
import type { DesktopNotification, ShortcutBindings } from '@kelva/shared/desktopBridge'
import type { TrayState } from './context'
import type { ScreenSelection } from './screen'

/**
 * These limits are inclusive except `MAX_BADGE_IMAGE`, which a picture must stay below. Ids and
 * tags that are too long are cut; keys, pictures and tokens are refused, since a shortened one
 * would be something else.
 */
const MAX_KEYS = 4
const MAX_KEY_LENGTH = 24
const MAX_ID_LENGTH = 64
const MAX_BADGE_IMAGE = 200_000
const MAX_REFRESH_TOKEN = 4095
const MAX_DEVICE_TOKEN = 128

export const STATUSES = ['online', 'idle', 'dnd', 'invisible'] as const

type Fields = Record<string, unknown>
/**
 * Lets callers destructure whatever arrives: for null or a text each field is simply undefined and
 * meets its own check. Arrays pass too, with the same effect for named fields.
 */
const fieldsOf = (payload: unknown): Fields =>
  typeof payload === 'object' && payload !== null ? (payload as Fields) : {}

const isText = (value: unknown): value is string => typeof value === 'string'

/** A token that cannot be real counts as none. */
const tokenOf = (payload: unknown, maxLength: number) =>
  isText(payload) && payload.length <= maxLength ? payload : null

export const refreshTokenOf = (payload: unknown) => tokenOf(payload, MAX_REFRESH_TOKEN)
export const deviceTokenOf = (payload: unknown) => tokenOf(payload, MAX_DEVICE_TOKEN)

/**
 * One bad key voids the whole shortcut; dropping just that key would leave a different, shorter
 * combination. An empty list is null too.
 */
function keysOrNull(value: unknown): string[] | null {
  const isKey = (key: unknown) => isText(key) && key.length > 0 && key.length <= MAX_KEY_LENGTH
  return Array.isArray(value) && value.length > 0 && value.length <= MAX_KEYS && value.every(isKey) ? value : null
}

/**
 * Each shortcut is judged on its own, so one invalid entry does not cost the others. A missing one
 * becomes null, so the result has all four fields.
 */
export function bindingsOf(payload: unknown): ShortcutBindings {
  const { pushToTalk, toggleMute, toggleDeafen, toggleOverlay } = fieldsOf(payload)
  return {
    pushToTalk: keysOrNull(pushToTalk),
    toggleMute: keysOrNull(toggleMute),
    toggleDeafen: keysOrNull(toggleDeafen),
    toggleOverlay: keysOrNull(toggleOverlay),
  }
}

export function badgeOf(payload: unknown): { count: number; overlay: string | null } {
  const { count, overlay } = fieldsOf(payload)
  // `Number` accepts digits in a text, so '7' counts as 7, while 'many' gives NaN, which `||`
  // turns into 0.
  return { count: Number(count) || 0, overlay: isText(overlay) && overlay.length < MAX_BADGE_IMAGE ? overlay : null }
}

export function selectionOf(payload: unknown): ScreenSelection | null {
  const { sourceId, audio } = fieldsOf(payload)
  // The pattern is anchored at both ends: a known kind, a colon, then at least one letter, digit,
  // underscore, colon, dot or hyphen. `screen:0:0` passes, `window:1/2` does not.
  return isText(sourceId) && /^(screen|window):[\w:.-]+$/.test(sourceId) ? { sourceId, audio: Boolean(audio) } : null
}

/**
 * Without a text id and title there is nothing to show, hence null. `body`, `tag` and `replyTo`
 * are spread in only when valid, as spreading `false` adds no key; a caller can therefore test for
 * their presence. `replyTo` needs 1 to 20 digits.
 */
export function notificationOf(payload: unknown): DesktopNotification | null {
  const { id, title, body, icon, tag, silent, replyTo } = fieldsOf(payload)
  if (!isText(id) || !isText(title)) return null
  return {
    id: id.slice(0, MAX_ID_LENGTH),
    title,
    ...(isText(body) && { body }),
    icon: isText(icon) ? icon : null,
    ...(isText(tag) && { tag: tag.slice(0, MAX_ID_LENGTH) }),
    silent: Boolean(silent),
    ...(isText(replyTo) && /^\d{1,20}$/.test(replyTo) && { replyTo }),
  }
}

/** The host counts by itself what is unread. */
export function trayStateOf(payload: unknown, unread: number): TrayState {
  // `until` is kept only as a finite number, so a text or NaN means not muted. Flags here go by
  // truthiness: `micOff: 1` becomes true.
  const { signedIn, status, micOff, deafened, notificationsMutedUntil: until, locale } = fieldsOf(payload)
  return {
    signedIn: Boolean(signedIn),
    status: STATUSES.find((known) => known === status) ?? 'online',
    micOff: Boolean(micOff),
    deafened: Boolean(deafened),
    notificationsMutedUntil: Number.isFinite(until) ? (until as number) : null,
    locale: locale === 'en' ? 'en' : 'tr',
    unread,
  }
}
