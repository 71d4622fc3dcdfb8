import { type CSSProperties, type ReactNode, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import type { CommunityView } from '../../views'
import { ContextMenu } from '../Menu/ContextMenu'
import type { MenuEntry } from '../Menu/entries'
import { TooltipProvider } from '../Tooltip/TooltipCore'
import { RailContext } from './context'
import { RailItem } from './RailItem'
import { useRailReorder } from './useRailReorder'
import './Rail.css'

const OPEN_DELAY_MS = 250
const SKIP_WINDOW_MS = 400

export interface RailCommunityEntry {
  community: CommunityView
  /** Decided by the rail's active community when absent. */
  active?: boolean
  unread?: boolean
  mentions?: number
  /** Whether the user is in one of its voice channels. */
  inVoice?: boolean
  lastActivity?: ReactNode
}

/** An ongoing call of a direct conversation. */
export interface RailCall {
  label: string
  active?: boolean
  onClick?: () => void
  /** The entry's face, such as the other person's avatar. */
  face: ReactNode
}

export interface RailProps {
  communities?: readonly RailCommunityEntry[]
  activeCommunityId?: string | null
  /** Which of the fixed entries is active. */
  home?: 'home' | 'dm' | 'discover' | 'admin' | null
  messagesMentions?: number
  messagesUnread?: boolean
  call?: RailCall | null
  onSelectHome?: () => void
  onSelectMessages?: () => void
  onSelectCommunity?: (id: string) => void
  onAddCommunity?: () => void
  onDiscover?: () => void
  /** Its presence shows the entry. */
  onAdmin?: () => void
  /** Its presence allows reordering; it receives every identifier in the new order. */
  onReorder?: (order: string[]) => void
  communityMenu?: (id: string) => readonly MenuEntry[]
  /** The community whose hover card is shown open. */
  previewOn?: string
  /** A list in place of the rail's own. */
  children?: ReactNode
  /** A value that changes with the height of such a list. */
  listRevision?: number | string
  className?: string
  style?: CSSProperties
}

const NO_COMMUNITIES: readonly RailCommunityEntry[] = []

/** The communities at the window's left edge, between the personal pages and the buttons for new ones. */
export function Rail({
  communities = NO_COMMUNITIES,
  activeCommunityId,
  home,
  messagesMentions = 0,
  messagesUnread = false,
  call,
  onSelectHome,
  onSelectMessages,
  onSelectCommunity,
  onAddCommunity,
  onDiscover,
  onAdmin,
  onReorder,
  communityMenu,
  previewOn,
  children,
  listRevision,
  className,
  style,
}: RailProps) {
  const text = useUiText()
  const [announcement, setAnnouncement] = useState('')
  const { displayed, reorder } = useDisplayedOrder(communities)
  const order = useMemo(() => displayed.map(({ community }) => community.id), [displayed])

  const { itemProps, dragging, settling } = useRailReorder({
    order,
    enabled: Boolean(onReorder),
    onMove(next) {
      reorder(next)
      onReorder?.(next)
    },
    onKeyboardMove(id, index) {
      const name = communities.find(({ community }) => community.id === id)?.community.name ?? ''
      setAnnouncement(text('nav.rail.moved', { name, position: index + 1 }))
    },
  })
  const { list, overflows } = useOverflow(`${displayed.length} ${listRevision}`)
  const context = useMemo(() => ({ suppressPreview: dragging }), [dragging])
  const inMessages = home === 'dm'

  const communityItem = (entry: RailCommunityEntry, index: number) => {
    const { id, name } = entry.community
    const item = (
      <RailItem
        key={id}
        {...itemProps(id, index)}
        community={entry.community}
        active={entry.active ?? id === activeCommunityId}
        unread={entry.unread}
        mentions={entry.mentions}
        voice={entry.inVoice}
        lastActivity={entry.lastActivity}
        preview={previewOn === id}
        hover={previewOn === id}
        onClick={() => onSelectCommunity?.(id)}
      />
    )
    if (!communityMenu) return item
    return (
      <ContextMenu key={id} items={() => communityMenu(id)} label={name}>
        {item}
      </ContextMenu>
    )
  }

  return (
    <RailContext.Provider value={context}>
      <TooltipProvider delayDuration={OPEN_DELAY_MS} skipDelayDuration={SKIP_WINDOW_MS}>
        <nav aria-label={text('nav.rail.label')} className={joinClassNames('qv-rail', className)} style={style}>
          <RailItem
            icon="home"
            variant="brand"
            label={text('nav.rail.home')}
            active={home === 'home'}
            onClick={onSelectHome}
          />
          <RailItem
            icon="messages"
            label={text('nav.rail.messages')}
            active={inMessages}
            mentions={inMessages ? 0 : messagesMentions}
            countKey="nav.rail.unreadCount"
            unread={!inMessages && messagesUnread}
            onClick={onSelectMessages}
          />
          {call && (
            <RailItem
              variant="call"
              label={call.label}
              active={call.active}
              voice
              data-testid="rail-call"
              onClick={call.onClick}
            >
              {call.face}
            </RailItem>
          )}
          <div className="qv-rail-sep" />
          <div
            ref={list}
            className={joinClassNames('qv-rail-list', overflows && 'qv-rail-list--scroll', settling && 'is-settling')}
          >
            {children ?? displayed.map(communityItem)}
            <RailItem icon="plus" variant="action" label={text('nav.rail.add')} onClick={onAddCommunity} />
          </div>
          <div className="qv-rail-sep" />
          {onAdmin && (
            <RailItem
              icon="admin"
              variant="action"
              label={text('nav.rail.admin')}
              active={home === 'admin'}
              data-testid="rail-admin"
              onClick={onAdmin}
            />
          )}
          <RailItem
            icon="discover"
            variant="action"
            label={text('nav.rail.discover')}
            active={home === 'discover'}
            onClick={onDiscover}
          />
          <span className="qv-sr" role="status" aria-live="polite">
            {announcement}
          </span>
        </nav>
      </TooltipProvider>
    </RailContext.Provider>
  )
}

/** The communities as given, or as the user has just ordered them until the caller passes a new list. */
function useDisplayedOrder(communities: readonly RailCommunityEntry[]) {
  const [own, setOwn] = useState<{ of: readonly RailCommunityEntry[]; order: string[] } | null>(null)
  const displayed = useMemo(() => {
    if (own?.of !== communities) return communities
    const byId = new Map(communities.map((entry) => [entry.community.id, entry]))
    return own.order.flatMap((id) => byId.get(id) ?? [])
  }, [communities, own])
  return { displayed, reorder: (order: string[]) => setOwn({ of: communities, order }) }
}

/** Whether a box holds more than it can show; measured when it is resized and when its content changes. */
function useOverflow(contentKey: string) {
  const list = useRef<HTMLDivElement>(null)
  const [overflows, setOverflows] = useState(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: new content can overflow a box that keeps its size
  useLayoutEffect(() => {
    const box = list.current
    if (!box) return
    const measure = () => setOverflows(box.scrollHeight > box.clientHeight + 1)
    measure()
    if (typeof ResizeObserver === 'undefined') return
    const observer = new ResizeObserver(measure)
    observer.observe(box)
    return () => observer.disconnect()
  }, [contentKey])
  return { list, overflows }
}
