import { Button, Connections, ProfileCard, Skeleton, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useMemo } from 'react'
import { useNavigate } from 'react-router'
import { useSocialErrorText } from '../../../core/people/conversations'
import { interestName } from '../../../core/people/interests'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectPersonView } from '../../../core/realtime/views'
import type { Snowflake } from '../../../core/records'
import { hasPage } from '../../../core/routes/pages'
import { formatMonthYear } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { profileAccentStyle, profileBadges, saveUserNote, useProfile } from '../../profiles'

/** The other person of a conversation, beside it. */
export function DmProfileAside({ userId }: { userId: Snowflake }) {
  const { t } = useI18nNamespace('social')
  const language = useLanguage()
  const navigate = useNavigate()
  const { data: profile } = useProfile(userId)
  const known = useGatewayStore((state) => state.users[userId])
  const presence = useGatewayStore((state) => state.presences[userId]) ?? profile?.presence
  const user = known ?? profile?.user
  const person = useMemo(
    () => selectPersonView({ presences: presence ? { [userId]: presence } : {} }, user),
    [presence, user, userId],
  )
  const saveNote = useNoteSaving(userId)

  if (!user) return <LoadingProfile />
  const { emoji, text } = presence?.customStatus ?? profile?.customStatus ?? {}
  const activity = presence?.activities.find(({ type }) => type !== 'custom')
  return (
    <aside
      className="qv-panel qv-aside dm-aside"
      aria-label={t('dm.profilePanel', { name: user.displayName })}
      style={profileAccentStyle(profile?.accentColor ?? user.accentColor)}
    >
      <ProfileCard
        person={person}
        banner={{ src: user.bannerUrl ?? null, art: user.bannerArt ?? null }}
        badges={profileBadges(profile?.badges ?? user.flags, t('badges.staff'))}
        customStatus={[emoji, text].filter(Boolean).join(' ')}
        pronouns={profile?.pronouns}
        bio={profile?.bio}
        tags={profile?.tags?.map((tag) => interestName(tag, t))}
        activity={activity ? { detail: null, startedAt: null, ...activity } : null}
        mutualCommunities={profile?.mutualCommunities.map(({ id, name, iconUrl, iconArt }) => ({
          id,
          name,
          icon: { src: iconUrl, art: iconArt },
        }))}
        mutualFriendCount={profile?.mutualFriendsCount}
        note={profile?.note}
        onNoteChange={profile && saveNote}
      />
      {profile && profile.connections.length > 0 && (
        <section className="dm-connections">
          <h3 className="qv-t-micro qv-c-3">{t('profile.connections')}</h3>
          <Connections
            items={profile.connections.map(({ provider, handle, url }) => ({ service: provider, handle, href: url }))}
          />
        </section>
      )}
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

function useNoteSaving(userId: Snowflake): (note: string) => void {
  const { t } = useI18nNamespace('social')
  const { toast } = useToast()
  const errorText = useSocialErrorText()
  const cache = useQueryClient()
  return (note) => {
    saveUserNote(cache, userId, note).then(
      () => toast({ tone: 'success', title: t('note.saved'), id: `note-${userId}` }),
      (error) => toast({ tone: 'error', title: errorText(error) }),
    )
  }
}

const LoadingProfile = () => (
  <aside className="qv-panel qv-aside dm-aside" aria-busy="true">
    <Skeleton w="100%" h={96} />
    <Skeleton circle w={72} h={72} />
    <Skeleton w={140} h={14} />
    <Skeleton w={100} h={12} />
  </aside>
)
