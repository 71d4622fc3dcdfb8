/** People as moderators see them: members, people who left, and the copies that reports keep. */

import { AUTOMOD_MODERATOR_ID, type ReportSnapshot } from '@kelva/contract/moderation'
import type { ServerMessage, Snowflake, User } from '@kelva/contract/records'
import type { PersonView } from '@kelva/ui/views'
import { useCallback, useMemo } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useModerationI18n } from './texts'

export interface ModerationPerson {
  id: string
  name: string
  /** Null for webhooks. */
  username: string | null
  avatarUrl: string | null
  avatarArt: string | null
}

export const isWebhookId = (id: string): boolean => id.startsWith('webhook:')

export function toModerationUser({ id, displayName, username, avatarUrl, avatarArt }: User): ModerationPerson {
  return { id, name: displayName, username, avatarUrl, avatarArt: avatarArt ?? null }
}

/** For the copy in a report, which has no generated picture. */
export function toAuthorRef({
  id,
  displayName,
  username,
  avatarUrl,
}: NonNullable<ReportSnapshot['author']>): ModerationPerson {
  return { id, name: displayName, username: isWebhookId(id) ? null : username, avatarUrl, avatarArt: null }
}

/** The author of a message, with the name and picture that the message was written with. */
export function messageAuthorRef(message: ServerMessage, webhookText: string): ModerationPerson {
  const { id, author, authorName, authorAvatar, webhookId } = message
  if (!author) {
    const name = authorName || webhookText
    return { id: webhookId ?? id, name, username: null, avatarUrl: authorAvatar ?? null, avatarArt: null }
  }
  return {
    id: author.id,
    name: authorName || author.displayName,
    username: author.username,
    avatarUrl: authorAvatar ?? author.avatarUrl,
    avatarArt: author.avatarArt,
  }
}

export function toAvatarPerson({ id, name, username, avatarUrl, avatarArt }: ModerationPerson): PersonView {
  return { id, name, handle: username ?? undefined, avatar: { src: avatarUrl, art: avatarArt } }
}

/** For screens without users of their own; always the same list, so that nothing is computed again. */
export const NO_USERS: readonly User[] = []

export interface ModerationNames {
  user: (id: Snowflake | null | undefined) => User | undefined
  name: (id: Snowflake | null | undefined) => string
}

/** Finds people by id: among the given ones, in the realtime state, and among the members of the community. */
export function useModerationNames(communityId: Snowflake | null, users: readonly User[]): ModerationNames {
  const { t } = useModerationI18n()
  const byId = useMemo(() => new Map(users.map((user) => [user.id, user])), [users])
  const stored = useGatewayStore((state) => state.users)
  const members = useGatewayStore((state) => (communityId ? state.members[communityId] : undefined))
  const me = useGatewayStore((state) => state.me)

  const user = useCallback<ModerationNames['user']>(
    (id) => {
      if (!id) return undefined
      return byId.get(id) ?? stored[id] ?? members?.[id]?.user ?? (me?.id === id ? me : undefined)
    },
    [byId, stored, members, me],
  )
  const name = useCallback<ModerationNames['name']>(
    (id) => {
      if (!id) return t('unknownUser')
      if (id === AUTOMOD_MODERATOR_ID) return t('automod')
      return members?.[id]?.nickname || user(id)?.displayName || t('unknownUserId', { id })
    },
    [members, user, t],
  )
  return { user, name }
}
