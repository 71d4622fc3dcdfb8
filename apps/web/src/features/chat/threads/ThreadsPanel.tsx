/*
 * Lists a channel's threads under two tabs, with a text filter. Effects ask the thread store to
 * load, and the rows are worked out on each render from the store's records, so events that open,
 * close or delete a thread move it without another request. The tab and the filter belong to the
 * parent component, which passes them in and receives their changes. What the body shows depends
 * on the load status together with what is already known.
 */
import type { Snowflake, Thread } from '@kelva/contract/records'
import { foldForMatch } from '@kelva/shared/folding'
import { Button, Count, EmptyState, Icon, Input, Tabs } from '@kelva/ui'
import { type ReactNode, useEffect, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useAfterConnect } from '../../../core/gateway/useReady'
import { useLanguage } from '../../../core/texts/i18n'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { ThreadListSkeleton } from './ThreadListSkeleton'
import { ThreadRow } from './ThreadRow'
import { activeThreadsOf } from './threadRecords'
import { useThreadStore } from './threadStore'
import './threadList.css'

export type ThreadTab = 'active' | 'archived'

interface ThreadsPanelProps {
  parentId: Snowflake
  tab: ThreadTab
  onTabChange: (tab: ThreadTab) => void
  filter: string
  onFilterChange: (filter: string) => void
  /**
   * Decides only the hint in an empty list. The button for a new thread depends on `onCreate`,
   * which may be there when only private threads are allowed.
   */
  mayStartPublic: boolean
  /** Absent for those who may start no thread. */
  onCreate?: () => void
  onOpen: (thread: Thread) => void
}

/** The open and the archived threads of a channel. */
export function ThreadsPanel(props: ThreadsPanelProps) {
  const { parentId, tab, onTabChange, filter, onFilterChange, mayStartPublic, onCreate, onOpen } = props
  const { t } = useTranslation('threads')
  const locale = useLanguage()
  const byId = useThreadStore((state) => state.byId)
  const deleted = useThreadStore((state) => state.deleted)
  const activeStatus = useThreadStore((state) => state.active[parentId])
  const archive = useThreadStore((state) => state.archived[parentId])
  const { loadActive, loadArchived } = useThreadStore.getState()

  // The retry after an error. For the archive it asks for the first page again.
  const load = () => void (tab === 'active' ? loadActive(parentId) : loadArchived(parentId))
  // Runs on either tab, because the label of the active tab shows the number of open threads.
  useEffect(() => void loadActive(parentId), [parentId, loadActive])
  // The archive is requested only once its tab is chosen.
  useEffect(() => {
    if (tab === 'archived') void loadArchived(parentId)
  }, [tab, parentId, loadArchived])
  // A new session has forgotten all threads, and without a connection none could be loaded.
  useAfterConnect(() => {
    void loadActive(parentId)
    if (tab === 'archived') void loadArchived(parentId)
  })

  const active = useMemo(() => activeThreadsOf(parentId, byId, deleted), [parentId, byId, deleted])
  // The archive keeps identifiers in the order of its pages. One whose record is gone, deleted or
  // open again is skipped: of 9, 8 and 7, with 8 reopened, 9 and 7 remain.
  const threads =
    tab === 'active'
      ? active
      : (archive?.ids ?? []).flatMap((id) => (byId[id]?.archived && !deleted[id] ? byId[id] : []))
  // Before the first effect has run there is no status. Counting that as loading avoids a flash of
  // the empty state.
  const status = (tab === 'active' ? activeStatus : archive?.status) ?? 'loading'
  // Both sides are folded the same way before they are compared. A filter of spaces alone becomes
  // empty and hides nothing.
  const wanted = foldForMatch(filter.trim())
  const shown = wanted ? threads.filter(({ name }) => foldForMatch(name).includes(wanted)) : threads

  function body(): ReactNode {
    // Tests the unfiltered list: known threads stay visible during a reload, and a filter without
    // a match is not taken for loading.
    if (status === 'loading' && threads.length === 0) return <ThreadListSkeleton />
    // An error replaces the body only when there is no row to keep. If archived rows are shown,
    // LoadMore below them reports it.
    if (status === 'error' && shown.length === 0) {
      return (
        <div className="thr-error" role="alert">
          <p>{t('popover.error')}</p>
          <Button size="sm" variant="secondary" onClick={load}>
            {t('popover.retry')}
          </Button>
        </div>
      )
    }
    if (shown.length === 0) return <NoThreads tab={tab} isFiltered={wanted !== ''} mayStart={mayStartPublic} />
    return (
      <ul className="thr-list" aria-label={t(`popover.${tab}`)}>
        {shown.map((thread) => (
          <ThreadRow key={thread.id} thread={thread} locale={locale} onOpen={onOpen} />
        ))}
      </ul>
    )
  }

  return (
    <div className="thr-panel">
      <div className="thr-head">
        <h2>
          <Icon name="thread" size={18} />
          {t('popover.title')}
        </h2>
        {onCreate && (
          <Button size="sm" icon="plus" onClick={onCreate}>
            {t('popover.create')}
          </Button>
        )}
      </div>
      <Tabs
        variant="underline"
        label={t('popover.tabs')}
        idPrefix="threads"
        value={tab}
        onValueChange={onTabChange}
        items={[
          {
            value: 'active',
            label: (
              <>
                {t('popover.active')}
                {active.length > 0 && <Count quiet>{active.length}</Count>}
              </>
            ),
          },
          { value: 'archived', label: t('popover.archived') },
        ]}
      />
      <Input
        size="sm"
        icon="search"
        type="search"
        aria-label={t('popover.filter')}
        placeholder={t('popover.filter')}
        value={filter}
        onChange={(event) => onFilterChange(event.target.value)}
      />
      <div className="thr-body" role="tabpanel" id={`threads-panel-${tab}`} aria-labelledby={`threads-tab-${tab}`}>
        {body()}
        {tab === 'archived' && shown.length > 0 && (
          <LoadMore
            byPress
            label={t('popover.loadMore')}
            errorText={() => t('popover.error')}
            query={{
              error: null,
              hasNextPage: archive?.hasMore ?? false,
              isFetching: status === 'loading',
              isFetchingNextPage: status === 'loading',
              isFetchNextPageError: status === 'error',
              // `true` continues from the stored cursor; without it the first page would replace
              // the list.
              fetchNextPage: () => loadArchived(parentId, true),
            }}
          />
        )}
      </div>
    </div>
  )
}

function NoThreads({ tab, isFiltered, mayStart }: { tab: ThreadTab; isFiltered: boolean; mayStart: boolean }) {
  const { t } = useTranslation('threads')
  // The archive has its own hint. On the active tab the invitation to start a thread goes only to
  // those who may start a public one. A filter without a match suppresses both.
  const hint = tab === 'archived' ? t('popover.noArchived') : mayStart ? t('popover.emptyCreate') : undefined
  return (
    <EmptyState
      kind="no-threads"
      size={110}
      headingLevel={3}
      title={isFiltered ? t('popover.noMatch') : undefined}
      description={isFiltered ? null : hint}
    />
  )
}
