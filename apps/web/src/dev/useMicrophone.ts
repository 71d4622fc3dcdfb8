import { useState } from 'react'

/** The two switches of a person in voice, kept by a story. Who is deafened cannot speak either. */
export function useMicrophone() {
  const [muted, setMuted] = useState(false)
  const [deafened, setDeafened] = useState(false)
  return {
    micOff: muted || deafened,
    deafened,
    onToggleMic() {
      setDeafened(false)
      setMuted(!muted)
    },
    onToggleDeafen: () => setDeafened(!deafened),
  }
}
