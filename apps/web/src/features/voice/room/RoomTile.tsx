/*
 * Renders one tile of a room, either a person or the screen they share, inside a context menu. The
 * outer component gathers what both kinds need and passes it to `StreamTile` or `PersonTile`,
 * which add their own subscriptions and end in the same `VoiceTile`. Media, speaking and mute
 * flags come from stores by user id, so one person's change need not render the whole grid. A
 * video is mounted only while the tile is near the visible area.
 */
import type { Snowflake, VoiceState } from '@kelva/contract/records'
import { ContextMenu, joinClassNames, VoiceTile, type VoiceTileProps } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import type { TFunction } from 'i18next'
import { type CSSProperties, memo, useCallback, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { isVoiceDeafened, isVoiceMuted, useOwnSound, withOwnSound } from '../../../core/voice/people'
import { useLocalMuteStore } from '../../../core/voice/self'
import { type ParticipantMedia, selectMedia, selectSpeaking, useVoiceSessionStore } from '../../../core/voice/session'
import { useAction } from '../../../shell/parts/useAction'
import { TrackVideo } from '../TrackVideo'
import type { TileEntry } from './tileList'
import { tileMenuItems } from './tileMenu'
import { useIsNear } from './useIsNear'

export interface RoomTileProps {
  kind: TileEntry['kind']
  state: VoiceState
  person: PersonView
  /** Replaces the person's name. */
  label?: string
  /** The user's own tile. */
  me: boolean
  communityId: Snowflake | null
  /** The menu contains the actions of a stage's moderators. */
  stageModerator?: boolean
  size?: VoiceTileProps['size']
  /** Pass a function that stays the same, like every other prop: the tile then renders only for its own flags. */
  onFocus?: (kind: TileEntry['kind'], userId: Snowflake) => void
  /**
   * Receives the stream's video element when it appears and null when it goes; person tiles do not
   * call it.
   */
  onStreamVideo?: (userId: Snowflake, video: HTMLVideoElement | null) => void
  className?: string
  style?: CSSProperties
}

/** A person in the room or their shared screen, with its menu. */
export const RoomTile = memo(function RoomTile({
  kind,
  state,
  person,
  label,
  me,
  communityId,
  stageModerator = false,
  size,
  onFocus,
  onStreamVideo,
  className,
  style,
}: RoomTileProps) {
  const { t } = useTranslation('voice')
  const navigate = useNavigate()
  const errorText = useApiErrorText()
  const { run } = useAction((reason) => ({ title: t('stage.failed'), sub: errorText(reason) }))
  // Used twice: to observe whether the tile is near, and as the element given to the menu's
  // actions.
  const element = useRef<HTMLDivElement>(null)
  const isNear = useIsNear(element)
  // The user id alone does not identify a tile, since a person can also have one for their screen.
  // `data-tile` therefore joins both parts, as in `stream:42`.
  const { userId } = state
  const media = useVoiceSessionStore(selectMedia(userId))
  // A function, so the list is built when a menu asks for it, with the current state and a ref
  // that is filled by then. During the first rendering `element.current` is still null. The
  // context menu and the tile's own menu button share it.
  const items = () =>
    tileMenuItems({ kind, state, person, me, communityId, stageModerator, element: element.current, t, run, navigate })
  // `onFocus` stays undefined without a handler, instead of becoming a function that does nothing.
  const shared = { person, media, isNear, t, size, moreMenu: items, onFocus: onFocus && (() => onFocus(kind, userId)) }

  return (
    <ContextMenu items={items} label={t('tile.menu', { name: person.name })}>
      <div
        ref={element}
        className={joinClassNames('room-tile', className)}
        style={style}
        data-tile={`${kind}:${userId}`}
      >
        {kind === 'stream' ? (
          <StreamTile {...shared} userId={userId} onVideo={onStreamVideo} />
        ) : (
          <PersonTile {...shared} state={state} me={me} label={label} />
        )}
      </div>
    </ContextMenu>
  )
})

interface SharedProps extends Pick<VoiceTileProps, 'person' | 'size' | 'moreMenu' | 'onFocus'> {
  media: ParticipantMedia
  /** Whether the tile is visible or nearly; only then it contains a video. */
  isNear: boolean
  t: TFunction
}

/**
 * The quality text needs a height: 1080 and 30 give '1080p · 30', a missing or zero frame rate
 * leaves '1080p', and without a height there is no text at all. A custom status is not named as
 * the shared activity.
 */
function StreamTile({
  userId,
  onVideo,
  person,
  media: { streamHeight, streamFps },
  isNear,
  t,
  ...tile
}: SharedProps & { userId: Snowflake; onVideo: RoomTileProps['onStreamVideo'] }) {
  const viewers = useVoiceSessionStore((session) => session.viewers[userId] ?? 0)
  // Keeps its identity while the handler and the user stay the same. React calls a replaced ref
  // function with null and the new one with the element, so a fresh function at each rendering
  // would report the video as gone and back.
  const giveVideo = useCallback((video: HTMLVideoElement | null) => onVideo?.(userId, video), [onVideo, userId])
  const { name, activity } = person
  return (
    <VoiceTile
      {...tile}
      person={person}
      live
      media={isNear && <TrackVideo userId={userId} source="screen" videoRef={giveVideo} />}
      viewers={viewers}
      quality={streamHeight ? [`${streamHeight}p`, streamFps].filter(Boolean).join(' · ') : null}
      label={activity && activity.type !== 'custom' ? `${name} — ${activity.name}` : t('stream.tileLabel', { name })}
    />
  )
}

/**
 * A given `label` wins over the name, including the form for the user's own tile. The camera flag
 * is passed on even when the tile is far away and its video is left out; the user's own picture is
 * mirrored.
 */
function PersonTile({
  state,
  me,
  label,
  person,
  media,
  isNear,
  t,
  ...tile
}: SharedProps & Pick<RoomTileProps, 'state' | 'me' | 'label'>) {
  const { userId, channelId } = state
  // The hook also runs for other people's tiles, as hooks may not be called conditionally; `me`
  // tells it which case applies. The muted and deafened marks below both read the combined result.
  const heard = withOwnSound(state, useOwnSound(channelId, me))
  const isSpeaking = useVoiceSessionStore(selectSpeaking(userId))
  // Means muted by this user, on this side only, and is never true for their own tile. The tile
  // shows the same mark as for people who muted themselves.
  const isMutedHere = useLocalMuteStore((mutes) => !me && userId in mutes.muted)
  return (
    <VoiceTile
      {...tile}
      person={person}
      speaking={isSpeaking}
      muted={isVoiceMuted(heard) || isMutedHere}
      deafened={isVoiceDeafened(heard)}
      camera={media.camera}
      media={media.camera && isNear && <TrackVideo userId={userId} source="camera" mirror={me} />}
      label={label ?? (me ? t('room.you', { name: person.name }) : person.name)}
    />
  )
}
