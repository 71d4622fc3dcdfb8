import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useRef } from 'react'
import { getScrollAnchor } from '../../../core/messages/drafts'
import type { MessageWindow } from '../../../core/messages/window'
import { useMessageStore } from '../messages/messageStore'

/**
 * The window of the channel, and the one to draw: after a new gateway session the old rows stay on screen until the new
 * page is there. `identity` changes with every page that takes the place of all rows.
 */
export function useShownWindow(channelId: Snowflake) {
  const window = useMessageStore((state) => state.channels[channelId])
  const sessionId = useMessageStore((state) => state.sessionId)
  const last = useRef<{ window: MessageWindow; identity: string } | null>(null)
  const isFilled = !!window && (window.generation > 0 || window.items.length > 0)
  if (window && isFilled) last.current = { window, identity: `${channelId} ${sessionId} ${window.generation}` }
  else if (window?.status === 'error' || last.current?.window.channelId !== channelId) last.current = null
  return { window, shown: last.current?.window, identity: last.current?.identity ?? null }
}

/**
 * Fills the window when there is none: with the newest page, unless the reader has older messages on the screen, which a
 * lost connection must not take away.
 */
export function useFirstLoad(channelId: Snowflake, window: MessageWindow | undefined, isReading: boolean) {
  const isMissing = !window || window.status === 'idle'
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is on the screen counts at the moment of the load
  useEffect(() => {
    const store = useMessageStore.getState()
    if (!isMissing || (store.channels[channelId] && store.channels[channelId].status !== 'idle')) return
    const place = isReading ? getScrollAnchor(channelId) : null
    void (place ? store.loadAround(channelId, place) : store.loadLatest(channelId))
  }, [channelId, isMissing])
}
