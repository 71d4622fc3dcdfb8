/** The user's own microphone and headphones, and whom they muted for themselves. Kept on this device. */

import type { Snowflake } from '@kelva/contract/records'
import { create } from 'zustand'
import { OWN_STORAGE, onOwnStorage } from '../account/ownStorage'
import { readStoredJson, writeStoredJson } from '../host/storage'

const SELF_KEY = 'kelva.voice.self'

export interface VoiceSelfState {
  micOff: boolean
  /** A deafened user is always muted. */
  deafened: boolean
  /** Whether the microphone returns off when the user undeafens. */
  mutedBeforeDeafen: boolean
}

interface VoiceSelfStore extends VoiceSelfState {
  toggleMic: () => void
  toggleDeafen: () => void
  setMicOff: (off: boolean) => void
}

/**
 * Accepts nothing but a literal true, so a damaged record reads as off. Deafened forces the
 * microphone off even if the record disagrees: {"deafened":true} loads with micOff true.
 */
function loadSelf(): VoiceSelfState {
  const stored = readStoredJson<Record<string, unknown>>(SELF_KEY, {})
  const deafened = stored.deafened === true
  return { micOff: stored.micOff === true || deafened, deafened, mutedBeforeDeafen: stored.mutedBeforeDeafen === true }
}

export const useVoiceSelfStore = create<VoiceSelfStore>()((set, get) => {
  // Merges first and then stores the three fields from the merged state, so a partial patch never
  // leaves a partial record.
  const change = (patch: Partial<VoiceSelfState>) => {
    set(patch)
    const { micOff, deafened, mutedBeforeDeafen } = get()
    writeStoredJson(SELF_KEY, { micOff, deafened, mutedBeforeDeafen })
  }
  return {
    ...loadSelf(),
    // While deafened, the button means "let me talk", so it ends both states at once whatever
    // mutedBeforeDeafen says.
    toggleMic: () => {
      const { deafened, micOff } = get()
      change(deafened ? { deafened: false, micOff: false } : { micOff: !micOff })
    },
    // Deafening saves micOff before overwriting it, and undeafening restores it: a user with
    // micOff true gets true back, one with false gets false.
    toggleDeafen: () => {
      const { deafened, micOff, mutedBeforeDeafen } = get()
      change(
        deafened
          ? { deafened: false, micOff: mutedBeforeDeafen }
          : { deafened: true, micOff: true, mutedBeforeDeafen: micOff },
      )
    },
    // Switching on must also end deafening, since a deafened user is always muted. Switching off
    // leaves deafened as it is.
    setMicOff: (off) => change(off ? { micOff: true } : { micOff: false, deafened: false }),
  }
})

interface LocalMuteStore {
  muted: Record<Snowflake, true>
  toggle: (userId: Snowflake) => void
  clear: () => void
}

function loadLocalMutes(): Record<Snowflake, true> {
  const stored = Object.entries(readStoredJson<Record<string, unknown>>(OWN_STORAGE.voiceMutes, {}))
  return Object.fromEntries(stored.filter((entry): entry is [string, true] => entry[1] === true))
}

export const useLocalMuteStore = create<LocalMuteStore>()((set, get) => ({
  muted: loadLocalMutes(),
  toggle: (userId) => {
    // Copies the other entries into a new record, so the one in the store is not changed in place.
    const { [userId]: wasMuted, ...muted } = get().muted
    if (!wasMuted) muted[userId] = true
    set({ muted })
    writeStoredJson(OWN_STORAGE.voiceMutes, muted)
  },
  clear: () => {
    set({ muted: {} })
    try {
      localStorage.removeItem(OWN_STORAGE.voiceMutes)
    } catch {
      // Storage is switched off, so there was nothing to remove.
    }
  },
}))

/**
 * Sets the state without writing it back, so reading never alters what is stored.
 */
const readLocalMutes = () => useLocalMuteStore.setState({ muted: loadLocalMutes() })
onOwnStorage(readLocalMutes)

// The call may be in one tab while the user mutes in another.
addEventListener('storage', ({ key, newValue }) => {
  // Browsers send this event to the other tabs, not to the one that wrote. A removed record has no
  // newValue and leaves the current state alone.
  if (key === SELF_KEY && newValue) useVoiceSelfStore.setState(loadSelf())
  if (key === OWN_STORAGE.voiceMutes) readLocalMutes()
})
