import type { ToastOptions } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { isIosApp } from '../../../core/host/config'
import { openNativeAppSettings } from '../../../core/host/nativeBridge'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError } from '../../../core/server/api'
import type { VoiceNotice } from '../../../core/voice/notices'
import { retryVoice } from '../runtime'

const DISCONNECT_REASONS = [
  'replaced',
  'moved',
  'left',
  'removed',
  'timeout',
  'channel_deleted',
  'call_ended',
  'permissions',
  'stale',
  'disconnected',
] as const
/** The user's own actions, and an end for everybody, are no errors. */
const EXPECTED_REASONS: readonly (typeof DISCONNECT_REASONS)[number][] = ['replaced', 'moved', 'call_ended']

interface NoticeContext {
  t: TFunction
  errorText: (error: unknown) => string
  openVoiceSettings: () => void
}

/** The text and the button of a notice; null for a kind that this version does not know. */
export function noticeToast(
  notice: VoiceNotice,
  { t, errorText, openVoiceSettings }: NoticeContext,
): ToastOptions | null {
  const retry = { label: t('notice.retry'), onClick: () => void retryVoice() }
  // A permission that the phone has refused is changed in its own settings; everything else in ours.
  const settings = (isDenied: boolean) => ({
    label: t('notice.openSettings'),
    onClick: isDenied && isIosApp ? () => void openNativeAppSettings() : openVoiceSettings,
  })
  switch (notice.kind) {
    case 'unreachable':
      return {
        id: 'voice-unreachable',
        tone: 'error',
        icon: 'voice-channel',
        title: t('notice.unreachable'),
        sub: t('notice.unreachableSub'),
        action: retry,
      }
    case 'join-error':
      return joinErrorToast(notice, t, errorText)
    case 'unsupported':
      return { id: 'voice-join', tone: 'error', title: t('notice.joinFailed'), sub: t('notice.unsupported') }
    case 'connect-failed':
      return {
        id: 'voice-connect',
        tone: 'error',
        title: t('notice.connectFailed'),
        sub: t('notice.connectFailedSub'),
        action: retry,
      }
    case 'disconnected': {
      const reason = DISCONNECT_REASONS.find((known) => known === notice.reason) ?? 'left'
      return {
        id: 'voice-disconnected',
        tone: EXPECTED_REASONS.includes(reason) ? 'info' : 'warning',
        icon: 'leave-call',
        title: t(`notice.disconnected.${reason}`),
      }
    }
    case 'mic-denied':
      return {
        id: 'voice-mic',
        tone: 'warning',
        icon: 'mic-off',
        title: t('notice.micDenied'),
        sub: t(isIosApp ? 'notice.micDeniedSubIos' : 'notice.micDeniedSub'),
        action: settings(true),
      }
    case 'mic-unavailable':
      return {
        id: 'voice-mic',
        tone: 'warning',
        icon: 'mic-off',
        title: t('notice.micUnavailable'),
        sub: t('notice.micUnavailableSub'),
        action: settings(false),
      }
    case 'camera-denied':
      return {
        id: 'voice-camera',
        tone: 'warning',
        icon: 'camera-off',
        title: t('notice.cameraDenied'),
        sub: t(isIosApp ? 'notice.cameraDeniedSubIos' : 'notice.cameraDeniedSub'),
        action: settings(true),
      }
    case 'camera-unavailable':
      return {
        id: 'voice-camera',
        tone: 'warning',
        icon: 'camera-off',
        title: t('notice.cameraUnavailable'),
        action: settings(false),
      }
    case 'moved': {
      const channel = notice.channelId && useGatewayStore.getState().channels[notice.channelId]
      const title = t('notice.movedBy', { name: notice.by ?? '', channel: channel ? channel.name : '' })
      return { id: 'voice-moved', tone: 'info', icon: 'voice-channel', title }
    }
    case 'screen-failed':
      return { id: 'voice-screen', tone: 'error', icon: 'screen-share', title: t('notice.screenFailed') }
    case 'e2ee-error':
      return { id: 'voice-e2ee', tone: 'error', icon: 'lock', title: t('notice.e2eeError') }
    case 'no-permission':
      return {
        id: 'voice-perm',
        tone: 'warning',
        title: t(notice.reason === 'stream' ? 'notice.noStream' : 'notice.noVideo'),
      }
    default:
      return null
  }
}

function joinErrorToast(
  { channelId, error, message }: VoiceNotice,
  t: TFunction,
  errorText: NoticeContext['errorText'],
): ToastOptions {
  const isCall = Boolean(channelId && useGatewayStore.getState().privateChannels[channelId])
  if (isCall && error instanceof ApiError && error.status === 404) {
    // The other person has hung up while the user was joining.
    return { id: 'voice-join', tone: 'info', icon: 'leave-call', title: t('call.ended') }
  }
  const sub = error instanceof ApiError || !message ? errorText(error) : message
  return { id: 'voice-join', tone: 'error', title: t('notice.joinFailed'), sub }
}
