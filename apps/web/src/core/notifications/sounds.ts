/** The interface's sounds. The synthesiser loads with the first one. */

import { SOUND_DEFAULTS, type SoundSettings } from '@kelva/contract/userSettings'
import { loadFeatureService } from '../frame/featureServices'
import { type GatewayState, useGatewayStore } from '../realtime/store'
import { inQuietHours } from './quietHours'

export type SoundCue =
  | 'join'
  | 'leave'
  | 'peer-join'
  | 'peer-leave'
  | 'mute'
  | 'unmute'
  | 'deafen'
  | 'undeafen'
  | 'message'
  | 'mention'
  | 'ring'
  | 'stream'

interface SoundManager {
  /** False when the settings or the browser keep the cue silent. */
  play: (cue: SoundCue) => boolean
  startRing: () => void
  stopRing: () => void
  readonly ringing: boolean
  setOutputDevice: (deviceId: string | null) => void
}

export type SoundManagerClass = new (settings: () => SoundSettings) => SoundManager

let manager: SoundManager | null = null
let loading: Promise<SoundManager | null> | null = null
let ringWanted = false
let outputDevice = chosenDevice(useGatewayStore.getState())

/** The synthesiser, or null when it cannot be loaded now; the next call then tries again. */
export function loadSoundManager(): Promise<SoundManager | null> {
  loading ??= loadFeatureService('sounds').then(
    (module) => {
      manager = new module.SoundManager(soundSettingsInForce)
      manager.setOutputDevice(outputDevice)
      if (ringWanted) manager.startRing()
      return manager
    },
    () => {
      loading = null
      return null
    },
  )
  return loading
}

export const soundCues = {
  /** Plays a cue, at once or as soon as the synthesiser is there. */
  play(cue: SoundCue): boolean {
    if (manager) return manager.play(cue)
    void loadSoundManager().then((loaded) => loaded?.play(cue))
    return true
  },
  startRing(): void {
    ringWanted = true
    if (manager) manager.startRing()
    else void loadSoundManager()
  },
  stopRing(): void {
    ringWanted = false
    manager?.stopRing()
  },
  get ringing(): boolean {
    return manager ? manager.ringing : ringWanted
  },
  /** null is the system's default device. */
  setOutputDevice(deviceId: string | null): void {
    outputDevice = deviceId
    manager?.setOutputDevice(deviceId)
  },
}

function isRungByFriend({ calls, relationships, me }: GatewayState): boolean {
  return Object.values(calls).some(
    (call) => me && call.ringing.includes(me.id) && relationships[call.startedBy]?.type === 'FRIEND',
  )
}

/** The sound settings as they count this minute: quiet hours silence the ring, unless a friend may break them. */
export function soundSettingsInForce(): SoundSettings {
  const state = useGatewayStore.getState()
  const notifications = state.settings?.notifications
  const sounds = notifications?.sounds ?? SOUND_DEFAULTS
  if (!sounds.call || !inQuietHours(notifications?.quietHours, state.settings?.timezone)) return sounds
  const call = notifications?.quietHours.friendsBypass === true && isRungByFriend(state)
  return { ...sounds, call }
}

function chosenDevice(state: GatewayState): string | null {
  return state.settings?.voice.outputDeviceId ?? null
}

// Follows changes of the setting alone: the voice controller may have routed the sounds to the device it found instead.
useGatewayStore.subscribe((state, previous) => {
  const deviceId = chosenDevice(state)
  if (deviceId !== chosenDevice(previous)) soundCues.setOutputDevice(deviceId)
})
