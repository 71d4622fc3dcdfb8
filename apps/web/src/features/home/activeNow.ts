/*
 * Chooses how a card about something a person is doing now looks. A kind with an entry in the
 * table gets that fixed style; for the rest the activity's type decides, where listening has a
 * look of its own and other types share one.
 */
import type { HomeActiveItem } from '@kelva/contract/home'
import type { ActiveNowKind, IconName } from '@kelva/ui'
import { ACTIVITY_ICONS } from '@kelva/ui/activity'

export const ACTIVITY_KIND_ICONS: Partial<Record<string, IconName>> = { ...ACTIVITY_ICONS, custom: 'sparkle' }

export interface ActiveNowStyle {
  kind: ActiveNowKind
  /** The action of the card's button. */
  call: 'join' | 'watch' | 'message'
  /** The scene of the card's cover. */
  art: string
  /** Replaces the kind's own icon. */
  icon?: IconName
}

const STYLES: Partial<Record<string, ActiveNowStyle>> = {
  voice: { kind: 'voice', call: 'join', art: 'dusk' },
  streaming: { kind: 'stream', call: 'watch', art: 'forest' },
  playing: { kind: 'playing', call: 'message', art: 'city' },
  event: { kind: 'event', call: 'join', art: 'nebula' },
}

export function activeNowStyle({ kind, activity }: Pick<HomeActiveItem, 'kind' | 'activity'>): ActiveNowStyle {
  // The own-property check keeps a kind such as `toString` from finding a function of
  // Object.prototype, which would be returned as a style.
  const style = Object.hasOwn(STYLES, kind) ? STYLES[kind] : undefined
  if (style) return style
  const type = activity?.type ?? 'custom'
  const isListening = type === 'listening'
  return {
    kind: isListening ? 'listening' : 'playing',
    call: 'message',
    art: isListening ? 'aurora' : 'ocean',
    icon: ACTIVITY_KIND_ICONS[type] ?? 'sparkle',
  }
}
