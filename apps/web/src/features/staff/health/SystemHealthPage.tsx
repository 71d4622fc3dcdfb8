import { Button } from '@kelva/ui'
import { LoadErrorCallout, SettingsSkeleton } from '../../../shell/settingsKit'
import { StaffSectionHeader, useStaffI18n } from '../kit'
import { useSystemHealth } from './api'
import { SystemHealthDetails } from './SystemHealthDetails'

/** What the platform runs on, as the answering server sees it. */
export function SystemHealthPage() {
  const { t } = useStaffI18n()
  const { data, error, isFetching, refetch } = useSystemHealth()
  return (
    <>
      <StaffSectionHeader
        title={t('sections.health')}
        description={t('health.lead')}
        actions={
          <Button size="sm" variant="ghost" icon="refresh" loading={isFetching} onClick={() => void refetch()}>
            {t('health.refresh')}
          </Button>
        }
      />
      {/* An older answer may say that all is well when nothing answers any more. */}
      {error && <LoadErrorCallout error={error} onRetry={refetch} />}
      {!error && (data ? <SystemHealthDetails health={data} /> : <SettingsSkeleton rows={6} />)}
    </>
  )
}
