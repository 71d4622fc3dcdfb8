import type { ModerationSummary } from '@kelva/contract/moderation'
import type { Snowflake, User } from '@kelva/contract/records'
import { Skeleton } from '@kelva/ui'
import { useMemo } from 'react'
import { useMissingMembers } from '../../../core/people/useMissingMembers'
import { LoadErrorCallout } from '../../../shell/settingsKit'
import { useModerationSummary } from '../api'
import { useModerationNames } from '../parts/people'
import { useModerationI18n } from '../parts/texts'
import { AutoModCard, BansCard, ModeratorsCard, OpenReportsCard, RecentActionsCard, TimeoutsCard } from './cards'
import { RaidLine } from './RaidLine'
import './dashboard.css'

interface ModerationDashboardProps {
  communityId: Snowflake
  onOpenUser: (userId: Snowflake) => void
}

/** The present state of moderation in a community. */
export function ModerationDashboard({ communityId, onOpenUser }: ModerationDashboardProps) {
  const { t } = useModerationI18n()
  const { data: summary, error, refetch } = useModerationSummary(communityId)
  const users = useMemo(() => usersOf(summary), [summary])
  const { name } = useModerationNames(communityId, users)
  // For their names in this community.
  useMissingMembers(
    communityId,
    useMemo(() => users.map(({ id }) => id), [users]),
  )
  if (!summary) {
    if (error) return <LoadErrorCallout error={error} onRetry={refetch} />
    return (
      <div className="mod-cards" role="status" aria-busy="true" aria-label={t('dashboard.loading')}>
        {Array.from({ length: 6 }, (_, i) => (
          <div key={i} className="qv-card mod-card">
            <Skeleton w="50%" h={12} />
            <Skeleton w="80%" h={28} />
          </div>
        ))}
      </div>
    )
  }
  const card = { communityId, summary, name, onOpenUser }
  return (
    <div className="mod-dashboard">
      <div className="mod-cards">
        <OpenReportsCard {...card} />
        <RecentActionsCard {...card} />
        <TimeoutsCard {...card} />
        <BansCard {...card} />
        <AutoModCard {...card} />
        <ModeratorsCard {...card} />
      </div>
      <RaidLine raid={summary.raid} />
    </div>
  )
}

function usersOf(summary: ModerationSummary | undefined): User[] {
  if (!summary) return []
  const { recentActions, timeouts, moderators } = summary
  return [
    ...recentActions.flatMap(({ target, moderator }) => [target, moderator]),
    ...timeouts.members.map(({ user }) => user),
    ...moderators.map(({ user }) => user),
  ].filter((user) => user != null)
}
