import type { Snowflake } from '@kelva/contract/records'
import { toCode } from '@kelva/shared/folding'
import { IS_APPLE_PLATFORM } from '@kelva/ui/primaryKey'
import { useEffect, useRef } from 'react'
import { type NavigateFunction, useLocation, useNavigate } from 'react-router'
import { channelsInOrder } from '../../core/communities/communityChannels'
import { isEditableEventTarget, keybindCapture } from '../../core/frame/keybinds'
import { useDrawerStore } from '../../core/frame/layoutState'
import { canShow } from '../../core/frame/shellModules'
import { openNewGroupDm, openSearch, useGroupDmPickerStore } from '../../core/frame/shellStores'
import { markChannelsRead, readableChannelIds } from '../../core/messages/acks'
import { useGatewayStore } from '../../core/realtime/store'
import { selectChannelUnread } from '../../core/realtime/views'
import { hasPage } from '../../core/routes/pages'
import { useVoiceSelfStore } from '../../core/voice/self'
import { usePaletteHotkey } from '../palette/usePaletteHotkey'
import { isLayerOpen } from '../parts/isLayerOpen'
import { dispatchKeybind, togglePalette, toggleShortcutsHelp } from './dispatchKeybind'

interface Place {
  communityId: Snowflake | null
  /** The part of the address where a channel would be. */
  channelId: Snowflake | null
}

/** Answers the keyboard on every signed-in page: the user's own bindings first, then the built-in shortcuts. */
export function useGlobalShortcuts(): void {
  usePaletteHotkey(() => {
    if (!keybindCapture.active) togglePalette()
  })
  const navigate = useNavigate()
  const { pathname } = useLocation()
  const path = useRef(pathname)
  useEffect(() => {
    path.current = pathname
  })
  useEffect(() => {
    // Before any other listener gets the press, so that a binding replaces every shortcut with the same keys.
    const runOwnBinding = (event: KeyboardEvent) => {
      if (dispatchKeybind(event, useGatewayStore.getState().settings?.keybinds, navigate)) event.stopPropagation()
    }
    const runBuiltIn = (event: KeyboardEvent) => {
      if (event.defaultPrevented || keybindCapture.active) return
      const [, area, communityId, channelId] = path.current.split('/')
      const isInside = area === 'c' && Boolean(communityId)
      const place = { communityId: isInside ? communityId! : null, channelId: (isInside && channelId) || null }
      if (event.key === 'Escape') return markRead(event, place)
      const action = shortcutAction(event, place, navigate)
      if (!action) return
      event.preventDefault()
      action()
    }
    window.addEventListener('keydown', runOwnBinding, true)
    window.addEventListener('keydown', runBuiltIn)
    return () => {
      window.removeEventListener('keydown', runOwnBinding, true)
      window.removeEventListener('keydown', runBuiltIn)
    }
  }, [navigate])
}

/** The action of a key press's built-in shortcut, or null when there is none. */
function shortcutAction(event: KeyboardEvent, place: Place, navigate: NavigateFunction): (() => void) | null {
  const { altKey, shiftKey, repeat } = event
  const isPrimary = IS_APPLE_PLATFORM ? event.metaKey : event.ctrlKey
  const direction = event.key === 'ArrowUp' ? -1 : event.key === 'ArrowDown' ? 1 : null
  if (altKey && direction) {
    // A layer in front of the page keeps the arrow keys.
    if (isLayerOpen()) return null
    if (isPrimary) return () => stepCommunity(place, direction, navigate)
    if (event.ctrlKey || event.metaKey || !place.communityId) return null
    return () => stepChannel(place.communityId!, place.channelId, direction, shiftKey, navigate)
  }
  // Together with Alt, the primary modifier means AltGr, which types characters.
  if (!isPrimary || altKey) return null

  const once = (action: () => void) => () => {
    if (!repeat) action()
  }
  switch (toCode(event.key)) {
    // On many keyboards this character needs Shift.
    case '/':
      return once(toggleShortcutsHelp)
    case ',':
      return hasPage('/settings/account') ? () => void navigate('/settings/account') : null
    case 'm':
      return shiftKey ? once(useVoiceSelfStore.getState().toggleMic) : null
    case 'd':
      return shiftKey ? once(useVoiceSelfStore.getState().toggleDeafen) : null
    case 'i':
      // A text in a dialog would be left behind.
      return !shiftKey && hasPage('/inbox') && !isLayerOpen() ? () => void navigate('/inbox') : null
    case 'f':
      return !shiftKey && canShow('search') ? () => openSearch({ communityId: place.communityId }) : null
    case 'n':
      return shiftKey && canShow('group-picker') ? once(startConversation) : null
    default:
      return null
  }
}

/** An open picker keeps its choices. */
function startConversation(): void {
  if (!useGroupDmPickerStore.getState().mode) openNewGroupDm()
}

// ── Moving between communities and channels ─────────────────────────────────────────────────────────────────────────

/** The entry before or after the current one, around the ends. From elsewhere one enters at the near end. */
function neighbour(entries: readonly Snowflake[], current: Snowflake | null, direction: -1 | 1) {
  const index = current === null ? -1 : entries.indexOf(current)
  if (index < 0) return entries.at(direction > 0 ? 0 : -1)
  return entries[(index + direction + entries.length) % entries.length]
}

function stepCommunity({ communityId }: Place, direction: -1 | 1, navigate: NavigateFunction): void {
  const next = neighbour(useGatewayStore.getState().communityOrder, communityId, direction)
  if (next && next !== communityId) void navigate(`/c/${next}`)
}

function stepChannel(
  communityId: Snowflake,
  channelId: Snowflake | null,
  direction: -1 | 1,
  isUnreadOnly: boolean,
  navigate: NavigateFunction,
): void {
  const state = useGatewayStore.getState()
  const ids = channelsInOrder(state, communityId)
    .map(({ id }) => id)
    .filter((id) => !isUnreadOnly || id === channelId || selectChannelUnread(state, id).unread)
  const next = neighbour(ids, channelId, direction)
  if (next && next !== channelId) void navigate(`/c/${communityId}/${next}`)
}

// ── Marking read ────────────────────────────────────────────────────────────────────────────────────────────────────

/** Escape marks the open channel read, with Shift the whole community, when there is nothing else for it to do. */
function markRead(event: KeyboardEvent, { communityId, channelId }: Place): void {
  if (isEditableEventTarget(event) || isLayerOpen() || useDrawerStore.getState().open) return
  const name = event.shiftKey ? 'kelva:mark-community-read' : 'kelva:mark-channel-read'
  // Once everybody else has seen the key: a side panel may close with it.
  setTimeout(() => {
    if (event.defaultPrevented) return
    window.dispatchEvent(new CustomEvent(name, { detail: { communityId, channelId } }))
    if (event.shiftKey && communityId) {
      void markChannelsRead(readableChannelIds(useGatewayStore.getState(), communityId))
    }
  })
}
