/** The sound of the others, and the session's record of what each person sends. */

import type { Snowflake } from '@kelva/contract/records'
import type { VoicePrefs } from '@kelva/contract/userSettings'
import { parseParticipantIdentity } from '@kelva/contract/voice'
import { type Participant, type RemoteParticipant, type RemoteTrack, type Room, Track } from 'livekit-client'
import { useGatewayStore } from '../../../core/realtime/store'
import { resolveSavedDevice } from '../../../core/voice/devices'
import { currentVoicePrefs, playbackGain } from '../../../core/voice/prefs'
import { useLocalMuteStore, useVoiceSelfStore } from '../../../core/voice/self'
import {
  NO_PARTICIPANT_MEDIA,
  type ParticipantMedia,
  patchVoiceSession,
  sameParticipantMedia,
  useVoiceSessionStore,
} from '../../../core/voice/session'
import { streamVolume } from '../streamRules'
import { participantsOf } from './participants'
import type { RemoteAudio, VoiceEngine, VoiceGains } from './parts'
import { wait } from './waiting'

/**
 * The highest factor for the sound of a stream, that is 200 percent.
 */
const MAX_GAIN = 2
/** After connecting, everybody who is there already is reported at once. */
const PEER_CUE_QUIET_MS = 2000
/**
 * The shortest time between two sounds of the same kind, so that a group arriving together is not
 * heard as a series.
 */
const PEER_CUE_PAUSE_MS = 1500
/** During a phone call, resuming a context may never be answered. */
const RESUME_LIMIT_MS = 1000
/** A single bad measurement may come from a change of devices. */
const BAD_SAMPLES = 2

type PeerCue = 'peer-join' | 'peer-leave'

/**
 * Keeps one hidden host with an audio element for each remote track, sets volumes from the user's
 * settings, and mirrors the participants' publications into the session. Where the dependencies
 * ask for it, it also detects sound that the system has silenced: check counts bad measurements,
 * and recover runs one repair at a time.
 */
class RoomSound implements RemoteAudio {
  /** Contains the elements that play the sound; invisible. */
  private host: HTMLElement | null = null
  /**
   * The time in milliseconds before which no sound for coming or going is played.
   */
  private cuesFrom = 0
  /**
   * Kept separately for each kind, so that somebody's arrival does not swallow the sound of a
   * departure.
   */
  private readonly lastCue: Record<PeerCue, number> = { 'peer-join': 0, 'peer-leave': 0 }
  private recovery: Promise<void> | null = null
  private badSamples = 0
  /**
   * Does nothing until watchInterruptions replaces it, so it can be called at any time.
   */
  private stopWatching = () => {}

  constructor(private readonly engine: VoiceEngine) {}

  // ── Playing ───────────────────────────────────────────────────────────────────────────────────────────────────────

  attach(track: RemoteTrack): void {
    // Pictures also arrive as remote tracks, but are not played here.
    if (track.kind !== Track.Kind.Audio) return
    const element = track.attach()
    // The mark by which elements() finds the players again for removal, checks and repairs.
    element.dataset.kelvaVoice = 'remote-audio'
    this.elementHost().append(element)
  }

  detach(track: RemoteTrack): void {
    if (track.kind !== Track.Kind.Audio) return
    track.detach()
    // For somebody who left, the media client has done so already, and names no elements any more.
    for (const element of this.elements()) if (!element.srcObject) element.remove()
  }

  detachAll(): void {
    for (const { audioTrackPublications } of this.engine.room?.remoteParticipants.values() ?? []) {
      for (const { track } of audioTrackPublications.values()) track?.detach()
    }
    // Also clears elements whose room is already gone and can no longer list its tracks.
    this.host?.replaceChildren()
  }

  destroy(): void {
    this.unwatchInterruptions()
    this.detachAll()
    this.host?.remove()
  }

  private elementHost(): HTMLElement {
    // A host that was taken out of the page is replaced by a new one.
    if (this.host?.isConnected) return this.host
    this.host = document.createElement('div')
    this.host.hidden = true
    this.host.setAttribute('aria-hidden', 'true')
    document.body.append(this.host)
    return this.host
  }

  private elements(): HTMLMediaElement[] {
    return Array.from(this.host?.querySelectorAll<HTMLMediaElement>('[data-kelva-voice]') ?? [])
  }

  // ── Volumes ─────────────────────────────────────────────────────────────────────────────────────────────────────

  applyVolumes(userId?: Snowflake): void {
    const { room } = this.engine
    if (!room) return
    // The page plays nothing in this case; the native connection gets the volumes instead.
    if (this.engine.usesNativeVoice) {
      this.engine.syncNative()
      return
    }
    // One person may have two connections, and both are set. The lookup by identity can also find
    // the user's own participant, which has no volume and is skipped below.
    const participants = userId ? participantsOf(room, userId) : room.remoteParticipants.values()
    for (const participant of participants) {
      if (!participant.isLocal) this.setVolume(participant as RemoteParticipant)
    }
  }

  gains(): VoiceGains {
    const gains: VoiceGains = { voice: {}, stream: {} }
    for (const identity of this.engine.room?.remoteParticipants.keys() ?? []) {
      const { userId, companion } = parseParticipantIdentity(identity)
      // A companion belongs to a person whose main connection is listed under the same user, so it
      // gets no entry of its own.
      if (companion || userId === this.engine.selfUserId) continue
      gains.voice[userId] = this.voiceGain(userId)
      gains.stream[userId] = this.streamGain(userId)
    }
    return gains
  }

  applySettings(previous: VoicePrefs): void {
    if (currentVoicePrefs().outputDeviceId !== previous.outputDeviceId) void this.switchOutput()
    this.applyVolumes()
  }

  /**
   * Sets voice and stream sound separately, since each has its own volume. With mixing, a factor
   * of 1.5 amplifies; a plain element gets 1 instead.
   */
  private setVolume(participant: RemoteParticipant): void {
    const { userId } = parseParticipantIdentity(participant.identity)
    const sources = [
      [Track.Source.Microphone, this.voiceGain(userId)],
      [Track.Source.ScreenShareAudio, this.streamGain(userId)],
    ] as const
    // Mixing counts as on when the dependency is not given; only an explicit false switches it
    // off.
    const isMixed = this.engine.deps.webAudioMix !== false
    for (const [source, gain] of sources) {
      // The volume of a plain element is at most 1, and on iOS it can only be muted.
      participant.setVolume(isMixed ? gain : Math.min(1, gain), source)
      if (isMixed) continue
      const elements = participant.getTrackPublication(source)?.track?.attachedElements ?? []
      for (const element of elements) element.muted = gain === 0
    }
  }

  private voiceGain(userId: Snowflake): number {
    const { deafened } = useVoiceSelfStore.getState()
    const localMuted = useLocalMuteStore.getState().muted[userId] === true
    return playbackGain(userId, { deafened, localMuted, settings: currentVoicePrefs() })
  }

  private streamGain(userId: Snowflake): number {
    if (useVoiceSelfStore.getState().deafened) return 0
    const volume = streamVolume(userId, useVoiceSessionStore.getState())
    // Both values are percentages: a stream at 150 with an output of 80 gives 1.2, while 200 with
    // 150 would give 3 and is limited to 2.
    return Math.min(MAX_GAIN, (volume / 100) * (currentVoicePrefs().outputVolume / 100))
  }

  private async switchOutput(): Promise<void> {
    const deviceId = await resolveSavedDevice('audiooutput', currentVoicePrefs().outputDeviceId)
    // Browsers with a single output for everything refuse this.
    await this.engine.room?.switchActiveDevice('audiooutput', deviceId ?? 'default').catch(() => {})
  }

  // ── What each person sends ──────────────────────────────────────────────────────────────────────────────────────

  syncParticipant(participant: Participant): void {
    const { room } = this.engine
    if (!room) return
    const { userId } = parseParticipantIdentity(participant.identity)
    // Both connections of the person count, because voice and pictures may come from different
    // ones.
    const present = participantsOf(room, userId)
    // A person who leaves is removed from the room before their tracks; that does not count as a stopped stream.
    if (!present.includes(participant)) return
    // The participant that has just changed is asked first, so its publication wins if both
    // connections send the same source.
    const candidates = [participant, ...present.filter((other) => other !== participant)]
    const publicationOf = (source: Track.Source) =>
      candidates.map((candidate) => candidate.getTrackPublication(source)).find((publication) => publication)
    // A source that is not published gives undefined and therefore counts as off, like a muted
    // one.
    const isOn = (source: Track.Source) => publicationOf(source)?.isMuted === false

    const previous = useVoiceSessionStore.getState().media[userId] ?? NO_PARTICIPANT_MEDIA
    const screen = isOn(Track.Source.ScreenShare)
    const dimensions = publicationOf(Track.Source.ScreenShare)?.dimensions
    // The stream's fields exist only while the screen is on. Size and start time are carried over
    // between updates, so a running stream keeps its first start time and a later one gets a new
    // one.
    const media: ParticipantMedia = {
      camera: isOn(Track.Source.Camera),
      screen,
      screenAudio: isOn(Track.Source.ScreenShareAudio),
      cameraTrack: publicationOf(Track.Source.Camera)?.track?.mediaStreamTrack,
      screenTrack: publicationOf(Track.Source.ScreenShare)?.track?.mediaStreamTrack,
      ...(screen && {
        streamWidth: dimensions?.width ?? previous.streamWidth,
        streamHeight: dimensions?.height ?? previous.streamHeight,
        streamFps: previous.streamFps,
        streamStartedAt: previous.streamStartedAt ?? Date.now(),
      }),
    }
    // Many events change nothing here. Stopping now avoids a needless store update and a second
    // start or end of the same stream.
    if (sameParticipantMedia(media, previous)) return
    useVoiceSessionStore.setState((session) => ({ media: { ...session.media, [userId]: media } }))
    // Called after the store is written, so that the video part already finds the new media there.
    if (screen && !previous.screen) this.engine.video.streamStarted(userId)
    if (!screen && previous.screen) this.engine.video.streamEnded(userId)
  }

  /**
   * Handles one lost connection, which need not mean that the person has left: if their other
   * connection remains, the record is rebuilt from it.
   */
  dropParticipant(identity: string): void {
    const { room } = this.engine
    const { userId, companion } = parseParticipantIdentity(identity)
    const [other] = room ? participantsOf(room, userId) : []
    // The voice belongs to the main connection. When only a companion goes, the person may still
    // be speaking and is kept.
    if (!other || !companion) this.engine.microphone.forgetSpeaker(userId)
    if (other) {
      this.syncParticipant(other)
      return
    }
    // Nobody is left under this user, so the whole entry goes. The video part is told of a
    // departure, not of an ended stream, because the person may return.
    useVoiceSessionStore.setState(({ media: { [userId]: _gone, ...media } }) => ({ media }))
    this.engine.video.participantLeft(userId)
  }

  // ── Coming and going ──────────────────────────────────────────────────────────────────────────────────────────────

  quietPeerCues(): void {
    this.cuesFrom = Date.now() + PEER_CUE_QUIET_MS
  }

  peerCue(cue: PeerCue, participant: Participant): void {
    const { userId, companion } = parseParticipantIdentity(participant.identity)
    // Only the main connection of another person makes a sound; otherwise somebody with two
    // connections would be heard twice.
    if (companion || userId === this.engine.selfUserId || participant.isLocal) return
    const now = Date.now()
    const isQuiet = now < this.cuesFrom || now - this.lastCue[cue] < PEER_CUE_PAUSE_MS
    if (isQuiet || useVoiceSessionStore.getState().status !== 'connected') return
    const { channelId } = this.engine.connection ?? {}
    // On a stage, listeners come and go all the time.
    if (channelId && useGatewayStore.getState().channels[channelId]?.type === 'STAGE') return
    // Updated only when a sound is played. With arrivals at 0, 1000 and 1600 ms, the second is
    // silent and the third is heard, because it is measured from the first.
    this.lastCue[cue] = now
    this.engine.deps.sounds.play(cue)
  }

  // ── Interruptions ─────────────────────────────────────────────────────────────────────────────────────────────────

  async resume(): Promise<void> {
    if (this.engine.deps.recoverInterruptions) return this.recover()
    const { room } = this.engine
    // Not awaited, since the answer may never come and would hold up the start of the room's
    // sound.
    void this.engine.microphone.audioContext?.resume().catch(() => {})
    await room?.startAudio().catch(() => {})
    // Written only if the same room is still open. Without a room nothing counts as blocked.
    if (room === this.engine.room) patchVoiceSession({ audioBlocked: room ? !room.canPlaybackAudio : false })
  }

  /** Calls during a repair wait for that same repair. */
  recover(): Promise<void> {
    const { room } = this.engine
    if (!room || useVoiceSessionStore.getState().status !== 'connected') return Promise.resolve()
    if (this.recovery) return this.recovery
    const recovery = this.repair(room).finally(() => {
      // unwatchInterruptions may have cleared the field and a newer repair may have taken its
      // place; an old one must not remove that.
      if (this.recovery === recovery) this.recovery = null
    })
    this.recovery = recovery
    return recovery
  }

  watchInterruptions(): void {
    // Listeners of an earlier call are removed first, so a repeated call does not register them
    // twice.
    this.unwatchInterruptions()
    if (!this.engine.deps.recoverInterruptions) return
    // Not every browser has an audio session, so each use of it is optional.
    const { audioSession } = navigator as { audioSession?: EventTarget & { state?: string } }
    const onVisibility = () => {
      if (!document.hidden) void this.recover()
    }
    const onSession = () => {
      if (audioSession?.state !== 'interrupted') void this.recover()
    }
    document.addEventListener('visibilitychange', onVisibility)
    audioSession?.addEventListener?.('statechange', onSession)
    this.stopWatching = () => {
      document.removeEventListener('visibilitychange', onVisibility)
      audioSession?.removeEventListener?.('statechange', onSession)
    }
  }

  unwatchInterruptions(): void {
    this.stopWatching()
    this.stopWatching = () => {}
    // A repair for a closed room may still be running. Forgetting it lets the next room start its
    // own instead of waiting for the old one.
    this.recovery = null
    this.badSamples = 0
  }

  check(): void {
    if (!this.engine.deps.recoverInterruptions || this.recovery) return
    // The first bad measurement gives 1 and is not shown, the second gives 2 and is. A single good
    // one returns the count to 0 and clears the warning.
    this.badSamples = this.isIntact() ? 0 : this.badSamples + 1
    patchVoiceSession({ audioInterrupted: this.badSamples >= BAD_SAMPLES })
  }

  private isIntact(): boolean {
    // No audio context and no elements both count as intact, so a quiet room without a gate raises
    // no warning.
    const { audioContext, isCaptureDead } = this.engine.microphone
    const isRunning = !audioContext || audioContext.state === 'running'
    return isRunning && !isCaptureDead && this.elements().every((element) => !element.paused)
  }

  /**
   * Repairs in order: the audio context, the microphone, the paused elements, then the room's
   * playback. Steps that fail do not stop the later ones; the result is measured at the end.
   */
  private async repair(room: Room): Promise<void> {
    const context = this.engine.microphone.audioContext
    if (context && context.state !== 'running') {
      // The repair continues after a second at the latest, even if the context never answers.
      await Promise.race([context.resume().catch(() => {}), wait(RESUME_LIMIT_MS)])
    }
    // The system gives the microphone only to a visible page.
    if (!document.hidden) await this.engine.microphone.restartIfDead()
    const plays = this.elements().filter((element) => element.paused)
    // A refused start becomes false instead of an error, so the other elements are still tried and
    // the refusal can be reported below.
    const isPlaying = await Promise.all(
      plays.map((element) =>
        element.play().then(
          () => true,
          () => false,
        ),
      ),
    )
    await room.startAudio().catch(() => {})
    // The waits above may outlast the room; its results must not be written over the state of the
    // next one.
    if (room !== this.engine.room) return
    // Starting unmutes every element, also those of people whom the user has muted.
    this.applyVolumes()
    this.badSamples = 0
    const audioBlocked = isPlaying.includes(false) || !room.canPlaybackAudio
    // Interrupted and blocked are separate: the first is measured anew, the second means that the
    // browser refused playback and may need a click.
    patchVoiceSession({ audioInterrupted: !this.isIntact(), audioBlocked })
  }
}

export const createRemoteAudio = (engine: VoiceEngine): RemoteAudio => new RoomSound(engine)
