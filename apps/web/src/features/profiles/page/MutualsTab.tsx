import type { UserProfile } from '@kelva/contract/profiles'
import type { User } from '@kelva/contract/records'
import { Avatar, CommunityIcon, SectionTitle, useUiText } from '@kelva/ui'
import { activityText } from '@kelva/ui/activity'
import { useMemo } from 'react'
import { Link } from 'react-router'
import { toggleProfilePopover } from '../../../core/frame/shellStores'
import { usePerson } from '../../../core/people/usePerson'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { inOrder } from '../inOrder'
import { toMutualCommunityView } from '../useProfileCard'

/** All friends and communities that the reader shares with the person. */
export function MutualsTab({ profile, isSelf }: { profile: UserProfile; isSelf: boolean }) {
  const { t } = useI18nNamespace('social')
  const order = useGatewayStore((state) => state.communityOrder)
  const communities = useMemo(() => inOrder(profile.mutualCommunities, order), [profile, order])
  if (isSelf) return <p className="qv-t-sm qv-c-3">{t('profile.mutualsSelf')}</p>
  const nothing = <p className="qv-t-sm qv-c-3">{t('profile.noneShared')}</p>
  return (
    <div className="prof-mutuals">
      <section className="prof-section" aria-labelledby="profile-mutual-friends">
        <SectionTitle
          id="profile-mutual-friends"
          title={t('profile.mutualFriends')}
          sub={profile.mutualFriendsCount || undefined}
        />
        {profile.mutualFriends.length === 0 && nothing}
        {profile.mutualFriends.map((user) => (
          <FriendRow key={user.id} user={user} />
        ))}
      </section>
      <section className="prof-section" aria-labelledby="profile-mutual-communities">
        <SectionTitle
          id="profile-mutual-communities"
          title={t('profile.mutualCommunities')}
          sub={communities.length || undefined}
        />
        {communities.length === 0 && nothing}
        {communities.map((community) => (
          <Link key={community.id} to={`/c/${community.id}`} className="prof-row">
            <CommunityIcon community={toMutualCommunityView(community)} size={36} radius={11} />
            <span className="qv-t-label qv-truncate">{community.name}</span>
          </Link>
        ))}
      </section>
    </div>
  )
}

function FriendRow({ user }: { user: User }) {
  const text = useUiText()
  const person = usePerson(user)
  const { name, handle, status, activity } = person
  return (
    <button type="button" className="prof-row" onClick={(event) => toggleProfilePopover(user.id, event.currentTarget)}>
      <Avatar person={person} size={36} status={status ?? 'offline'} decorative />
      <span className="prof-row-text">
        <span className="qv-t-label qv-truncate">{name}</span>
        <span className="qv-t-caption qv-c-3 qv-truncate">
          {activity && status !== 'offline' ? activityText(text, activity) : `@${handle}`}
        </span>
      </span>
    </button>
  )
}
