/*
 * Shows the profile of a DM's other person in the side panel. One hook supplies the person, the
 * fuller profile and the properties of the card; the person is needed to draw anything, while the
 * parts built from the profile join once it is there.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Button, Connections, ProfileCard, Skeleton } from '@kelva/ui'
import { useNavigate } from 'react-router'
import { WatchedSection } from '../../../core/frame/shellModules'
import { hasPage } from '../../../core/routes/pages'
import { formatMonthYear } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { useProfileCard } from '../../profiles'

/** The other person of a conversation, beside it. */
export function DmProfileAside({ userId, channelId }: { userId: Snowflake; channelId: Snowflake }) {
  const { t } = useI18nNamespace('social')
  const language = useLanguage()
  const navigate = useNavigate()
  // The user and the profile are checked separately, because one can be present without the other.
  const { user, profile, card } = useProfileCard(userId)

  // The panel's label and the button's address both need the user, so nothing below may run
  // without one.
  if (!user) return <LoadingProfile />
  // Connections appear when there is at least one, and the date of joining as soon as there is a
  // profile. The button for the full profile depends on whether the app has a page for such
  // addresses, which is asked with a sample path.
  return (
    <aside className="qv-panel qv-aside dm-aside" aria-label={t('dm.profilePanel', { name: user.displayName })}>
      <ProfileCard {...card} />
      {profile && profile.connections.length > 0 && (
        <section className="dm-connections">
          <h3 className="qv-t-micro qv-c-3">{t('profile.connections')}</h3>
          <Connections
            items={profile.connections.map(({ provider, handle, url }) => ({ service: provider, handle, href: url }))}
          />
        </section>
      )}
      <WatchedSection channelId={channelId} />
      {profile && (
        <p className="qv-t-caption qv-c-3">
          {t('profile.memberSince', { date: formatMonthYear(profile.createdAt, language) })}
        </p>
      )}
      {hasPage('/u/0') && (
        <Button variant="secondary" iconRight="chevron-right" onClick={() => navigate(`/u/${user.username}`)}>
          {t('card.fullProfile')}
        </Button>
      )}
    </aside>
  )
}

/**
 * Uses the same classes as the finished panel, so the layout around it does not change when the
 * profile arrives.
 */
const LoadingProfile = () => (
  <aside className="qv-panel qv-aside dm-aside" aria-busy="true">
    <Skeleton w="100%" h={96} />
    <Skeleton circle w={72} h={72} />
    <Skeleton w={140} h={14} />
    <Skeleton w={100} h={12} />
  </aside>
)
