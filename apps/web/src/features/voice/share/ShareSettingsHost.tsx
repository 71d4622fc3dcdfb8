import { useEffect } from 'react'
import { isDesktopApp } from '../../../core/host/config'
import { setScreenSharePicker } from '../../../core/voice/screenShare'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { ShareSettingsDialog } from '../lazyViews'
import { closeShareSettings, openShareSettings, useShareSettingsStore } from './shareSettings'

/** Shows the settings of the screen share when they are asked for, by the user or by a share that is about to begin. */
export function ShareSettingsHost() {
  const { mode, opts } = useShareSettingsStore()
  const isSharing = useVoiceSessionStore((session) => session.sharing)
  const channelId = useVoiceSessionStore((session) => session.channelId)

  useEffect(() => {
    // The desktop host lists screens and windows itself.
    if (isDesktopApp) return
    setScreenSharePicker((options) => openShareSettings('start', options))
    return () => setScreenSharePicker(null)
  }, [])
  // Who is led to another room must not go live there with a press that was meant for this one.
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
