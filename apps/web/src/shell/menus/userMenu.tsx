/** The menu of a person, the same wherever one is shown. */

import type { Member, RelationshipType, Snowflake, User } from '@kelva/contract/records'
import { cleanMenuEntries, type MenuEntry } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { canShow } from '../../core/frame/shellModules'
import { openReport, openUserDialog, toggleProfilePopover } from '../../core/frame/shellStores'
import { copyText } from '../../core/host/clipboard'
import { callUser } from '../../core/people/calls'
import { inviteTargets, inviteUserToCommunity, openDm, sharesVoiceChannel } from '../../core/people/conversations'
import { acceptFriendRequest, removeRelationship } from '../../core/people/relationships'
import { isUserMuted, useMutedUsersStore } from '../../core/realtime/mutedUsers'
import type { GatewayState } from '../../core/realtime/store'
import { hasPage } from '../../core/routes/pages'
import { stillHere } from '../../core/routes/stillHere'
import { memberMenuItems } from './memberMenu'
import { memberOf, type ToggleMemberRole } from './memberRoles'
import { type VolumeText, voiceVolumeItems } from './voiceVolumeItems'

export interface UserMenuOptions {
  /** The caller's own record, if the realtime state does not know the person. */
  user?: User | null
  /** The community in view, whose actions on its member join the menu. */
  communityId?: Snowflake | null
  /** The element that the menu was opened on; the profile card opens beside it. */
  anchor?: Element | null
  /** The caller shows the profile already. */
  onProfile?: unknown
}

/**
 * The caller's options together with the services that the entries act through, so the builders
 * below need no hooks.
 */
export interface UserMenuContext extends UserMenuOptions {
  userId: Snowflake
  /** Translates the `social` texts. */
  t: TFunction
  /** Translates the `community` texts. */
  communityText: TFunction
  navigate: (path: string) => unknown
  notify: (tone: 'success' | 'error', title: string) => void
  errorText: (error: unknown) => string
  toggleRole: ToggleMemberRole
}

/**
 * The context plus what `userMenuItems` has worked out once about the person, so that the builders
 * of all groups judge by the same record and relation.
 */
interface Subject extends UserMenuContext {
  user: User | undefined
  /**
   * The display name for success texts, empty when neither the state nor the caller knows the
   * person.
   */
  name: string
  /**
   * Null when the state holds no relationship with the person.
   */
  relation: RelationshipType | null
  /** An entry's action: does the work, and tells its failure or its success. */
  run: <Result>(work: () => Promise<Result>, success?: string | ((result: Result) => string | null)) => () => void
  /** Opens a conversation once it exists, unless the user has gone elsewhere meanwhile. */
  goTo: (conversation: () => Promise<Snowflake>) => () => void
}

/**
 * Builds the groups in a fixed order. Entries that do not apply come as null or false, and
 * separators stand even beside empty groups, so the raw list goes through `cleanMenuEntries` last.
 * For the user's own menu the contact and safety groups are left out.
 */
export function userMenuItems(state: GatewayState, context: UserMenuContext): MenuEntry[] {
  const { userId, t, notify, errorText, navigate } = context
  // The realtime record wins over the caller's.
  const user = state.users[userId] ?? context.user ?? undefined
  // Nothing starts until the entry is chosen. Both handlers belong to one `then`, so `errorText`
  // gets the rejections of `work` and not an error from the success handler.
  const run: Subject['run'] = (work, success) => () => {
    work().then(
      (result) => {
        // An empty, null or missing text shows no toast. `goTo` passes none, because the opened
        // page is the answer.
        const text = typeof success === 'function' ? success(result) : success
        if (text) notify('success', text)
      },
      (error) => notify('error', errorText(error)),
    )
  }
  const subject: Subject = {
    ...context,
    user,
    name: user?.displayName ?? '',
    relation: state.relationships[userId]?.type ?? null,
    run,
    goTo: (conversation) =>
      run(async () => {
        // Taken before the wait, so that the check after it compares with the place where the user
        // chose the entry.
        const isHere = stillHere()
        const id = await conversation()
        if (isHere()) navigate(`/messages/${id}`)
      }),
  }
  // While `state.me` is not there yet, nobody counts as oneself.
  const isSelf = userId === state.me?.id
  // `localMute` becomes `menu.voiceMute`, because `menu.mute` already labels the other mute entry
  // in `contactItems`; the rest keep their key, as `volume` gives `menu.volume`.
  const volumeText: VolumeText = (key, values) => t(`menu.${key === 'localMute' ? 'voiceMute' : key}`, values)
  const isInSameRoom = !isSelf && sharesVoiceChannel(state, userId)
  return cleanMenuEntries([
    !context.onProfile && profileItem(subject),
    ...(isInSameRoom
      ? (['-', ...voiceVolumeItems(userId, user?.displayName || user?.username || '', volumeText), '-'] as const)
      : []),
    ...(isSelf ? [] : contactItems(state, subject)),
    '-',
    ...communityItems(state, subject),
    '-',
    ...(isSelf ? [] : safetyItems(subject)),
    '-',
    state.settings?.developerMode && {
      id: 'copy-id',
      icon: 'copy',
      label: t('menu.copyId'),
      // `copyText` tells of a failure by its result. `run` looks only at rejections and would
      // report success here.
      onSelect: async () => {
        if (await copyText(userId)) notify('success', t('copied'))
        else notify('error', t('copyFailed'))
      },
    },
  ])
}

/**
 * Prefers the card beside the anchor and falls back to the profile page; with neither there is no
 * entry.
 */
function profileItem({ userId, user, anchor, communityId, t, navigate }: Subject): MenuEntry {
  const hasCard = canShow('profile') && anchor != null
  // The path is only a sample to ask whether such a page exists. The user must be known too, since
  // the address is made from the username.
  const hasProfile = user !== undefined && hasPage('/u/0')
  if (!hasCard && !hasProfile) return null
  return {
    id: 'profile',
    icon: 'profile',
    label: t('menu.profile'),
    // If the anchor has left the document and there is no page to fall back on, choosing the entry
    // does nothing.
    onSelect: () => {
      // A list may have redrawn its rows while the menu was open.
      if (hasCard && anchor.isConnected) toggleProfilePopover(userId, anchor, communityId ?? null)
      else if (hasProfile) navigate(`/u/${user.username}`)
    },
  }
}

/**
 * The entries for reaching somebody and for the user's own view of them. Messages, the note and
 * the mute do not depend on the relation; calls, invitations and friendship do.
 */
function contactItems(state: GatewayState, subject: Subject): MenuEntry[] {
  const { userId, user, relation, t, goTo } = subject
  // Blocked people and bots get no call, invite or friendship entry. An unknown user is not taken
  // for a bot.
  const isReachable = relation !== 'BLOCKED' && !user?.bot
  const hasMessages = hasPage('/messages/0')
  // A call ends on its conversation's page through `goTo`, so without the messages page there are
  // no call entries either.
  const hasCalls = hasMessages && isReachable
  const call = (video: boolean) => goTo(() => callUser(userId, { video }))
  // Read once while the menu is built, so icon, label and check mark agree with each other; the
  // toggle itself goes to the store when chosen.
  const isMuted = isUserMuted(userId)
  return [
    hasMessages && {
      id: 'message',
      icon: 'messages',
      label: t('menu.message'),
      onSelect: goTo(async () => (await openDm(userId)).id),
    },
    hasCalls && { id: 'call', icon: 'phone', label: t('menu.call'), onSelect: call(false) },
    hasCalls && { id: 'video-call', icon: 'camera', label: t('menu.videoCall'), onSelect: call(true) },
    // A note is for its writer alone, also while others watch the screen.
    canShow('user-dialog') &&
      !state.settings?.streamerMode && {
        id: 'note',
        icon: 'edit',
        label: t('menu.note'),
        onSelect: () => openUserDialog({ kind: 'note', userId }),
      },
    isReachable && inviteItem(state, subject),
    '-',
    isReachable && friendshipItem(subject),
    {
      id: 'mute',
      icon: isMuted ? 'speaker' : 'speaker-off',
      label: t(isMuted ? 'menu.unmute' : 'menu.mute'),
      checked: isMuted,
      onSelect: () => useMutedUsersStore.getState().toggle(userId),
    },
  ]
}

/**
 * One submenu entry for each community that `inviteTargets` finds, or no entry at all without one.
 * The invitation goes to the target's `channelId`, while its `id` only makes the entry's own id
 * distinct.
 */
function inviteItem(state: GatewayState, { userId, name, t, run }: Subject): MenuEntry {
  const targets = inviteTargets(state)
  if (targets.length === 0) return null
  return {
    id: 'invite',
    icon: 'invite',
    label: t('menu.invite'),
    items: targets.map(({ id, name: community, channelId }) => ({
      id: `inv-${id}`,
      label: community,
      onSelect: run(() => inviteUserToCommunity(userId, channelId), t('menu.invited', { name, community })),
    })),
  }
}

/**
 * Gives the one entry that fits the relation. `BLOCKED` does not get here, because `contactItems`
 * asks `isReachable` first. The outcome of `befriend` picks the text: an outcome `x` shows
 * `friends.x`, and an empty one shows nothing.
 */
function friendshipItem({ userId, name, relation, t, run }: Subject): MenuEntry {
  // The request that accepts also asks, when nobody has asked yet.
  const befriend = run(
    () => acceptFriendRequest(userId),
    (outcome) => outcome && t(`friends.${outcome}`, { name }),
  )
  switch (relation) {
    // Without the dialog there is no entry, since the removal is left to the dialog and not done
    // here.
    case 'FRIEND':
      return (
        canShow('user-dialog') && {
          id: 'unfriend',
          icon: 'friends',
          label: t('menu.removeFriend'),
          onSelect: () => openUserDialog({ kind: 'remove-friend', userId }),
        }
      )
    case 'PENDING_IN':
      return {
        id: 'accept',
        icon: 'check',
        label: t('menu.accept'),
        onSelect: befriend,
      }
    // The same call withdraws a request here and lifts a block in `safetyItems`.
    case 'PENDING_OUT':
      return {
        id: 'cancel',
        icon: 'close',
        label: t('menu.cancelRequest'),
        onSelect: run(() => removeRelationship(userId)),
      }
    // Covers null, that is, no relationship yet.
    default:
      return {
        id: 'add',
        icon: 'friends',
        label: t('menu.addFriend'),
        onSelect: befriend,
      }
  }
}

/**
 * The member actions of the community in view, or nothing when there is no such community or the
 * person is not a member of it. The filter tests only objects with an id, so separators and empty
 * entries pass through.
 */
function communityItems(state: GatewayState, { userId, communityId, anchor, ...subject }: Subject): MenuEntry[] {
  const member: Member | undefined = communityId ? memberOf(state, communityId, userId) : undefined
  if (!communityId || !member) return []
  const { communityText, toggleRole } = subject
  return memberMenuItems(state, communityId, member, communityText, toggleRole, () => anchor ?? null).filter(
    // The person's own menu has them already.
    (entry) => !(entry && typeof entry === 'object' && 'id' in entry && ['profile', 'report'].includes(entry.id ?? '')),
  )
}

/**
 * Unblocking happens at once and is confirmed by a toast; blocking opens a dialog first. The
 * report entry does not depend on the relation.
 */
function safetyItems({ userId, user, name, relation, communityId, t, run }: Subject): MenuEntry[] {
  return [
    relation === 'BLOCKED'
      ? {
          id: 'unblock',
          icon: 'block',
          label: t('menu.unblock'),
          onSelect: run(() => removeRelationship(userId), t('blocked.unblocked', { name })),
        }
      : canShow('user-dialog') && {
          id: 'block',
          icon: 'block',
          label: t('menu.block'),
          danger: true,
          onSelect: () => openUserDialog({ kind: 'block', userId }),
        },
    canShow('report') && {
      id: 'report',
      icon: 'report',
      label: t('menu.report'),
      danger: true,
      // Somebody whom nothing here knows can be reported by their identifier alone.
      onSelect: () => openReport({ kind: 'user', user: user ?? { id: userId }, communityId: communityId ?? null }),
    },
  ]
}
