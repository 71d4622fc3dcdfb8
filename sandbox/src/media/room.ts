/** A media room: who is in it, and everything that one participant does and the others learn of. */
import { randomBytes } from 'node:crypto'
import type { Snowflake } from '@kelva/contract/records'
import { type DataPacket, DisconnectReason, type ParticipantInfo, ParticipantInfo_State } from '@livekit/protocol'
import type { WebSocket } from 'ws'
import type { Occupant } from './occupant'
import { newSid, type PublishedTrack } from './publishedTrack'
import type { RoomRecorder } from './recorder'
import { Speakers } from './speakers'

const SPEAKERS_MS = 300
const SIZES_MS = 1000
const QUALITY_MS = 5000
/** A person who lost their socket can come back to the same place within this time. */
const RESUME_MS = 15_000

export class MediaRoom {
  readonly sid = newSid('RM')
  readonly createdAt = Date.now()
  readonly trailer = randomBytes(16)
  readonly participants = new Map<string, Occupant>()
  readonly speakers = new Speakers()
  recorder: RoomRecorder | null = null
  /** People who have left lately, to be reported to clients that had lost their socket. */
  private departures: { info: ParticipantInfo; at: number }[] = []
  private readonly absences = new Map<Occupant, ReturnType<typeof setTimeout>>()
  private readonly timers = [
    setInterval(() => this.tellSpeakers(), SPEAKERS_MS),
    setInterval(() => this.chooseSizes(), SIZES_MS),
    setInterval(() => this.tellQuality(), QUALITY_MS),
  ]

  constructor(
    readonly channelId: Snowflake,
    readonly isSilent: (identity: string) => boolean,
    private readonly left: (participant: Occupant) => void,
  ) {
    for (const timer of this.timers) timer.unref()
  }

  enter(participant: Occupant) {
    const replaced = this.participants.get(participant.identity)
    this.participants.set(participant.identity, participant)
    if (replaced) this.dismiss(replaced, DisconnectReason.DUPLICATE_IDENTITY)
    const others = this.othersOf(participant)
    participant.greet(others)
    for (const other of others) {
      other.tell([participant.info()])
      for (const track of other.tracks.values()) participant.offered(other, track)
    }
  }

  /** Continues where a lost socket ended, or returns false when there is nothing to continue. */
  resume(identity: string, sid: string | null, socket: WebSocket): boolean {
    const participant = this.participants.get(identity)
    if (!participant || participant.sid !== sid) return false
    // They hear of themselves, too: their client then repeats what was muted while the socket was lost.
    const here = [...this.participants.values()].map((one) => one.info())
    if (!participant.resume(socket, [...this.departures.map(({ info }) => info), ...here])) return false
    this.returned(participant)
    return true
  }

  remove(participant: Occupant, reason: DisconnectReason) {
    if (this.participants.get(participant.identity) !== participant) return
    this.participants.delete(participant.identity)
    this.dismiss(participant, reason)
  }

  private dismiss(participant: Occupant, reason: DisconnectReason) {
    this.returned(participant)
    this.speakers.forget(participant.sid)
    const info = participant.info(ParticipantInfo_State.DISCONNECTED)
    info.disconnectReason = reason
    const recent = this.departures.filter(({ at }) => Date.now() - at < 2 * RESUME_MS)
    this.departures = [...recent, { info, at: Date.now() }]
    for (const other of this.participants.values()) if (other.identity !== participant.identity) other.tell([info])
    participant.dismiss(reason).catch(() => {})
    this.left(participant)
  }

  lostSocket(participant: Occupant) {
    if (this.participants.get(participant.identity) !== participant) return
    this.returned(participant)
    const timer = setTimeout(() => this.remove(participant, DisconnectReason.CONNECTION_TIMEOUT), RESUME_MS)
    timer.unref()
    this.absences.set(participant, timer)
  }

  changed(participant: Occupant) {
    if (this.participants.get(participant.identity) !== participant) return
    const info = participant.info()
    for (const one of this.participants.values()) one.tell([info])
  }

  publisherOf(trackSid: string): Occupant | undefined {
    return [...this.participants.values()].find((participant) => participant.tracks.has(trackSid))
  }

  offerTrack(publisher: Occupant, track: PublishedTrack) {
    for (const other of this.othersOf(publisher)) other.offered(publisher, track)
    this.recorder?.add(track)
  }

  withdrawTrack(track: PublishedTrack) {
    for (const participant of this.participants.values()) participant.withdrawn(track.info.sid)
    this.recorder?.remove(track)
  }

  isLoudest(voice: PublishedTrack): boolean {
    const publisher = this.publisherOf(voice.info.sid)
    return publisher !== undefined && this.speakers.loudest === publisher.sid
  }

  relay(sender: Occupant, label: string, packet: DataPacket) {
    const wanted = packet.destinationIdentities
    const bytes = packet.toBinary()
    for (const other of this.othersOf(sender)) {
      if (!wanted.length || wanted.includes(other.identity)) other.receive(label, bytes)
    }
  }

  close() {
    for (const timer of [...this.timers, ...this.absences.values()]) clearTimeout(timer)
    for (const participant of this.participants.values()) participant.close().catch(() => {})
    this.participants.clear()
  }

  private returned(participant: Occupant) {
    clearTimeout(this.absences.get(participant))
    this.absences.delete(participant)
  }

  private othersOf(participant: Occupant): Occupant[] {
    return [...this.participants.values()].filter((other) => other !== participant)
  }

  private tellSpeakers() {
    const speakers = this.speakers.changes()
    if (!speakers.length) return
    for (const participant of this.participants.values()) {
      participant.send({ case: 'speakersChanged', value: { speakers } })
    }
  }

  private chooseSizes() {
    for (const participant of this.participants.values()) participant.chooseSizes()
  }

  private tellQuality() {
    const updates = [...this.participants.values()].map((participant) => ({
      participantSid: participant.sid,
      quality: participant.takeQuality(),
    }))
    for (const participant of this.participants.values()) {
      participant.send({ case: 'connectionQuality', value: { updates } })
    }
  }
}
