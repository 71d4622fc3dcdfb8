/** Salons in which people watch a film together: their members, the permissions, and the events. */
import {
  type ChannelSalon,
  CINEMA_LIMITS,
  CINEMA_RATE_LIMITS,
  CINEMA_REACTIONS,
  type FileFingerprint,
  hasRemote,
  type ReadyState,
  type Salon,
  type SalonMember,
  type SalonType,
  type SalonView,
} from '@kelva/contract/cinema'
import { GatewayOp } from '@kelva/contract/protocol'
import type { Snowflake } from '@kelva/contract/records'
import type { GatewaySession } from '../gateway'
import type { Platform } from '../platform'
import { Rates } from '../rates'
import { conflict, forbidden, invalid, Refusal, tooFast, unknown } from '../refusals'
import { findPlace, requirePlace } from '../rights'
import { mayOpenSalons } from '../staff/cinema'
import { requireFeature } from '../staff/settings'
import type { SalonMemberState, SalonState } from '../state'
import { communityBrief, messageRefusal, userView } from '../views'
import { Followers } from './followers'
import { firstPlayback, newMember, newSalon } from './newSalon'
import { type Command, Projector } from './projector'
import { notesOf, salonMemberView, salonView } from './salonViews'

/**
 * The clock of all salons: on each beat the film states move on and the collected reactions go
 * out.
 */
const BEAT_MS = 250
/** Frequent changes are sent to people at most this often. */
const SLOW_BEAT_MS = 1000
/** Copies of one film differ by their last frames. */
const SAME_LENGTH_MS = 2000

/** The kind of salon that opens in each kind of place. */
const SALON_TYPE_OF: Record<string, SalonType> = {
  DM: 'duo',
  GROUP_DM: 'friends',
  VOICE: 'friends',
  STAGE: 'community',
}
/**
 * There is no entry for community showings, whose size comes from a setting of the staff.
 */
const SEATS = {
  duo: CINEMA_LIMITS.duoMembers,
  friends: CINEMA_LIMITS.friendsMembers,
}

type Chosen = 'type' | 'sourceType' | 'remotePolicy' | 'remoteUserIds' | 'duckEnabled' | 'waitForAll'
/**
 * What somebody chooses when opening a salon. The rest, such as owner, seats and slow mode, is
 * worked out in `open`.
 */
export type SalonPlan = Pick<Salon, Chosen | 'intermissionEveryMin'> &
  Partial<Pick<Salon, 'sourceRef' | 'title' | 'name' | 'durationMs'>> & { channelId: Snowflake; eventId?: Snowflake }

/**
 * A page cannot report 'mismatch' itself; that state results from comparing its file with the
 * owner's in `compareFiles`.
 */
export interface Readiness {
  readyState: Exclude<ReadyState, 'mismatch'>
  fingerprint?: FileFingerprint
  subtitleLabel?: string | null
  durationMs?: number
}

/**
 * Holds the rules about people, while `Projector` moves the film and `Followers` knows which
 * sessions get the events. Callers get a salon from one of the `require` methods, which check the
 * rights, and pass it to the method that acts; those mostly do not check again who is asking. The
 * salons themselves live in the world, and a single timer drives what happens without a request.
 */
export class Cinema {
  /** Whether pages play the video site's films or simulate them. */
  youtube: 'live' | 'fake' = 'fake'
  /**
   * Reads the platform's time on each check, so limits follow a clock that has been moved.
   */
  private readonly rates = new Rates(() => this.platform.now())
  private readonly projector: Projector
  private readonly followers: Followers
  /**
   * Counts by salon and emoji since the last beat. They are sent as one event and then dropped, so
   * a burst of reactions does not cause a burst of events.
   */
  private readonly reactions = new Map<Snowflake, Record<string, number>>()
  /** Whether others were last told that the member is connected. */
  private readonly shownOnline = new WeakMap<SalonMemberState, boolean>()
  /** Salons whose members have told how far their films are off. */
  private readonly newDrift = new Set<Snowflake>()
  private readonly timer: ReturnType<typeof setInterval>
  private lastBeatAt = Date.now()
  private lastSlowBeatAt = 0

  constructor(private readonly platform: Platform) {
    this.projector = new Projector(platform)
    this.followers = new Followers(platform)
    this.timer = setInterval(() => this.beat(), BEAT_MS)
    // Keeps this timer alone from holding the process open.
    this.timer.unref()
  }

  private get world() {
    return this.platform.world
  }

  // ── Finding salons ──────────────────────────────────────────────────────────────────────────────────────────────

  /** The salon that runs in a channel. A showing whose lobby has not opened yet does not count. */
  runningIn(channelId: Snowflake): SalonState | undefined {
    // Leaving out scheduled showings lets people open another salon in the channel while a showing
    // waits for its event.
    return this.openIn(channelId).find(({ playback }) => playback.status !== 'scheduled')
  }

  private openIn(channelId: Snowflake): SalonState[] {
    // Ended salons stay in the world so that they can still be read, which is why they have to be
    // filtered out here.
    return [...this.world.salons.values()].filter((salon) => salon.channelId === channelId && !salon.endedAt)
  }

  /** Finds the salon, running or not, for somebody who may see where it takes place. */
  require(salonId: Snowflake, userId: Snowflake): SalonState {
    const salon = this.world.salons.get(salonId)
    // One answer for both cases, so that nobody learns of a salon in a place they cannot see.
    if (!salon || !findPlace(this.world, salon.channelId, userId)) throw unknown('SALON')
    return salon
  }

  requireMember(salonId: Snowflake, userId: Snowflake): { salon: SalonState; member: SalonMemberState } {
    const salon = this.require(salonId, userId)
    const member = salon.members.get(userId)
    // Has to come before the check for the member: `end` empties the list of members, and
    // everybody would otherwise be told to join a salon that is closed.
    if (salon.endedAt) throw conflict('Bu salon kapandı.', 'salon_ended')
    if (!member) throw forbidden('Önce salona katılmalısın.', 'not_member')
    // Any request that passes here is a sign of life and renews the seat.
    this.see(salon, userId)
    return { salon, member }
  }

  requireOwned(salonId: Snowflake, userId: Snowflake): SalonState {
    const { salon } = this.requireMember(salonId, userId)
    if (salon.ownerId !== userId) throw forbidden('Bunu yalnızca salonu açan yapabilir.')
    return salon
  }

  requireRemote(salonId: Snowflake, userId: Snowflake): SalonState {
    const { salon } = this.requireMember(salonId, userId)
    if (!hasRemote(salon, userId)) throw forbidden('Kumanda sende değil.', 'no_remote')
    return salon
  }

  /** How long people have to wait between two messages because of a showing. */
  slowModeOf(channelId: Snowflake): number {
    return this.runningIn(channelId)?.slowModeSec ?? 0
  }

  /** Whether listeners on a stage may start speaking without a moderator. */
  hasOpenMics(channelId: Snowflake): boolean {
    return this.runningIn(channelId)?.openMics ?? false
  }

  // ── Opening and closing ─────────────────────────────────────────────────────────────────────────────────────────

  open(userId: Snowflake, plan: SalonPlan): SalonState {
    const { channelId, eventId, type } = plan
    requireFeature(this.world, 'cinema')
    const place = requirePlace(this.world, channelId, userId)
    // A thread gets an empty kind, which has no entry in the table, so no type of salon can be
    // opened there. In a voice channel 'friends' is accepted and 'duo' is not.
    const kind = place.conversation?.type ?? (place.thread ? '' : place.channel?.type)
    if (SALON_TYPE_OF[kind ?? ''] !== type) throw invalid('Bu salon türü burada açılamaz.', 'type')
    // In a channel, seeing it is not enough; the right to host is asked for in a second step.
    if (place.channel) requirePlace(this.world, channelId, userId, 'HOST_CINEMA')
    if (place.community && !mayOpenSalons(this.world, place.community.id)) {
      throw forbidden('KELVA ekibi bu topluluğun sinema salonlarını askıya aldı.')
    }
    // In a private conversation the rules for messages apply too: whoever may not write to the
    // other person may not open a salon with them either.
    const other = kind === 'DM' && place.conversation?.memberIds.find((memberId) => memberId !== userId)
    if (other && messageRefusal(this.world, userId, other)) throw forbidden('Bu kişiyle salon açamazsın.')
    if (type === 'community' && plan.sourceType !== 'youtube') {
      throw invalid('Topluluk gösterimi yalnızca YouTube ile açılır.', 'sourceType')
    }
    // Looks for a salon of the same event first, even one that is still scheduled, so an event
    // cannot get two showings. Otherwise a salon that is already running stands in the way.
    const planned = this.openIn(channelId).find((salon) => eventId && salon.eventId === eventId)
    const running = planned ?? this.runningIn(channelId)
    if (running) {
      const details = { reason: 'salon_exists', salonId: running.id }
      throw new Refusal(409, 'CONFLICT', 'Burada zaten bir salon açık.', { details })
    }
    const event = eventId ? this.world.events.get(eventId) : undefined
    // Covers an unknown event as well as one that takes place in another channel.
    if (eventId && event?.channelId !== channelId) throw unknown('EVENT')
    // Taken last, so a plan that was refused for another reason does not use up an attempt. The
    // wait comes in milliseconds and is passed on in seconds.
    const wait = this.rates.take(`create:${userId}`, CINEMA_RATE_LIMITS.create)
    if (wait) throw tooFast(wait / 1000)

    const id = this.world.newId()
    const now = this.platform.now()
    // Early means that the lobby's opening time is still ahead. With a lead of 30 minutes, say, a
    // showing opened two hours before its event would be scheduled, and one opened 20 minutes
    // before it would start in the lobby. Without an event it starts in the lobby at once.
    const isEarly = Boolean(event && Date.parse(event.startsAt) - CINEMA_LIMITS.showingLobbyLeadMs > now)
    const salon = newSalon({
      ...plan,
      id,
      communityId: place.community?.id ?? null,
      ownerId: userId,
      eventId: eventId ?? null,
      slowModeSec: type === 'community' ? CINEMA_LIMITS.showingSlowModeSec : 0,
      maxMembers: type === 'community' ? this.world.staff.setting('cinema').maxCommunityMembers : SEATS[type],
      openedAt: now,
      playback: firstPlayback(id, isEarly ? 'scheduled' : 'lobby', now),
    })
    this.world.salons.set(id, salon)
    // The owner takes a seat straight away. This precedes the message to the channel, so the
    // number of members told there is right.
    salon.members.set(userId, newMember(userId, now))
    this.projector.note(salon, userId, { kind: 'opened' })
    this.channelChanged(salon)
    return salon
  }

  end(salon: SalonState, reason: 'owner' | 'empty' | 'channel' | 'event' | 'disabled') {
    // Makes a second call harmless; without it the film would be added to the common list twice.
    if (salon.endedAt) return
    this.projector.end(salon)
    // From here on `runningIn` skips the salon. It has to be set before the channel is informed,
    // or the channel would be told that the salon is still running.
    salon.endedAt = this.world.iso()
    this.remember(salon)
    // Goes out while the followers are still known; they are forgotten a few lines below.
    this.followers.send(salon.id, 'CINEMA_ENDED', { salonId: salon.id, reason })
    this.channelChanged(salon)
    salon.members.clear()
    this.followers.forget(salon.id)
    // When the channel itself is gone, there is no place left for a note.
    if (reason !== 'channel') this.projector.note(salon, salon.ownerId, { kind: 'ended' })
  }

  /** A film that several people have watched for long enough is added to their common list. */
  private remember(salon: SalonState) {
    const enough = CINEMA_LIMITS.historyMinSeconds * 1000
    // Takes the time from the salon and not from its members, so somebody who left before the end
    // still counts.
    const watchers = [...salon.watchedMs].filter(([, watchedMs]) => watchedMs >= enough)
    if (watchers.length < 2) return
    // The entry shows the longest time among the watchers: 3,000,400 ms and 2,400,000 ms give 3000
    // seconds. `hiddenFor` starts empty and allows one person to remove the entry from their own
    // list without touching the others'.
    this.world.watched.push({
      id: this.world.newId(),
      channelId: salon.channelId,
      title: salon.title,
      sourceType: salon.sourceType,
      watchedAt: this.world.iso(),
      watchedSeconds: Math.round(Math.max(...watchers.map(([, watchedMs]) => watchedMs)) / 1000),
      noteIds: notesOf(this.world, salon)
        .slice(0, CINEMA_LIMITS.historyNotesMax)
        .map(({ messageId }) => messageId),
      memberIds: watchers.map(([userId]) => userId),
      hiddenFor: new Set(),
    })
  }

  // ── People ──────────────────────────────────────────────────────────────────────────────────────────────────────

  /** With `isPlayer` the person is simulated and stays until they are removed. */
  join(salonId: Snowflake, userId: Snowflake, isPlayer = false): SalonState {
    const salon = this.require(salonId, userId)
    if (salon.endedAt) throw conflict('Bu salon kapandı.', 'salon_ended')
    const member = salon.members.get(userId)
    // An infinite time of the last sign never falls behind the clock, so the person is not removed
    // for being silent.
    if (member && isPlayer) member.seenAt = Number.POSITIVE_INFINITY
    // Joining again succeeds even in a full salon, because the seat is already theirs.
    if (member) return salon
    if (salon.members.size >= salon.maxMembers) throw conflict('Salon dolu.', 'salon_full')
    salon.members.set(userId, newMember(userId, isPlayer ? Number.POSITIVE_INFINITY : this.platform.now()))
    this.membersChanged(salon, { upsert: [userId] })
    this.channelChanged(salon)
    return salon
  }

  leave(salon: SalonState, userId: Snowflake) {
    // Nothing is announced for somebody who was not a member.
    if (!salon.members.delete(userId)) return
    this.membersChanged(salon, { remove: [userId] })
    this.channelChanged(salon)
    // The film may have been waiting for the person who has just left, so this is looked at once
    // they are off the list.
    this.projector.lookWhoIsMissing(salon)
  }

  /** Takes the report of a member's player or file. */
  ready(salon: SalonState, member: SalonMemberState, readiness: Readiness) {
    const { readyState, fingerprint, subtitleLabel, durationMs } = readiness
    const isOwner = member.userId === salon.ownerId
    member.readyState = readyState
    if (subtitleLabel !== undefined) member.subtitleLabel = subtitleLabel
    if (salon.sourceType === 'local_file') {
      // 'ready' without a fingerprint keeps the file that was reported earlier; any other state
      // without one discards it.
      if (fingerprint || readyState !== 'ready') member.fingerprint = fingerprint ?? null
      if (isOwner && fingerprint) {
        // The owner's file is the measure for all the others and also sets the length of the film.
        Object.assign(salon, { ownerFingerprint: fingerprint, durationMs: fingerprint.durationMs })
        this.salonChanged(salon)
      }
    } else if (isOwner && durationMs && !salon.durationMs) {
      // With other sources the first length from the owner counts, cut to the longest allowed;
      // later reports leave it alone.
      salon.durationMs = Math.min(durationMs, CINEMA_LIMITS.maxDurationMs)
      this.salonChanged(salon)
    }
    // When the owner picks another file, everybody's file has to be compared with it again.
    const compared = isOwner && fingerprint ? [...salon.members.values()] : [member]
    // Comes after the owner's fingerprint is stored, so members are measured against the new file
    // and not the old one.
    for (const one of compared) compareFiles(salon, one)
    this.membersChanged(salon, { upsert: compared.map(({ userId }) => userId) })
  }

  nudge(salon: SalonState, actorId: Snowflake, targetId: Snowflake) {
    if (!salon.members.has(targetId) || targetId === actorId) throw unknown('USER')
    // The limit belongs to the person nudged: several members together cannot nudge them more
    // often than one could.
    this.spend(`nudge:${salon.id}:${targetId}`, CINEMA_RATE_LIMITS.nudge)
    this.notify(salon, targetId, { kind: 'nudge' }, actorId)
  }

  noCopy(salon: SalonState, userId: Snowflake) {
    if (salon.sourceType !== 'local_file' || userId === salon.ownerId) throw invalid('Bu salonda dosya gerekmiyor.')
    this.spend(`noCopy:${salon.id}:${userId}`, CINEMA_RATE_LIMITS.noCopy)
    this.notify(salon, salon.ownerId, { kind: 'no_copy' }, userId)
  }

  /** Asks those who hold the remote for a pause. */
  requestPause(salon: SalonState, userId: Snowflake) {
    const status = this.projector.statusOf(salon)
    // During the countdown the film is already about to run, so a request makes sense then as
    // well.
    if (status !== 'playing' && status !== 'countdown') throw conflict('Film oynarken istenebilir.', 'not_allowed')
    this.spend(`pauseRequest:${salon.id}:${userId}`, CINEMA_RATE_LIMITS.pauseRequest)
    // Stored by person, so asking again later renews the time but does not raise the count.
    salon.pauseRequests.set(userId, this.platform.now())
    this.tellPauseRequests(salon)
  }

  /** Counts one more, or refuses. */
  spend(key: string, limit: { limit: number; windowMs: number }) {
    // A wait of zero means that the attempt was counted and may go ahead.
    const wait = this.rates.take(key, limit)
    if (wait) throw tooFast(wait / 1000)
  }

  // ── The film ────────────────────────────────────────────────────────────────────────────────────────────────────

  start(salon: SalonState, userId: Snowflake, readyOnly: boolean) {
    this.projector.start(salon, userId, readyOnly)
  }

  startBreak(salon: SalonState, userId: Snowflake, minutes?: number) {
    this.projector.startBreak(salon, userId, minutes)
  }

  endBreak(salon: SalonState, userId: Snowflake) {
    this.projector.endBreak(salon, userId)
  }

  /** From now on the owner plays the film and shares the screen; everybody has to get ready again. */
  switchToScreen(salon: SalonState) {
    if (salon.type === 'community' || salon.maxMembers > CINEMA_LIMITS.privateSourceMaxMembers) {
      throw invalid('Bu salon ekran yayınına geçemez.', 'sourceType')
    }
    // Switching twice does nothing, so people who are already ready for the screen do not lose
    // that state.
    if (salon.sourceType === 'screen') return
    Object.assign(salon, { sourceType: 'screen', sourceRef: null, ownerFingerprint: null, durationMs: null })
    for (const member of salon.members.values()) {
      // What members reported belongs to the old source. Left in place, it would make them count
      // as ready for a screen they have not seen yet.
      Object.assign(member, { readyState: 'waiting', fingerprint: null, match: null, subtitleLabel: null })
      member.isBuffering = false
    }
    this.salonChanged(salon)
    this.membersChanged(salon, { upsert: [...salon.members.keys()] })
    // Runs after the states are reset, so the lobby opens with nobody ready.
    this.projector.openLobby(salon)
  }

  /** What a page sends while it shows a salon. Refusals come back as frames of the same kind. */
  frameReceived(session: GatewaySession, d: Record<string, unknown>) {
    const { userId } = session
    const { t, salonId: given } = d
    if (t === 'ping') {
      // Pings that come too often are dropped without an answer or an error.
      if (this.rates.take(`ping:${session.id}`, CINEMA_RATE_LIMITS.ping)) return
      // One ping covers all salons that this session follows, whichever of them the page names.
      for (const salon of this.world.salons.values()) {
        if (this.followers.has(session, salon.id)) this.see(salon, userId)
      }
      return this.platform.gateway.sendPlain(session, GatewayOp.CINEMA, {
        t: 'pong',
        n: d.n,
        c: d.c,
        s: this.platform.now(),
      })
    }
    const salonId = String(given)
    const salon = this.world.salons.get(salonId)
    // Comes before the checks, so a page can stop following a salon that has ended or that the
    // person may no longer see.
    if (t === 'unsub') return this.followers.remove(session, salonId)
    // Seeing the place is enough to follow a salon; everything else goes through `act`, which asks
    // for membership. Both give back undefined when all went well, and then no frame is sent.
    const code =
      !salon || salon.endedAt || !findPlace(this.world, salon.channelId, userId)
        ? 'not_found'
        : t === 'sub'
          ? this.follow(session, salon)
          : this.act(salon, userId, d)
    if (code) this.platform.gateway.sendPlain(session, GatewayOp.CINEMA, { t: 'error', salonId, code })
  }

  /** Does what a member's page says; returns the code of the refusal, if any. */
  act(salon: SalonState, userId: Snowflake, d: Record<string, unknown>): string | undefined {
    const member = salon.members.get(userId)
    // A page may still send signs of life just after its member has left; that is no error.
    if (!member) return d.t === 'command' || d.t === 'reaction' ? 'not_member' : undefined
    this.see(salon, userId)
    switch (d.t) {
      case 'command':
        return this.command(salon, userId, d)
      case 'member':
        // Too many reports are ignored in silence, as the person has done nothing on purpose that
        // needs an answer.
        if (this.rates.take(`member:${userId}`, CINEMA_RATE_LIMITS.member)) return
        this.projector.buffering(salon, member, d.buffering === true)
        return
      case 'drift':
        if (!Number.isFinite(d.driftMs) || this.rates.take(`drift:${userId}`, CINEMA_RATE_LIMITS.report)) return
        // The member keeps the direction and the figures get the size: -340.4 becomes -340 here
        // and 340 there. The salon is marked so that a later slow beat passes the news on.
        member.driftMs = Math.round(d.driftMs as number)
        salon.figures.driftMs.set(userId, Math.abs(member.driftMs))
        this.newDrift.add(salon.id)
        return
      case 'reaction': {
        const emoji = String(d.emoji)
        // Just the known reactions may become keys of the counts, since those are sent on to
        // everybody who follows.
        if (!CINEMA_REACTIONS.some((known) => known === emoji)) return 'not_allowed'
        if (this.rates.take(`reaction:${userId}`, CINEMA_RATE_LIMITS.reaction)) return
        const counts = this.reactions.get(salon.id) ?? {}
        this.reactions.set(salon.id, { ...counts, [emoji]: (counts[emoji] ?? 0) + 1 })
      }
    }
  }

  private command(salon: SalonState, userId: Snowflake, d: Record<string, unknown>): string | undefined {
    // The type comes from the page and is cast to a command further down, so it has to be checked
    // here.
    if (!['play', 'pause', 'seek'].includes(String(d.type))) return 'not_allowed'
    if (!hasRemote(salon, userId)) {
      if (salon.sourceType !== 'screen' || d.type !== 'pause') return 'no_remote'
      // People who only watch a shared screen may ask for a pause; asking again changes nothing.
      try {
        this.requestPause(salon, userId)
      } catch (error) {
        // A refusal for asking too often means that the request is already there, so the page gets
        // the same answer as the first time. Any other refusal means that no pause can be asked
        // for now.
        if (!(error instanceof Refusal && error.status === 429)) return 'not_allowed'
      }
      return 'pause_requested'
    }
    // Follows the check for the remote, so people without it do not use up attempts.
    if (this.rates.take(`command:${userId}`, CINEMA_RATE_LIMITS.command)) return 'rate_limited'
    const positionMs = Number.isFinite(d.positionMs) ? Math.round(d.positionMs as number) : undefined
    // A seek without a usable number is refused, whereas play and pause may leave the position
    // out.
    if (d.type === 'seek' && positionMs === undefined) return 'not_allowed'
    if (!this.projector.command(salon, userId, d.type as Command, positionMs)) return 'not_allowed'
    // A pause is the answer to all open requests. This waits until the projector has accepted it,
    // so a refused pause leaves them standing.
    if (d.type === 'pause' && salon.pauseRequests.size) {
      salon.pauseRequests.clear()
      this.tellPauseRequests(salon)
    }
  }

  // ── What the clock brings ───────────────────────────────────────────────────────────────────────────────────────

  private beat() {
    const now = this.platform.now()
    // The clock can be set back; time watched must not shrink because of that.
    const elapsedMs = Math.max(0, now - this.lastBeatAt)
    this.lastBeatAt = now
    // The absolute value matters after the clock has been set back. A plain difference would stay
    // negative, and the slow work would rest until the old time was reached again.
    const isSlowBeat = Math.abs(now - this.lastSlowBeatAt) >= SLOW_BEAT_MS
    if (isSlowBeat) this.lastSlowBeatAt = now
    for (const salon of this.world.salons.values()) {
      if (salon.endedAt) continue
      // Gets the time passed since the last beat and not a fixed 250 ms, so late beats and a moved
      // clock are counted in full.
      this.projector.beat(salon, elapsedMs)
      if (isSlowBeat) this.lookAround(salon, now)
    }
    for (const [salonId, counts] of this.reactions) {
      const salon = this.world.salons.get(salonId)
      if (salon) this.followers.send(salon.id, 'CINEMA_REACTION', { salonId, counts })
    }
    this.reactions.clear()
  }

  /** Removes members who are no longer connected, and ends the salon when its place or its event is gone. */
  private lookAround(salon: SalonState, now: number) {
    if (!this.world.conversations.has(salon.channelId) && !this.world.channels.has(salon.channelId)) {
      return this.end(salon, 'channel')
    }
    if (!this.world.staff.setting('features').cinema) return this.end(salon, 'disabled')
    if (salon.playback.status === 'scheduled') this.lookForEvent(salon, now)
    // Works on a copy, since `leave` changes the members during the loop.
    for (const { userId, seenAt } of [...salon.members.values()]) {
      // While a showing is scheduled nobody is expected to be there, so silence costs no seat.
      // Losing access to the place does, in any state.
      const isGone = now - seenAt > CINEMA_LIMITS.presenceTimeoutMs && salon.playback.status !== 'scheduled'
      if (isGone || !findPlace(this.world, salon.channelId, userId)) this.leave(salon, userId)
    }
    // `memberView` writes down the state it shows, so a change is sent once and not on every beat.
    // A member who has not been shown yet counts as changed.
    const changed = [...salon.members.values()].filter(
      (member) => this.shownOnline.get(member) !== this.platform.isOnline(member.userId),
    )
    if (changed.length) this.membersChanged(salon, { upsert: changed.map(({ userId }) => userId) })
    else if (this.newDrift.delete(salon.id)) this.membersChanged(salon, {})
    this.forgetPauseRequests(salon, now)
    // Keeps the moment at which the last member left and clears it when somebody returns, so an
    // earlier empty spell does not count towards the limit.
    salon.emptySince = salon.members.size ? null : (salon.emptySince ?? now)
    if (salon.emptySince && now - salon.emptySince >= CINEMA_LIMITS.emptyEndMs) this.end(salon, 'empty')
  }

  /** The lobby of a showing opens shortly before its event, and interested people are notified. */
  private lookForEvent(salon: SalonState, now: number) {
    const event = this.world.events.get(salon.eventId ?? '')
    if (!event || event.status === 'CANCELED' || event.status === 'COMPLETED') return this.end(salon, 'event')
    const isEarly = Date.parse(event.startsAt) - CINEMA_LIMITS.showingLobbyLeadMs > now
    // If another salon still runs in the channel, the showing stays scheduled and is looked at
    // again on the next slow beat.
    if (isEarly || this.runningIn(salon.channelId)) return
    // Members may have joined long before. Once the lobby is open the check for silence applies to
    // them, and without this it would remove them in the same round. The larger value keeps
    // simulated people at infinity.
    for (const member of salon.members.values()) member.seenAt = Math.max(member.seenAt, now)
    this.projector.openLobby(salon)
    this.channelChanged(salon)
    // The set makes sure that an owner who is also interested is notified once.
    for (const userId of new Set([salon.ownerId, ...event.interested])) {
      if (findPlace(this.world, salon.channelId, userId)) {
        this.notify(salon, userId, { kind: 'event_lobby', salonName: salon.name ?? event.name })
      }
    }
  }

  private forgetPauseRequests(salon: SalonState, now: number) {
    const before = salon.pauseRequests.size
    for (const [userId, at] of salon.pauseRequests) {
      if (now - at >= CINEMA_LIMITS.pauseRequestWindowMs) salon.pauseRequests.delete(userId)
    }
    // Tells the followers just when a request has really expired.
    if (salon.pauseRequests.size !== before) this.tellPauseRequests(salon)
  }

  private see(salon: SalonState, userId: Snowflake) {
    const member = salon.members.get(userId)
    // The time moves forward but not back, which also keeps the infinite value of simulated
    // people.
    if (member) member.seenAt = Math.max(member.seenAt, this.platform.now())
  }

  /**
   * Forgets what is held here besides the salons, which belong to the world. The timer keeps
   * running; `close` is what stops it.
   */
  reset() {
    this.followers.clear()
    this.reactions.clear()
    this.newDrift.clear()
    this.rates.clear()
    this.youtube = 'fake'
  }

  close() {
    clearInterval(this.timer)
  }

  // ── Telling people ──────────────────────────────────────────────────────────────────────────────────────────────

  /** Whatever has happened since the page read the salon comes with the first frames. */
  private follow(session: GatewaySession, salon: SalonState): undefined {
    // Registers the session before the first frames are put together, so a change that comes
    // afterwards reaches it too.
    this.followers.add(session, salon.id)
    this.see(salon, session.userId)
    const { gateway } = this.platform
    gateway.dispatch(session, 'CINEMA_SALON', { salon: salonView(this.world, salon) })
    gateway.dispatch(session, 'CINEMA_STATE', salon.playback)
    // All members are listed at first; later events carry just those who have changed.
    gateway.dispatch(session, 'CINEMA_MEMBERS', this.membersEvent(salon, { upsert: [...salon.members.keys()] }))
  }

  playbackChanged(salon: SalonState) {
    this.followers.send(salon.id, 'CINEMA_STATE', salon.playback)
  }

  /**
   * The channel shows the same details as the salon, so it is informed along with the followers.
   */
  salonChanged(salon: SalonState) {
    this.followers.send(salon.id, 'CINEMA_SALON', { salon: salonView(this.world, salon) })
    this.channelChanged(salon)
  }

  private channelChanged(salon: SalonState) {
    const { channelId } = salon
    // Sends what runs in the channel now, not the salon that was passed. After an end that is
    // null, or another salon if one is running.
    this.platform.toPlace(channelId, 'CINEMA_CHANNEL_UPDATE', { channelId, salon: this.channelView(channelId) })
  }

  private membersChanged(salon: SalonState, change: { upsert?: Snowflake[]; remove?: Snowflake[] }) {
    this.followers.send(salon.id, 'CINEMA_MEMBERS', this.membersEvent(salon, change))
  }

  private tellPauseRequests(salon: SalonState) {
    this.followers.send(salon.id, 'CINEMA_PAUSE_REQUESTS', { salonId: salon.id, count: salon.pauseRequests.size })
  }

  /**
   * `extra` is spread last and ends up in the notification with the id of the salon; its `kind`
   * also decides the tab. Without an actor the message comes from the platform itself.
   */
  notify(salon: SalonState, userId: Snowflake, extra: { kind: string; [more: string]: unknown }, actorId?: Snowflake) {
    const community = this.world.communities.get(salon.communityId ?? '')
    const channel = this.world.channels.get(salon.channelId)
    this.platform.notify(userId, {
      type: 'CINEMA',
      tab: extra.kind === 'event_lobby' ? 'events' : 'system',
      actor: actorId ? userView(this.world, actorId) : null,
      community: community ? communityBrief(community) : null,
      channel: channel ? { id: channel.id, type: channel.type, name: channel.name } : null,
      extra: { salonId: salon.id, ...extra },
    })
  }

  /** The running salon of a channel or conversation, as everybody there sees it. */
  channelView(channelId: Snowflake): ChannelSalon | null {
    const salon = this.runningIn(channelId)
    if (!salon) return null
    const { members } = salon
    return { ...salonView(this.world, salon), memberCount: members.size, memberIds: [...members.keys()] }
  }

  /**
   * The full state for a page that opens the salon. It includes the server's time, from which the
   * page can work out where the film is now, and can be built for people who are not members.
   */
  view(salon: SalonState, userId: Snowflake): SalonView {
    const event = this.world.events.get(salon.eventId ?? '')
    return {
      ...salonView(this.world, salon),
      playback: salon.playback,
      members: [...salon.members.values()].map((member) => this.memberView(member)),
      memberCount: salon.members.size,
      me: { member: salon.members.has(userId) },
      serverNow: this.platform.now(),
      event: event ? { id: event.id, name: event.name, startsAt: event.startsAt } : null,
      pauseRequests: salon.pauseRequests.size,
    }
  }

  private memberView(member: SalonMemberState): SalonMember {
    const isOnline = this.platform.isOnline(member.userId)
    this.shownOnline.set(member, isOnline)
    return salonMemberView(this.world, member, isOnline)
  }

  /**
   * Builds the change from the current members, so an id in `upsert` that has left in the meantime
   * is skipped.
   */
  private membersEvent(
    salon: SalonState,
    { upsert = [], remove = [] }: { upsert?: Snowflake[]; remove?: Snowflake[] },
  ) {
    const members = [...salon.members.values()]
    const changed = new Set(upsert)
    // Null means that a member has not reported a drift yet, and they are left out. Reports of 120
    // and -40 become an object with two entries, keyed by the ids of the members.
    const drift = members.flatMap(({ userId, driftMs }) => (driftMs === null ? [] : [[userId, driftMs]]))
    return {
      salonId: salon.id,
      upsert: members.filter(({ userId }) => changed.has(userId)).map((member) => this.memberView(member)),
      remove,
      memberCount: salon.members.size,
      drift: Object.fromEntries(drift),
    }
  }
}

function compareFiles({ ownerId, ownerFingerprint, sourceType }: SalonState, member: SalonMemberState) {
  const own = member.fingerprint
  // The owner, a member without a file, or a salon in which the owner has not picked one: nothing
  // can be compared, so the state the member reported is left as it is.
  if (sourceType !== 'local_file' || member.userId === ownerId || !own || !ownerFingerprint) {
    member.match = null
    return
  }
  // 5,460,000 and 5,459,000 ms are 1000 apart and pass as the same film; 5,400,000 would be 60,000
  // away and fail.
  const isSameLength = Math.abs(own.durationMs - ownerFingerprint.durationMs) <= SAME_LENGTH_MS
  if (own.sampleHash === ownerFingerprint.sampleHash && own.sizeBytes === ownerFingerprint.sizeBytes) {
    member.match = 'same_file'
  } else member.match = isSameLength ? 'match' : 'mismatch'
  // The comparison overrules the report in both directions: a member who was ready can become a
  // mismatch when the owner picks another file, and ready again when the next one fits.
  member.readyState = member.match === 'mismatch' ? 'mismatch' : 'ready'
}
