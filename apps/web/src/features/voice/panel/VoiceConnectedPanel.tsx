/*
 * Fills the sidebar's voice panel from the session, the gateway data and the stored voice
 * preferences, and passes its buttons on to the voice runtime. The outer component mounts the
 * panel only while the user is in voice, so the many subscriptions inside exist only then. Values
 * that change several times a second are kept out of the panel and read by the small detail line
 * instead. The film button is built separately, because community rooms and private conversations
 * decide differently who may open one.
 */
import { hasPermission, PERMISSION_FLAGS } from '@kelva/contract/permissions'
import type { Snowflake } from '@kelva/contract/records'
import type { VoicePrefs } from '@kelva/contract/userSettings'
import { useToast, VoiceConnected } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate } from 'react-router'
import { useShallow } from 'zustand/react/shallow'
import { CinemaHeaderButton } from '../../../core/frame/shellModules'
import { isPhoneApp } from '../../../core/host/config'
import { isDmRefused } from '../../../core/people/conversations'
import { selectChannelPermissions } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { useLanguage } from '../../../core/texts/i18n'
import { callTargetName, isAtCallTarget, useCallTarget } from '../../../core/voice/callTarget'
import { connectionView } from '../../../core/voice/connectionView'
import { useVoicePrefs, writeVoicePrefs } from '../../../core/voice/prefs'
import { selectIsInVoice, useVoiceSessionStore, type VoiceSession } from '../../../core/voice/session'
import { denoiseEnabled, denoiseSupported } from '../engine/denoise'
import { leaveVoice, retryVoice, toggleCamera } from '../runtime'
import { startScreenShareFromPrefs } from '../share/startScreenShareFromPrefs'
import './panel.css'

/**
 * Before the first connection three statuses look alike to the user. `satisfies` turns a status
 * without an entry into a compile error, while `as const` keeps the literal values.
 */
const SHOWN_STATES = {
  idle: 'connecting',
  joining: 'connecting',
  connecting: 'connecting',
  connected: 'connected',
  reconnecting: 'reconnecting',
  failed: 'failed',
} as const satisfies Record<VoiceSession['status'], string>

/** The user's present room or call, at the lower end of every sidebar. */
export function VoiceConnectedPanel() {
  const isInVoice = useVoiceSessionStore(selectIsInVoice)
  return isInVoice && <Panel />
}

/** The excluded fields change several times a second, and are not shown here. */
const selectShown = ({ media, speaking, talking, viewers, link, ...shown }: VoiceSession) => shown

function Panel() {
  const { t } = useTranslation('voice')
  const { toast } = useToast()
  const navigate = useNavigate()
  const { pathname } = useLocation()
  // `selectShown` returns a new object on each call, so it needs the shallow comparison; otherwise
  // the frequent changes it leaves out would still render the panel.
  const session = useVoiceSessionStore(useShallow(selectShown))
  const { channelId, communityId, isCall, status, grants, cameraOn, sharing, denoise } = session
  const room = useGatewayStore((state) => callTargetName(state, channelId))
  const communityName = useGatewayStore((state) => communityId && state.communities[communityId]?.name)
  const isRecorded = useGatewayStore((state) => channelId !== null && channelId in state.recordings)
  const prefs = useVoicePrefs()
  const target = useCallTarget(session)
  const isConnected = status === 'connected'

  // There is space for one warning: with high ping and packet loss together, only the ping is
  // named.
  const warning = session.highPing ? t('conn.highPing') : session.packetLoss ? t('conn.packetLoss') : null
  // This text is also the switch: where it is set, it becomes the hint, and the share button shows
  // it as a toast instead of starting a share.
  const shareSoon = isPhoneApp ? t('share.appSoon') : undefined
  // Camera and sharing need a connection and the matching grant, but whatever is already on can
  // still be switched off. With `canVideo` false and `cameraOn` true the camera button stays
  // enabled while connected. The key on the film activity mounts it anew for another channel.
  return (
    <VoiceConnected
      room={room || t('call.title')}
      community={isCall ? t('call.dmLabel') : communityName}
      state={SHOWN_STATES[status]}
      ping={session.ping}
      quality={session.quality}
      warning={warning}
      detail={<ConnectionDetail />}
      recording={isRecorded}
      noiseSuppression={isNoiseSuppressed(prefs, denoise)}
      onToggleNoise={suppressNoise}
      cameraOn={cameraOn}
      cameraDisabled={!isConnected || (!grants?.canVideo && !cameraOn)}
      onToggleCamera={() => void toggleCamera()}
      sharing={sharing}
      shareDisabled={!isConnected || (!grants?.canStream && !sharing)}
      shareHint={shareSoon}
      onToggleShare={
        shareSoon
          ? () => toast({ id: 'voice-share-app', tone: 'info', title: shareSoon })
          : () => startScreenShareFromPrefs()
      }
      activity={channelId && <CinemaActivity key={channelId} channelId={channelId} room={room} />}
      onDisconnect={() => void leaveVoice()}
      onRetry={() => void retryVoice()}
      roomHref={target ?? undefined}
      onOpenView={target && !isAtCallTarget(pathname, target) ? () => void navigate(target) : undefined}
      openViewLabel={t(isCall ? 'call.openView' : 'room.openView')}
    />
  )
}

/** The film of the room or call: the user's own, or one that others have started. */
function CinemaActivity({ channelId, room }: { channelId: Snowflake; room: string }) {
  const channel = useGatewayStore((state) => state.channels[channelId])
  const communityName = useGatewayStore((state) => channel?.communityId && state.communities[channel.communityId]?.name)
  const mayHost = useGatewayStore((state) =>
    hasPermission(selectChannelPermissions(state, channelId), PERMISSION_FLAGS.HOST_CINEMA),
  )
  const conversation = useGatewayStore((state) => state.privateChannels[channelId])
  // Only a conversation of type `DM` has one other person whose relationship counts; for other
  // types this stays undefined.
  const relation = useGatewayStore((state) => {
    const other = conversation?.type === 'DM' && conversation.recipients[0]
    return other ? state.relationships[other.id]?.type : undefined
  })
  // A channel of a community is settled here, where the permission to host decides. Types other
  // than `STAGE` are passed on as `VOICE`.
  if (channel?.communityId) {
    const { type, communityId } = channel
    const target = { channelId, communityId, place: communityName || room, recipients: [] }
    return (
      <CinemaHeaderButton target={{ ...target, channelType: type === 'STAGE' ? 'STAGE' : 'VOICE' }} canOpen={mayHost} />
    )
  }
  // The id is known neither as a community channel nor as a private conversation, so there is
  // nothing to offer.
  if (!conversation) return null
  const { type, recipients, arena } = conversation
  return (
    <CinemaHeaderButton
      target={{ channelId, channelType: type, place: room, recipients }}
      canOpen={relation !== 'BLOCKED' && !isDmRefused(conversation, relation) && arena !== 'TEAM'}
    />
  )
}

function ConnectionDetail() {
  const { t } = useTranslation('voice')
  const locale = useLanguage()
  // This subscribes to the whole session, including the fast-changing link values. As a component
  // of its own it renders again without taking the panel along.
  const { status, qualityReasons: reasons, link } = useVoiceSessionStore()
  const { summary, stats } = connectionView(t, { status, reasons, link, locale })
  return (
    <span className="voice-conn-detail">
      {summary}
      {stats && <span className="qv-c-3">{stats}</span>}
    </span>
  )
}

/**
 * The enhanced filter counts only until it has failed: with `noiseSuppression` false, the enhanced
 * one enabled and `denoise` at `failed`, the switch shows off.
 */
const isNoiseSuppressed = (prefs: VoicePrefs, denoise: VoiceSession['denoise']) =>
  prefs.noiseSuppression || (denoiseEnabled(prefs) && denoise !== 'failed')

/**
 * Switching on without support for the enhanced filter sets the plain one and leaves the enhanced
 * preference as stored. Switching off clears both, since either one could keep the switch on.
 */
function suppressNoise(on: boolean): void {
  if (on && !denoiseSupported()) writeVoicePrefs({ noiseSuppression: true })
  else writeVoicePrefs({ noiseSuppression: on, enhancedNoiseSuppression: on })
}
