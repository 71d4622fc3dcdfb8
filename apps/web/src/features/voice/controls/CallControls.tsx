/*
 * Renders the dock for the current voice session and decides what each press does. The state comes
 * from two stores, one for the session with its grants and one for the user's own microphone and
 * deafening. A press either changes something through that state or the voice runtime, or a toast
 * explains why it cannot. `useDockMenus` supplies the device and settings menus, and where
 * push-to-talk needs a touch button, that button is placed before the dock.
 */
import { CallDock, claimFocus, joinClassNames, type MenuEntry, usedKeyboardLast, useToast } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { useShallow } from 'zustand/react/shallow'
import { isEditableElement } from '../../../core/frame/keybinds'
import { isPhoneApp } from '../../../core/host/config'
import { useGatewayStore } from '../../../core/realtime/store'
import { canSelectOutputDevice, useDeviceLists } from '../../../core/voice/devices'
import { useVoicePrefs } from '../../../core/voice/prefs'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { leaveVoice, toggleCamera } from '../runtime'
import { openShareSettings } from '../share/shareSettings'
import { startScreenShareFromPrefs } from '../share/startScreenShareFromPrefs'
import { deviceMenuItems } from './deviceMenuItems'
import { PushToTalkHoldButton, useTouchPushToTalk } from './PushToTalkHoldButton'
import './controls.css'

/** The button for joining is gone, so keyboard users get the focus on the one for leaving. */
function startAtLeave(button: HTMLButtonElement | null) {
  // React calls a ref callback again whenever its identity changes, so this one lives outside the
  // component and reads the store directly. If the session is already connected when the button
  // appears, the focus stays where it is, and it is not taken from a field in which the user is
  // typing.
  const { status } = useVoiceSessionStore.getState()
  const isArriving = status === 'joining' || status === 'connecting'
  if (button && isArriving && usedKeyboardLast() && !isEditableElement(document.activeElement)) claimFocus(button)
}

/** The user's controls in their present room or call. */
export function CallControls({ className }: { className?: string }) {
  const { t } = useTranslation('voice')
  const { toast } = useToast()
  const { micOff, deafened, toggleMic, toggleDeafen } = useVoiceSelfStore()
  // The selector builds a new object on each call, so `useShallow` compares the fields and
  // prevents needless renders. Until grants are known, speaking counts as allowed, so the
  // microphone is not shown as off for lack of a grant, while camera and sharing count as not
  // allowed.
  const { isConnected, cameraOn, sharing, canSpeak, canVideo, canStream } = useVoiceSessionStore(
    useShallow(({ status, cameraOn, sharing, grants }) => ({
      isConnected: status === 'connected',
      cameraOn,
      sharing,
      canSpeak: grants?.canSpeak ?? true,
      canVideo: grants?.canVideo ?? false,
      canStream: grants?.canStream ?? false,
    })),
  )
  const menus = useDockMenus(sharing)
  const hasHoldButton = useTouchPushToTalk()
  const notReady = () => toast({ id: 'voice-not-ready', tone: 'info', title: t('dock.notConnected') })

  function pressMicrophone() {
    if (canSpeak) return toggleMic()
    // The microphone stays as it is for the moment when the user may speak.
    const { voice, me } = useGatewayStore.getState()
    // A user whose voice state is suppressed gets the hint about the stage, others the general
    // text.
    const isListener = voice[useVoiceSessionStore.getState().channelId ?? '']?.[me?.id ?? '']?.suppress
    toast({ id: 'voice-cannot-speak', tone: 'info', title: t(isListener ? 'room.stageHint' : 'dock.cannotSpeak') })
  }
  function pressCamera() {
    // The grant matters only for turning the camera on. One that is already on can be turned off
    // even when the grant is gone.
    if (!isConnected) notReady()
    else if (!cameraOn && !canVideo) toast({ id: 'voice-no-video', tone: 'warning', title: t('notice.noVideo') })
    else void toggleCamera()
  }
  function pressShare() {
    // This comes first because the answer in the phone app is the same with or without a
    // connection. As with the camera, a running share skips the check of the grant.
    if (isPhoneApp) toast({ id: 'voice-share-app', tone: 'info', title: t('share.appSoon') })
    else if (!isConnected) notReady()
    else if (!sharing && !canStream) toast({ id: 'voice-no-stream', tone: 'warning', title: t('notice.noStream') })
    else startScreenShareFromPrefs()
  }

  // With a hold button, `className` goes to the wrapper instead, so it is not applied twice. The
  // microphone is drawn as off while the user is deafened or may not speak, even if `micOff` is
  // false.
  const dock = (
    <CallDock
      className={hasHoldButton ? undefined : className}
      micOff={micOff || deafened || !canSpeak}
      camOn={cameraOn}
      sharing={sharing}
      deafened={deafened}
      shareHint={isPhoneApp ? t('share.appSoon') : undefined}
      onToggleMic={pressMicrophone}
      onToggleCamera={pressCamera}
      onToggleShare={pressShare}
      onToggleDeafen={toggleDeafen}
      onLeave={() => void leaveVoice()}
      leaveRef={startAtLeave}
      {...menus}
    />
  )
  if (!hasHoldButton) return dock
  return (
    <div className={joinClassNames('voice-controls', className)}>
      <PushToTalkHoldButton />
      {dock}
    </div>
  )
}

function useDockMenus(sharing: boolean) {
  const { t } = useTranslation('voice')
  const navigate = useNavigate()
  const lists = useDeviceLists()
  const prefs = useVoicePrefs()
  const devices = (kind: MediaDeviceKind) => deviceMenuItems(t, prefs, kind, lists[kind])
  const settings: MenuEntry = {
    id: 'settings',
    icon: 'settings',
    label: t('dock.voiceSettings'),
    onSelect: () => void navigate('/settings/voice'),
  }
  // The section is left out when the list is empty, because `deviceMenuItems` would otherwise put
  // its "none" entry under the heading.
  const outputs: MenuEntry[] =
    canSelectOutputDevice() && lists.audiooutput.length > 0
      ? [{ head: t('dock.outputDevice') }, ...devices('audiooutput')]
      : []
  const shareSettings: MenuEntry = {
    id: 'share-settings',
    icon: 'screen-share',
    label: t('share.open'),
    disabled: isPhoneApp,
    hint: isPhoneApp ? t('share.appSoon') : undefined,
    onSelect: () => openShareSettings(sharing ? 'live' : 'prefs'),
  }
  return {
    micDeviceMenu: [{ head: t('dock.inputDevice') }, ...devices('audioinput'), ...outputs, '-', settings],
    cameraDeviceMenu: [{ head: t('dock.cameraDevice') }, ...devices('videoinput'), '-', settings],
    moreMenu: [shareSettings, '-', settings],
  } satisfies Record<string, MenuEntry[]>
}
