import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useRef } from 'react'
import { useAfterConnect } from '../../../core/gateway/useReady'
import { getScrollAnchor } from '../../../core/messages/drafts'
import type { MessageWindow } from '../../../core/messages/window'
import { isPassing } from '../../../core/server/api'
import { retryPause } from '../../../core/server/retryPause'
import { useMessageStore } from '../messages/messageStore'

/**
 * The window of the channel, and again as `shown` once it has something to show. `identity` changes with every page that
 * replaces all rows.
 */
export function useShownWindow(channelId: Snowflake) {
  const window = useMessageStore((state) => state.channels[channelId])
  useEffect(() => useMessageStore.getState().show(channelId), [channelId])
  const shown = window && (window.generation > 0 || window.items.length > 0) ? window : undefined
  return { window, shown, identity: shown ? `${channelId} ${shown.generation}` : null }
}

/**
 * Loads the newest page when there is no window, unless the reader has older messages on the screen, which a lost
 * connection must not remove. A page that does not come is requested again.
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

  const error = window?.status === 'error' && !window.isCurrent ? window.failure?.error : undefined
  const loadAgain = () => void useMessageStore.getState().loadAgain(channelId)
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was refused once may be allowed at the next visit
  useEffect(() => {
    if (error) loadAgain()
  }, [channelId])
  const failures = useRef(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each failure begins one pause
  useEffect(() => {
    if (window?.status === 'ready') failures.current = 0
    if (!error || !isPassing(error)) return
    failures.current += 1
    const timer = setTimeout(loadAgain, (error.retryAfter ?? 0) * 1000 + retryPause(failures.current))
    return () => clearTimeout(timer)
  }, [window?.status, error])
  useAfterConnect(() => error && loadAgain())
}
