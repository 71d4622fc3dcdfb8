/** The cards of the dashboard, each for one question. */

import type { ModerationSummary } from '@kelva/contract/moderation'
import { hasPermission, PERMISSION_FLAGS, type PermissionName } from '@kelva/contract/permissions'
import type { Snowflake } from '@kelva/contract/records'
import { Avatar, Icon } from '@kelva/ui'
import type { IconName } from '@kelva/ui/icons'
import type { ReactNode } from 'react'
import { selectRealPermissions } from '../../../core/communities/rolePreview'
import { useGatewayStore } from '../../../core/realtime/store'
import { RelativeTime } from '../../../shell/parts/dates'
import { SettingsSectionLink } from '../../../shell/settingsKit'
import { CaseTypeBadge, SeverityBadge } from '../parts/badges'
import { type ModerationNames, toAvatarPerson, toModerationUser } from '../parts/people'
import { useModerationI18n } from '../parts/texts'
import { REPORT_SEVERITY_ORDER } from '../reportFilters'

const SHOWN = 5

interface CardProps {
  communityId: Snowflake
  summary: ModerationSummary
  name: ModerationNames['name']
  onOpenUser: (userId: Snowflake) => void
}

export function OpenReportsCard({ summary: { reports } }: CardProps) {
  const { t } = useModerationI18n()
  const { open, reviewing, bySeverity } = reports
  return (
    <Card id="open" icon="report" title={t('dashboard.openReports')}>
      <Statistic value={open} label={t('dashboard.openSplit', { open: open - reviewing, reviewing })} />
      <ul className="mod-severities" aria-label={t('dashboard.bySeverity')}>
        {REPORT_SEVERITY_ORDER.map((severity) => (
          <li key={severity}>
            <SeverityBadge severity={severity} />
            <span className={bySeverity[severity] > 0 ? 'qv-t-label' : 'qv-t-sm qv-c-3'}>{bySeverity[severity]}</span>
          </li>
        ))}
      </ul>
    </Card>
  )
}

export function RecentActionsCard({ communityId, summary: { recentActions }, name, onOpenUser }: CardProps) {
  const { t } = useModerationI18n()
  return (
    <Card
      id="recent"
      icon="activity"
      title={t('dashboard.recentActions')}
      foot={
        <SectionWay communityId={communityId} section="audit-log" needs="VIEW_AUDIT_LOG">
          {t('dashboard.auditLink')}
        </SectionWay>
      }
    >
      {recentActions.length === 0 && <p className="qv-t-sm qv-c-3">{t('dashboard.noActions')}</p>}
      <ul className="mod-card-rows">
        {recentActions.slice(0, SHOWN).map(({ id, type, target, targetUserId, moderatorId, createdAt }) => (
          <li key={id}>
            <div className="mod-card-line">
              <CaseTypeBadge type={type} />
              <PersonButton userId={targetUserId} onOpen={onOpenUser}>
                {target?.displayName ?? name(targetUserId)}
              </PersonButton>
            </div>
            <div className="qv-t-caption qv-c-3">
              {name(moderatorId)} · <RelativeTime date={createdAt} />
            </div>
          </li>
        ))}
      </ul>
    </Card>
  )
}

export function TimeoutsCard({ summary: { timeouts }, name, onOpenUser }: CardProps) {
  const { t } = useModerationI18n()
  return (
    <Card id="timeouts" icon="clock" title={t('dashboard.timeouts')}>
      <Statistic value={timeouts.active} label={t('dashboard.activeTimeouts')} />
      <ul className="mod-card-rows">
        {timeouts.members.slice(0, SHOWN).map(({ user, until }) => (
          <li key={user.id}>
            <div className="mod-card-line">
              <Avatar person={toAvatarPerson(toModerationUser(user))} size={20} decorative />
              <PersonButton userId={user.id} onOpen={onOpenUser}>
                {name(user.id)}
              </PersonButton>
            </div>
            <div className="qv-t-caption qv-c-3">
              {t('dashboard.until')} <RelativeTime date={until} />
            </div>
          </li>
        ))}
      </ul>
    </Card>
  )
}

export function BansCard({ communityId, summary: { bans } }: CardProps) {
  const { t } = useModerationI18n()
  return (
    <Card
      id="bans"
      icon="block"
      title={t('dashboard.bans')}
      foot={
        <SectionWay communityId={communityId} section="bans" needs="BAN_MEMBERS">
          {t('dashboard.bansLink')}
        </SectionWay>
      }
    >
      <div className="mod-stats">
        <Statistic value={bans.total} label={t('dashboard.bansTotal')} />
        <Statistic value={bans.last7d} label={t('dashboard.last7d')} />
      </div>
    </Card>
  )
}

export function AutoModCard({ communityId, summary: { automod } }: CardProps) {
  const { t } = useModerationI18n()
  const { actions7d, blocked7d, alerts7d, timeouts7d, rules, enabledRules } = automod
  const facts = [
    [t('dashboard.blocked'), blocked7d],
    [t('dashboard.alerts'), alerts7d],
    [t('dashboard.autoTimeouts'), timeouts7d],
    [t('dashboard.rules'), t('dashboard.rulesValue', { enabled: enabledRules, total: rules })],
  ] as const
  return (
    <Card
      id="automod"
      icon="shield"
      title={t('dashboard.automod')}
      foot={
        <SectionWay communityId={communityId} section="security" needs="MANAGE_COMMUNITY">
          {t('dashboard.automodLink')}
        </SectionWay>
      }
    >
      <Statistic value={actions7d} label={t('dashboard.automodActions')} />
      <dl className="mod-pairs qv-t-sm">
        {facts.map(([label, value]) => (
          <div key={label}>
            <dt className="qv-c-3">{label}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
    </Card>
  )
}

export function ModeratorsCard({ summary: { moderators }, name }: CardProps) {
  const { t } = useModerationI18n()
  return (
    <Card id="mods" icon="moderator" title={t('dashboard.moderators')}>
      {moderators.length === 0 && <p className="qv-t-sm qv-c-3">{t('dashboard.noModerators')}</p>}
      <ol className="mod-card-rows">
        {moderators.slice(0, SHOWN).map(({ moderatorId, user, actions }) => (
          <li key={moderatorId} className="mod-subject">
            <Avatar
              person={user && toAvatarPerson(toModerationUser(user))}
              name={name(moderatorId)}
              size={20}
              decorative
            />
            <span className="qv-t-sm qv-truncate">{user?.displayName ?? name(moderatorId)}</span>
            <span className="qv-t-caption qv-c-3 mod-end">{t('dashboard.actionsCount', { count: actions })}</span>
          </li>
        ))}
      </ol>
    </Card>
  )
}

// ── Parts of the cards ──────────────────────────────────────────────────────────────────────────────────────────────

interface FrameProps {
  id: string
  icon: IconName
  title: string
  foot?: ReactNode
  children: ReactNode
}

function Card({ id, icon, title, foot, children }: FrameProps) {
  return (
    <section className={`qv-card mod-card mod-card--${id}`} aria-labelledby={`mod-card-${id}`}>
      <h3 id={`mod-card-${id}`} className="qv-t-label mod-card-title">
        <Icon name={icon} size={16} />
        {title}
      </h3>
      {children}
      {foot}
    </section>
  )
}

function Statistic({ value, label }: { value: number; label: string }) {
  return (
    <div>
      <div className="qv-t-h2">{value.toLocaleString()}</div>
      <div className="qv-t-caption qv-c-3">{label}</div>
    </div>
  )
}

interface PersonButtonProps {
  userId: Snowflake
  onOpen: (userId: Snowflake) => void
  children: ReactNode
}

function PersonButton({ userId, onOpen, children }: PersonButtonProps) {
  return (
    <button type="button" data-person={userId} className="mod-person qv-t-sm" onClick={() => onOpen(userId)}>
      {children}
    </button>
  )
}

interface SectionWayProps {
  communityId: Snowflake
  section: string
  needs: PermissionName
  children: ReactNode
}

/** Links to another settings section, for people who may see it. */
function SectionWay({ communityId, section, needs, children }: SectionWayProps) {
  const isOffered = useGatewayStore((state) =>
    hasPermission(selectRealPermissions(state, communityId), PERMISSION_FLAGS[needs]),
  )
  if (!isOffered) return null
  return (
    <SettingsSectionLink communityId={communityId} section={section} className="mod-card-foot qv-t-sm">
      {children}
    </SettingsSectionLink>
  )
}
