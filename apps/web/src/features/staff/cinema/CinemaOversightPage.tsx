/*
 * Shows figures about the cinema for a time range that the viewer picks, and below them the
 * suspended communities. The chosen number of days is local state and goes into the query, so
 * another range means another request. One answer feeds both the tiles and the list of
 * suspensions.
 */
import { STAFF_RANGE_DAYS, STAFF_RANGE_DEFAULT, type StaffRangeDays } from '@kelva/contract/staff/choices'
import { Segmented } from '@kelva/ui'
import { useState } from 'react'
import { StaffData, StaffSectionHeader, useStaffI18n } from '../kit'
import { useCinemaOverview } from './api'
import { CinemaTiles } from './CinemaTiles'
import { SuspendedSalons } from './SuspendedSalons'

/** Numbers about watching together, and the communities that may not open salons. */
export function CinemaOversightPage() {
  const { t } = useStaffI18n()
  // A number here but a string in the segmented control. The cast back holds because the options
  // come from STAFF_RANGE_DAYS alone.
  const [days, setDays] = useState<StaffRangeDays>(STAFF_RANGE_DEFAULT)
  const query = useCinemaOverview(days)
  return (
    <>
      <StaffSectionHeader
        title={t('sections.cinema')}
        description={t('cinema.lead')}
        actions={
          <Segmented
            label={t('overview.range.label')}
            value={String(days)}
            options={STAFF_RANGE_DAYS.map((count) => ({
              value: String(count),
              label: t('overview.range.days', { count }),
            }))}
            onValueChange={(value) => setDays(Number(value) as StaffRangeDays)}
          />
        }
      />
      <StaffData query={query} rows={4}>
        {(overview) => (
          <>
            <CinemaTiles overview={overview} />
            <SuspendedSalons communities={overview.suspended} />
          </>
        )}
      </StaffData>
    </>
  )
}
