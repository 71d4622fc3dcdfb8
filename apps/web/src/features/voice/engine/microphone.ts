/**
 * The user's own voice on its way into the room, and who speaks. The room receives a track of our own, never the bare
 * microphone behind a gate: whatever the media client does about devices, the voice passes the gate.
 */

import type { Snowflake } from '@kelva/contract/records'
import type { VoicePrefs } from '@kelva/contract/userSettings'
import { AudioPresets, ConnectionState, LocalAudioTrack, type Room, Track } from 'livekit-client'
import { pushToTalkKeys } from '../../../core/frame/keybinds'
import { mediaErrorKind } from '../../../core/voice/devices'
import { emitVoiceNotice } from '../../../core/voice/notices'
import { currentVoicePrefs, effectiveVoiceMode } from '../../../core/voice/prefs'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { patchVoiceSession, useVoiceSessionStore } from '../../../core/voice/session'
import { PushToTalkController } from '../../../shell/keyboard/PushToTalkController'
import { prejoinChoice } from '../microphoneQuestion'
import { type CaptureWish, captureWish, openCapture } from './capture'
import { audioWorkletSupported, denoiseEnabled, preloadDenoiser } from './denoise'
import { type VoiceGateConfig, VoiceGateProcessor } from './gateProcessor'
import type { Microphone, VoiceEngine } from './parts'
import { SpeakingDebouncer } from './speaking'

/** Quick presses on the microphone button are combined into one report to the server. */
const REPORT_DELAY_MS = 150

const CAPTURE_SETTINGS = [
  'inputDeviceId',
  'echoCancellation',
  'noiseSuppression',
  'autoGainControl',
  'enhancedNoiseSuppression',
] as const

const isSelfMuted = () => {
  const { micOff, deafened } = useVoiceSelfStore.getState()
  return micOff || deafened
}

const sameList = (a: readonly unknown[], b: readonly unknown[]) =>
  a.length === b.length && a.every((entry, i) => entry === b[i])

class VoiceTrack extends LocalAudioTrack {
  /** When devices change, the media client would send a microphone that it opens itself, without the gate. */
  override async restartTrack(): Promise<void> {}

  /** The client would create an extra audio graph, twice for every room, only to detect silence. */
  override async checkForSilence(): Promise<boolean> {
    return false
  }
}

/** A microphone in use. */
interface Voice {
  capture: MediaStreamTrack
  /** The settings with which it was opened. */
  wish: CaptureWish
  /** null where the browser cannot run a gate; the track is muted instead. */
  gate: VoiceGateProcessor | null
  track: VoiceTrack
  /** Whether it was published in the room. */
  isSent: boolean
}

class OwnMicrophone implements Microphone {
  private voice: Voice | null = null
  /** The browser may be asking the user, who may be in another room when they answer. */
  private isOpening = false
  private isWantedAgain = false
  private captureChange: Promise<void> = Promise.resolve()
  private reportTimer: ReturnType<typeof setTimeout> | undefined

  private isKeyHeld = false
  private stopListening: (() => void) | null = null
  private readonly pushToTalk = new PushToTalkController({
    keys: () => pushToTalkKeys(),
    releaseDelayMs: () => currentVoicePrefs().pttReleaseDelayMs,
    onChange: (isHeld) => {
      this.isKeyHeld = isHeld
      this.updateGate()
    },
  })

  private readonly speaking = new SpeakingDebouncer((speaking) => useVoiceSessionStore.setState({ speaking }))

  constructor(private readonly engine: VoiceEngine) {}

  get audioContext(): AudioContext | null {
    return this.voice?.gate?.audioContext ?? null
  }

  get isCaptureDead(): boolean {
    const capture = this.voice?.capture
    return capture !== undefined && (capture.muted || capture.readyState === 'ended')
  }

  get transmitting(): boolean {
    const { mode, ptt, muted } = this.gateConfig()
    return this.canSpeak && !muted && (mode !== 'ptt' || ptt)
  }

  // ── Into the room and out of it ───────────────────────────────────────────────────────────────────────────────────

  async publish(): Promise<void> {
    const { room } = this.engine
    if (this.isOpening) this.isWantedAgain = true
    if (!room || !this.mayOpen || this.isOpening) return
    if (this.voice) {
      if (!this.voice.isSent && room.state === ConnectionState.Connected) await this.send(room, this.voice)
      return
    }
    const isCurrent = () => this.engine.room === room && this.mayOpen
    this.isOpening = true
    try {
      this.voice = await this.open(isCurrent)
    } catch (error) {
      // A refusal that comes after the user has left does not matter any more.
      if (isCurrent()) this.fail(error)
    }
    const isWantedAgain = this.isWantedAgain
    this.isOpening = false
    this.isWantedAgain = false
    if (this.voice || isWantedAgain) await this.publish()
  }

  private async send(room: Room, voice: Voice): Promise<void> {
    voice.isSent = true
    try {
      // Muted before publishing, so that nobody hears a moment of it.
      if (this.isSilent(voice)) await voice.track.mute()
      await room.localParticipant.publishTrack(voice.track, {
        source: Track.Source.Microphone,
        dtx: true,
        red: true,
        audioPreset: { ...AudioPresets.music, priority: 'high' },
      })
    } catch (error) {
      if (this.voice !== voice) return
      // If the connection was lost, the microphone did not fail; the reconnection publishes it again.
      if (room.state === ConnectionState.Connected) this.fail(error)
      else this.drop()
      return
    }
    if (this.voice !== voice) return
    patchVoiceSession({ micIssue: null })
    this.applyMute()
    this.syncCapture()
    void this.syncDenoise()
  }

  unpublish(): void {
    const track = this.voice?.track
    const { room } = this.engine
    this.drop()
    if (track) void room?.localParticipant.unpublishTrack(track).catch(() => {})
  }

  drop(): void {
    const { voice } = this
    if (!voice) return
    this.voice = null
    voice.capture.onended = null
    voice.capture.stop()
    voice.gate?.destroy()
    voice.track.stop()
    if (useVoiceSessionStore.getState().denoise === 'on') patchVoiceSession({ denoise: 'off' })
    if (this.engine.selfUserId) this.speaking.remove(this.engine.selfUserId)
  }

  destroy(): void {
    this.drop()
    this.clearSpeakers()
    clearTimeout(this.reportTimer)
    this.stopListening?.()
  }

  private get canSpeak(): boolean {
    return this.engine.connection?.grants.canSpeak ?? false
  }

  /** Users who chose only to listen, or whose microphone failed, are not asked for it until they unmute. */
  private get mayOpen(): boolean {
    const choice = prejoinChoice()
    const isRefused = choice === 'listen' || choice === 'denied' || useVoiceSessionStore.getState().micIssue !== null
    return this.canSpeak && !this.engine.usesNativeVoice && !(isSelfMuted() && isRefused)
  }

  private async open(isCurrent: () => boolean): Promise<Voice | null> {
    if (this.wantsDenoise) preloadDenoiser().catch(() => {})
    const wish = await captureWish(this.wantsDenoise)
    const capture = await openCapture(wish)
    const gate = isCurrent() ? await this.buildGate(capture) : null
    if (!isCurrent()) {
      capture.stop()
      gate?.destroy()
      return null
    }
    capture.onended = () => this.syncCapture()
    return { capture, wish, gate, track: new VoiceTrack(gate?.processedTrack ?? capture), isSent: false }
  }

  /** null when it cannot run now; the next voice tries again. */
  private async buildGate(capture: MediaStreamTrack): Promise<VoiceGateProcessor | null> {
    if (!audioWorkletSupported()) return null
    const gate = new VoiceGateProcessor(this.gateConfig(), ({ open }) => this.showOwnSpeaking(open))
    try {
      await gate.init(capture)
    } catch {
      return null
    }
    // The settings may have changed while the script was loading.
    gate.update(this.gateConfig())
    gate.audioContext?.addEventListener('statechange', () => {
      const isBack = gate.audioContext?.state === 'running'
      if (isBack && this.engine.deps.recoverInterruptions) void this.engine.remoteAudio.recover()
    })
    return gate
  }

  private fail(error: unknown): void {
    this.drop()
    const micIssue = mediaErrorKind(error)
    patchVoiceSession({ micIssue })
    emitVoiceNotice({ kind: `mic-${micIssue}` })
    // The button must not show an open microphone; pressing it tries again.
    useVoiceSelfStore.getState().setMicOff(true)
  }

  // ── Muted or heard ────────────────────────────────────────────────────────────────────────────────────────────────

  applySelf(): void {
    const isMuted = isSelfMuted()
    this.updateGate()
    if (!this.voice && !isMuted) void this.publish()
    this.engine.remoteAudio.applyVolumes()
    if (isMuted && this.engine.selfUserId) this.speaking.remove(this.engine.selfUserId)
    if (!this.engine.connection) return
    clearTimeout(this.reportTimer)
    this.reportTimer = setTimeout(() => this.engine.reportState(), REPORT_DELAY_MS)
  }

  updateGate(): void {
    this.voice?.gate?.update(this.gateConfig())
    this.applyMute()
    this.engine.syncNative()
  }

  private gateConfig(): VoiceGateConfig {
    const prefs = currentVoicePrefs()
    const mode = effectiveVoiceMode(prefs, this.engine.connection?.grants.voiceActivity ?? true)
    return {
      mode: mode === 'push-to-talk' ? 'ptt' : prefs.sensitivityAuto ? 'auto' : 'manual',
      threshold: prefs.sensitivityDb,
      ptt: this.isKeyHeld,
      muted: isSelfMuted(),
      inputVolume: prefs.inputVolume,
    }
  }

  /** Without a gate, only muting silences the voice between two presses of the key. */
  private isSilent({ gate }: Voice): boolean {
    return gate ? isSelfMuted() : !this.transmitting
  }

  private applyMute(): void {
    const { voice } = this
    if (!voice) return
    const isSilent = this.isSilent(voice)
    voice.track.mediaStreamTrack.enabled = !isSilent
    // The room is told too. A track that is still being published gets its state right after that.
    if (voice.track.sid) (isSilent ? voice.track.mute() : voice.track.unmute()).catch(() => {})
  }

  // ── Settings and devices ──────────────────────────────────────────────────────────────────────────────────────────

  applySettings(previous: VoicePrefs): void {
    const prefs = currentVoicePrefs()
    if (prefs.enhancedNoiseSuppression !== previous.enhancedNoiseSuppression) {
      if (useVoiceSessionStore.getState().denoise === 'failed') patchVoiceSession({ denoise: 'off' })
      void this.syncDenoise()
    }
    if (CAPTURE_SETTINGS.some((setting) => prefs[setting] !== previous[setting])) this.syncCapture()
    this.updateGate()
    this.syncPushToTalk()
  }

  async restartIfDead(): Promise<void> {
    if (this.isCaptureDead) await this.syncCapture(true)
  }

  private async syncDenoise(): Promise<void> {
    const gate = this.voice?.gate
    const isWanted = this.wantsDenoise
    const isOn = await gate?.setDenoise(isWanted)
    if (!gate || this.voice?.gate !== gate || this.wantsDenoise !== isWanted) return
    if (isWanted) patchVoiceSession({ denoise: isOn ? 'on' : 'failed' })
    else if (useVoiceSessionStore.getState().denoise === 'on') patchVoiceSession({ denoise: 'off' })
    this.syncCapture()
  }

  /** After a failure the enhanced suppression stays off until its setting changes. */
  private get wantsDenoise(): boolean {
    return denoiseEnabled(currentVoicePrefs()) && useVoiceSessionStore.getState().denoise !== 'failed'
  }

  /** Opens the microphone again when it ended or the settings need another. Changes run one after another. */
  private syncCapture(isForced = false): Promise<void> {
    const change = async () => {
      const { voice } = this
      if (!voice) return
      const wish = await captureWish(voice.gate !== null && this.wantsDenoise)
      const isAsWished = JSON.stringify(wish) === JSON.stringify(voice.wish) && voice.capture.readyState === 'live'
      if (this.voice === voice && (isForced || !isAsWished)) await this.reopen(voice, wish)
    }
    this.captureChange = this.captureChange.then(change).catch(() => {
      // The new microphone does not fit the running voice, as Firefox demands the same sample rate: start again.
      this.unpublish()
      return this.publish()
    })
    return this.captureChange
  }

  private async reopen(voice: Voice, wish: CaptureWish): Promise<void> {
    // A bare track can be replaced only after it was published; publishing then checks it again.
    if (!voice.gate && !voice.track.sid) return
    // Safari ends the older of two captures, and sometimes both.
    if (navigator.vendor.startsWith('Apple')) voice.capture.stop()
    let capture: MediaStreamTrack
    try {
      capture = await openCapture(wish)
    } catch (error) {
      if (this.voice !== voice || voice.capture.readyState === 'live') return
      this.unpublish()
      this.fail(error)
      return
    }
    if (this.voice !== voice) {
      capture.stop()
      return
    }
    voice.capture.onended = null
    voice.capture.stop()
    capture.onended = () => this.syncCapture()
    Object.assign(voice, { capture, wish })
    if (voice.gate) voice.gate.restart(capture)
    else await voice.track.replaceTrack(capture, true)
    this.applyMute()
  }

  // ── Push-to-talk ──────────────────────────────────────────────────────────────────────────────────────────────────

  syncPushToTalk(): void {
    const isNeeded = this.engine.connection !== null && this.gateConfig().mode === 'ptt'
    if (isNeeded) {
      this.stopListening ??= this.pushToTalk.attach(this.engine.deps.pttTarget)
      return
    }
    this.stopListening?.()
    this.stopListening = null
    // A key that the host still reports as held must not open the next room's microphone.
    if (!this.engine.connection) this.pushToTalk.release(true)
  }

  setExternalPushToTalk(active: boolean): void {
    if (active) this.pushToTalk.pressExternal()
    else this.pushToTalk.releaseExternal()
  }

  // ── Who speaks ────────────────────────────────────────────────────────────────────────────────────────────────────

  setActiveSpeakers(userIds: readonly Snowflake[]): void {
    const self = this.engine.selfUserId
    this.speaking.setActiveSpeakers(userIds, this.voice?.gate ? self : null)
    this.setTalking(userIds.filter((userId) => userId !== self))
  }

  forgetSpeaker(userId: Snowflake): void {
    this.speaking.remove(userId)
    this.setTalking(useVoiceSessionStore.getState().talking.filter((other) => other !== userId))
  }

  clearSpeakers(): void {
    this.speaking.clear()
    this.setTalking([])
  }

  private setTalking(talking: Snowflake[]): void {
    if (!sameList(talking, useVoiceSessionStore.getState().talking)) patchVoiceSession({ talking })
  }

  /** The gate detects the user's voice sooner than the media server does. */
  private showOwnSpeaking(isOpen: boolean): void {
    const { selfUserId } = this.engine
    const isHeard = isOpen && !isSelfMuted() && useVoiceSessionStore.getState().status === 'connected'
    if (selfUserId) this.speaking.set(selfUserId, isHeard)
  }
}

export const createMicrophone = (engine: VoiceEngine): Microphone => new OwnMicrophone(engine)
