import type { MutualCommunity, UserProfile } from '@kelva/contract/profiles'
import type { CustomStatus, Snowflake, User, UserPresence } from '@kelva/contract/records'
import { type ProfileCardProps, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useMemo } from 'react'
import { useSessionStore } from '../../core/account/session'
import { useStreamerMode } from '../../core/account/streamerMode'
import { useSocialErrorText } from '../../core/people/conversations'
import { interestName } from '../../core/people/interests'
import { useGatewayStore } from '../../core/realtime/store'
import { selectPersonView } from '../../core/realtime/views'
import { useI18nNamespace, useLanguage } from '../../core/texts/i18n'
import { saveUserNote, useProfile } from './api'
import { cosmeticBadge, cosmeticClasses, profileAccentStyle, profileBadges, sceneForActivity } from './profileLook'
import '../../core/people/cosmetics.css'

export interface ShownProfile {
  /** Absent until anything is known of the person. */
  user: User | undefined
  /** Absent until the server has answered. */
  profile: UserProfile | undefined
  hasFailed: boolean
  isSelf: boolean
  isDeactivated: boolean
  card: ProfileCardProps
}

/** A user as the client knows them by now; of the signed-in one the session has the newest record. */
export function useKnownUser(userId: Snowflake): User | undefined {
  const me = useSessionStore((state) => (state.me?.id === userId ? state.me : undefined))
  const other = useGatewayStore((state) => state.users[userId])
  return me ?? other
}

/**
 * Somebody's own line. People who can be seen tell it through their presence, also that they have none any more; of
 * others only the profile knows it.
 */
export function shownCustomStatus(
  presence: UserPresence | undefined,
  stored: CustomStatus | null | undefined,
): string | null {
  const isSeen = presence && presence.status !== 'offline' && presence.status !== 'invisible'
  const status = isSeen ? presence.customStatus : (presence?.customStatus ?? stored)
  return [status?.emoji, status?.text].filter(Boolean).join(' ') || null
}

export const toMutualCommunityView = ({ id, name, iconUrl, iconArt }: MutualCommunity) => ({
  id,
  name,
  icon: { src: iconUrl, art: iconArt },
})

/** What a card of somebody shows, in a community or anywhere, kept in step with the realtime state. */
export function useProfileCard(
  userId: Snowflake,
  communityId: Snowflake | null = null,
  /** What the caller knows of somebody whom the realtime state may not know. */
  fallback?: User,
): ShownProfile {
  const { t } = useI18nNamespace('social')
  const language = useLanguage()
  const { data: profile, isError } = useProfile(userId, communityId)
  const user = useKnownUser(userId) ?? profile?.user ?? fallback
  const isSelf = useGatewayStore((state) => state.me?.id === userId)
  const presence = useGatewayStore((state) => state.presences[userId]) ?? profile?.presence
  const member = useGatewayStore((state) => {
    if (!communityId) return undefined
    return isSelf ? state.communities[communityId]?.member : state.members[communityId]?.[userId]
  })
  const { nickname = null, roleIds } = member ?? profile?.member ?? {}
  const allRoles = useGatewayStore((state) => state.roles)
  const isStreaming = useStreamerMode()
  const saveNote = useNoteSaving(userId)

  const person = useMemo(
    () => selectPersonView({ presences: presence ? { [userId]: presence } : {} }, user, { nickname }),
    [presence, user, userId, nickname],
  )
  const roles = useMemo(
    () =>
      (roleIds ?? [])
        .flatMap((id) => allRoles[id] ?? [])
        .filter((role) => !role.isEveryone)
        .sort((a, b) => b.position - a.position),
    [roleIds, allRoles],
  )

  const isDeactivated = !isSelf && Boolean(user?.deactivated || profile?.user.deactivated)
  const activity = presence?.activities.find(({ type }) => type !== 'custom')
  // Whoever shows their screen to others shows no notes.
  const hasNote = profile && !isSelf && !isStreaming
  return {
    user,
    profile,
    hasFailed: isError && !profile,
    isSelf,
    isDeactivated,
    card: {
      person,
      dialog: false,
      className: cosmeticClasses(profile?.cosmetics),
      style: profileAccentStyle(profile?.accentColor ?? user?.accentColor),
      banner: user && { src: user.bannerUrl ?? null, art: user.bannerArt ?? null },
      badges: isDeactivated
        ? [{ id: 'deactivated', icon: 'bell-off', label: t('card.deactivated') }]
        : [
            ...profileBadges(profile?.badges ?? user?.flags, t('badges.staff')),
            ...cosmeticBadge(profile?.cosmetics, t, language),
          ],
      customStatus: shownCustomStatus(presence, isSelf ? user?.customStatus : profile?.customStatus),
      pronouns: profile?.pronouns,
      bio: isDeactivated ? t('card.deactivatedBody') : profile?.bio,
      tags: profile?.tags.map((tag) => interestName(tag, t)),
      activity: activity
        ? { detail: null, startedAt: null, ...activity, scene: sceneForActivity(activity.type) }
        : null,
      roles,
      mutualCommunities: isSelf ? [] : profile?.mutualCommunities.map(toMutualCommunityView),
      mutualFriendCount: isSelf ? 0 : profile?.mutualFriendsCount,
      note: hasNote ? profile.note : undefined,
      onNoteChange: hasNote ? saveNote : undefined,
    },
  }
}

function useNoteSaving(userId: Snowflake): (note: string) => Promise<void> {
  const { t } = useI18nNamespace('social')
  const { toast } = useToast()
  const errorText = useSocialErrorText()
  const cache = useQueryClient()
  const ownId = useSessionStore((state) => state.me?.id)
  return async (note) => {
    // A card that goes away with its account still hands over what was typed; the next account has no use for it.
    if (useSessionStore.getState().me?.id !== ownId) return
    const id = `note-${userId}`
    try {
      await saveUserNote(cache, userId, note)
      toast({ tone: 'success', title: t('note.saved'), id })
    } catch (error) {
      toast({ tone: 'error', title: errorText(error), id })
      throw error
    }
  }
}
