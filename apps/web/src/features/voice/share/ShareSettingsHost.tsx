import { useEffect } from 'react'
import { isDesktopApp } from '../../../core/host/config'
import { setScreenSharePicker } from '../../../core/voice/screenShare'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { ShareSettingsDialog } from '../lazyViews'
import { closeShareSettings, openShareSettings, useShareSettingsStore } from './shareSettings'

/** Shows the settings of the screen share, opened by the user or before a share begins. */
export function ShareSettingsHost() {
  const { mode, opts } = useShareSettingsStore()
  const isSharing = useVoiceSessionStore((session) => session.sharing)
  const channelId = useVoiceSessionStore((session) => session.channelId)

  useEffect(() => {
    // The desktop host has its own list of screens and windows.
    if (isDesktopApp) return
    setScreenSharePicker((options) => openShareSettings('start', options))
    return () => setScreenSharePicker(null)
  }, [])
  // After a change of rooms, a click meant for the old room must not start a share in the new one.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the dialog belongs to the room in which it was opened.
  useEffect(() => closeShareSettings, [channelId])

  return (
    mode && (
      <ShareSettingsDialog
        mode={mode === 'live' && !isSharing ? 'prefs' : mode}
        opts={opts}
        onClose={closeShareSettings}
      />
    )
  )
}
