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
  /** Absent until something about the person is known. */
  user: User | undefined
  /** Absent until the server has answered. */
  profile: UserProfile | undefined
  hasFailed: boolean
  isSelf: boolean
  isDeactivated: boolean
  card: ProfileCardProps
}

/** The newest known record of a user; for the signed-in one the session has it. */
export function useKnownUser(userId: Snowflake): User | undefined {
  const me = useSessionStore((state) => (state.me?.id === userId ? state.me : undefined))
  const other = useGatewayStore((state) => state.users[userId])
  return me ?? other
}

/**
 * Somebody's custom status. For people with a presence it comes from there, also when they have none any more; for
 * others only the profile contains it.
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

/** The data of a profile card, in a community or elsewhere, updated by the realtime state. */
export function useProfileCard(
  userId: Snowflake,
  communityId: Snowflake | null = null,
  /** The caller's own record, if the realtime state does not know the person. */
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
  // Notes are hidden while the user shares their screen.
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
    // A card that closes with a change of accounts still saves the typed note, but the next account must not get it.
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
