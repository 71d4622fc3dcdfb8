/*
 * Draws one inbox tab as a listbox, with its loading, error and empty states and a loader for
 * further pages. The selection belongs to the parent: clicks and arrow keys report a key through
 * onSelect, and the new selectedKey comes back as a prop. Enter or a double click goes to the
 * entry's place instead. Focus is moved by looking rows up by their element id, so the ids given
 * to rows and those searched for must come from the same function.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { InboxTab } from '@kelva/contract/tables'
import { Avatar, Badge, Button, CommunityIcon, Count, EmptyState, Skeleton } from '@kelva/ui'
import { type KeyboardEvent, memo, type ReactNode, useCallback, useEffect, useMemo, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { StatusPageLink } from '../../../core/routes/errorPages'
import { useNow } from '../../../core/texts/format'
import { useLanguage } from '../../../core/texts/i18n'
import { LoadMore } from '../../../shell/parts/LoadMore'
import type { useInboxTab } from './api'
import type { InboxRow } from './inboxRows'
import { rowDestination } from './places'
import { type RowContent, rowContent } from './rowContent'

/**
 * The satisfies clause makes a tab without an entry here a type error, while the values keep their
 * literal types.
 */
const EMPTY_KINDS = {
  mentions: 'no-notifications',
  unread: 'no-notifications',
  threads: 'no-threads',
  saved: 'no-saved-messages',
} as const satisfies Record<InboxTab, string>

const rowId = (key: Snowflake) => `inbox-row-${key}`

interface InboxListProps {
  tab: InboxTab
  query: ReturnType<typeof useInboxTab>
  rows: readonly InboxRow[]
  selectedKey: Snowflake | undefined
  onSelect: (key: Snowflake) => void
}

export function InboxList({ tab, query, rows, selectedKey, onSelect }: InboxListProps) {
  const { t } = useTranslation('notifications')
  const navigate = useNavigate()
  const locale = useLanguage()
  const now = useNow()

  // Runs parallel to rows: body reads contents[index] without a check, so there must be one entry
  // for each row, in the same order. A change of selection does not rebuild it, so the memoized
  // rows keep their content prop.
  const contents = useMemo(() => rows.map((row) => rowContent(row, { t, now, locale })), [rows, t, now, locale])

  // An entry that is done leaves the list together with the button that had the focus.
  const lastKey = useRef(selectedKey)
  useEffect(() => {
    // When the focused element is removed, the browser puts the focus on the body. Having had a
    // selection, seeing it change and finding the focus there together mean that the entry was
    // taken away; after an arrow key the focus is on a row, and nothing happens here.
    const isLost = lastKey.current && lastKey.current !== selectedKey && document.activeElement === document.body
    lastKey.current = selectedKey
    // The focus goes to the row that is selected now or, when the last entry is gone, to the tab,
    // so that keyboard users do not start again at the top of the page.
    if (isLost) document.getElementById(selectedKey ? rowId(selectedKey) : `inbox-tab-${tab}`)?.focus()
  }, [selectedKey, tab])

  // Kept stable because it is a prop of each memoized Row; a new function on each render would
  // draw all rows again.
  const open = useCallback(
    (row: InboxRow) => {
      const { path, state } = rowDestination(row)
      void navigate(path, { state })
    },
    [navigate],
  )

  function onKeyDown(event: KeyboardEvent) {
    const index = rows.findIndex(({ key }) => key === selectedKey)
    const current = rows[index]
    // Without a selected row, as in an empty list, no key is handled.
    if (!current) return
    if (event.key === 'Enter') {
      event.preventDefault()
      open(current)
    }
    if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return
    event.preventDefault()
    // There is no wrapping: at index 0 ArrowUp reads rows[-1], which is undefined, and the
    // selection stays. The key's default is prevented even then, so the page does not scroll at
    // the ends of the list.
    const next = rows[index + (event.key === 'ArrowDown' ? 1 : -1)]
    if (!next) return
    onSelect(next.key)
    // The row is in the document already and can take the focus with a tabIndex of -1, so this
    // need not wait for the new selection to be drawn.
    document.getElementById(rowId(next.key))?.focus()
  }

  function body(): ReactNode {
    if (query.isPending) return Array.from({ length: 6 }, (_, index) => <RowSkeleton key={index} />)
    // A failed request replaces the list only when there is nothing to show; rows that were read
    // before stay visible.
    if (query.isError && rows.length === 0) {
      return (
        <EmptyState
          kind="server-error"
          size={110}
          headingLevel={3}
          title={t('inbox.loadFailed')}
          action={
            <>
              <Button size="sm" variant="secondary" onClick={() => void query.refetch()}>
                {t('errors.retry')}
              </Button>
              <StatusPageLink size="sm" />
            </>
          }
        />
      )
    }
    if (rows.length === 0) {
      // No rows does not mean an empty tab while further pages remain, so the empty message waits
      // and LoadMore below goes on.
      return query.hasNextPage ? null : (
        <EmptyState kind={EMPTY_KINDS[tab]} size={120} headingLevel={3} description={t(`inbox.empty.${tab}`)} />
      )
    }
    return (
      <div role="listbox" aria-label={t('inbox.listLabel', { tab: t(`inbox.tabs.${tab}`) })} onKeyDown={onKeyDown}>
        {rows.map((row, index) => (
          <Row
            key={row.key}
            row={row}
            content={contents[index]!}
            selected={row.key === selectedKey}
            onSelect={onSelect}
            onOpen={open}
          />
        ))}
      </div>
    )
  }

  const more = (
    <>
      <RowSkeleton />
      <RowSkeleton />
    </>
  )
  return (
    <div className="inbox-list" aria-busy={query.isPending}>
      {body()}
      <LoadMore query={query} label={t('loadMore')} placeholder={more} className="inbox-more" />
    </div>
  )
}

interface RowProps {
  row: InboxRow
  content: RowContent
  selected: boolean
  onSelect: (key: Snowflake) => void
  onOpen: (row: InboxRow) => void
}

/**
 * With memo, moving the selection draws just the row that loses it and the one that gains it, as
 * long as the other props keep their identity.
 */
const Row = memo(function Row({ row, content, selected, onSelect, onOpen }: RowProps) {
  const { t } = useTranslation('notifications')
  const { person, community, name, place, text, age, reason, mentionCount, unreadCount } = content
  // One row at a time has tabIndex 0, so Tab enters the list at the selected entry and the arrow
  // keys move on from there. Of the counts, mentions take precedence: with 2 mentions and 5 unread
  // messages, just the 2 is shown.
  return (
    <div
      id={rowId(row.key)}
      role="option"
      aria-selected={selected}
      tabIndex={selected ? 0 : -1}
      className="inbox-row"
      onClick={() => onSelect(row.key)}
      onDoubleClick={() => onOpen(row)}
    >
      {community ? (
        <CommunityIcon community={community} size={36} radius={11} />
      ) : (
        person && <Avatar person={person} size={36} decorative />
      )}
      <span className="inbox-row-text">
        <span className="inbox-row-head">
          <b className="qv-truncate">{name}</b>
          {age && <time>{age}</time>}
        </span>
        <span className="inbox-row-place qv-truncate">{place}</span>
        <span className="inbox-row-foot">
          <span className="qv-truncate">{text || t('inbox.attachment')}</span>
          {reason && (
            <Badge tone={reason === 'user' || reason === 'reply' ? 'accent' : 'neutral'}>
              {t(`inbox.reason.${reason}`)}
            </Badge>
          )}
          {mentionCount ? (
            <Count label={t('inbox.mentionCount', { count: mentionCount })}>{mentionCount}</Count>
          ) : (
            unreadCount && <small>{t('inbox.unreadCount', { count: unreadCount })}</small>
          )}
        </span>
      </span>
    </div>
  )
})

/**
 * Reuses the classes of a real row, and is hidden from screen readers; the list's aria-busy tells
 * them about the first load.
 */
function RowSkeleton() {
  return (
    <div className="inbox-row" aria-hidden="true">
      <Skeleton circle w={36} h={36} />
      <span className="inbox-row-text is-loading">
        <Skeleton w="52%" h={12} />
        <Skeleton w="84%" h={10} />
      </span>
    </div>
  )
}
