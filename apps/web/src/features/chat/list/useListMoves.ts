import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { type ChatScrollerHandle, useReducedMotion } from '@kelva/ui'
import { type Ref, useCallback, useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react'
import { getScrollAnchor, saveScrollAnchor } from '../../../core/messages/drafts'
import type { MessageWindow } from '../../../core/messages/window'
import { useMessageStore } from '../messages/messageStore'
import type { MessageRowModel } from './messageRows'

const HIGHLIGHT_MS = 2000
/** The list must not scroll down for a page of newer history, as it does for a new message. */
const PAGE_SETTLES_MS = 1000

export interface MessageListHandle {
  /** Shows a message, and fetches the history around it when it is not there yet. */
  jumpTo(messageId: Snowflake, highlight?: boolean): void
  jumpToPresent(): void
  /** The next message that is added is scrolled to at once. */
  followNext(): void
}

interface ListMovesOptions {
  channelId: Snowflake
  /** The window that is shown. */
  shown: MessageWindow | undefined
  /** The identity of one opening of the list. */
  identity: string | null
  rows: readonly MessageRowModel[]
  /** A message to show; `jumpKey` tells one wish from the next for the same message. */
  jumpTo?: Snowflake
  jumpKey?: string
  ref?: Ref<MessageListHandle>
  /** Hears that the wanted page did not come while another stands there, and when that is over. */
  onFailure: (hasFailed: boolean) => void
}

/** The list's first position, and its movements to a message, to the newest ones and after new messages. */
export function useListMoves(options: ListMovesOptions) {
  const { channelId, shown, identity, rows, jumpTo, jumpKey, ref } = options
  const behavior = useReducedMotion() ? 'auto' : 'smooth'
  const scroller = useRef<ChatScrollerHandle>(null)
  // An object, since the same message highlighted once more begins its time anew.
  const [highlight, setHighlight] = useState<{ id: Snowflake } | null>(null)
  const target = useRef<{ id: Snowflake; highlight: boolean } | null>(jumpTo ? { id: jumpTo, highlight: true } : null)
  const followsNext = useRef(false)
  const newerPageAt = useRef(0)
  const openedAt = useRef<{ identity: string; id: Snowflake | null; index: number } | null>(null)

  if (!shown) openedAt.current = null
  if (shown && identity && openedAt.current?.identity !== identity && rows.length > 0)
    openedAt.current = { identity, ...openingPlace(shown.anchorId) }

  /** The message at which the list opens, and the index of its row; −1 for the end. */
  function openingPlace(anchorId: Snowflake | null) {
    if (followsNext.current) return { id: null, index: -1 }
    const id = anchorId ?? target.current?.id ?? getScrollAnchor(channelId)
    // The message in the middle of a page may have been deleted since; its place still exists.
    const isPlace = (messageId: Snowflake) => (anchorId ? compareIdStrings(messageId, anchorId) >= 0 : messageId === id)
    const index = rows.findIndex(({ msg }) => isPlace(msg.id))
    return { id, index }
  }

  // Opening at the end has shown what was sent; the next message of somebody else must not pull the reader there.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another identity is another opening
  useEffect(() => {
    followsNext.current = false
  }, [identity])

  useEffect(() => {
    if (!highlight) return
    const timer = setTimeout(() => setHighlight(null), HIGHLIGHT_MS)
    return () => clearTimeout(timer)
  }, [highlight])

  const tell = useRef(options.onFailure)
  useLayoutEffect(() => {
    tell.current = options.onFailure
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: another identity is another page
  useEffect(() => () => tell.current(false), [identity])
  useEffect(
    () => () => {
      // A page that fails later does not matter to a user who has gone elsewhere.
      tell.current = () => {}
    },
    [],
  )
  /** Goes to another page of the history, or says that it could not; the old one stays then. */
  const goTo = useCallback(
    async (load: Promise<void>) => {
      tell.current(false)
      await load
      const now = useMessageStore.getState().channels[channelId]
      if (now?.status !== 'error' || !now.isCurrent) return
      target.current = null
      tell.current(true)
    },
    [channelId],
  )

  const scrollTo = useCallback(
    (id: Snowflake, withHighlight: boolean) => {
      const store = useMessageStore.getState()
      const index = store.channels[channelId]?.items.findIndex((item) => item.id === id) ?? -1
      if (index < 0) {
        target.current = { id, highlight: withHighlight }
        void goTo(store.loadAround(channelId, id))
        return
      }
      target.current = null
      if (openedAt.current?.id !== id) scroller.current?.scrollToIndex({ index, align: 'center', behavior })
      if (withHighlight) setHighlight({ id })
    },
    [channelId, behavior, goTo],
  )

  /** Neither the reader's old place nor a jump that came to nothing may lead away from the present again. */
  const forgetPlaces = useCallback(() => {
    saveScrollAnchor(channelId, null)
    target.current = null
  }, [channelId])

  const toPresent = useCallback(async () => {
    forgetPlaces()
    const store = useMessageStore.getState()
    if (!store.channels[channelId]?.hasMoreAfter) {
      void store.jumpToPresent(channelId)
      scroller.current?.scrollToIndex({ index: 'LAST', align: 'end', behavior })
      return
    }
    // The reader's old place may be on the newest page too.
    followsNext.current = true
    await goTo(store.jumpToPresent(channelId))
    followsNext.current = false
  }, [channelId, behavior, forgetPlaces, goTo])

  useImperativeHandle(ref, () => ({
    jumpTo: (id, highlight = true) => scrollTo(id, highlight),
    jumpToPresent: () => void toPresent(),
    followNext() {
      forgetPlaces()
      followsNext.current = true
    },
  }))

  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for a new wish
  useEffect(() => {
    if (jumpTo) scrollTo(jumpTo, true)
  }, [jumpTo, jumpKey, scrollTo])

  // The jump that the list opened with is done. A later one to the same message has to scroll again.
  useEffect(() => {
    if (identity && openedAt.current) openedAt.current.id = null
  }, [identity])

  const anchorId = shown?.anchorId
  useEffect(() => {
    if (!anchorId) return
    const wanted = target.current
    if (wanted?.id === anchorId && wanted.highlight) setHighlight({ id: anchorId })
    target.current = null
    useMessageStore.getState().clearAnchor(channelId)
  }, [anchorId, channelId])

  function followOutput(isAtBottom: boolean) {
    if (followsNext.current) {
      followsNext.current = false
      return 'auto'
    }
    if (Date.now() - newerPageAt.current < PAGE_SETTLES_MS) return false
    return isAtBottom && behavior
  }

  async function loadNewer() {
    newerPageAt.current = Date.now()
    await useMessageStore.getState().loadAfter(channelId)
    newerPageAt.current = Date.now()
  }

  const openingIndex = openedAt.current?.index ?? -1
  return {
    scroller,
    initialIndex: openingIndex < 0 ? ('LAST' as const) : openingIndex,
    highlightId: highlight?.id ?? null,
    scrollTo,
    toPresent,
    followOutput,
    loadNewer,
  }
}
