import type { CaseCounts, ModerationUserRecord } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { Avatar, Badge, Icon } from '@kelva/ui'
import { useGatewayStore } from '../../../core/realtime/store'
import { RelativeTime, useDateText } from '../../../shell/parts/dates'
import { isNewAccount } from '../actionRules'
import { Facts } from '../parts/Facts'
import { ModerationPanel } from '../parts/ModerationPanel'
import { toAvatarPerson, toModerationUser } from '../parts/people'
import { useModerationI18n } from '../parts/texts'
import { RoleBadges } from './RoleBadges'

const CASE_COUNT_ORDER = [
  'warnings',
  'timeouts',
  'kicks',
  'bans',
  'notes',
  'messageDeletes',
] as const satisfies readonly (keyof CaseCounts)[]

/** The end of a time-out that still runs. */
export function runningTimeout({ member }: Pick<ModerationUserRecord, 'member'>): string | null {
  const until = member?.timeoutUntil
  return until && Date.parse(until) > Date.now() ? until : null
}

interface MemberCardProps {
  communityId: Snowflake
  record: ModerationUserRecord
}

/** The person's membership in the community, and the number of earlier cases. */
export function MemberCard({ communityId, record }: MemberCardProps) {
  const { t } = useModerationI18n()
  const { full } = useDateText()
  const isOwner = useGatewayStore((state) => state.communities[communityId]?.ownerId === record.user.id)
  const { user, member, ban, accountCreatedAt, openReports, counts } = record
  const until = runningTimeout(record)
  return (
    <ModerationPanel id="mod-user" title={t('case.userTitle')}>
      <div className="mod-subject">
        <Avatar person={toAvatarPerson(toModerationUser(user))} size={48} decorative />
        <div className="mod-subject-text">
          <div className="qv-t-label">{member?.nickname || user.displayName}</div>
          <div className="qv-t-caption qv-c-3">
            {`@${user.username}${member?.nickname ? ` · ${user.displayName}` : ''}`}
          </div>
        </div>
      </div>
      <div className="mod-badges">
        {isNewAccount(accountCreatedAt) && (
          <Badge tone="warning" icon="info">
            {t('case.newAccount')}
          </Badge>
        )}
        {user.bot && <Badge tone="bot">{t('preview.bot')}</Badge>}
        {isOwner && <Badge tone="accent">{t('case.owner')}</Badge>}
        {ban && (
          <Badge tone="danger" icon="block">
            {t('case.bannedBadge')}
          </Badge>
        )}
        {until && (
          <Badge tone="warning" icon="clock">
            {t('case.timedOutBadge')}
          </Badge>
        )}
        {!member && !ban && <Badge tone="outline">{t('case.notMember')}</Badge>}
      </div>
      <Facts
        facts={[
          [t('case.accountCreated'), <RelativeTime key="created" date={accountCreatedAt} />],
          [t('case.joined'), member && <RelativeTime date={member.joinedAt} />],
          [t('case.roles'), member && <RoleBadges communityId={communityId} roleIds={member.roleIds} />],
          [t('case.openReports'), String(openReports)],
        ]}
      />
      {until && (
        <p className="mod-state is-warning qv-t-sm">
          <Icon name="clock" size={16} />
          {t('case.timedOutUntil', { date: full(until) })}
        </p>
      )}
      {ban && (
        <p className="mod-state is-danger qv-t-sm">
          <Icon name="block" size={16} />
          {ban.reason ? t('case.bannedReason', { reason: ban.reason }) : t('case.banned')}
        </p>
      )}
      <ul className="mod-counts" aria-label={t('case.countsLabel')}>
        {CASE_COUNT_ORDER.map((key) => (
          <li key={key}>
            <span className="qv-t-h3">{counts[key]}</span>{' '}
            <span className="qv-t-caption qv-c-3">{t(`counts.${key}`)}</span>
          </li>
        ))}
      </ul>
    </ModerationPanel>
  )
}
