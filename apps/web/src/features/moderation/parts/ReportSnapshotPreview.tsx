/*
 * Shows the copy of the content that a report carries, without looking up its present state. The
 * target type picks the branch, and each branch also needs its own part of the snapshot; if that
 * part is absent, control falls through to the "unavailable" text. Messages go to
 * `ModerationMessagePreview`, while users, communities and salons get a short block here.
 */
import type { Report, ReportSnapshot } from '@kelva/contract/moderation'
import { Avatar, Icon } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { ModerationMessagePreview } from './ModerationMessagePreview'
import { isWebhookId, toAuthorRef, toAvatarPerson } from './people'
import { useModerationI18n } from './texts'
import './parts.css'

interface ReportSnapshotPreviewProps {
  report: Pick<Report, 'targetType' | 'snapshot'>
  compact?: boolean
}

/** The reported content, as it was at that moment. */
export function ReportSnapshotPreview({ report, compact = false }: ReportSnapshotPreviewProps) {
  const { t } = useModerationI18n()
  const { targetType, snapshot } = report
  const { message, author, user, member, community, cinema } = snapshot
  // A message can be present without its author; the preview then gets null and shows an unknown
  // user. The webhook badge depends on the prefix of the author's id.
  if (targetType === 'MESSAGE' && message) {
    return (
      <ModerationMessagePreview
        {...message}
        author={author ? toAuthorRef(author) : null}
        authorBadge={author && isWebhookId(author.id) ? t('preview.webhook') : undefined}
        compact={compact}
      />
    )
  }
  // The nickname wins over the display name, and `||` makes an empty nickname fall back too. The
  // biography is left out in the compact form.
  if (targetType === 'USER' && user) {
    return (
      <div className="mod-subject">
        <Avatar person={toAvatarPerson(toAuthorRef(user))} size={compact ? 24 : 40} decorative />
        <div className="mod-subject-text">
          <span className="qv-t-label">{member?.nickname || user.displayName}</span>{' '}
          <span className="qv-t-caption qv-c-3">@{user.username}</span>
          {!compact && user.bio && <p className="qv-t-sm qv-c-2">{user.bio}</p>}
        </div>
      </div>
    )
  }
  if (targetType === 'COMMUNITY' && community) {
    return (
      <div className="mod-subject">
        <Icon name="communities" size={compact ? 14 : 18} />
        <span className="qv-t-label">{community.name}</span>
        {!compact && (
          <span className="qv-t-caption qv-c-3">{t('preview.members', { count: community.memberCount })}</span>
        )}
      </div>
    )
  }
  // The title comes first, then the name, then a general text, so the label is not blank when both
  // are null or empty.
  if (targetType === 'CINEMA_SALON' && cinema) {
    return (
      <div className="mod-subject">
        <Icon name="film" size={compact ? 14 : 18} />
        <div className="mod-subject-text">
          <span className="qv-t-label">{cinema.title || cinema.name || t('preview.salon')}</span>
          {!compact && <p className="qv-t-caption qv-c-3">{salonFacts(cinema, t)}</p>}
        </div>
      </div>
    )
  }
  return <p className="qv-t-caption qv-c-3">{t('preview.unavailable')}</p>
}

/**
 * Joins the facts that exist and drops the empty ones. A YouTube salon with id `abc`, no
 * community, channel or owner, and 3 members keeps only its first and last entries, so no stray
 * separator appears. The community's name hides the channel's when both are present.
 */
function salonFacts(salon: NonNullable<ReportSnapshot['cinema']>, t: TFunction): string {
  const { sourceType, youtubeId, communityName, channelName, owner, memberCount } = salon
  return [
    t(`preview.salonSource.${sourceType}`, { id: youtubeId }),
    communityName || channelName,
    owner && t('preview.salonOwner', { name: owner.displayName }),
    t('preview.salonMembers', { count: memberCount }),
  ]
    .filter(Boolean)
    .join(' · ')
}
