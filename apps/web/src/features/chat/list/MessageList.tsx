/*
 * Draws one conversation from the window of messages that is loaded, and keeps the scroller, the
 * unread divider, the banner and the read state in step. Messages become rows, runs of blocked
 * authors are found among the rows, and `renderRow` draws each one. The hooks for scrolling and
 * arrivals tell where the reader is, and from that follow the banner, the acknowledgement and how
 * much of the history is kept. Every hook stands before the return of the placeholder, because
 * React needs the same hooks in the same order on each render.
 */
import type { LocaleCode, MessageRecord, Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { ChatScroller, EmptyState, type IconName, useToast } from '@kelva/ui'
import { memo, type ReactNode, type Ref, useEffect, useMemo, useRef, useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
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
import {
  beginsUnread,
  blockedRuns,
  buildMessageRows,
  firstUnreadId,
  lastReadId,
  type MessageRowModel,
} from './messageRows'
import { useAcknowledgement } from './useAcknowledgement'
import { useArrivals } from './useArrivals'
import { type MessageListHandle, useListMoves } from './useListMoves'
import { useMemberRequests } from './useMemberRequests'
import { useReceipts } from './useReceipts'
import { useScrollTracking } from './useScrollTracking'
import { useFirstLoad, useShownWindow } from './useShownWindow'

/** The notice may lie over what led to the jump, as over the quote of a reply. */
const FAILURE_TOAST_MS = 6000
/**
 * One shared array: a fresh `[]` on each render would make the memos and effects below run again
 * while nothing is loaded.
 */
const NO_MESSAGES: MessageRecord[] = []
/**
 * Shared as well, so that the selector of the role ids returns the same value for the same state.
 */
const NO_ROLES: readonly Snowflake[] = []

export type { MessageListHandle }

/**
 * The list is memoized with React's shallow comparison, so a parent that passes a new `perms`,
 * `quick`, `nameOf` or `welcome` each time makes it render each time.
 */
export interface MessageListProps {
  channelId: Snowflake
  communityId?: Snowflake
  channelName: string
  topic?: string | null
  isDm: boolean
  icon: IconName
  /** The last message read when the view opened; null when everything was read. */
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
  /** Shown at the beginning of the history instead of the usual greeting. */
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
  const frame = useRef<HTMLDivElement>(null)
  // `shown` is what gets drawn, while `window` tells of failure and of being current. Inside this
  // component the name hides the browser's global `window`.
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
  // Each of the three steps builds on the one before. New messages run through all of them, while
  // opening a blocked run or a changed relationship only works out `runs` again.
  const firstUnread = useMemo(() => firstUnreadId(messages, readMarker, meId), [messages, readMarker, meId])
  const rows = useMemo(() => buildMessageRows(messages, firstUnread), [messages, firstUnread])
  const runs = useMemo(
    () => blockedRuns(rows, (id) => relationships[id]?.type === 'BLOCKED', shownRuns),
    [rows, relationships, shownRuns],
  )

  const { toast, dismiss } = useToast()
  // Gets the outcome of a jump, good or bad. The fixed id lets a later success take away the
  // notice of an earlier failure.
  function tellFailure(hasFailed: boolean) {
    if (hasFailed)
      toast({ id: 'list.jumpFailed', tone: 'error', title: t('list.jumpFailed'), duration: FAILURE_TOAST_MS })
    else dismiss('list.jumpFailed')
  }

  // ── Where the reader is ───────────────────────────────────────────────────────────────────────────────────────

  const [atBottom, setAtBottom] = useState(true)
  /** The marker whose divider the reader has seen. */
  const [seenMarker, setSeenMarker] = useState<Snowflake | null>(null)
  // Comparing markers spares a reset: after the divider of '40' was seen, a new marker '55' makes
  // this false again. Without a marker it is false too.
  const dividerSeen = readMarker !== null && seenMarker === readMarker
  const setDividerSeen = () => setSeenMarker(readMarker)
  const [isUnreadBelow, setUnreadBelow] = useState(false)
  // A smaller id is an older message. With '95' as the first unread one, a reader at '80' has
  // unread messages below, a reader at '95' does not.
  const followPlace = (place: Snowflake | null) =>
    setUnreadBelow(place !== null && firstUnread !== null && compareIdStrings(place, firstUnread) < 0)
  const arrivals = useArrivals(messages, atBottom, meId)
  const moves = useListMoves({ channelId, shown, identity, rows, jumpTo, jumpKey, ref, onFailure: tellFailure })
  useFirstLoad(channelId, window, shown !== undefined)
  useScrollTracking({ frame, channelId, identity, readMarker, onDividerSeen: setDividerSeen, onPlace: followPlace })

  // The banner's buttons disappear when pressed, and a list with another page is a new element: the focus goes there.
  const focusList = () => frame.current?.querySelector<HTMLElement>('.qv-chatscroll')?.focus({ preventScroll: true })
  // The focus moves only when one list replaces another and the focus has fallen back to the body,
  // as it does when the focused element is removed. A field in use elsewhere keeps it, and the
  // first list takes none.
  const lastIdentity = useRef(identity)
  useEffect(() => {
    if (lastIdentity.current !== identity && lastIdentity.current && document.activeElement === document.body)
      focusList()
    lastIdentity.current = identity
  })

  // The bottom of the scroller is the present only if no newer page is left to load.
  const isAtPresent = atBottom && !shown?.hasMoreAfter
  // A reader who is at the end all day needs only the latest messages, and the unread ones that they have not seen.
  const isEditing = props.editingId !== null
  // Nothing is shortened during an edit; `isEditing` is a dependency, so the effect catches up
  // when the edit ends.
  useEffect(() => {
    if (isEditing) return
    // People who are away get a marker when they come back. Until then the server's counts.
    const lastRead = useGatewayStore.getState().readStates[channelId]?.lastReadMessageId ?? null
    // An unseen marker wins over the stored read state: with marker '40' and last read '90', '40'
    // counts until the divider is seen, then '90'.
    useMessageStore.getState().shorten(channelId, lastReadId(messages, (dividerSeen ? null : readMarker) ?? lastRead))
  }, [channelId, messages, isEditing, dividerSeen, readMarker])

  // Null stands for nothing to acknowledge. Messages marked `local` are passed over, so '70'
  // followed by a local one gives '70'.
  useAcknowledgement(
    channelId,
    isAtPresent && window?.isCurrent && !props.ackPaused
      ? (messages.findLast((message) => !message.local)?.id ?? null)
      : null,
  )

  // ── Drawing ───────────────────────────────────────────────────────────────────────────────────────────────────

  if (!shown || !identity) return <ListPlaceholder channelId={channelId} failed={!!window?.failure} />

  function renderRow(row: MessageRowModel) {
    const { msg } = row
    // A run of three is drawn as one line with the count 3 and two spacers. The rows stay in the
    // list, so the indexes of the scroller still fit. Opening a run makes a new set, since React
    // would not notice a change inside the old one.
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
    // A webhook's message brings its own name and picture, which are handed on beside its author.
    const override = msg.webhookId ? { name: msg.authorName, avatar: msg.authorAvatar } : undefined
    return (
      <>
        <MessageRow
          row={row}
          author={authorViews(msg.author, override)}
          replyAuthor={msg.reference?.author ? authorViews(msg.reference.author).person : null}
          mention={mentionsMe(msg, meId, myRoleIds)}
          highlight={msg.id === moves.highlightId}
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
  // At the beginning of the history there is nothing older to load, so the count of the banner
  // needs no "or more" on this side.
  const hasOlderUnread = shown.hasMoreBefore && beginsUnread(messages, readMarker)
  // Takes the place of the upper skeleton once no older page is left. A `welcome` from the caller
  // also replaces the notice of an empty list.
  const beginning = (
    <>
      {welcome ?? <ChannelWelcome name={channelName} topic={topic} isDm={isDm} icon={icon} />}
      {rows.length === 0 && !welcome && (
        // Its words invite to write the first one.
        <EmptyState kind="no-messages" size={120} headingLevel={3} description={perms.send ? undefined : null} />
      )}
    </>
  )
  // The key gives each identity a scroller of its own, so no state of the old one is carried over.
  // `startReached` and `endReached` are left out where no page is missing.
  return (
    <div className="chat-list" ref={frame}>
      <ChatScroller
        key={identity}
        ref={moves.scroller}
        items={rows}
        itemKey={keyOfRow}
        renderItem={renderRow}
        firstItemIndex={shown.firstItemIndex}
        initialIndex={moves.initialIndex}
        startReached={shown.hasMoreBefore ? () => void useMessageStore.getState().loadBefore(channelId) : undefined}
        endReached={shown.hasMoreAfter ? () => void moves.loadNewer() : undefined}
        toEnd={() => void moves.toPresent()}
        atBottomStateChange={setAtBottom}
        followOutput={moves.followOutput}
        loading={shown.loadingBefore}
        label={t('list.label', { name: channelName })}
        header={shown.hasMoreBefore ? <ChatSkeleton count={4} /> : beginning}
        footer={
          shown.hasMoreAfter ? (
            <ChatSkeleton count={3} />
          ) : (
            // The unread banner must not cover the newest message.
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
        hasOlderUnread={hasOlderUnread}
        hasNewer={shown.hasMoreAfter}
        isUnreadBelow={isUnreadBelow}
        onPresent={() => {
          focusList()
          void moves.toPresent()
        }}
        onUnread={(id) => {
          focusList()
          // The first one is on another page, which may not come: the banner stays until the divider is in view.
          if (hasOlderUnread && readMarker && readMarker !== '0') return moves.scrollTo(readMarker, false)
          // Counting the divider as seen right away hands the banner a null `firstUnread`, which
          // takes its unread button away before the move.
          setDividerSeen()
          moves.scrollTo(id, true)
        }}
        onMarkRead={() => {
          focusList()
          // Set here too, so that the banner goes even while the parent still passes the same
          // `readMarker`.
          setDividerSeen()
          props.onMarkRead()
        }}
      />
    </div>
  )
})

/**
 * Stands outside the component to stay the same function on each render. Blocked runs go by `key`
 * as well, while highlight, edit and receipts go by `id`.
 */
const keyOfRow = (row: MessageRowModel) => row.msg.key

/** Views of authors, which follow every change of members and roles. */
function useAuthorViews(communityId: Snowflake | undefined, unknownName: string) {
  // The four selected values are dropped on purpose: selecting them makes the list render again
  // when they change. Members are narrowed to this community, so changes in others cause no
  // render. The function returned stays the same until the community or the name for unknown users
  // changes.
  useGatewayStore((state) => state.users)
  useGatewayStore((state) => state.roles)
  useGatewayStore((state) => (communityId ? state.members[communityId] : undefined))
  useGatewayStore((state) => (communityId ? state.communities[communityId]?.member : undefined))
  return useMemo(() => createAuthorViews(communityId, unknownName), [communityId, unknownName])
}
