import type { ReportTargetType } from '@kelva/contract/moderation'
import { IconButton, Segmented, SelectField } from '@kelva/ui'
import type { ReportSource } from '../keys'
import { useModerationI18n } from '../parts/texts'
import { REPORT_SEVERITY_ORDER, REPORT_STATUS_FILTERS, type ReportFilters } from '../reportFilters'

/** What comes to each queue; a salon only by its address. */
const OFFERED_TYPES: Record<ReportSource['kind'], readonly ReportTargetType[]> = {
  community: ['MESSAGE', 'USER'],
  staff: ['MESSAGE', 'USER', 'COMMUNITY'],
}

interface QueueFiltersProps {
  source: ReportSource
  filters: ReportFilters
  /** Hears what has changed. */
  onFilters: (changes: Partial<ReportFilters>) => void
  isFetching: boolean
  onRefresh: () => void
}

export function QueueFilters({ source, filters, onFilters, isFetching, onRefresh }: QueueFiltersProps) {
  const { t } = useModerationI18n()
  const offered = OFFERED_TYPES[source.kind]
  // An address may ask for another one, and whoever reads it must be able to choose anew.
  const types = filters.type && !offered.includes(filters.type) ? [...offered, filters.type] : offered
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
