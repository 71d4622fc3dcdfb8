import { ChatScroller, type ChatScrollerHandle, EmptyState, type IconName, useReducedMotion } from '@kelva/ui'
import {
  memo,
  type ReactNode,
  type Ref,
  useCallback,
  useEffect,
  useImperativeHandle,
  useMemo,
  useRef,
  useState,
} from 'react'
import { getScrollAnchor, saveScrollAnchor } from '../../../core/drafts'
import { useI18nNamespace } from '../../../core/i18n'
import type { MessageWindow } from '../../../core/messages/window'
import { useGatewayStore } from '../../../core/realtime/store'
import type { LocaleCode, MessageRecord, Snowflake } from '../../../core/records'
import { useMessageStore } from '../messages/messageStore'
import { ReadReceiptLine } from '../receipts/ReadReceiptLine'
import { mentionsMe } from '../rows/authors'
import { BlockedRunRow } from '../rows/BlockedRunRow'
import { ChannelWelcome } from '../rows/ChannelWelcome'
import { ChatSkeleton } from '../rows/ChatSkeleton'
import { MessageRow } from '../rows/MessageRow'
import type { ChatPermissions } from '../view/permissions'
import { createAuthorViews } from './authorViews'
import { ListBanner } from './ListBanner'
import { ListPlaceholder } from './ListPlaceholder'
import { blockedRuns, buildMessageRows, firstUnreadId, type MessageRowModel } from './messageRows'
import { useAcknowledgement } from './useAcknowledgement'
import { useArrivals } from './useArrivals'
import { useMemberRequests } from './useMemberRequests'
import { useReceipts } from './useReceipts'
import { useScrollTracking } from './useScrollTracking'

const HIGHLIGHT_MS = 2000
/** A page of newer history is not a new message: the list does not run after it. */
const PAGE_SETTLES_MS = 1000

const NO_MESSAGES: MessageRecord[] = []
const NO_ROLES: readonly Snowflake[] = []

export interface MessageListHandle {
  /** Shows a message, and fetches the history around it when it is not there yet. */
  jumpTo(messageId: Snowflake, highlight?: boolean): void
  jumpToPresent(): void
  /** The next message that is added is scrolled to at once. */
  followNext(): void
}

export interface MessageListProps {
  channelId: Snowflake
  communityId?: Snowflake
  channelName: string
  topic?: string | null
  isDm: boolean
  icon: IconName
  /** What had been read when the view opened; null when that was everything. */
  readMarker: Snowflake | null
  /** The user wants the channel to stay unread. */
  ackPaused: boolean
  editingId: Snowflake | null
  perms: ChatPermissions
  /** Emoji offered for one press. */
  quick: readonly string[]
  developerMode: boolean
  compact: boolean
  locale: LocaleCode
  nameOf: (userId: Snowflake | null | undefined) => string
  onMarkRead: () => void
  /** Stands at the beginning of the history in place of the usual greeting. */
  welcome?: ReactNode
  /** A message to show; `jumpKey` tells one wish from the next for the same message. */
  jumpTo?: Snowflake
  jumpKey?: string
  ref?: Ref<MessageListHandle>
}

/** The messages of one conversation. */
export const MessageList = memo(function MessageList(props: MessageListProps) {
  const { channelId, communityId, readMarker, perms, locale, nameOf, jumpTo, jumpKey, ref } = props
  const { t } = useI18nNamespace('chat')
  const reducedMotion = useReducedMotion()
  const frame = useRef<HTMLDivElement>(null)
  const scroller = useRef<ChatScrollerHandle>(null)
  const { window, shown, identity } = useShownWindow(channelId)
  const messages = shown?.items ?? NO_MESSAGES

  const meId = useGatewayStore((state) => state.me?.id ?? null)
  const myRoleIds = useGatewayStore((state) =>
    communityId ? (state.communities[communityId]?.member.roleIds ?? NO_ROLES) : NO_ROLES,
  )
  const relationships = useGatewayStore((state) => state.relationships)
  const authorViews = useAuthorViews(communityId, t('markdown.unknownUser'))
  const receipts = useReceipts(channelId, messages, meId)
  useMemberRequests(communityId, messages)

  // ── Rows ──────────────────────────────────────────────────────────────────────────────────────────────────────

  const [shownRuns, setShownRuns] = useState<ReadonlySet<string>>(() => new Set())
  const firstUnread = useMemo(() => firstUnreadId(messages, readMarker, meId), [messages, readMarker, meId])
  const rows = useMemo(() => buildMessageRows(messages, firstUnread), [messages, firstUnread])
  const runs = useMemo(
    () => blockedRuns(rows, (id) => relationships[id]?.type === 'BLOCKED', shownRuns),
    [rows, relationships, shownRuns],
  )

  // ── Where the reader is ───────────────────────────────────────────────────────────────────────────────────────

  const [atBottom, setAtBottom] = useState(true)
  const [dividerSeen, setDividerSeen] = useState(false)
  const [highlightId, setHighlightId] = useState<Snowflake | null>(null)
  const target = useRef<{ id: Snowflake; highlight: boolean } | null>(jumpTo ? { id: jumpTo, highlight: true } : null)
  const followsNext = useRef(false)
  const newerPageAt = useRef(0)
  const openedAt = useRef<{ identity: string; id: Snowflake | null; index: number } | null>(null)
  const arrivals = useArrivals(messages, atBottom, meId)
  const behavior = reducedMotion ? 'auto' : 'smooth'

  if (shown && identity && openedAt.current?.identity !== identity && rows.length > 0) {
    const id = followsNext.current ? null : (shown.anchorId ?? target.current?.id ?? getScrollAnchor(channelId))
    openedAt.current = { identity, id, index: id ? rows.findIndex(({ msg }) => msg.id === id) : -1 }
  }

  // Opening at the end has shown what was sent; the next message of somebody else must not pull the reader there.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another identity is another opening
  useEffect(() => {
    followsNext.current = false
  }, [identity])

  useEffect(() => {
    if (!highlightId) return
    const timer = setTimeout(() => setHighlightId(null), HIGHLIGHT_MS)
    return () => clearTimeout(timer)
  }, [highlightId])

  useScrollTracking({ frame, channelId, identity, onDividerSeen: () => setDividerSeen(true) })

  const isAtPresent = atBottom && !shown?.hasMoreAfter
  const isLoaded = !!window && window.generation > 0
  useAcknowledgement(
    channelId,
    isAtPresent && isLoaded && !props.ackPaused ? (messages.findLast((message) => !message.local)?.id ?? null) : null,
  )

  // ── Moving ────────────────────────────────────────────────────────────────────────────────────────────────────

  const scrollTo = useCallback(
    (id: Snowflake, highlight: boolean) => {
      const store = useMessageStore.getState()
      const index = store.channels[channelId]?.items.findIndex((item) => item.id === id) ?? -1
      if (index < 0) {
        target.current = { id, highlight }
        void store.loadAround(channelId, id)
        return
      }
      target.current = null
      const isOpening = openedAt.current?.id === id
      if (!isOpening) scroller.current?.scrollToIndex({ index, align: 'center', behavior })
      if (highlight) setHighlightId(id)
    },
    [channelId, behavior],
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
      scroller.current?.scrollToIndex({ index: 'LAST', align: 'end', behavior })
      return
    }
    // The reader's old place may be on the newest page too.
    followsNext.current = true
    await store.jumpToPresent(channelId)
    followsNext.current = false
  }, [channelId, behavior, forgetPlaces])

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

  useFirstLoad(channelId, window)

  const anchorId = window?.anchorId
  useEffect(() => {
    if (!anchorId) return
    const wanted = target.current
    if (wanted?.id === anchorId && wanted.highlight) setHighlightId(anchorId)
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

  // ── Drawing ───────────────────────────────────────────────────────────────────────────────────────────────────

  if (!shown || !identity) return <ListPlaceholder channelId={channelId} failed={window?.status === 'error'} />

  function renderRow(row: MessageRowModel) {
    const { msg } = row
    const run = runs.get(msg.key)
    if (run) {
      return run.firstKey === msg.key ? (
        <BlockedRunRow
          row={row}
          count={run.length}
          onShow={() => setShownRuns((keys) => new Set(keys).add(run.firstKey))}
        />
      ) : (
        <div className="qv-msg-blocked-spacer" aria-hidden="true" />
      )
    }
    const override = msg.webhookId ? { name: msg.authorName, avatar: msg.authorAvatar } : undefined
    return (
      <>
        <MessageRow
          row={row}
          author={authorViews(msg.author, override)}
          replyAuthor={msg.reference?.author ? authorViews(msg.reference.author).person : null}
          mention={mentionsMe(msg, meId, myRoleIds)}
          highlight={msg.id === highlightId}
          editing={msg.id === props.editingId}
          meId={meId}
          perms={perms}
          quick={props.quick}
          developerMode={props.developerMode}
          compact={props.compact}
          locale={locale}
          nameOf={nameOf}
        />
        {receipts?.messageId === msg.id && <ReadReceiptLine readers={receipts.readers} group={receipts.group} />}
      </>
    )
  }

  const { channelName, topic, isDm, icon, welcome } = props
  const beginning = (
    <>
      {welcome ?? <ChannelWelcome name={channelName} topic={topic} isDm={isDm} icon={icon} />}
      {rows.length === 0 && !welcome && <EmptyState kind="no-messages" size={120} headingLevel={3} />}
    </>
  )
  const openingIndex = openedAt.current?.index ?? -1
  return (
    <div className="chat-list" ref={frame}>
      <ChatScroller
        key={identity}
        ref={scroller}
        items={rows}
        itemKey={keyOfRow}
        renderItem={renderRow}
        firstItemIndex={shown.firstItemIndex}
        initialIndex={openingIndex < 0 ? 'LAST' : openingIndex}
        startReached={shown.hasMoreBefore ? () => void useMessageStore.getState().loadBefore(channelId) : undefined}
        endReached={shown.hasMoreAfter ? () => void loadNewer() : undefined}
        atBottomStateChange={setAtBottom}
        followOutput={followOutput}
        loading={shown.loadingBefore}
        label={t('list.label', { name: channelName })}
        header={shown.hasMoreBefore ? <ChatSkeleton count={4} /> : beginning}
        footer={
          shown.hasMoreAfter ? (
            <ChatSkeleton count={3} />
          ) : (
            // The unread banner must not lie over the newest message.
            <div className={firstUnread && !dividerSeen ? 'chat-list-end has-banner' : 'chat-list-end'} />
          )
        }
      />
      <ListBanner
        messages={messages}
        meId={meId}
        arrivals={arrivals}
        isAtPresent={isAtPresent}
        firstUnread={dividerSeen ? null : firstUnread}
        onPresent={() => void toPresent()}
        onUnread={(id) => {
          setDividerSeen(true)
          scrollTo(id, true)
        }}
        onMarkRead={() => {
          setDividerSeen(true)
          props.onMarkRead()
        }}
      />
    </div>
  )
})

const keyOfRow = (row: MessageRowModel) => row.msg.key

/** Views of authors, which follow every change of members and roles. */
function useAuthorViews(communityId: Snowflake | undefined, unknownName: string) {
  useGatewayStore((state) => state.users)
  useGatewayStore((state) => state.roles)
  useGatewayStore((state) => (communityId ? state.members[communityId] : undefined))
  useGatewayStore((state) => (communityId ? state.communities[communityId]?.member : undefined))
  return useMemo(() => createAuthorViews(communityId, unknownName), [communityId, unknownName])
}

/**
 * The window of the channel, and the one to draw: after a new gateway session the old rows stay on screen until the new
 * page is there. `identity` changes with every page that takes the place of all rows.
 */
function useShownWindow(channelId: Snowflake) {
  const window = useMessageStore((state) => state.channels[channelId])
  const sessionId = useMessageStore((state) => state.sessionId)
  const last = useRef<{ window: MessageWindow; identity: string } | null>(null)
  const isFilled = !!window && (window.generation > 0 || window.items.length > 0)
  if (window && isFilled) last.current = { window, identity: `${channelId} ${sessionId} ${window.generation}` }
  else if (window?.status === 'error' || last.current?.window.channelId !== channelId) last.current = null
  return { window, shown: last.current?.window, identity: last.current?.identity ?? null }
}

/** Fills the window when there is none, at the place where the reader left. */
function useFirstLoad(channelId: Snowflake, window: MessageWindow | undefined) {
  const isMissing = !window || window.status === 'idle'
  useEffect(() => {
    const store = useMessageStore.getState()
    if (!isMissing || (store.channels[channelId] && store.channels[channelId].status !== 'idle')) return
    const place = getScrollAnchor(channelId)
    void (place ? store.loadAround(channelId, place) : store.loadLatest(channelId))
  }, [channelId, isMissing])
}
