import { type ReactNode, useEffect, useState } from 'react'
import { usePluralText } from '../../counts'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import type { ActivityView, CommunityView, ImageRef, PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { Chip } from '../Chip/Chip'
import { CommunityIcon } from '../CommunityIcon/CommunityIcon'
import { Cover } from '../Cover/Cover'
import { Icon } from '../Icon/Icon'
import { MemberActivityLine } from '../MemberList/MemberRow'
import { Tooltip } from '../Tooltip/Tooltip'
import './ProfileCard.css'

const BANNER_SEED = 3
const SHOWN_COMMUNITIES = 3

const BADGE_ICONS = {
  verified: 'verified',
  developer: 'code',
  early: 'star',
  creator: 'sparkle',
  moderator: 'moderator',
  bot: 'bot',
  premium: 'premium',
} as const satisfies Record<string, IconName>

export type ProfileBadgeId = keyof typeof BADGE_ICONS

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
  /** Absent, the activity of the person; null for none. */
  activity?: ActivityView | null
  mutualCommunities?: readonly Pick<CommunityView, 'id' | 'name' | 'icon'>[]
  mutualFriendCount?: number
  /** The reader's own note. */
  note?: string | null
  /** Called when the note field is left with another text. */
  onNoteChange?: (note: string) => void
  className?: string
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
  mutualCommunities = [],
  mutualFriendCount = 0,
  note,
  onNoteChange,
  className,
}: ProfileCardProps) {
  return (
    <article className={joinClassNames('qv-pcard', className)}>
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
            <div className="qv-t-sm qv-c-2">
              {[person.handle && `@${person.handle}`, pronouns].filter(Boolean).join(' · ')}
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
        {activity && (
          <div className="qv-pcard-activity">
            <MemberActivityLine activity={activity} />
            {activity.detail && <div className="qv-t-caption qv-c-3 qv-truncate">{activity.detail}</div>}
          </div>
        )}
        <Mutuals communities={mutualCommunities} friendCount={mutualFriendCount} />
        {(note != null || onNoteChange) && <Note note={note ?? ''} onChange={onNoteChange} />}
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
            ? { id: badge, icon: BADGE_ICONS[badge], label: text(`identity.badge.${badge}`) }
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
  friendCount: number
}

/** What the reader shares with the person. */
function Mutuals({ communities, friendCount }: MutualsProps) {
  const pluralText = usePluralText()
  const parts = [
    communities.length > 0 && pluralText('identity.profile.mutualCommunities', communities.length),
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

function Note({ note, onChange }: { note: string; onChange?: (note: string) => void }) {
  const text = useUiText()
  const [draft, setDraft] = useState(note)
  useEffect(() => setDraft(note), [note])
  return (
    <label className="qv-pcard-note">
      <span className="qv-t-micro qv-c-3">{text('identity.profile.note')}</span>
      <textarea
        rows={1}
        maxLength={256}
        placeholder={text('identity.profile.notePlaceholder')}
        value={draft}
        onChange={(event) => setDraft(event.target.value)}
        onBlur={() => draft !== note && onChange?.(draft)}
      />
    </label>
  )
}
