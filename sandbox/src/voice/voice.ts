/**
 * Who is in which voice room, stage or call; each person has one place. Hands out the tokens for the media room, tells
 * everybody who may know, and ends places whose connection is gone.
 */
import { randomBytes, randomUUID } from 'node:crypto'
import type { Snowflake, VoiceState } from '@kelva/contract/records'
import type { VoiceGrants } from '@kelva/contract/voice'
import { companionIdentity, parseParticipantIdentity } from '@kelva/contract/voice'
import type { JoinVoiceRequest, VoiceStatePatch } from '@kelva/contract/voiceRequests'
import type { z } from 'zod'
import { MEDIA_PATH, MediaDoor } from '../media/door'
import type { Performance } from '../media/player'
import type { RoomClaims } from '../media/tokens'
import type { Platform, SignIn } from '../platform'
import { conflict, forbidden, missingPermission, Refusal, unknown } from '../refusals'
import { allows, audienceOf, findListedPlace, findPlace, type Place } from '../rights'
import { requireFeature } from '../staff/settings'
import type { Account } from '../state'
import { liveRecordingView, userView } from '../views'

/** A person who has a place but never comes to the media room loses it. */
const ARRIVAL_MS = 60_000
/** Reconnecting clients leave and come back within this time. */
const RETURN_MS = 2000
/**
 * requireRoom refuses a community channel of any other type. Calls have no channel type and are
 * checked against the running calls instead.
 */
export const VOICE_CHANNEL_TYPES = ['VOICE', 'STAGE']

/** Why the platform ended a connection, as clients tell it. */
export type EndReason =
  'replaced' | 'left' | 'removed' | 'timeout' | 'channel_deleted' | 'call_ended' | 'permissions' | 'disconnected'

/**
 * encryptionOf builds this so that key is null exactly when enabled is false.
 */
interface Encryption {
  enabled: boolean
  key: string | null
}

/**
 * The connection side of a place; what others see of it is the VoiceState in the world. A listed
 * resident can have a state without a seat until playersIn makes one.
 */
interface Seat {
  /**
   * New for every join, so claims from an earlier connection stop matching in seatOf as soon as
   * the person joins again.
   */
  connectionId: string
  channelId: Snowflake
  /**
   * Null for simulated people and for a join without a sign-in; signedOut never ends those places.
   */
  signInId: string | null
  /** Whether a page joins beside a phone's native connection. */
  hasCompanion?: boolean
  /** The actions of a simulated person in the media room. */
  performance?: Performance
  /** Runs while nobody with this connection is in the media room. */
  vacancy?: ReturnType<typeof setTimeout>
}

/**
 * Keeps two records per person in step: the visible state in the world and the seat with its
 * connection here. Code that changes a place writes the state first and then calls tell, because
 * tell counts who is left in the room.
 */
export class Voice {
  private readonly seats = new Map<Snowflake, Seat>()
  /**
   * Keyed by channel or conversation id. encryptionOf adds an entry for the first connection, and
   * tell drops it when the room's last state is gone.
   */
  private readonly encryption = new Map<Snowflake, Encryption>()
  readonly media: MediaDoor

  constructor(private readonly platform: Platform) {
    this.media = new MediaDoor(() => platform.now(), {
      rightsOf: (claims) => this.mediaRights(claims),
      playersIn: (channelId) => this.playersIn(channelId),
      roomClosed: (channelId) => platform.recordings.stopIn(channelId, 'empty'),
      // Claims of a replaced connection find no seat, and clearing an undefined timer does
      // nothing, so a late arrival cannot stop the timer of the newer connection.
      entered: (claims) => clearTimeout(this.seatOf(claims)?.vacancy),
      left: (claims, isEmpty) => {
        const seat = this.seatOf(claims)
        const { userId } = parseParticipantIdentity(claims.identity)
        // Starts the short wait for a reconnect. Simulated people are left out, so they keep their
        // place without any timer.
        if (isEmpty && seat && !seat.performance) this.awaitArrival(userId, seat, RETURN_MS)
      },
    })
  }

  private get world() {
    return this.platform.world
  }

  stateOf(userId: Snowflake): VoiceState | undefined {
    return this.world.voice.get(userId)
  }

  /**
   * The result is a new array, so endRoom can remove people from the world while it walks through
   * it.
   */
  statesIn(channelId: Snowflake): VoiceState[] {
    return [...this.world.voice.values()].filter((state) => state.channelId === channelId)
  }

  // ── Coming and going ────────────────────────────────────────────────────────────────────────────────────────────

  join(account: Account, signIn: SignIn | null, request: z.infer<typeof JoinVoiceRequest>) {
    const userId = account.user.id
    const { channelId, selfMute, selfDeaf, recordingAck, companion } = request
    // Throws before anything is changed, so a refused join leaves an existing place as it was.
    const place = this.requireRoom(channelId, userId)
    const before = this.stateOf(userId)
    const isHere = before?.channelId === channelId
    // Somebody who already has a place here was moved here or comes back.
    if (!isHere) {
      // Skipped for somebody already listed here. A person who was moved into a full room can
      // therefore connect, and somebody coming back is not refused because they count towards the
      // limit themselves.
      requireFeature(this.world, 'voice')
      this.requireEntry(place, recordingAck)
    }

    // Must be read before the new seat overwrites it, because the old connection id is needed to
    // tell the old client and to hand over in the media room.
    const previous = this.seats.get(userId)
    const seat: Seat = { connectionId: randomUUID(), channelId, signInId: signIn?.id ?? null, hasCompanion: companion }
    this.seats.set(userId, seat)
    this.awaitArrival(userId, seat, ARRIVAL_MS)
    if (previous) {
      clearTimeout(previous.vacancy)
      this.tellEnd(userId, previous.connectionId, 'replaced')
      void this.media.use((server) => {
        // A successful handover counts as arrival, so the 60 seconds started above no longer
        // apply. This runs without being awaited, and the caller gets the new connection without
        // waiting for it.
        if (server.handOver(previous.connectionId, seat.connectionId, channelId)) clearTimeout(seat.vacancy)
      })
    }
    const communityId = place.community?.id ?? null
    // A moderator's mute also holds in the community's other rooms.
    const muted = before && communityId && before.communityId === communityId ? before : null
    // Video and stream start switched off even when somebody returns to the same room, while
    // joinedAt survives the return. On a stage a newcomer starts suppressed with no raised hand;
    // somebody coming back keeps both values, and a missing suppress counts as true.
    const state: VoiceState = {
      ...{ userId, channelId, communityId, selfMute, selfDeaf },
      serverMute: muted?.serverMute ?? false,
      serverDeaf: muted?.serverDeaf ?? false,
      selfVideo: false,
      selfStream: false,
      joinedAt: isHere ? before.joinedAt : this.world.iso(),
      ...(place.channel?.type === 'STAGE' && {
        suppress: isHere ? (before.suppress ?? true) : true,
        requestToSpeakAt: isHere ? (before.requestToSpeakAt ?? null) : null,
      }),
    }
    // Has to precede both calls below: tell would otherwise find an empty room and drop its key,
    // and connection reads this state to work out the grants.
    this.world.voice.set(userId, state)
    this.tell(state, before?.channelId)
    return this.connection(userId, place, seat)
  }

  /** A fresh token for a place that the person has. */
  refresh(account: Account, channelId: Snowflake) {
    const userId = account.user.id
    const place = this.requireRoom(channelId, userId)
    const seat = this.seats.get(userId)
    // The seat's channel counts here, and move updates it, so a moved client refreshes with the id
    // of its new room. The connection id stays the same.
    if (seat?.channelId !== channelId) throw conflict('Bu ses kanalında değilsin.', 'not_in_channel')
    return this.connection(userId, place, seat)
  }

  /**
   * With a connection id, only that connection can give up the place: a late leave from a replaced
   * client changes nothing. Without one, whichever connection holds the place is ended.
   */
  leave(userId: Snowflake, connectionId?: string) {
    const seat = this.seats.get(userId)
    if (seat && (!connectionId || seat.connectionId === connectionId)) this.end(userId)
  }

  /** Takes a person out of voice; with a reason their clients are told that they did not leave themselves. */
  end(userId: Snowflake, reason?: EndReason) {
    // Both records are read before either is deleted, since the connection id and the old room are
    // still needed afterwards.
    const seat = this.seats.get(userId)
    const state = this.stateOf(userId)
    this.seats.delete(userId)
    if (seat) {
      clearTimeout(seat.vacancy)
      if (reason) this.tellEnd(userId, seat.connectionId, reason)
      void this.media.use((server) => server.remove(seat.connectionId))
    }
    if (!state) return
    // Deleted before tell, which then sees the room without this person and can forget the key if
    // it was the last one.
    this.world.voice.delete(userId)
    this.tell({ ...state, channelId: null }, state.channelId)
  }

  endRoom(channelId: Snowflake, reason: EndReason) {
    for (const { userId } of this.statesIn(channelId)) this.end(userId, reason)
  }

  /** Ends the voice connection of a device that has been signed out. */
  signedOut(signInId: string) {
    // Deleting the current entry of a Map while iterating does not make the loop skip others, so
    // end can be called directly.
    for (const [userId, seat] of this.seats) if (seat.signInId === signInId) this.end(userId, 'disconnected')
  }

  move(userId: Snowflake, channelId: Snowflake, by: Snowflake) {
    const state = this.stateOf(userId)
    if (!state || state.channelId === channelId) return
    const previousChannelId = state.channelId
    const isStage = this.world.channels.get(channelId)?.type === 'STAGE'
    // Suppress and the raised hand belong to the old room and are dropped; a stage sets suppress
    // again. The other fields, communityId and a moderator's mute among them, are carried over, so
    // the target is expected to be in the same community.
    const { suppress: _suppress, requestToSpeakAt: _hand, ...fields } = state
    const moved = { ...fields, channelId, joinedAt: this.world.iso(), ...(isStage && { suppress: true }) }
    this.world.voice.set(userId, moved)
    this.tell(moved, previousChannelId)
    const seat = this.seats.get(userId)
    // A resident who has not been seated yet has only a state, and playersIn will seat them in the
    // new room later.
    if (!seat) return
    // The seat is changed in place rather than replaced, so its connection id stays valid and
    // awaitArrival still recognises it as the current one.
    seat.channelId = channelId
    if (seat.performance) {
      // A simulated person has no client to follow a message, so the server takes them out of the
      // old room and then seats the players of the new one.
      void this.media.use((server) => {
        server.remove(seat.connectionId)
        server.seatPlayers(channelId)
      })
      return
    }
    this.awaitArrival(userId, seat, ARRIVAL_MS)
    const name = userView(this.world, by).displayName
    const { connectionId } = seat
    this.platform.toUser(userId, 'VOICE_SERVER_UPDATE', { kind: 'move', connectionId, channelId, by: { id: by, name } })
  }

  /** Gives a place to a simulated person, who really connects to the media room. */
  seatPlayer(userId: Snowflake, channelId: Snowflake, performance: Performance) {
    // Read before the state is overwritten, so that tell can also inform the room they came from.
    const previousChannelId = this.stateOf(userId)?.channelId
    const place = this.requireRoom(channelId, userId)
    // Written directly, without requireEntry: the user limit, CONNECT and the recording notice do
    // not apply here. On a stage a simulated person starts unsuppressed, unlike somebody who
    // joins.
    this.world.voice.set(userId, {
      ...{ userId, channelId, communityId: place.community?.id ?? null, joinedAt: this.world.iso() },
      ...{ selfMute: performance.isMuted ?? false, selfDeaf: false, serverMute: false, serverDeaf: false },
      ...{ selfVideo: performance.camera ?? false, selfStream: performance.screen ?? false },
      ...(performance.screen && { streamStartedAt: this.world.iso() }),
      ...(place.channel?.type === 'STAGE' && { suppress: false }),
    })
    this.seats.set(userId, { connectionId: randomUUID(), channelId, signInId: null, performance })
    this.tell(this.stateOf(userId)!, previousChannelId)
    void this.media.use((server) => server.seatPlayers(channelId))
  }

  /** The sample world's people are listed from the start, but join the media room only when somebody comes. */
  private playersIn(channelId: Snowflake) {
    return this.statesIn(channelId).flatMap(({ userId, selfStream: screen, selfVideo: camera }) => {
      const isResident = this.world.accounts.get(userId)?.resident
      // A resident without a seat gets a performance that matches the listed state: selfStream
      // true and selfVideo false give { screen: true, camera: false }. For anybody else it stays
      // undefined.
      const seat = this.seats.get(userId) ?? {
        ...{ connectionId: randomUUID(), channelId, signInId: null },
        performance: isResident ? { screen, camera } : undefined,
      }
      // Leaves out real people, and returns before the line below can store a seat for somebody
      // who has none.
      if (!seat.performance) return []
      // Stored so that the next call returns the same connection id, and seatOf recognises the
      // claims made from it.
      this.seats.set(userId, seat)
      const { displayName: name } = userView(this.world, userId)
      const claims = { connectionId: seat.connectionId, channelId, identity: userId, name, iat: 0, exp: 0 }
      return [{ claims, performance: seat.performance }]
    })
  }

  // ── States and rights ───────────────────────────────────────────────────────────────────────────────────────────

  changeOwn(userId: Snowflake, patch: z.infer<typeof VoiceStatePatch>) {
    const state = this.stateOf(userId)
    const place = state && findPlace(this.world, state.channelId, userId)
    if (!state || !place) throw conflict('Bir ses kanalında değilsin.', 'not_in_channel')
    const grants = this.grantsOf(state, place)
    // Only switching on is checked; somebody who has lost the right can still switch off.
    if (patch.selfVideo && !grants.canVideo) throw missingPermission('VIDEO')
    if (patch.selfStream && !grants.canStream) throw missingPermission('STREAM')
    const startsStream = patch.selfStream && !state.selfStream
    // A patch without selfStream leaves the start time alone, false clears it, and true keeps the
    // time of a running stream. When the stream is only starting, the last spread below overrides
    // this with the current time.
    const stream =
      patch.selfStream === undefined ? {} : { streamStartedAt: patch.selfStream ? state.streamStartedAt : null }
    this.change(userId, { ...patch, ...stream, ...(startsStream && { streamStartedAt: this.world.iso() }) })
  }

  /** Changes a voice state and tells everybody. */
  change(userId: Snowflake, patch: Partial<VoiceState>) {
    // Does nothing for somebody without a place. It must not be used to change channelId: the seat
    // would keep the old room, and the old room would not be told. The media server is not
    // informed either; rightsChanged does that.
    const state = this.stateOf(userId)
    if (!state) return
    const changed = { ...state, ...patch }
    this.world.voice.set(userId, changed)
    this.tell(changed)
  }

  /** What somebody may do has changed: the media server follows at once, their client asks for its new grants. */
  rightsChanged(userId: Snowflake) {
    const seat = this.seats.get(userId)
    if (!seat) return
    // Somebody who can no longer reach the room loses the place instead of getting new grants.
    if (!findPlace(this.world, seat.channelId, userId)) return this.end(userId, 'permissions')
    void this.media.use((server) => server.rightsChanged(seat.connectionId))
    this.platform.toUser(userId, 'VOICE_SERVER_UPDATE', { kind: 'refresh', connectionId: seat.connectionId })
  }

  /** Returns a function that tells everybody in the community's voice rooms whose rights have changed since. */
  watchRights(communityId: Snowflake): () => void {
    // Call this before changing rights and the returned function afterwards. Only people present
    // now are compared; somebody who joins in between gets current grants with their connection
    // anyway.
    const here = [...this.world.voice.values()].filter((state) => state.communityId === communityId)
    const rightsOf = ({ userId, channelId }: VoiceState) => {
      const place = findPlace(this.world, channelId, userId)
      const state = this.stateOf(userId)
      // Text makes the grants comparable, as grantsOf always writes its keys in the same order.
      // Lost access gives an empty string, which differs from the earlier grants, so rightsChanged
      // runs and ends the place.
      return place && state ? JSON.stringify(this.grantsOf(state, place)) : ''
    }
    const before = here.map(rightsOf)
    return () => {
      for (const [index, state] of here.entries()) {
        if (before[index] !== rightsOf(state)) this.rightsChanged(state.userId)
      }
    }
  }

  private grantsOf(state: VoiceState, { rights, channel, conversation }: Place): VoiceGrants {
    // Outside a stage suppress is normally missing, which counts as being on stage. For a
    // suppressed listener canSpeak, canVideo and canStream are all false, but stageModerator can
    // still be true.
    const onStage = !state.suppress
    const { video, screenShare } = this.world.staff.setting('features')
    // In a conversation there are no roles to ask, so everything checked through this is allowed.
    // The feature switches for video and screen sharing still apply.
    const may = (name: Parameters<typeof allows>[1]) => Boolean(conversation) || allows(rights, name)
    const leads = allows(rights, 'MANAGE_CHANNELS') || allows(rights, 'MUTE_MEMBERS', 'MOVE_MEMBERS')
    return {
      canSpeak: onStage && !state.serverMute && may('SPEAK'),
      canVideo: onStage && video && may('VIDEO'),
      canStream: onStage && screenShare && may('STREAM'),
      voiceActivity: may('USE_VOICE_ACTIVITY'),
      stageModerator: channel?.type === 'STAGE' && leads,
    }
  }

  private requireRoom(channelId: Snowflake, userId: Snowflake): Place {
    const place = findPlace(this.world, channelId, userId)
    // A room that is missing or hidden, a thread and a text channel all get the same answer.
    if (!place || place.thread || (place.channel && !VOICE_CHANNEL_TYPES.includes(place.channel.type)))
      throw unknown('CHANNEL')
    // A conversation is a room only while it has a call.
    if (place.conversation && !this.world.calls.has(channelId)) {
      throw new Refusal(404, 'UNKNOWN_CALL', 'Arama sona ermiş.')
    }
    return place
  }

  private requireEntry({ id, channel, rights }: Place, recordingAck: Snowflake | undefined) {
    if (!channel) return
    if (!allows(rights, 'CONNECT')) throw missingPermission('CONNECT')
    // Zero or a missing limit means no limit. With a limit of 5, the fifth person finds 4 states
    // and gets in, while the sixth finds 5 and is refused unless they have MOVE_MEMBERS.
    const limit = channel.userLimit ?? 0
    if (limit && this.statesIn(id).length >= limit && !allows(rights, 'MOVE_MEMBERS')) {
      throw forbidden(`Oda dolu (${limit} kişilik).`, 'channel_full')
    }
    const recording = this.platform.recordings.liveIn(id)
    // The acknowledgement must name the recording that is running now; one for an earlier
    // recording does not count. The refusal carries the recording, so the client can show it and
    // join again with its id.
    if (recording && recording.id !== recordingAck) {
      const details = { reason: 'recording_notice', recording: liveRecordingView(this.world, recording) }
      throw new Refusal(409, 'CONFLICT', 'Bu kanal kaydediliyor.', { details })
    }
  }

  /**
   * Needs the person's state to be in the world already, because the grants are computed from it.
   */
  private connection(userId: Snowflake, place: Place, seat: Seat) {
    const { connectionId, channelId, hasCompanion } = seat
    const { displayName: name } = userView(this.world, userId)
    const { expiresAt, tokenFor } = this.media.issuer({ connectionId, channelId, name })
    // Replacing only the leading http turns http into ws and https into wss. The companion's token
    // has its own identity but the same connection id, so seatOf leads both to one seat.
    return {
      connectionId,
      channelId,
      communityId: place.community?.id ?? null,
      url: `${this.platform.origin.replace(/^http/, 'ws')}${MEDIA_PATH}`,
      token: tokenFor(userId),
      expiresAt: this.world.iso(expiresAt),
      e2ee: this.encryptionOf(place),
      grants: this.grantsOf(this.stateOf(userId)!, place),
      ...(hasCompanion && { companion: { token: tokenFor(companionIdentity(userId)) } }),
    }
  }

  /**
   * Also false before the first connection, whatever the channel's own setting says.
   */
  isEncrypted(channelId: Snowflake): boolean {
    return this.encryption.get(channelId)?.enabled ?? false
  }

  /**
   * The first person in a room decides whether it is encrypted, until it is empty again: a change in between would make
   * people unable to hear each other. Everybody shares one key.
   */
  private encryptionOf({ id, channel }: Place): Encryption {
    const known = this.encryption.get(id)
    if (known) return known
    const enabled = channel ? Boolean(channel.e2ee) : Boolean(this.world.calls.get(id)?.e2ee)
    const encryption = { enabled, key: enabled ? randomBytes(32).toString('base64') : null }
    // An unencrypted result is stored too; otherwise switching the setting on would give a key to
    // the next person only.
    this.encryption.set(id, encryption)
    return encryption
  }

  // ── Telling people ──────────────────────────────────────────────────────────────────────────────────────────────

  private tell(state: Omit<VoiceState, 'channelId'> & { channelId: Snowflake | null }, previousChannelId?: Snowflake) {
    const { channelId, userId } = state
    const rooms = [channelId, previousChannelId].filter((id) => id !== undefined && id !== null)
    const user = userView(this.world, userId)
    // Both rooms' audiences are merged. The person is added separately below, so their own clients
    // hear about it in any case.
    const audience = new Set(rooms.flatMap((id) => audienceOf(this.world, id, findListedPlace)))
    this.platform.gateway.send([...audience, userId], 'VOICE_STATE_UPDATE', (viewerId: Snowflake) => {
      // People who cannot see the new room only learn that the person has left the old one.
      const seesRoom = channelId && (viewerId === userId || findListedPlace(this.world, channelId, viewerId))
      return { ...state, channelId: seesRoom ? channelId : null, previousChannelId: previousChannelId ?? null, user }
    })
    // Rejoining the same room lists it twice, and the Set makes sure it is handled once.
    for (const id of new Set(rooms)) {
      // Relies on the caller having updated the world. The next people to fill the room get a
      // fresh decision and a new key.
      if (!this.statesIn(id).length) this.encryption.delete(id)
      this.platform.voiceChanged(id)
    }
  }

  /**
   * Names the connection that ended, so after a replacement the message refers to the old
   * connection and not to the one that took over.
   */
  private tellEnd(userId: Snowflake, connectionId: string, reason: EndReason) {
    this.platform.toUser(userId, 'VOICE_SERVER_UPDATE', { kind: 'disconnect', connectionId, reason })
  }

  // ── The media server ────────────────────────────────────────────────────────────────────────────────────────────

  reset() {
    // Stopped first, because the timers cannot be reached once the seats are cleared.
    for (const { vacancy } of this.seats.values()) clearTimeout(vacancy)
    this.seats.clear()
    this.encryption.clear()
    void this.media.close()
  }

  /** For tests: breaks what somebody has with the media server now. */
  async breakConnection(userId: Snowflake, how: 'drop' | 'forget' | 'remove') {
    const seat = this.seats.get(userId)
    if (seat) await this.media.use((server) => server.breakConnection(seat.connectionId, how))
  }

  /** The place that a token was given for, while it is still the person's. */
  private seatOf({ identity, connectionId }: RoomClaims): Seat | undefined {
    const seat = this.seats.get(parseParticipantIdentity(identity).userId)
    // After a second join, claims with the first connection id yield undefined, and mediaRights
    // then answers null for them.
    return seat?.connectionId === connectionId ? seat : undefined
  }

  private mediaRights(claims: RoomClaims) {
    const { userId } = parseParticipantIdentity(claims.identity)
    const state = this.seatOf(claims) && this.stateOf(userId)
    const place = state && findPlace(this.world, state.channelId, userId)
    return place ? { ...this.grantsOf(state, place), isDeafened: state.serverDeaf } : null
  }

  private awaitArrival(userId: Snowflake, seat: Seat, ms: number) {
    clearTimeout(seat.vacancy)
    seat.vacancy = setTimeout(() => {
      // Ends the place only if this very seat is still current, so a timer left from an earlier
      // join cannot remove a newer one. No reason is passed, so the client gets no disconnect
      // message.
      if (this.seats.get(userId) === seat) this.end(userId)
    }, ms)
    // Lets the Node process exit without waiting for this timer.
    seat.vacancy.unref()
  }
}
