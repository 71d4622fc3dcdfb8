/**
 * The media server: rooms in which people hear and see each other. It uses the protocol of the application's media
 * client, and is loaded when the first person joins.
 */

import type { RecordingMode, Snowflake } from '@kelva/contract/records'
import { DisconnectReason, LeaveRequest, LeaveRequest_Action, SignalResponse } from '@livekit/protocol'
import type { WebSocket } from 'ws'
import type { MediaRights, Occupant } from './occupant'
import { Participant } from './participant'
import { type Performance, Player } from './player'
import type { RoomRecorder } from './recorder'
import { MediaRoom } from './room'
import type { RoomClaims } from './tokens'

export interface MediaHooks {
  /** What a voice connection may do now; null when it has ended. */
  rightsOf(claims: RoomClaims): MediaRights | null
  /** People without a browser whose place is in this room. */
  playersIn(channelId: Snowflake): { claims: RoomClaims; performance: Performance }[]
  /** Nobody with a client is left. */
  roomClosed(channelId: Snowflake): void
  entered(claims: RoomClaims): void
  /** A test keeps the network dead for this identity. */
  isSilent(identity: string): boolean
  /** Somebody is gone; `isEmpty` when nobody with their connection is left. */
  left(claims: RoomClaims, isEmpty: boolean): void
}

export class MediaServer {
  private readonly rooms = new Map<Snowflake, MediaRoom>()

  constructor(private readonly hooks: MediaHooks) {}

  accept(socket: WebSocket, claims: RoomClaims, query: URLSearchParams) {
    const rights = this.hooks.rightsOf(claims)
    if (!rights) return refuse(socket, DisconnectReason.PARTICIPANT_REMOVED, LeaveRequest_Action.DISCONNECT)
    const room = this.roomOf(claims.channelId)
    if (query.get('reconnect') === '1') {
      if (room.resume(claims.identity, query.get('sid'), socket)) return
      return refuse(socket, DisconnectReason.STATE_MISMATCH, LeaveRequest_Action.RECONNECT)
    }
    const subscribesByItself = query.get('auto_subscribe') !== '0'
    room.enter(new Participant(claims, rights, room, socket, subscribesByItself))
    this.hooks.entered(claims)
  }

  /** Brings people without a browser into a room that is open; the others come when it opens. */
  seatPlayers(channelId: Snowflake) {
    const room = this.rooms.get(channelId)
    if (!room) return
    for (const { claims, performance } of this.hooks.playersIn(channelId)) {
      const rights = this.hooks.rightsOf(claims)
      if (rights && !room.participants.has(claims.identity)) room.enter(new Player(claims, rights, room, performance))
    }
  }

  /** Everybody with this voice connection: the person, and the page beside a phone's native connection. */
  participantsOf(connectionId: string): Occupant[] {
    return [...this.rooms.values()]
      .flatMap((room) => [...room.participants.values()])
      .filter((participant) => participant.claims.connectionId === connectionId)
  }

  remove(connectionId: string, reason = DisconnectReason.PARTICIPANT_REMOVED) {
    for (const participant of this.participantsOf(connectionId)) {
      this.rooms.get(participant.claims.channelId)?.remove(participant, reason)
    }
  }

  /** A person asked for a new place: in the same room they stay, from any other they are taken. Tells whether they stay. */
  handOver(connectionId: string, next: string, channelId: Snowflake): boolean {
    const staying = this.participantsOf(connectionId).filter(({ claims }) => claims.channelId === channelId)
    for (const participant of staying) participant.claims = { ...participant.claims, connectionId: next }
    this.remove(connectionId)
    return staying.length > 0
  }

  rightsChanged(connectionId: string) {
    for (const participant of this.participantsOf(connectionId)) {
      const rights = this.hooks.rightsOf(participant.claims)
      if (rights) participant.applyRights(rights)
    }
  }

  async record(channelId: Snowflake, mode: RecordingMode, path: string): Promise<RoomRecorder | null> {
    const { RoomRecorder } = await import('./recorder')
    const room = this.rooms.get(channelId)
    if (!room) return null
    const recorder = new RoomRecorder(room, mode, path)
    await recorder.start()
    return recorder
  }

  /** For tests: a lost socket, after which the client may continue or must start again, or a removal. */
  breakConnection(connectionId: string, how: 'drop' | 'forget' | 'remove') {
    if (how === 'remove') return this.remove(connectionId)
    for (const participant of this.participantsOf(connectionId)) {
      if (!(participant instanceof Participant)) continue
      participant.isResumable = how === 'drop'
      participant.dropSocket()
    }
  }

  close() {
    for (const room of this.rooms.values()) room.close()
    this.rooms.clear()
  }

  private roomOf(channelId: Snowflake): MediaRoom {
    const known = this.rooms.get(channelId)
    if (known) return known
    const room = new MediaRoom(channelId, this.hooks.isSilent, ({ claims }) => {
      const isEmpty = [...room.participants.values()].every((one) => one instanceof Player)
      if (isEmpty) {
        this.hooks.roomClosed(channelId)
        this.rooms.delete(channelId)
        room.close()
      }
      this.hooks.left(claims, this.participantsOf(claims.connectionId).length === 0)
    })
    this.rooms.set(channelId, room)
    this.seatPlayers(channelId)
    return room
  }
}

function refuse(socket: WebSocket, reason: DisconnectReason, action: LeaveRequest_Action) {
  const message = { case: 'leave', value: new LeaveRequest({ reason, action }) } as const
  socket.send(new SignalResponse({ message }).toBinary())
  socket.close(1000)
}
