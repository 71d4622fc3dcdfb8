/*
 * Shows the owner's shared screen as the film of a salon. The stage goes through steps: join the
 * salon's voice room, then, for the owner, start sharing, then the picture itself or a note that
 * it is awaited. Voice session, media and salon come from stores, so each step appears when its
 * state changes. For viewers, a hook alongside starts and stops watching the stream and applies
 * the film's volume to it.
 */
import type { Salon } from '@kelva/contract/cinema'
import { Button, Icon } from '@kelva/ui'
import { type ReactNode, useEffect } from 'react'
import { isPhoneApp } from '../../../core/host/config'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { selectMedia, useVoiceSessionStore } from '../../../core/voice/session'
import { TrackVideo, toggleScreenShare, voiceControllerIfLoaded, watchStream } from '../../voice'
import { useSalonStore } from '../salonStore'
import { joinSalonVoice } from './joinSalonVoice'
import { Pill } from './StageNotices'

/** The owner's screen. The others watch it through the salon's voice room. */
export function ScreenShareStage() {
  const salon = useSalonStore((state) => state.salon)
  const isOwner = useSalonStore((state) => state.me.owner)
  // Being connected to another voice room does not count; the panel for joining is shown then.
  const isInVoice = useVoiceSessionStore(
    ({ status, channelId }) => status === 'connected' && channelId === salon?.channelId,
  )
  const isSharing = useVoiceSessionStore((session) => session.sharing)
  const isScreenOn = useVoiceSessionStore((session) => selectMedia(salon?.owner.id)(session).screen)
  // Called before the early returns, as hooks must run on every render; that is why it accepts a
  // null salon. The owner is never a viewer of their own stream.
  useWatchedScreen(salon, !isOwner && isInVoice, isScreenOn)

  if (!salon) return null
  if (!isInVoice) return <JoinVoicePanel salon={salon} isOwner={isOwner} />
  if (isOwner && !isSharing) return <ShareScreenPanel />
  // The owner gets here only while sharing, so their picture does not wait for the media state.
  return <Screen salon={salon} isSeen={isScreenOn || isOwner} isOwn={isOwner} />
}

/** Watches and hears the owner's screen while it is on this stage. */
function useWatchedScreen(salon: Salon | null, isViewer: boolean, isScreenOn: boolean) {
  const volume = useSalonStore((state) => state.volume)
  const ownerId = salon?.owner.id
  useEffect(() => {
    // When the screen goes off, the cleanup of the previous run has already stopped the watching.
    if (!ownerId || !isViewer || !isScreenOn) return
    watchStream(ownerId)
    // Also runs when the stage is removed or the owner changes; otherwise the stream would stay
    // watched.
    return () => watchStream(null)
  }, [ownerId, isViewer, isScreenOn])
  // Kept apart from the watching, so that moving the volume does not stop and restart the stream.
  // Without a loaded voice controller the calls are skipped.
  useEffect(() => {
    if (isViewer) voiceControllerIfLoaded()?.setStreamMuted(false)
  }, [isViewer])
  useEffect(() => {
    if (ownerId && isViewer) voiceControllerIfLoaded()?.setStreamPrefs(ownerId, { volume })
  }, [ownerId, isViewer, volume])
}

function StagePanel({ title, children }: { title: string; children: ReactNode }) {
  return (
    <div className="cin-centre">
      <div className="cin-panel">
        <Icon name="screen-share" size={28} />
        <p className="cin-panel-title">{title}</p>
        {children}
      </div>
    </div>
  )
}

function JoinVoicePanel({ salon, isOwner }: { salon: Salon; isOwner: boolean }) {
  const { t } = useI18nNamespace('cinema')
  const { channelId, communityId, owner } = salon
  const isCallOngoing = useGatewayStore((state) => channelId in state.calls)
  // Loading only while the session is aimed at this very room; after 'failed' the button can be
  // pressed again.
  const isJoining = useVoiceSessionStore(
    (session) => session.channelId === channelId && !['idle', 'failed'].includes(session.status),
  )
  return (
    <StagePanel title={isOwner ? t('screen.joinToShare') : t('screen.joinToWatch', { name: owner.displayName })}>
      <Button
        icon="headphones"
        loading={isJoining}
        onClick={() => void joinSalonVoice(channelId, communityId, isCallOngoing)}
      >
        {t('screen.join')}
      </Button>
    </StagePanel>
  )
}

function ShareScreenPanel() {
  const { t } = useI18nNamespace('cinema')
  // False until the grants are known. On a phone app the note about the app is shown, even if the
  // right to stream is missing too.
  const canStream = useVoiceSessionStore((session) => session.grants?.canStream ?? false)
  return (
    <StagePanel title={t('screen.shareTitle')}>
      <p>{t('screen.drm')}</p>
      <Button
        icon="screen-share"
        disabled={isPhoneApp || !canStream}
        onClick={() => void toggleScreenShare({ audio: true, contentHint: 'motion' })}
      >
        {t('screen.share')}
      </Button>
      {(isPhoneApp || !canStream) && <p>{t(isPhoneApp ? 'screen.appSoon' : 'screen.noStream')}</p>}
    </StagePanel>
  )
}

function Screen({ salon, isSeen, isOwn }: { salon: Salon; isSeen: boolean; isOwn: boolean }) {
  const { t } = useI18nNamespace('cinema')
  // Being paused only adds a note at the foot; the picture or the waiting text stays.
  const isPaused = useSalonStore((state) => state.playback?.status === 'paused')
  const { id, displayName: name } = salon.owner
  return (
    <>
      {isSeen ? (
        <TrackVideo userId={id} source="screen" className="cin-screen" />
      ) : (
        <div className="cin-centre">
          <Pill live="polite">{t('screen.waiting', { name })}</Pill>
        </div>
      )}
      {isOwn && (
        <div className="cin-corner cin-hides">
          <Button variant="secondary" size="sm" icon="close" onClick={() => void toggleScreenShare()}>
            {t('screen.stop')}
          </Button>
        </div>
      )}
      {isPaused && (
        <div className="cin-foot">
          <Pill live="polite">{t('screen.paused', { name })}</Pill>
        </div>
      )}
    </>
  )
}
