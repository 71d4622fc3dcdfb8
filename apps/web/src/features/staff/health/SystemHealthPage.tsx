/*
 * Fetches the health report and hands it to the details once `StaffData` has it. The refresh
 * button and the timed polling share one query, so both update the same cached report.
 */
import { Button } from '@kelva/ui'
import { StaffData, StaffSectionHeader, useStaffI18n } from '../kit'
import { useSystemHealth } from './api'
import { SystemHealthDetails } from './SystemHealthDetails'

/** The services of the platform, as the answering server sees them. */
export function SystemHealthPage() {
  const { t } = useStaffI18n()
  // `isFetching` is true for background fetches too, so the button also shows its loading state
  // during a timed refresh.
  const query = useSystemHealth()
  return (
    <>
      <StaffSectionHeader
        title={t('sections.health')}
        description={t('health.lead')}
        actions={
          <Button
            size="sm"
            variant="ghost"
            icon="refresh"
            loading={query.isFetching}
            onClick={() => void query.refetch()}
          >
            {t('health.refresh')}
          </Button>
        }
      />
      <StaffData query={query} live rows={6}>
        {(health) => <SystemHealthDetails health={health} />}
      </StaffData>
    </>
  )
}
