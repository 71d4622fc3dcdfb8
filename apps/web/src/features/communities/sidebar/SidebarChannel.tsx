/*
 * Renders one row of a community's channel list from the store, given the channel's id. The
 * exported component reads the record and hands it to a row for text or for voice, so the hooks of
 * a voice room run only for voice and stage channels. Both rows take their invite and settings
 * actions from one shared hook, which derives them from the user's rights in that channel. The
 * voice row also merges who is in the room with who is speaking, and turns a click or a drop into
 * joining or moving.
 */
import type { Channel, Snowflake } from '@kelva/contract/records'
import { ChannelRow, type ChannelRowType, useBreakpoint, VoiceChannel } from '@kelva/ui'
import { type MouseEvent, memo, type Ref, useMemo } from 'react'
import { useNavigate } from 'react-router'
import { isClosedByAge } from '../../../core/communities/ageRestriction'
import { channelSettingsPath } from '../../../core/communities/communityLinks'
import { openModal } from '../../../core/frame/shellStores'
import { joinVoiceChannel } from '../../../core/people/calls'
import { isPrivateChannel, selectHasChannelPermission } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectChannelUnread, selectIsMuted } from '../../../core/realtime/views'
import { hasPage } from '../../../core/routes/pages'
import { useOwnSound } from '../../../core/voice/people'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { useVoiceMove } from './useVoiceMove'
import { canMoveVoiceMember, voiceChannelOf } from './voiceMoves'
import { participantsSelector } from './voiceParticipants'

/**
 * TEXT is absent because its row type depends on the channel itself: `rowType` decides between
 * 'private' and 'text'. Other types without an entry end as 'text'.
 */
const ROW_TYPES: Partial<Record<Channel['type'], ChannelRowType>> = {
  ANNOUNCEMENT: 'announcement',
  FORUM: 'forum',
  VOICE: 'voice',
  STAGE: 'stage',
}

const rowType = (channel: Channel): ChannelRowType =>
  ROW_TYPES[channel.type] ?? (channel.type === 'TEXT' && isPrivateChannel(channel) ? 'private' : 'text')

interface SidebarChannelProps {
  channelId: Snowflake
  active: boolean
  /** People in voice can be dragged to other rooms, where the user's rights allow it. */
  canDrag: boolean
  linkRef?: Ref<HTMLAnchorElement>
}

/** A channel of the list. It reads its own state, so that an event renders one row and not all of them. */
export const SidebarChannel = memo(function SidebarChannel({ channelId, ...props }: SidebarChannelProps) {
  const channel = useGatewayStore((state) => state.channels[channelId])
  // An id without a record in the store, or a channel without a community, renders nothing. Hooks
  // must stay above this return.
  if (!channel?.communityId) return null
  const isVoice = channel.type === 'VOICE' || channel.type === 'STAGE'
  // Two components instead of conditions in one: when a channel changes its type the other row is
  // mounted, so each keeps a fixed order of hooks.
  const Row = isVoice ? VoiceRow : TextRow
  return <Row {...props} channel={channel} communityId={channel.communityId} />
})

type RowProps = Omit<SidebarChannelProps, 'channelId'> & { channel: Channel; communityId: Snowflake }

/** Computed once: the table of pages is long, and so is the list of channels. */
let settingsPage: boolean | undefined
/**
 * The answer is kept for all channels, so the path is built with dummy ids. `??=` asks again only
 * while the value is undefined; a `false` is remembered too.
 */
const hasSettingsPage = () => {
  settingsPage ??= hasPage(channelSettingsPath('0', '0'))
  return settingsPage
}

function useRowActions({ id }: Channel, communityId: Snowflake) {
  const navigate = useNavigate()
  const canInvite = useGatewayStore((state) => selectHasChannelPermission(state, id, 'CREATE_INVITE'))
  const canManage = useGatewayStore((state) => selectHasChannelPermission(state, id, 'MANAGE_CHANNELS'))
  return {
    onInvite: canInvite ? () => openModal({ kind: 'invite', communityId, channelId: id }) : undefined,
    onSettings:
      canManage && hasSettingsPage()
        ? () => navigate(channelSettingsPath(communityId, id), { state: { backTo: window.location.pathname } })
        : undefined,
  }
}

function TextRow({ channel, communityId, active, linkRef }: RowProps) {
  const { id, parentId, name } = channel
  const { unread, mentions } = useGatewayStore((state) => selectChannelUnread(state, id))
  // Muting the category mutes its channels as well. A muted row loses its unread mark below, but
  // still gets its count of mentions.
  const muted = useGatewayStore(
    (state) => selectIsMuted(state, id) || (parentId !== null && selectIsMuted(state, parentId)),
  )
  return (
    <ChannelRow
      type={rowType(channel)}
      name={name ?? ''}
      href={`/c/${communityId}/${id}`}
      linkRef={linkRef}
      active={active}
      unread={unread && !muted}
      mentions={mentions}
      muted={muted}
      {...useRowActions(channel, communityId)}
    />
  )
}

/** One click joins a voice room. Its page opens with the next click, in a new tab, or at once on phones. */
function VoiceRow({ channel, communityId, active, canDrag, linkRef }: RowProps) {
  const { id, type, name } = channel
  const isPhone = useBreakpoint() === 'mobile'
  const ownSound = useOwnSound(id)
  const people = useGatewayStore(
    useMemo(() => participantsSelector(communityId, id, ownSound), [communityId, id, ownSound]),
  )
  // An empty room selects null, so that changes in who speaks elsewhere do not render it again.
  const speaking = useVoiceSessionStore((session) => (people.length > 0 ? session.speaking : null))
  const recording = useGatewayStore((state) => id in state.recordings)
  // `canDrag` comes last: in front, a false value would skip the hook and change the order of
  // hooks between renderings.
  const canMove = useGatewayStore((state) => selectHasChannelPermission(state, id, 'MOVE_MEMBERS')) && canDrag
  const move = useVoiceMove(communityId)
  // Only the entries of people who speak are copied; the others stay the same objects.
  const participants = useMemo(
    () =>
      speaking ? people.map((entry) => (speaking[entry.person.id] ? { ...entry, speaking: true } : entry)) : people,
    [people, speaking],
  )

  function enter(event: MouseEvent) {
    const isPlain = event.button === 0 && !(event.metaKey || event.ctrlKey || event.shiftKey || event.altKey)
    const session = useVoiceSessionStore.getState()
    const isThere = session.channelId === id && session.status !== 'idle'
    // Returning here leaves the click to the link. That is how the second click opens the page:
    // the first has joined, so `isThere` is now true.
    if (!isPlain || isPhone || isThere || isClosedByAge(id)) return
    event.preventDefault()
    joinVoiceChannel(id)
  }
  function takeIn(userId: Snowflake) {
    // The person may have left the room while they were dragged.
    const state = useGatewayStore.getState()
    // The starting room is looked up at the drop, so the rights are checked for the room where the
    // person is now.
    const from = voiceChannelOf(state, communityId, userId)
    if (from && canMoveVoiceMember(state, from, id)) move(userId, id)
  }

  return (
    <VoiceChannel
      type={rowType(channel)}
      name={name ?? ''}
      href={`/c/${communityId}/${id}`}
      onClick={enter}
      linkRef={linkRef}
      active={active}
      participants={participants}
      live={type === 'STAGE' && people.length > 0}
      recording={recording}
      canDragParticipant={canMove ? (userId) => userId !== useGatewayStore.getState().me?.id : undefined}
      onParticipantDrop={canMove ? takeIn : undefined}
      {...useRowActions(channel, communityId)}
    />
  )
}
