import type { Snowflake } from '@kelva/contract/records'
import { Banner, type BannerProps, Button } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { isIosApp } from '../../../core/host/config'
import { openNativeAppSettings } from '../../../core/host/nativeBridge'
import { hasPage } from '../../../core/routes/pages'
import { useLanguage } from '../../../core/texts/i18n'
import { connectionView } from '../../../core/voice/connectionView'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { joinVoice, retryVoice } from '../runtime'

const VOICE_SETTINGS = '/settings/voice'

interface RoomBannersProps {
  channelId: Snowflake
  /** The user is in this room, or joining it. */
  here: boolean
  /** The room's voice server cannot be reached. */
  unreachable: boolean
}

/** Problems with the room's connection or the user's devices, each with a button that may solve it. */
export function RoomBanners({ channelId, here, unreachable }: RoomBannersProps) {
  const { t } = useTranslation('voice')
  const hasFailed = useVoiceSessionStore(({ status }) => here && status === 'failed')
  // The last failure may concern another room, so outside of the room this button joins the shown one.
  const retry = (
    <Button
      size="sm"
      variant="secondary"
      icon="refresh"
      onClick={() => void (here ? retryVoice() : joinVoice(channelId))}
    >
      {t('notice.retry')}
    </Button>
  )
  return (
    <>
      {unreachable && !here && (
        <Banner tone="danger" icon="voice-channel" action={retry}>
          <strong>{t('notice.unreachable')}</strong> {t('notice.unreachableSub')}
        </Banner>
      )}
      {hasFailed && (
        <Banner tone="danger" icon="warning" action={retry}>
          <strong>{t('state.failed')}</strong> {t('notice.connectFailedSub')}
        </Banner>
      )}
      {here && <DeviceBanners />}
    </>
  )
}

function DeviceBanners() {
  const { t } = useTranslation('voice')
  const navigate = useNavigate()
  const micIssue = useVoiceSessionStore((session) => session.micIssue)
  const cameraIssue = useVoiceSessionStore((session) => session.cameraIssue)
  const isDenied = micIssue === 'denied' || cameraIssue === 'denied'
  const openSettings = isIosApp && isDenied ? openNativeAppSettings : () => navigate(VOICE_SETTINGS)
  const settings = (isIosApp && isDenied) || hasPage(VOICE_SETTINGS)
  const action = settings && (
    <Button size="sm" variant="secondary" onClick={() => void openSettings()}>
      {t('notice.openSettings')}
    </Button>
  )
  return (
    <>
      {micIssue && (
        <Banner tone="warning" icon="mic-off" action={action}>
          {t(micIssue === 'denied' ? 'notice.micDenied' : 'notice.micUnavailable')}
        </Banner>
      )}
      {cameraIssue && (
        <Banner tone="warning" icon="camera-off" action={action}>
          {t(cameraIssue === 'denied' ? 'notice.cameraDenied' : 'notice.cameraUnavailable')}
        </Banner>
      )}
    </>
  )
}

/** The current state of the connection. It is shown over the room, which must not move for something so short. */
export function ConnectionStatus() {
  const { t } = useTranslation('voice')
  const status = useVoiceSessionStore((session) => session.status)
  const isWeak = useVoiceSessionStore(({ highPing, packetLoss }) => highPing || packetLoss)
  if (status === 'joining' || status === 'connecting') return <Status>{t('state.connecting')}</Status>
  if (status === 'reconnecting') return <Status tone="warning">{t('state.reconnecting')}</Status>
  return status === 'connected' && isWeak && <WeakConnection />
}

const Status = (props: Pick<BannerProps, 'tone' | 'children'>) => (
  <Banner icon="connection" className="room-status" {...props} />
)

function WeakConnection() {
  const { t } = useTranslation('voice')
  const locale = useLanguage()
  const highPing = useVoiceSessionStore((session) => session.highPing)
  const link = useVoiceSessionStore((session) => session.link)
  const { stats } = connectionView(t, { status: 'connected', reasons: [], link, locale })
  return (
    <Status tone="warning">
      <strong>{t(highPing ? 'conn.highPing' : 'conn.packetLoss')}</strong>
      {/* Screen readers must not announce new values every two seconds. */}
      {stats && <span aria-hidden="true"> ({stats})</span>} · {t('conn.degradedSub')}
    </Status>
  )
}
