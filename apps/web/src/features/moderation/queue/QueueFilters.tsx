/*
 * Draws the controls that narrow a report queue by status, severity and type. It holds no filter
 * state: the current values come in through `filters`, and each control reports just the field it
 * changed through `onFilters`, so the caller has to merge it with the others. The kind of source
 * decides which types are offered and whether there is a refresh button.
 */
import type { ReportTargetType } from '@kelva/contract/moderation'
import { IconButton, Segmented, SelectField } from '@kelva/ui'
import type { ReportSource } from '../keys'
import { useModerationI18n } from '../parts/texts'
import { REPORT_SEVERITY_ORDER, REPORT_STATUS_FILTERS, type ReportFilters } from '../reportFilters'

/** The types in each queue; a salon can be chosen only through the address. */
const OFFERED_TYPES: Record<ReportSource['kind'], readonly ReportTargetType[]> = {
  community: ['MESSAGE', 'USER'],
  staff: ['MESSAGE', 'USER', 'COMMUNITY'],
}

interface QueueFiltersProps {
  source: ReportSource
  filters: ReportFilters
  /** Called with the changed filters. */
  onFilters: (changes: Partial<ReportFilters>) => void
  /**
   * Disables the refresh button while true, so a second click cannot ask again during a fetch.
   */
  isFetching: boolean
  onRefresh: () => void
}

export function QueueFilters({ source, filters, onFilters, isFetching, onRefresh }: QueueFiltersProps) {
  const { t } = useModerationI18n()
  // For a community this is MESSAGE and USER. If the filter is CINEMA_SALON, the list below
  // becomes those two plus CINEMA_SALON; without that, the select would hold a value that none of
  // its options has.
  const offered = OFFERED_TYPES[source.kind]
  // The address may name another type, which then needs its own option.
  const types = filters.type && !offered.includes(filters.type) ? [...offered, filters.type] : offered
  // In both selects the empty string means no restriction. The DOM gives plain strings, and the
  // casts to filter types hold because every option is either empty or a value from the typed
  // lists. A community's queue has no refresh button, so `isFetching` and `onRefresh` matter only
  // to staff.
  return (
    <search className="mod-filters" aria-label={t('queue.filters')}>
      <Segmented
        label={t('queue.status')}
        value={filters.status}
        onValueChange={(status) => onFilters({ status })}
        options={REPORT_STATUS_FILTERS.map((status) => ({ value: status, label: t(`queue.statusFilter.${status}`) }))}
      />
      <SelectField
        label={t('queue.severity')}
        value={filters.severity}
        onChange={({ target }) => onFilters({ severity: target.value as ReportFilters['severity'] })}
      >
        <option value="">{t('queue.allSeverities')}</option>
        {REPORT_SEVERITY_ORDER.map((severity) => (
          <option key={severity} value={severity}>
            {t(`severity.${severity}`)}
          </option>
        ))}
      </SelectField>
      <SelectField
        label={t('queue.type')}
        value={filters.type}
        onChange={({ target }) => onFilters({ type: target.value as ReportFilters['type'] })}
      >
        <option value="">{t('queue.allTypes')}</option>
        {types.map((type) => (
          <option key={type} value={type}>
            {t(`targetType.${type}`)}
          </option>
        ))}
      </SelectField>
      {source.kind === 'staff' && (
        <IconButton icon="refresh" label={t('queue.refresh')} disabled={isFetching} onClick={onRefresh} />
      )}
    </search>
  )
}
