import type { Snowflake } from '@kelva/contract/records'
import { IconButton, MiniStream } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate } from 'react-router'
import { useShallow } from 'zustand/react/shallow'
import { useGatewayStore } from '../../../core/realtime/store'
import { isAtCallTarget, useCallTarget } from '../../../core/voice/callTarget'
import { useVoicePeople } from '../../../core/voice/people'
import { shareQualityLabel } from '../../../core/voice/screenShare'
import { selectMedia, useVoiceSessionStore } from '../../../core/voice/session'
import { toggleScreenShare, voiceControllerIfLoaded, watchStream } from '../runtime'
import { openShareSettings } from '../share/shareSettings'
import { TrackVideo } from '../TrackVideo'
import { useFloatingPreviewPrefs } from './previewPrefs'
import './previews.css'

const WATCHED_KEY = 'kelva.voice.pip'
const WATCHED_WIDTH = 320
const OWN_KEY = 'kelva.voice.selfpip'
const OWN_WIDTH = 280

/** Pages that use the whole window, or show a film of their own. */
const OTHER_STAGES = /^\/(?:cinema\/|settings)/

/** Shown while the user is outside of the room's page: the stream that they watch, or else their own share. */
export function StreamPreviews() {
  const { pathname } = useLocation()
  const navigate = useNavigate()
  const meId = useGatewayStore((state) => state.me?.id ?? null)
  const room = useVoiceSessionStore(
    useShallow(({ channelId, communityId, isCall }) => ({ channelId, communityId, isCall })),
  )
  const watched = useVoiceSessionStore((session) => {
    const { status, watching } = session
    const isSeen = status === 'connected' && watching !== meId && selectMedia(watching)(session).screen
    return isSeen ? watching : null
  })
  const isSharing = useVoiceSessionStore(
    (session) => session.status === 'connected' && session.sharing && selectMedia(meId)(session).screen,
  )
  // Hidden until the next share.
  const [isOwnHidden, setIsOwnHidden] = useState(false)
  if (isOwnHidden && !isSharing) setIsOwnHidden(false)

  const shown = watched ?? (isSharing && !isOwnHidden ? meId : null)
  const person = useVoicePeople(room.communityId, shown ? [shown] : [])[shown ?? '']
  const target = useCallTarget(room)
  if (!person || isAtCallTarget(pathname, target) || OTHER_STAGES.test(pathname)) return null

  const onReturn = target ? () => void navigate(target) : undefined
  return watched ? (
    <WatchedStreamPreview key={watched} userId={watched} person={person} onReturn={onReturn} />
  ) : (
    <SelfSharePreview userId={person.id} person={person} onReturn={onReturn} onClose={() => setIsOwnHidden(true)} />
  )
}

interface PreviewProps {
  userId: Snowflake
  person: PersonView
  onReturn?: () => void
}

function WatchedStreamPreview({ userId, person, onReturn }: PreviewProps) {
  const isMuted = useVoiceSessionStore((session) => session.streamMuted)
  const { activity } = person
  return (
    <MiniStream
      floating
      className="voice-preview"
      {...useFloatingPreviewPrefs(WATCHED_KEY, WATCHED_WIDTH)}
      person={person}
      title={activity && activity.type !== 'custom' ? activity.name : null}
      media={<TrackVideo userId={userId} source="screen" />}
      muted={isMuted}
      onToggleMute={() => voiceControllerIfLoaded()?.setStreamMuted(!isMuted)}
      onReturn={onReturn}
      onClose={() => watchStream(null)}
    />
  )
}

function SelfSharePreview({ userId, person, onReturn, onClose }: PreviewProps & { onClose: () => void }) {
  const { t } = useTranslation('voice')
  const quality = useVoiceSessionStore((session) => session.shareQuality)
  return (
    <MiniStream
      floating
      className="voice-preview"
      {...useFloatingPreviewPrefs(OWN_KEY, OWN_WIDTH)}
      person={{ ...person, name: t('share.you') }}
      title={quality && shareQualityLabel(quality.resolution, quality.fps, t('share.source'))}
      media={<TrackVideo userId={userId} source="screen" />}
      actions={
        <>
          <IconButton icon="settings" size="sm" label={t('share.open')} onClick={() => openShareSettings('live')} />
          <IconButton
            icon="screen-share"
            size="sm"
            danger
            label={t('share.stop')}
            onClick={() => void toggleScreenShare()}
          />
        </>
      }
      onReturn={onReturn}
      onClose={onClose}
      closeLabel={t('share.hidePreview')}
    />
  )
}
