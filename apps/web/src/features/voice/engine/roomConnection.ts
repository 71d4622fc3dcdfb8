/** The media room that the user is in or joining: opened in several attempts, watched, and closed at once. */

import { parseParticipantIdentity } from '@kelva/contract/voice'
import { ConnectionState, type DisconnectReason, type Room, RoomEvent } from 'livekit-client'
import { patchVoiceSession, useVoiceSessionStore } from '../../../core/voice/session'
import type { Companion } from './companion'
import { createLinkSampler, type LinkSampler } from './linkSampler'
import { closeRoom, createRoom, EncryptionUnavailable, isKeptSilent } from './mediaRoom'
import type { VoiceEngine } from './parts'
import { followRoom, subscribeToPictures } from './roomEvents'
import { wait, withTimeLimit } from './waiting'

const CONNECT_TIMEOUT_MS = 15_000
/** The waits between the attempts to reach a room. */
const CONNECT_RETRY_DELAYS_MS = [1_000, 3_000]

/** What the owner of the connection has to know about its room. */
interface RoomWatch {
  /** The room's client is reconnecting, or has reconnected. */
  stateChanged(): void
  /** The room was ended by somebody else or by the network; not called for rooms that this page closes. */
  lost(reason: DisconnectReason | undefined): void
}

type Outcome = 'connected' | 'overtaken' | 'unreachable' | 'unencrypted'

export class RoomConnection {
  room: Room | null = null
  /** The id of the room's connection. A rejoin gives a running room a newer one. */
  connectionId: string | null = null
  private readonly established = new WeakSet<Room>()
  private readonly link: LinkSampler

  constructor(
    private readonly engine: VoiceEngine,
    private readonly companion: Companion,
    private readonly watch: RoomWatch,
  ) {
    this.link = createLinkSampler(engine)
  }

  /** Whether the room was connected before, even if it is reconnecting now. */
  get isUp(): boolean {
    return this.room !== null && this.established.has(this.room)
  }

  get isConnected(): boolean {
    return this.isUp && this.room?.state === ConnectionState.Connected
  }

  /** The room's client is trying to reconnect, which may take up to a minute. */
  get isAway(): boolean {
    return this.isUp && this.room?.state === ConnectionState.Reconnecting
  }

  /** Opens the room of the present connection, in three attempts. */
  async connect(isCurrent: () => boolean): Promise<Outcome> {
    for (const delay of [0, ...CONNECT_RETRY_DELAYS_MS]) {
      if (delay > 0) await wait(delay)
      if (!isCurrent()) return 'overtaken'
      try {
        await this.open(isCurrent)
        return 'connected'
      } catch (error) {
        if (!isCurrent()) return 'overtaken'
        if (error instanceof EncryptionUnavailable) return 'unencrypted'
      }
    }
    return 'unreachable'
  }

  /** Ends all sound and pictures. */
  close(): void {
    const { room } = this
    const { microphone, remoteAudio, video } = this.engine
    this.link.stop()
    remoteAudio.unwatchInterruptions()
    remoteAudio.detachAll()
    microphone.drop()
    microphone.clearSpeakers()
    video.reset()
    this.room = null
    if (room) closeRoom(room)
  }

  private async open(isCurrent: () => boolean): Promise<void> {
    const { connection, deps, usesNativeVoice } = this.engine
    if (!connection) return
    const companionToken = usesNativeVoice ? connection.companion?.token : undefined
    const isResumed = this.companion.standsFor(connection)
    const room = await createRoom(connection, deps)
    if (!isCurrent()) {
      closeRoom(room)
      return
    }
    this.room = room
    this.connectionId = connection.connectionId
    this.follow(room)
    followRoom(this.engine, room)
    // A microphone needs time to open; started now, it is ready together with the room.
    void this.engine.microphone.publish()
    try {
      const connecting = room.connect(connection.url, companionToken ?? connection.token, {
        autoSubscribe: !companionToken,
      })
      await withTimeLimit(connecting, CONNECT_TIMEOUT_MS)
      if (companionToken && !isResumed && isCurrent()) await this.companion.connect(connection, CONNECT_TIMEOUT_MS)
      if (room.state === ConnectionState.Disconnected) throw new Error('The room was lost while the phone connected')
    } catch (error) {
      this.discard(room)
      throw error
    }
    if (isCurrent() && this.room === room) await this.establish(room, isResumed)
    else this.discard(room)
  }

  private discard(room: Room): void {
    if (this.room === room) this.room = null
    closeRoom(room)
  }

  private async establish(room: Room, isResumed: boolean): Promise<void> {
    const { deps, microphone, remoteAudio, usesNativeVoice, video } = this.engine
    this.established.add(room)
    remoteAudio.quietPeerCues()
    patchVoiceSession({ status: 'connected', audioBlocked: !usesNativeVoice && isKeptSilent(room) })
    if (!isResumed) deps.sounds.play('join')

    this.forgetAbsent(room)
    // A camera that was on in the earlier room is off in this one.
    remoteAudio.syncParticipant(room.localParticipant)
    for (const participant of room.remoteParticipants.values()) {
      if (usesNativeVoice) subscribeToPictures(participant.trackPublications.values())
      remoteAudio.syncParticipant(participant)
    }
    remoteAudio.applyVolumes()
    this.link.start()
    remoteAudio.watchInterruptions()
    video.announceWatch()
    await microphone.publish()
  }

  /** Removes people who left while the user's own connection was lost. */
  private forgetAbsent(room: Room): void {
    const present = new Set([...room.remoteParticipants.keys()].map((name) => parseParticipantIdentity(name).userId))
    for (const userId of Object.keys(useVoiceSessionStore.getState().media)) {
      if (userId !== this.engine.selfUserId && !present.has(userId)) this.engine.remoteAudio.dropParticipant(userId)
    }
  }

  private follow(room: Room): void {
    const ifUp = (act: () => void) => () => {
      if (this.room === room && this.isUp) act()
    }
    const onReconnecting = ifUp(() => this.watch.stateChanged())
    room
      .on(RoomEvent.SignalReconnecting, onReconnecting)
      .on(RoomEvent.Reconnecting, onReconnecting)
      .on(
        RoomEvent.Reconnected,
        ifUp(() => {
          const { microphone, remoteAudio, video } = this.engine
          remoteAudio.quietPeerCues()
          remoteAudio.applyVolumes()
          this.watch.stateChanged()
          video.announceWatch()
          // The interruption may have stopped tracks that were being published.
          void microphone.publish()
        }),
      )
      .on(RoomEvent.Disconnected, (reason) => ifUp(() => this.watch.lost(reason))())
  }
}
