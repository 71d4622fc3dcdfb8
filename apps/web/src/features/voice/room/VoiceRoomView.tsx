import type { Channel, Snowflake } from '@kelva/contract/records'
import { joinClassNames, Topbar } from '@kelva/ui'
import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSearchParams } from 'react-router'
import { useAside } from '../../../core/frame/layoutState'
import { CinemaHeaderButton, CinemaStrip } from '../../../core/frame/shellModules'
import { openModal } from '../../../core/frame/shellStores'
import { useGatewayStore } from '../../../core/realtime/store'
import { useVoiceMemberRequests } from '../../../core/voice/memberRequests'
import { useVoicePeople } from '../../../core/voice/people'
import { useVoicePrefs } from '../../../core/voice/prefs'
import { patchVoiceSession, useVoiceSessionStore } from '../../../core/voice/session'
import { CallControls } from '../controls/CallControls'
import { RecordingBar, RecordingControls } from '../lazyViews'
import { useFullView, useUnfocusEscape } from './fullscreen'
import { RoomActions } from './RoomActions'
import { ConnectionStatus, RoomBanners } from './RoomBanners'
import { RoomChat } from './RoomChat'
import { RoomGrid } from './RoomGrid'
import { RoomJoinPanel } from './RoomJoinPanel'
import { RoomSettingsDialog } from './RoomSettingsDialog'
import { RoomStreamBar } from './RoomStreamBar'
import { type RoomLayout, readRoomLayout, saveRoomLayout } from './roomLayout'
import { useFeaturedStream, useRecordingRights, useRoomPermissions, useRoomStates } from './roomState'
import { StageView } from './StageView'
import './room.css'

const setChatOpen = (chatOpen: boolean) => patchVoiceSession({ chatOpen })

/** The page of a voice room or stage, before and after joining. Give it the channel's id as key. */
export function VoiceRoomView({ channel, communityId }: { channel: Channel; communityId: Snowflake }) {
  const { t } = useTranslation('voice')
  const { id: channelId, name } = channel
  const isStage = channel.type === 'STAGE'
  const meId = useGatewayStore((state) => state.me?.id ?? null)
  const communityName = useGatewayStore((state) => state.communities[communityId]?.name)
  const recording = useGatewayStore((state) => state.recordings[channelId])
  const here = useVoiceSessionStore((session) => session.channelId === channelId && session.status !== 'idle')
  const isConnected = useVoiceSessionStore(({ status }) => here && status === 'connected')
  const isEncrypted = useVoiceSessionStore((session) =>
    session.channelId === channelId ? session.e2ee : Boolean(channel.e2ee),
  )
  const isUnreachable = useVoiceSessionStore(
    ({ unreachable, available }) => unreachable === channelId || (!here && available === false),
  )
  const { e2eeIndicator } = useVoicePrefs()
  const may = useRoomPermissions(channelId)
  const recordingRights = useRecordingRights(may, recording)
  const { participants, states } = useRoomStates(channel, here)
  const people = useVoicePeople(
    communityId,
    states.map(({ userId }) => userId),
  )
  useVoiceMemberRequests(communityId)
  useLinkedRecording(communityId, channelId)

  const fullView = useFullView()
  const chatOpen = useVoiceSessionStore((session) => session.chatOpen)
  const chat = useAside(chatOpen, setChatOpen, 'desktop')
  const [isSettingsOpen, setIsSettingsOpen] = useState(false)
  const { layout, setLayout, focusKey, setFocusKey } = useRoomFocus(fullView.active)
  useEffect(() => {
    if (!here) fullView.exit()
  }, [here, fullView.exit])

  const featured = useFeaturedStream(states, meId, here)
  const streamer = featured ? people[featured] : undefined
  const isWatching = useVoiceSessionStore(({ watching }) => watching !== null)
  const videos = useRef(new Map<Snowflake, HTMLVideoElement>())
  const keepVideo = useCallback((userId: Snowflake, video: HTMLVideoElement | null) => {
    if (video) videos.current.set(userId, video)
    else videos.current.delete(userId)
  }, [])

  const description = [
    communityName,
    t('room.participants', { count: participants.length }),
    t(isStage ? 'room.typeStage' : 'room.typeVoice'),
  ]
  const room = { communityId, people, meId, layout, focusKey, onFocusKey: setFocusKey }
  return (
    <>
      <main
        className={joinClassNames('qv-panel qv-panel--content qv-main room', fullView.active && 'is-full')}
        aria-label={name}
      >
        <Topbar
          icon={isStage ? 'stage' : 'voice-channel'}
          title={name}
          description={description.filter(Boolean).join(' · ')}
          actions={
            <RoomActions
              channelId={channelId}
              communityId={communityId}
              here={here}
              isRecorded={Boolean(recording)}
              isEncrypted={isEncrypted && e2eeIndicator}
              canInvite={may.invite}
              cinema={
                <CinemaHeaderButton
                  target={{
                    ...{ channelId, channelType: isStage ? 'STAGE' : 'VOICE', communityId },
                    ...{ place: communityName ?? name, recipients: [] },
                  }}
                  canOpen={may.hostCinema}
                />
              }
              recording={
                (recordingRights.canRecord || recordingRights.canList) && (
                  <RecordingControls
                    channel={channel}
                    communityId={communityId}
                    here={isConnected}
                    canRecord={recordingRights.canRecord}
                    canList={recordingRights.canList}
                    recording={recording}
                  />
                )
              }
              fullView={fullView}
              chat={chat}
              layout={layout}
              isTileFocused={focusKey !== null}
              onLayout={setLayout}
              onSettings={may.manage ? () => setIsSettingsOpen(true) : undefined}
            />
          }
        />
        <div className="room-body">
          <CinemaStrip channelId={channelId} />
          {recording && <RecordingBar recording={recording} canStop={recordingRights.canStop} />}
          <RoomBanners channelId={channelId} here={here} unreachable={isUnreachable} />
          {here ? (
            <div className="room-inside">
              <ConnectionStatus />
              {isStage ? (
                <StageView
                  {...room}
                  channel={channel}
                  states={states}
                  connected={isConnected}
                  moderator={may.moderateStage}
                  canRequest={may.requestToSpeak}
                />
              ) : (
                <>
                  <RoomGrid {...room} states={states} onStreamVideo={keepVideo} fitHeight />
                  {streamer && (
                    <RoomStreamBar
                      person={streamer}
                      own={featured === meId}
                      video={() => videos.current.get(streamer.id) ?? null}
                    />
                  )}
                </>
              )}
            </div>
          ) : (
            <RoomJoinPanel
              channel={channel}
              people={participants.flatMap(({ userId }) => people[userId] ?? [])}
              canConnect={may.connect}
              isFull={isRoomFull(channel, participants.length) && !may.moveMembers}
              onOpenChat={() => chat.setOpen(true)}
            />
          )}
        </div>
        {here && <CallControls className="room-dock" />}
        <div className="qv-sr" aria-live="polite">
          {isWatching && streamer && t('stream.watchingSr', { name: streamer.name })}
        </div>
      </main>
      <RoomChat
        channel={channel}
        communityId={communityId}
        open={chat.open && !fullView.active}
        onOpenChange={chat.setOpen}
      />
      {isSettingsOpen && may.manage && (
        <RoomSettingsDialog channel={channel} onClose={() => setIsSettingsOpen(false)} />
      )}
    </>
  )
}

const isRoomFull = ({ userLimit = 0 }: Channel, count: number) => userLimit > 0 && count >= userLimit

/** The layout of the tiles and the enlarged one. Enlarging a tile of the grid changes the layout for that time. */
function useRoomFocus(isFullView: boolean) {
  const [layout, setLayout] = useState(readRoomLayout)
  const [focusKey, setFocusKey] = useState<string | null>(null)
  const focus = useCallback((key: string | null) => {
    setFocusKey(key)
    if (key) setLayout((current) => (current === 'grid' ? 'sidebar' : current))
  }, [])
  const choose = useCallback((next: RoomLayout) => {
    if (next === 'grid') setFocusKey(null)
    setLayout(next)
    saveRoomLayout(next)
  }, [])

  useUnfocusEscape(
    focusKey !== null && !isFullView,
    useCallback(() => setFocusKey(null), []),
  )
  return useMemo(() => ({ layout, setLayout: choose, focusKey, setFocusKey: focus }), [layout, choose, focusKey, focus])
}

/** Notifications about recordings open this page with the recording in the address. */
function useLinkedRecording(communityId: Snowflake, channelId: Snowflake) {
  const [query, setQuery] = useSearchParams()
  const recordingId = query.get('recording')
  useEffect(() => {
    if (!recordingId) return
    openModal({ kind: 'recordings', communityId, channelId, recordingId })
    setQuery(
      (current) => {
        current.delete('recording')
        return current
      },
      { replace: true },
    )
  }, [recordingId, communityId, channelId, setQuery])
}
