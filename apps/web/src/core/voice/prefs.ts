/** The user's voice settings: read from the settings record, changed here at once and on the server soon after. */

import type { Snowflake } from '@kelva/contract/records'
import { DEFAULT_VOICE_PREFS, type VoicePrefs } from '@kelva/contract/userSettings'
import { onAccountChange } from '../account/accountReset'
import { useGatewayStore } from '../realtime/store'
import { api } from '../server/api'

/** A slider sends its last value after it has rested this long. */
const VOLUME_WRITE_DELAY_MS = 400
const MAX_VOLUME = 200
const MAX_GAIN = 2

export function currentVoicePrefs(): VoicePrefs {
  return useGatewayStore.getState().settings?.voice ?? DEFAULT_VOICE_PREFS
}

export function useVoicePrefs(): VoicePrefs {
  return useGatewayStore((state) => state.settings?.voice ?? DEFAULT_VOICE_PREFS)
}

// ── Writing ─────────────────────────────────────────────────────────────────────────────────────────────────────────

type VoicePatch = Partial<VoicePrefs>

let unsent: VoicePatch = {}
/** Patches whose request has not settled yet, oldest first. */
let sending: VoicePatch[] = []
let flushTimer: ReturnType<typeof setTimeout> | undefined
let lastSend: Promise<void> = Promise.resolve()

/**
 * Applies the changes that the server has not confirmed on top of the settings. Otherwise a settings event sent before
 * them would undo them, and the next change would be built on the older values.
 */
function keepUnsettledChanges(): void {
  const { settings } = useGatewayStore.getState()
  if (!settings) return
  const changes: VoicePatch = Object.assign({}, ...sending, unsent)
  const isKept = Object.entries(changes).every(([field, value]) => settings.voice[field as keyof VoicePrefs] === value)
  if (isKept) return
  useGatewayStore.setState({ settings: { ...settings, voice: { ...settings.voice, ...changes } } })
}

useGatewayStore.subscribe((state, previous) => {
  if (state.settings !== previous.settings) keepUnsettledChanges()
})

/** Changes voice settings now and sends them after the delay, together with whatever else changes until then. */
export function writeVoicePrefs(patch: VoicePatch, delayMs = 0): void {
  unsent = { ...unsent, ...patch }
  keepUnsettledChanges()
  clearTimeout(flushTimer)
  flushTimer = setTimeout(() => void flushVoicePrefs(), delayMs)
}

/** Sends what is waiting. Requests follow one another, so that the last change is the one that stays. */
export function flushVoicePrefs(): Promise<void> {
  clearTimeout(flushTimer)
  if (Object.keys(unsent).length === 0) return lastSend
  const patch = unsent
  unsent = {}
  sending = [...sending, patch]
  lastSend = lastSend.then(async () => {
    // Gone when another account has signed in meanwhile.
    if (!sending.includes(patch)) return
    try {
      await api.patch('/users/@me/settings', { voice: patch })
    } catch {
      // The page keeps the value; the server gets it with the next change of the same setting.
    } finally {
      sending = sending.filter((other) => other !== patch)
    }
  })
  return lastSend
}

onAccountChange(() => {
  clearTimeout(flushTimer)
  unsent = {}
  sending = []
})

// ── Volumes and mode ────────────────────────────────────────────────────────────────────────────────────────────────

/** In percent; 100 leaves the user's voice as it is. */
export function userVolume(userId: Snowflake, prefs = currentVoicePrefs()): number {
  return prefs.userVolumes[userId] ?? 100
}

export function setUserVolume(userId: Snowflake, percent: number): void {
  const volume = Math.round(Math.min(MAX_VOLUME, Math.max(0, percent)))
  const { [userId]: _previous, ...userVolumes } = currentVoicePrefs().userVolumes
  if (volume !== 100) userVolumes[userId] = volume
  writeVoicePrefs({ userVolumes }, VOLUME_WRITE_DELAY_MS)
}

/** Rooms may forbid voice activity; everybody then talks by push-to-talk. */
export function effectiveVoiceMode(prefs: VoicePrefs, voiceActivityAllowed: boolean): VoicePrefs['mode'] {
  return voiceActivityAllowed ? prefs.mode : 'push-to-talk'
}

/** The volume factor of a user's voice. */
export function playbackGain(
  userId: Snowflake,
  { deafened, localMuted, settings }: { deafened: boolean; localMuted: boolean; settings: VoicePrefs },
): number {
  if (deafened || localMuted) return 0
  return Math.min(MAX_GAIN, (userVolume(userId, settings) / 100) * (settings.outputVolume / 100))
}
