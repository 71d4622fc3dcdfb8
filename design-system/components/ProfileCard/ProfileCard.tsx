import { joinFacts } from '@kelva/shared/writingDirection'
import type { CSSProperties, ReactNode } from 'react'
import { usePluralText } from '../../counts'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { PROFILE_BADGE_ICONS, type ProfileBadgeId } from '../../profileBadges'
import type { CommunityView, ImageRef, PersonView } from '../../views'
import { ActivityCard, type ActivityCardProps } from '../ActivityCard/ActivityCard'
import { Avatar } from '../Avatar/Avatar'
import { Badge } from '../Badge/Badge'
import { Chip } from '../Chip/Chip'
import { CommunityIcon } from '../CommunityIcon/CommunityIcon'
import { Cover } from '../Cover/Cover'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import { PresenceLabel } from '../PresenceDot/PresenceDot'
import { Tooltip } from '../Tooltip/Tooltip'
import { NoteField } from './NoteField'
import { QuickMessage } from './QuickMessage'
import './ProfileCard.css'

const BANNER_SEED = 3
const SHOWN_COMMUNITIES = 3

/** A badge that the card has no text for. */
export interface ProfileBadge {
  id: string
  icon: IconName
  label: string
}

export interface ProfileCardProps {
  person: PersonView
  banner?: ImageRef | null
  badges?: readonly (ProfileBadgeId | ProfileBadge)[]
  customStatus?: string | null
  pronouns?: string | null
  bio?: ReactNode
  tags?: readonly string[]
  /** The person's own activity if absent; null for none. */
  activity?: ActivityCardProps['activity'] | null
  /** How far the activity is, in percent. */
  activityProgress?: number
  roles?: readonly { id?: string; name: string; color: string | null }[]
  /** Shows the button that adds a role. */
  onEditRoles?: () => void
  mutualCommunities?: readonly Pick<CommunityView, 'id' | 'name' | 'icon'>[]
  /** The total, if the list holds only some of them. */
  mutualCommunityCount?: number
  mutualFriendCount?: number
  /** The reader's own note. */
  note?: string | null
  /** Saves a changed note when its field is left, also when the card goes away with it; rejects when it could not. */
  onNoteChange?: (note: string) => Promise<unknown>
  /** Shows a field for one message. What was typed stays when the promise rejects. */
  onSendMessage?: (text: string) => unknown
  /** Turn off where the card is a part of a page or of another layer. */
  dialog?: boolean
  className?: string
  style?: CSSProperties
}

/** The compact picture of a person. A `--profile-accent` around it colours its banner and the ring of its avatar. */
export function ProfileCard({
  person,
  banner,
  badges = [],
  customStatus,
  pronouns,
  bio,
  tags = [],
  activity = person.activity,
  activityProgress,
  roles = [],
  onEditRoles,
  mutualCommunities = [],
  mutualCommunityCount = mutualCommunities.length,
  mutualFriendCount = 0,
  note,
  onNoteChange,
  onSendMessage,
  dialog = true,
  className,
  style,
}: ProfileCardProps) {
  const text = useUiText()
  return (
    <article
      className={joinClassNames('qv-pcard', className)}
      style={style}
      {...(dialog && { role: 'dialog', 'aria-label': text('identity.profile.label', { name: person.name }) })}
    >
      <div className="qv-pcard-banner">
        <Cover image={banner} seed={BANNER_SEED} />
        {badges.length > 0 && <Badges badges={badges} />}
      </div>
      <Avatar person={person} size={84} status={person.status} decorative className="qv-pcard-avatar" />
      <div className="qv-pcard-body">
        {customStatus && <div className="qv-pcard-status">{customStatus}</div>}
        <div>
          <div className="qv-t-h2 qv-pcard-name">{person.name}</div>
          {(person.handle || pronouns) && (
            <div className="qv-t-sm qv-c-2 qv-pcard-handle">
              <PresenceLabel status={person.status} />
              {joinFacts(person.handle && `@${person.handle}`, pronouns)}
            </div>
          )}
        </div>
        {bio && <p className="qv-pcard-bio">{bio}</p>}
        {tags.length > 0 && (
          <div className="qv-pcard-tags">
            {tags.map((tag) => (
              <Chip key={tag} tag>
                {tag}
              </Chip>
            ))}
          </div>
        )}
        {activity && <ActivityCard activity={activity} progress={activityProgress} />}
        {(roles.length > 0 || onEditRoles) && (
          <div>
            <div className="qv-t-micro qv-c-3 qv-pcard-caption">{text('identity.profile.roles')}</div>
            <div className="qv-pcard-tags">
              {roles.map(({ id, name, color }) => (
                <Badge key={id ?? name} tone="role" role={color}>
                  <span className="qv-truncate">{name}</span>
                </Badge>
              ))}
              {onEditRoles && (
                <IconButton
                  icon="plus"
                  iconSize={14}
                  label={text('identity.profile.editRoles')}
                  className="qv-pcard-add-role"
                  onClick={onEditRoles}
                />
              )}
            </div>
          </div>
        )}
        <Mutuals
          communities={mutualCommunities}
          communityCount={mutualCommunityCount}
          friendCount={mutualFriendCount}
        />
        {(note != null || onNoteChange) && <NoteField note={note ?? ''} onChange={onNoteChange} />}
        {onSendMessage && <QuickMessage name={person.handle ?? person.name} onSend={onSendMessage} />}
      </div>
    </article>
  )
}

function Badges({ badges }: { badges: readonly (ProfileBadgeId | ProfileBadge)[] }) {
  const text = useUiText()
  return (
    <div className="qv-pcard-badges" role="group" aria-label={text('identity.badges.label')}>
      {badges.map((badge) => {
        const { id, icon, label } =
          typeof badge === 'string'
            ? { id: badge, icon: PROFILE_BADGE_ICONS[badge], label: text(`identity.badge.${badge}`) }
            : badge
        return (
          <Tooltip key={id} content={label}>
            {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the hint with its name opens on focus */}
            <span role="img" aria-label={label} tabIndex={0}>
              <Icon name={icon} size={16} />
            </span>
          </Tooltip>
        )
      })}
    </div>
  )
}

interface MutualsProps {
  communities: NonNullable<ProfileCardProps['mutualCommunities']>
  communityCount: number
  friendCount: number
}

/** What the reader shares with the person. */
function Mutuals({ communities, communityCount, friendCount }: MutualsProps) {
  const pluralText = usePluralText()
  const parts = [
    communityCount > 0 && pluralText('identity.profile.mutualCommunities', communityCount),
    friendCount > 0 && pluralText('identity.profile.mutualFriends', friendCount),
  ].filter(Boolean)
  if (parts.length === 0) return null
  return (
    <div className="qv-pcard-mutuals">
      {communities.length > 0 && (
        <span className="qv-pcard-icons">
          {communities.slice(0, SHOWN_COMMUNITIES).map((community) => (
            <CommunityIcon key={community.id} community={community} size={22} radius={7} />
          ))}
        </span>
      )}
      <span className="qv-t-sm qv-c-2">{parts.join(' · ')}</span>
    </div>
  )
}
