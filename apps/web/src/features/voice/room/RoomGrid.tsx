import type { Snowflake, VoiceState } from '@kelva/contract/records'
import { useBreakpoint, type VoiceTileProps } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useShallow } from 'zustand/react/shallow'
import { selectMedia, useVoiceSessionStore } from '../../../core/voice/session'
import { watchStream } from '../runtime'
import { streamToWatch } from '../streamRules'
import { arrangeTiles } from './arrangement'
import { RoomPager, RoomPhonePages } from './RoomPages'
import { RoomTile, type RoomTileProps } from './RoomTile'
import type { RoomLayout } from './roomLayout'
import { buildTileList, showsStreams, type TileEntry } from './tileList'
import { useElementSize } from './useElementSize'
import { useGlide } from './useGlide'
import './roomGrid.css'

/** Below this height, two people on a phone are shown beside each other. */
const ROOM_FOR_TWO_ROWS = 300

export interface RoomGridProps {
  /** null for calls. */
  communityId: Snowflake | null
  /** The people to show. */
  states: readonly VoiceState[]
  people: Readonly<Record<Snowflake, PersonView>>
  /** The labels of people's tiles, where they are more than the name. */
  labels?: Readonly<Record<Snowflake, string>>
  meId: Snowflake | null
  layout?: RoomLayout
  /** The key of the enlarged tile. */
  focusKey?: string | null
  /** Pass a function that stays the same. */
  onFocusKey?: (key: string | null) => void
  stageModerator?: boolean
  /** Called with the video element of each stream; pass a function that stays the same. */
  onStreamVideo?: RoomTileProps['onStreamVideo']
  /** The tiles must fit into the available height. */
  fitHeight?: boolean
}

/** The people of a room and their shared screens, as large as the space allows. */
export function RoomGrid({
  communityId,
  states,
  people,
  labels,
  meId,
  layout = 'grid',
  focusKey = null,
  onFocusKey,
  stageModerator = false,
  onStreamVideo,
  fitHeight = false,
}: RoomGridProps) {
  const { t } = useTranslation('voice')
  const isPhone = useBreakpoint() === 'mobile'
  const tiles = useTiles(states, meId)
  const [wishedPage, setPage] = useState(0)
  const element = useRef<HTMLDivElement>(null)
  const space = useElementSize(element)
  const {
    kind,
    tiles: visible,
    pages,
    style,
    heights,
  } = arrangeTiles({
    tiles,
    layout,
    focusKey,
    page: wishedPage,
    space,
    fitHeight,
  })
  useGlide(element, `${kind} ${visible.map(({ key }) => key).join(' ')}`)

  const isFocusGone = focusKey !== null && !tiles.some(({ key }) => key === focusKey)
  useEffect(() => {
    if (isFocusGone) onFocusKey?.(null)
  }, [isFocusGone, onFocusKey])

  const latestFocus = useRef(focusKey)
  useEffect(() => {
    latestFocus.current = focusKey
  }, [focusKey])
  const focus = useCallback(
    (tileKind: TileEntry['kind'], userId: Snowflake) => {
      if (tileKind === 'stream' && userId !== meId) watchStream(userId)
      const key = `${tileKind}:${userId}`
      onFocusKey?.(latestFocus.current === key ? null : key)
    },
    [onFocusKey, meId],
  )

  const stateOf = useMemo(() => new Map(states.map((state) => [state.userId, state])), [states])
  const draw = ({ key, kind: tileKind, userId }: TileEntry, size: VoiceTileProps['size'], className?: string) => {
    const state = stateOf.get(userId)
    const person = people[userId]
    if (!state || !person) return null
    return (
      <RoomTile
        key={key}
        kind={tileKind}
        state={state}
        person={person}
        label={labels?.[userId]}
        me={userId === meId}
        communityId={communityId}
        stageModerator={stageModerator}
        size={size}
        onFocus={onFocusKey && focus}
        onStreamVideo={onStreamVideo}
        className={className}
      />
    )
  }

  const isFocused = kind === 'side' || kind === 'below'
  const hasMain = kind !== 'grid'
  const isLow = space.height < ROOM_FOR_TWO_ROWS
  return (
    <div ref={element} className="room-grid">
      {isPhone && !isFocused ? (
        <RoomPhonePages
          tiles={tiles}
          isLow={isLow}
          render={(tile, count) => draw(tile, avatarSize(space.height / (count > (isLow ? 2 : 1) ? 2 : 1)))}
        />
      ) : (
        <div className={`room-tiles is-${kind}`} style={style} data-count={visible.length}>
          {/* One list, so that a tile keeps its video element when it grows or shrinks. */}
          {visible.flatMap((tile, index) => {
            const isMain = hasMain && index === 0
            const drawn = draw(tile, avatarSize(isMain ? heights.main : heights.other), isMain ? 'is-main' : undefined)
            const heading = isFocused && index === 1 && (
              <h3 key="others" className="qv-sr">
                {t('room.others')}
              </h3>
            )
            return [heading, drawn]
          })}
        </div>
      )}
      {!isPhone && pages > 1 && <RoomPager page={Math.min(wishedPage, pages - 1)} pages={pages} onPage={setPage} />}
    </div>
  )
}

const avatarSize = (tileHeight: number): VoiceTileProps['size'] =>
  tileHeight < 170 ? 'sm' : tileHeight < 340 ? 'md' : 'lg'

/** The tiles of the room; also chooses the streams to watch. */
function useTiles(states: readonly VoiceState[], meId: Snowflake | null): TileEntry[] {
  const isConnected = useVoiceSessionStore(({ status }) => status === 'connected')
  const hasStreams = useVoiceSessionStore(showsStreams)
  const watching = useVoiceSessionStore((session) => session.watching)
  // Only the fields that tiles depend on, so that speaking and measured streams cause no rendering here.
  const cameras = useVoiceSessionStore(
    useShallow((session) => states.map(({ userId }) => selectMedia(userId)(session).camera)),
  )
  const screens = useVoiceSessionStore(
    useShallow((session) => states.map(({ userId }) => selectMedia(userId)(session).screen)),
  )
  const tiles = useMemo(() => {
    const inputs = states.map(({ userId, joinedAt }, index) => ({
      userId,
      joinedAt,
      streaming: hasStreams && screens[index]!,
      camera: cameras[index]!,
    }))
    return buildTileList(inputs, meId, watching)
  }, [states, meId, watching, hasStreams, cameras, screens])

  const streamers = tiles.flatMap(({ kind, userId }) => (kind === 'stream' && userId !== meId ? userId : []))
  // Sorted, because the order of the streams changes with the watched one, which must not run the effect.
  const sharing = [...streamers].sort().join(' ')
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when others share, not when the user stops watching
  useEffect(() => {
    const next = isConnected && streamToWatch(streamers, useVoiceSessionStore.getState())
    if (next) watchStream(next)
  }, [isConnected, sharing])
  return tiles
}
