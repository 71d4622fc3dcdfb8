/*
 * Runs the audit log section: it holds the filters, asks for matching entries page by page, and
 * lists them. Person, action and target go into the request, while the date range is applied here
 * to the rows already loaded. EntryList relies on the entries coming newest first to decide when
 * loading more can't bring anything within the range. It also remembers which rows are open.
 */
import type { Snowflake } from '@kelva/contract/records'
import { isValidSnowflake } from '@kelva/contract/snowflake'
import { EmptyState } from '@kelva/ui'
import { useCallback, useMemo, useState } from 'react'
import { useAuditLog } from '../../../core/communities/communities'
import { useDebouncedValue } from '../../../core/hooks/useDebouncedValue'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { LoadedData } from '../../../shell/settingsKit'
import type { SectionProps } from '../sections'
import { AuditFilterBar, NO_AUDIT_FILTERS } from './AuditFilterBar'
import { AuditLogEntryRow } from './AuditLogEntryRow'
import { type AuditDateRange, isInAuditRange } from './auditEntries'
import { type AuditRow, useAuditRows, useSeenActors } from './useAuditRows'
import '../lists.css'
import './auditLog.css'

/**
 * How long typing has to pause before the target is used, so that half-typed identifiers don't
 * each cause a request.
 */
const TARGET_DELAY_MS = 400

/** The actions of the people who run the community, newest first. */
export function AuditLogSection({ communityId }: SectionProps) {
  const { t } = useCommunitySettingsI18n()
  const [filters, setFilters] = useState(NO_AUDIT_FILTERS)
  const { actorId, action, range } = filters
  const typed = filters.target.trim()
  const settled = useDebouncedValue(typed, TARGET_DELAY_MS)
  // An emptied field takes effect at once.
  const target = typed && settled
  // Checks the settled text, not the keystrokes. An empty target counts as valid because it means
  // no filter.
  const isTargetValid = target === '' || isValidSnowflake(target)
  const isFiltered = Boolean(actorId || action || target) || range !== 'all'

  // An invalid target is left out, so the request equals the one without a target and the list
  // stays filled while the field shows its error.
  const query = useAuditLog(communityId, {
    actorId: actorId || undefined,
    action: action || undefined,
    targetId: (isTargetValid && target) || undefined,
  })
  // Without the memo, the fallback would be a new empty array on each render, and anything that
  // depends on the identity of pages would be recomputed.
  const pages = useMemo(() => query.data?.pages ?? [], [query.data])
  const rows = useAuditRows(pages)
  const actors = useSeenActors(rows)
  return (
    <>
      <p className="qv-t-body qv-c-2 adm-list-lead">{t('audit.lead')}</p>
      <AuditFilterBar
        values={filters}
        onChange={setFilters}
        actors={actors}
        isTargetValid={isTargetValid}
        canClear={isFiltered}
      />
      <EntryList query={query} rows={rows} range={range} isFiltered={isFiltered} />
    </>
  )
}

interface EntryListProps {
  query: ReturnType<typeof useAuditLog>
  rows: readonly AuditRow[]
  range: AuditDateRange
  isFiltered: boolean
}

function EntryList({ query, rows, range, isFiltered }: EntryListProps) {
  const { t } = useCommunitySettingsI18n()
  // Kept by entry id, so rows stay open when more pages arrive or a filter hides them for a while.
  const [expanded, setExpanded] = useState<ReadonlySet<Snowflake>>(new Set())
  const toggle = useCallback(
    (id: Snowflake) =>
      setExpanded((open) => {
        // React compares state by identity, so a changed copy is needed; altering the old set in
        // place would not cause a render.
        const next = new Set(open)
        // Set.delete reports whether the id was there: true means the row was open and is now
        // closed, false means it must be opened.
        if (!next.delete(id)) next.add(id)
        return next
      }),
    [],
  )
  const shown = rows.filter(({ entry }) => isInAuditRange(entry.createdAt, range))
  // Taken from all loaded rows, not from the shown ones, which by definition lie within the range
  // and would never signal its end.
  const last = rows.at(-1)?.entry
  // The newest come first: behind an entry that is too old, all are.
  const hasNextPage = query.hasNextPage && (!last || isInAuditRange(last.createdAt, range))
  // The list is also drawn without rows while another page may follow, so that the button to load
  // it stays reachable. Otherwise the empty state depends on whether a filter is set.
  return (
    <LoadedData query={query} rows={8} avatars>
      {() =>
        shown.length > 0 || hasNextPage ? (
          <>
            <ol className="adm-rows" aria-label={t('audit.listLabel')}>
              {shown.map((row) => (
                <AuditLogEntryRow key={row.entry.id} {...row} expanded={expanded.has(row.entry.id)} onToggle={toggle} />
              ))}
            </ol>
            <LoadMore byPress query={{ ...query, hasNextPage }} label={t('states.loadMore')} />
          </>
        ) : isFiltered ? (
          <EmptyState
            kind="no-search-results"
            size={110}
            headingLevel={3}
            title={t('audit.noResults')}
            description={t('audit.noResultsHelp')}
          />
        ) : (
          <EmptyState
            kind="no-notifications"
            size={110}
            headingLevel={3}
            title={t('audit.emptyTitle')}
            description={t('audit.emptyDescription')}
          />
        )
      }
    </LoadedData>
  )
}
