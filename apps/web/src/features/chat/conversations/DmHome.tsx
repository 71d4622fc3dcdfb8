/*
 * Lists the user's private conversations with a search field, and offers a button to begin a new
 * one. Conversations and people come from the realtime store, are sorted by activity, then
 * filtered, and the result goes to a list that grows by steps as its end is reached. Sorting comes
 * before filtering, so typing keeps the order and does not sort again. The address can also open
 * the dialog for a new message when it carries the right parameter.
 */
import type { DmChannel, Snowflake, User } from '@kelva/contract/records'
import { foldForMatch } from '@kelva/shared/folding'
import { Button, EmptyState, Input, Tooltip, Topbar } from '@kelva/ui'
import { PRIMARY_KEY, spokenShortcut } from '@kelva/ui/primaryKey'
import { useEffect, useMemo, useState } from 'react'
import { useSearchParams } from 'react-router'
import { openNewGroupDm } from '../../../core/frame/shellStores'
import { useLoadMoreSentinel } from '../../../core/hooks/useLoadMoreSentinel'
import { freshUser, sortDmsByActivity } from '../../../core/people/conversations'
import { useGatewayStore } from '../../../core/realtime/store'
import { useNow } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { matchesPersonQuery } from '../../../core/texts/text'
import { useCloseDm } from '../../../shell/useCloseDm'
import { ChatView } from '../lazyViews'
import { ConversationEntry } from './ConversationEntry'
import './conversations.css'

/** More rows are drawn as the list is scrolled. */
const ROWS_AT_ONCE = 60

/** All of the user's direct and group conversations. */
export function DmHome() {
  const { t } = useI18nNamespace('social')
  useNewMessageAddress()
  // Most visits continue to a conversation.
  useEffect(ChatView.preload, [])
  const conversations = useGatewayStore((state) => state.privateChannels)
  const users = useGatewayStore((state) => state.users)
  const [filter, setFilter] = useState('')
  // Depends on the conversations alone, so neither a keystroke nor a change to a person sorts the
  // list again.
  const sorted = useMemo(() => sortDmsByActivity(Object.values(conversations)), [conversations])
  // The users are a dependency because a person's changed name can make a conversation match or
  // stop matching.
  const shown = useMemo(() => sorted.filter((dm) => matchesFilter(dm, filter, users)), [sorted, filter, users])
  const { requestClose, dialog } = useCloseDm()
  // The same button in two sizes: small in the top bar, medium in the empty state.
  const newMessage = (size: 'sm' | 'md') => (
    <Button size={size} icon="plus" aria-keyshortcuts={spokenShortcut('Shift+N')} onClick={() => openNewGroupDm()}>
      {t('dm.new')}
    </Button>
  )

  // Two kinds of emptiness are told apart. Without conversations there is no search field, just
  // the invitation to write; with conversations but no match the field stays, so that the filter
  // can be changed.
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={t('dm.homeTitle')}>
      <Topbar
        icon="messages"
        title={t('dm.homeTitle')}
        actions={
          <Tooltip content={t('dm.new')} keys={[PRIMARY_KEY, 'Shift', 'N']}>
            {newMessage('sm')}
          </Tooltip>
        }
      />
      <div className="dm-home">
        {sorted.length === 0 ? (
          <EmptyState
            kind="no-messages"
            size={150}
            title={t('dm.emptyTitle')}
            description={t('dm.emptyBody')}
            action={newMessage('md')}
          />
        ) : (
          <>
            <Input
              type="search"
              size="sm"
              icon="search"
              placeholder={t('dm.search')}
              aria-label={t('dm.search')}
              value={filter}
              onChange={(event) => setFilter(event.target.value)}
            />
            {shown.length === 0 ? (
              <EmptyState kind="no-search-results" size={120} title={t('dm.noMatch')} description={null} />
            ) : (
              // Another filter begins at the top again.
              <Entries key={filter} conversations={shown} onClose={requestClose} />
            )}
          </>
        )}
      </div>
      {dialog}
    </main>
  )
}

/**
 * One matching recipient is enough, and a conversation that has a name of its own can match by
 * that too.
 */
function matchesFilter({ recipients, name }: DmChannel, filter: string, users: Record<Snowflake, User>): boolean {
  // A filter of nothing but spaces counts as none and keeps every conversation.
  if (!filter.trim()) return true
  return (
    recipients.some((user) => matchesPersonQuery(freshUser(users, user), filter)) ||
    (!!name && foldForMatch(name).includes(foldForMatch(filter.trim().replace(/^@/, ''))))
  )
}

interface EntriesProps {
  conversations: readonly DmChannel[]
  onClose: (conversation: DmChannel) => void
}

function Entries({ conversations, onClose }: EntriesProps) {
  const { t } = useI18nNamespace('social')
  // Read once here and passed down, so that all rows reckon from the same moment.
  const now = useNow()
  // With 150 conversations the count goes 60, 120, 180. At 180 there is nothing more to load, the
  // sentinel disappears, and the slice simply ends at the last row.
  const [count, setCount] = useState(ROWS_AT_ONCE)
  const hasMore = count < conversations.length
  const end = useLoadMoreSentinel(hasMore, () => setCount((current) => current + ROWS_AT_ONCE))
  return (
    <ul className="dm-list" aria-label={t('dm.listLabel')}>
      {conversations.slice(0, count).map((conversation) => (
        <ConversationEntry key={conversation.id} conversation={conversation} now={now} onClose={onClose} />
      ))}
      {/* A new element for every step, since one that stays in view would not be reported again. */}
      {hasMore && <li key={count} ref={end} aria-hidden="true" />}
    </ul>
  )
}

/** An address may ask for a new message, but only once: neither a reload nor the back button opens the dialog again. */
function useNewMessageAddress() {
  const [query, setQuery] = useSearchParams()
  // Another value, or none, leaves the dialog closed.
  const isAsked = query.get('new') === '1'
  // Clearing the query makes isAsked false, so the effect's next run stops at its first line. The
  // whole query is dropped, not just this parameter, and the history entry is replaced rather than
  // a new one added.
  useEffect(() => {
    if (!isAsked) return
    openNewGroupDm()
    setQuery({}, { replace: true })
  }, [isAsked, setQuery])
}
