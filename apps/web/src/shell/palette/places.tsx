/** The places that the palette leads to, gathered from the realtime state. */

import type { Channel, ChannelType, DmChannel, Relationship, Snowflake, User } from '@kelva/contract/records'
import { Avatar, CommunityIcon, type IconName } from '@kelva/ui'
import type { ReactNode } from 'react'
import { channelIcon } from '../../core/communities/channelIcons'
import { dmDisplayName, freshUser } from '../../core/people/conversations'
import { usePerson } from '../../core/people/usePerson'
import { channelsOfCommunity } from '../../core/realtime/channelIndex'
import type { GatewayState } from '../../core/realtime/store'
import { toCommunityView } from '../../core/realtime/views'
import { hasPage } from '../../core/routes/pages'
import type { PaletteEntry } from './ranking'

/**
 * Ranking reads only the inherited fields; those added here say how an entry looks and what
 * choosing it does.
 */
export interface PaletteChoice extends PaletteEntry {
  icon?: IconName
  /** Drawn in place of the icon. */
  face?: () => ReactNode
  keys?: readonly string[]
  /** The address it opens, or what it does. */
  action: string | (() => void)
}

type Lists = readonly (readonly PaletteChoice[])[]

/**
 * Channels of these types show their bare name, the others get a "#" before it.
 */
const VOICE_TYPES: readonly ChannelType[] = ['VOICE', 'STAGE']
const FACE_SIZE = 24

/**
 * Calls `gather` only when its input has changed, and returns the same list while the same would show. Most events
 * change nothing here, and must neither sort fifty thousand channels again nor render the palette.
 */
function lastingList<Input extends readonly unknown[]>(gather: (...input: Input) => PaletteChoice[]) {
  let input: Input | null = null
  let list: readonly PaletteChoice[] = []
  return (...next: Input): readonly PaletteChoice[] => {
    // Inputs are compared by identity, so this shortcut relies on the state keeping the objects
    // that an event has not changed.
    if (input && next.every((value, index) => value === input![index])) return list
    // Stored even if the gathered list turns out the same, so that the next call with this input
    // returns at once.
    input = next
    const gathered = gather(...next)
    // The length is checked first, which makes the lookup by index below sound. Faces and actions
    // are left out because functions are made anew at each gathering and would never be equal.
    const isSame =
      gathered.length === list.length &&
      gathered.every((choice, index) => {
        const { id, title, subtitle, icon } = list[index]!
        return choice.id === id && choice.title === title && choice.subtitle === subtitle && choice.icon === icon
      })
    // Keeping the old list also keeps its entry objects, and ranking stores folded titles by entry
    // object; new objects would all have to be folded again.
    if (!isSame) list = gathered
    return list
  }
}

/** Selects the channels of each community, then communities, conversations and friends. */
export function placesSelector(): (state: GatewayState) => Lists {
  // One memory for each community, so that a change in one does not gather the channels of the
  // others again.
  const channels = new Map<Snowflake, ReturnType<typeof lastingList<[readonly Channel[], string]>>>()
  const communities = lastingList(communityChoices)
  const conversations = lastingList(conversationChoices)
  const friends = lastingList(friendChoices)
  // The pages are asked for once per selector, with 0 in the place of an id or name.
  const hasMessages = hasPage('/messages/0')
  const hasProfiles = hasPage('/u/0')
  let lists: Lists = []

  return (state) => {
    // An id in the order whose community is not in the state is passed over, here and in the list
    // of communities.
    const next = state.communityOrder.flatMap((id) => {
      const community = state.communities[id]
      if (!community) return []
      const known = channels.get(id) ?? lastingList(channelChoices)
      channels.set(id, known)
      return [known(channelsOfCommunity(state.channels, id), community.name)]
    })
    next.push(communities(state.communityOrder, state.communities))
    if (hasMessages) next.push(conversations(state.privateChannels, state.users))
    if (hasProfiles) next.push(friends(state.relationships, state.users))
    // The outer array has to last as well: the store hook compares results by identity, so a new
    // array around the same lists would still render the palette at each event.
    const isSame = next.length === lists.length && next.every((list, index) => list === lists[index])
    if (!isSame) lists = next
    return lists
  }
}

function channelChoices(channels: readonly Channel[], community: string): PaletteChoice[] {
  // Categories cannot be opened and are left out. "genel" becomes "#genel" as a text channel,
  // while a voice channel "Lobi" keeps its name. The commands for joining a room recognise it by
  // the icon set here and cut "ch:" off the id, so these must change together.
  return channels
    .filter(({ type }) => type !== 'CATEGORY')
    .map(({ id, type, name, communityId }) => ({
      id: `ch:${id}`,
      group: 'channels',
      title: VOICE_TYPES.includes(type) ? name : `#${name}`,
      subtitle: community,
      icon: channelIcon(type),
      action: `/c/${communityId}/${id}`,
    }))
}

function communityChoices(order: readonly Snowflake[], communities: GatewayState['communities']): PaletteChoice[] {
  return order.flatMap((id) => {
    const community = communities[id]
    if (!community) return []
    const face = () => <CommunityIcon community={toCommunityView(community)} size={FACE_SIZE} radius={8} />
    return [{ id: `c:${id}`, group: 'communities', title: community.name, face, action: `/c/${id}` }]
  })
}

function conversationChoices(
  conversations: Readonly<Record<Snowflake, DmChannel>>,
  users: Readonly<Record<Snowflake, User>>,
): PaletteChoice[] {
  return Object.values(conversations).map((dm) => {
    // A conversation may have no recipients; then it gets neither a subtitle nor a face.
    // Conversations of another type than DM have no subtitle either, but show the face of their
    // first recipient.
    const recipient = dm.recipients[0]
    const partner = recipient && freshUser(users, recipient)
    return {
      id: `dm:${dm.id}`,
      group: 'messages',
      title: dmDisplayName(dm, users, ''),
      subtitle: dm.type === 'DM' && partner ? `@${partner.username}` : undefined,
      face: partner && (() => <Face user={partner} />),
      action: `/messages/${dm.id}`,
    }
  })
}

function friendChoices(
  relationships: Readonly<Record<Snowflake, Relationship>>,
  users: Readonly<Record<Snowflake, User>>,
): PaletteChoice[] {
  return Object.values(relationships)
    .filter(({ type }) => type === 'FRIEND')
    .map((friend) => {
      // Title, handle and address all come from this one record, so a new username changes the
      // subtitle and thereby makes the list count as changed.
      const user = freshUser(users, friend.user)
      return {
        id: `u:${user.id}`,
        group: 'people',
        title: user.displayName,
        subtitle: `@${user.username}`,
        // Only a function is stored, so the presence is followed just for the faces that are
        // drawn.
        face: () => <Face user={user} />,
        action: `/u/${user.username}`,
      }
    })
}

/** Follows the person's presence itself, so that the lists need not change with it. */
const Face = ({ user }: { user: User }) => <Avatar person={usePerson(user)} size={FACE_SIZE} decorative />
