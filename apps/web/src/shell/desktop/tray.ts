/** The menu behind the host's icon in the notification area: what it shows, and what it does here. */

import type { TrayAction, TrayState } from '@kelva/shared/desktopBridge'
import { useSessionStore } from '../../core/account/session'
import { desktopBridge } from '../../core/host/config'
import { currentLanguage } from '../../core/texts/i18n'
import { useVoiceSelfStore } from '../../core/voice/self'
import type { PathOpener } from '../openOnceSettled'
import { setOwnStatus } from '../ownStatus'
import { setNotificationMute, useNotificationMute } from './notificationMute'

/**
 * JSON of the state last handed over, which lets `syncTray` be called after any change, however
 * unrelated.
 */
let sent = ''

/**
 * Built afresh from the stores on each call. A status other than idle, dnd or invisible, or a
 * missing user, counts as online.
 */
function trayState(): TrayState {
  const { status, me } = useSessionStore.getState()
  const { micOff, deafened } = useVoiceSelfStore.getState()
  return {
    signedIn: status === 'authenticated',
    status: me?.status && /^(?:idle|dnd|invisible)$/.test(me.status) ? me.status : 'online',
    micOff,
    deafened,
    notificationsMutedUntil: useNotificationMute.getState().until,
    locale: currentLanguage(),
    unread: 0,
  }
}

/**
 * `trayState` writes its fields in a fixed order, so equal text means equal state.
 */
export function syncTray(): void {
  const state = trayState()
  const text = JSON.stringify(state)
  if (text === sent) return
  sent = text
  desktopBridge?.tray.setState(state)
}

export function runTrayAction(action: TrayAction, open: PathOpener): void {
  const self = useVoiceSelfStore.getState()
  switch (action.type) {
    case 'status':
      // Without a signed-in user there is no status to set, and the choice is dropped.
      if (useSessionStore.getState().me) setOwnStatus(action.status)
      break
    case 'toggleMute':
      self.toggleMic()
      break
    case 'toggleDeafen':
      self.toggleDeafen()
      break
    case 'muteNotifications':
      // 15 minutes put the deadline 900,000 ms ahead, null mutes without an end, and 0 lifts the
      // mute. The next `trayState` reads the deadline back.
      setNotificationMute(action.minutes)
      break
    case 'checkUpdates':
      // The host checks by itself and has shown the window.
      if (useSessionStore.getState().status === 'authenticated') open('/settings/updates')
  }
}
