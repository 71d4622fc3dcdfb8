/*
 * Keeps the chosen range, loads its overview and lays out the sections that the answer contains.
 * The range switch sits in the header, outside StaffData, so it stays usable while loading and
 * after an error. On a change of range the previous answer stands in as placeholder data, and
 * OverviewBody marks it as outdated until the new one arrives.
 */
import { STAFF_RANGE_DAYS, STAFF_RANGE_DEFAULT, type StaffRangeDays } from '@kelva/contract/staff/choices'
import type { StaffOverview } from '@kelva/contract/staff/overview'
import { joinClassNames, Segmented } from '@kelva/ui'
import { useState } from 'react'
import { RelativeTime } from '../../../shell/parts/dates'
import { StaffData, StaffSectionHeader, useStaffI18n } from '../kit'
import { useStaffOverview } from './api'
import { StaffDesktopVersions } from './StaffDesktopVersions'
import { StaffHealthStrip } from './StaffHealthStrip'
import { StaffKpiTiles } from './StaffKpiTiles'
import { StaffNewestUsers, StaffRecentAudit, StaffTopCommunities } from './StaffLists'
import { StaffQuickLinks } from './StaffQuickLinks'
import { StaffTrends } from './StaffTrends'
import { StaffWorkQueue } from './StaffWorkQueue'
import './overview.css'

/** The platform at a glance: its state, its growth and the open tasks. */
export function StaffOverviewPage() {
  const { t } = useStaffI18n()
  const [days, setDays] = useState<StaffRangeDays>(STAFF_RANGE_DEFAULT)
  const query = useStaffOverview(days)
  // A failed refresh can leave both data and error set, which is why the header checks both before
  // it shows the time of computation.
  const { data, error, isPlaceholderData } = query
  // Segmented works with strings, so the days are converted on the way in and back to a number on
  // change. The cast holds because the options come from STAFF_RANGE_DAYS.
  return (
    <>
      <StaffSectionHeader
        title={t('sections.overview')}
        description={t('overview.lead')}
        actions={
          <>
            {data && !error && <ComputedAt date={data.rolledUpAt} />}
            <Segmented
              label={t('overview.range.label')}
              value={String(days)}
              options={STAFF_RANGE_DAYS.map((count) => ({
                value: String(count),
                label: t('overview.range.days', { count }),
              }))}
              onValueChange={(value) => setDays(Number(value) as StaffRangeDays)}
            />
          </>
        }
      />
      <StaffData query={query} live rows={5}>
        {(overview) => <OverviewBody overview={overview} isOutdated={isPlaceholderData} />}
      </StaffData>
    </>
  )
}

/**
 * A null date means that the figures haven't been rolled up yet, which is said in words.
 */
function ComputedAt({ date }: { date: string | null }) {
  const { t } = useStaffI18n()
  return (
    <span className="qv-t-caption qv-c-3">
      {date ? (
        <>
          {t('overview.updated')} <RelativeTime date={date} />
        </>
      ) : (
        t('overview.notComputed')
      )}
    </span>
  )
}

/**
 * Children take their range from the overview, not from the switch. After a change from 30 to 7
 * days, the headings keep saying 30 as long as the old numbers are shown.
 */
function OverviewBody({ overview, isOutdated }: { overview: StaffOverview; isOutdated: boolean }) {
  // A null section is left out, whereas an empty list is truthy and still shows its panel with the
  // empty text.
  const { health, topCommunities, newestUsers, recentAudit } = overview
  return (
    <div className={joinClassNames('staff-overview', isOutdated && 'is-outdated')} aria-busy={isOutdated}>
      <StaffQuickLinks />
      {health && <StaffHealthStrip health={health} />}
      <StaffKpiTiles overview={overview} />
      <StaffTrends overview={overview} />
      <div className="staff-overview-pair">
        <StaffWorkQueue overview={overview} />
        <StaffDesktopVersions overview={overview} />
      </div>
      {(topCommunities || newestUsers || recentAudit) && (
        <div className="staff-overview-lists">
          {topCommunities && <StaffTopCommunities communities={topCommunities} days={overview.range} />}
          {newestUsers && <StaffNewestUsers users={newestUsers} />}
          {recentAudit && <StaffRecentAudit entries={recentAudit} />}
        </div>
      )}
    </div>
  )
}
