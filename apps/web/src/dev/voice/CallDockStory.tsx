/*
 * Shows two call docks: one that responds to its switches and one held in a fixed state.
 * Microphone and deafening come from the shared hook, camera and sharing from local state.
 */
import { CallDock, type MenuEntry } from '@kelva/ui'
import { useState } from 'react'
import { doNothing } from '../sample/doNothing'
import { useMicrophone } from '../useMicrophone'

const MICROPHONES: MenuEntry[] = [
  { head: 'Giriş cihazı' },
  { label: 'Varsayılan', checked: true },
  { label: 'USB mikrofon' },
  '-',
  { label: 'Ses ve görüntü ayarları', icon: 'settings' },
]

export function CallDockStory() {
  // The hook's four members are spread into the dock, so their names must match its properties.
  const microphone = useMicrophone()
  const [camOn, setCamOn] = useState(false)
  const [sharing, setSharing] = useState(false)
  return (
    <div className="qv-stage">
      <CallDock
        {...microphone}
        micDeviceMenu={MICROPHONES}
        camOn={camOn}
        onToggleCamera={() => setCamOn(!camOn)}
        sharing={sharing}
        onToggleShare={() => setSharing(!sharing)}
        onCameraDevice={doNothing}
        onMore={doNothing}
        onLeave={doNothing}
      />
      <CallDock micOff camOn sharing />
    </div>
  )
}
