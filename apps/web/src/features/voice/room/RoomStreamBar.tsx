/*
 * Gives the stream in view its controls, which differ for the person who shares and for those who
 * watch. Displayed values are read from stores, and changes go to the voice controller, whose
 * effects return through the session store. The controller is loaded on demand, so calls to it are
 * skipped while it is absent. The sharer's content hint is the exception: it is kept in its own
 * preferences store as well.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Button, IconButton, Segmented, StageBar, useToast } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useTranslation } from 'react-i18next'
import { useStore } from 'zustand'
import { toggleFullscreen } from '../../../core/frame/fullscreen'
import { useGatewayStore } from '../../../core/realtime/store'
import { streamStartTime } from '../../../core/voice/people'
import { type SharePrefs, SharePrefsStore } from '../../../core/voice/screenShare'
import {
  DEFAULT_STREAM_VIEW_PREFS,
  type StreamViewPrefs,
  selectMedia,
  useVoiceSessionStore,
} from '../../../core/voice/session'
import { toggleScreenShare, voiceControllerIfLoaded, watchStream } from '../runtime'
import { openShareSettings } from '../share/shareSettings'
import { streamVolume } from '../streamRules'
import { popOutStream } from './popOutStream'

interface RoomStreamBarProps {
  /** The person who shares the screen. */
  person: PersonView
  /**
   * Chooses between the two sets of controls; `video` is not used for the user's own stream.
   */
  own: boolean
  /** Returns the stream's video element in its tile. */
  video: () => HTMLVideoElement | null
}

/** The controls for the stream that the room shows. */
export function RoomStreamBar({ own, ...stream }: RoomStreamBarProps) {
  // Two components rather than one with conditions, because they call different hooks and React
  // needs the same hooks at each rendering.
  return own ? <OwnStream userId={stream.person.id} /> : <WatchedStream {...stream} />
}

function OwnStream({ userId }: { userId: Snowflake }) {
  const { t } = useTranslation('voice')
  const viewers = useVoiceSessionStore((session) => session.viewers[userId] ?? 0)
  const hint = useStore(SharePrefsStore, (prefs) => prefs.hint)

  // The store comes first: it holds the choice that the control displays, even without a loaded
  // controller. The second call applies the hint to a share that is already running.
  function setHint(next: SharePrefs['hint']) {
    SharePrefsStore.getState().set({ hint: next })
    voiceControllerIfLoaded()?.setShareContentHint(next)
  }
  return (
    <section className="room-own-stream" aria-label={t('stream.selfLabel')}>
      <div className="room-own-stream-text">
        <div className="qv-t-label qv-truncate">{t('stream.youShare')}</div>
        <div className="qv-t-caption qv-c-3">{t('stream.viewers', { count: Math.max(0, viewers) })}</div>
      </div>
      <span className="qv-t-caption qv-c-3" aria-hidden="true">
        {t('stream.content')}
      </span>
      <Segmented
        label={t('stream.content')}
        value={hint}
        onValueChange={setHint}
        options={[
          { value: 'motion', label: t('dock.hintMotionShort') },
          { value: 'detail', label: t('dock.hintDetailShort') },
        ]}
      />
      <IconButton icon="settings" label={t('share.open')} onClick={() => openShareSettings('live')} />
      <Button variant="danger" icon="screen-share" onClick={() => toggleScreenShare()}>
        {t('stream.stop')}
      </Button>
    </section>
  )
}

/**
 * `video` is called at the click, not while rendering, so it finds the element that is in the tile
 * at that moment. Fullscreen takes the surrounding `.room-tile` and falls back to the bare video
 * when there is no such ancestor.
 */
function WatchedStream({ person, video }: Omit<RoomStreamBarProps, 'own'>) {
  const { t } = useTranslation('voice')
  const { toast } = useToast()
  const { id: userId, activity } = person
  const viewers = useVoiceSessionStore((session) => session.viewers[userId] ?? 0)
  // The fallback is one shared constant. Zustand compares selected values by identity, so an
  // object created inside the selector would look like a change each time.
  const prefs = useVoiceSessionStore((session) => session.streamPrefs[userId] ?? DEFAULT_STREAM_VIEW_PREFS)
  const volume = useVoiceSessionStore((session) => streamVolume(userId, session))
  const channelId = useVoiceSessionStore((session) => session.channelId)
  const seenSince = useVoiceSessionStore((session) => selectMedia(userId)(session).streamStartedAt)
  // Undefined outside a channel or without a voice state for this person. `streamStartTime` gets
  // it together with the time from the session's media.
  const state = useGatewayStore(({ voice }) => (channelId ? voice[channelId]?.[userId] : undefined))
  // Sends just the changed fields for this person. The bar handles frame rates as text, so 30 goes
  // out as '30' and returns through `Number`.
  const change = (patch: Partial<StreamViewPrefs>) => voiceControllerIfLoaded()?.setStreamPrefs(userId, patch)

  // Zero skips the first step and is merely stored as the volume. Any higher value first lifts the
  // mute and watches the stream, as otherwise the new volume could stay inaudible.
  function setVolume(next: number) {
    if (next > 0) {
      voiceControllerIfLoaded()?.setStreamMuted(false)
      // Changing the volume of a stream that the user has left also watches it again.
      watchStream(userId)
    }
    change({ volume: next })
  }
  async function popOut() {
    // A falsy result means that no window was opened, and the user is told so. The video may be
    // null here, for example while the tile contains none.
    if (await popOutStream(userId, video())) return
    toast({ id: 'stream-popout', tone: 'info', title: t('stream.popoutUnsupported') })
  }
  return (
    <StageBar
      person={person}
      title={activity && activity.type !== 'custom' ? activity.name : null}
      viewers={viewers}
      startedAt={streamStartTime(state, seenSince)}
      quality={prefs.quality}
      onQualityChange={(quality) => change({ quality })}
      fps={String(prefs.fps)}
      onFpsChange={(fps) => change({ fps: Number(fps) })}
      volume={volume}
      onVolumeChange={setVolume}
      onPopOut={() => void popOut()}
      onFullscreen={() => void toggleFullscreen(video()?.closest('.room-tile') ?? video())}
    />
  )
}
