/** The film's state in each salon: commands, waiting for slow connections, breaks, and changes by the clock. */

import {
  CINEMA_LIMITS,
  countsAsReady,
  expectedPositionMs,
  hasRemote,
  type Playback,
  projectPlaybackStatus,
} from '@kelva/contract/cinema'
import { MINUTE_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import type { Platform } from '../platform'
import { messageChanged, postMessage } from '../posting'
import { conflict } from '../refusals'
import type { SalonMemberState, SalonState } from '../state'
import { firstPlayback } from './newSalon'

/** Quick changes by one person replace each other in the chat. */
const MERGED_NOTES = ['pause', 'play', 'seek', 'resumed']

export type Command = 'play' | 'pause' | 'seek'

/**
 * Every change of the film's state goes through show, which replaces salon.playback, raises seq
 * and tells the cinema. Commands and member reports cause some changes; beat makes those that only
 * time brings, so waits and breaks run out only if it is called regularly.
 */
export class Projector {
  constructor(private readonly platform: Platform) {}

  /**
   * Passing time does not rewrite the stored status, so code that depends on the clock asks here
   * instead of reading playback.status.
   */
  statusOf({ playback }: SalonState) {
    return projectPlaybackStatus(playback, this.platform.now())
  }

  /** Whether the command is possible now. */
  command(salon: SalonState, actorId: Snowflake, command: Command, toMs = 0): boolean {
    // In the lobby, during a break or after the end the answer is false and nothing changes. A
    // possible command without effect, such as play while playing, still returns true.
    const status = this.statusOf(salon)
    if (status !== 'playing' && status !== 'countdown' && status !== 'paused') return false
    const { playback } = salon
    const isPaused = status === 'paused'
    if (command === 'play' && isPaused) {
      // Play at the very end starts over: with a duration of 7,200,000 ms and the position there
      // too, the film runs from 0. With an unknown duration it is never over.
      const isOver = salon.durationMs !== null && playback.positionMs >= salon.durationMs
      this.run(salon, { command, actorId, ...(isOver && { positionMs: 0 }) })
      this.note(salon, actorId, { kind: 'play' })
    }
    // Pausing while the film waits for somebody means that it should stay paused.
    if (command === 'pause' && (!isPaused || playback.reason)) {
      this.show(salon, { status: 'paused', command, actorId })
      // Read from salon again, because show has replaced the playback held in the local variable.
      this.note(salon, actorId, { kind: 'pause', positionMs: salon.playback.positionMs })
    }
    if (command === 'seek') {
      // Keeps the target within the film: -5,000 becomes 0, and a target past the end becomes the
      // duration, or the general limit if the duration is unknown.
      const positionMs = Math.max(0, Math.min(toMs, salon.durationMs ?? CINEMA_LIMITS.maxDurationMs))
      // show drops whatever it is not given. A seek during a wait must hand on the reason and
      // deadline, or the film would stay paused; a seek during the countdown must hand on
      // refServerTs, or the starting moment would move.
      const { reason, waitingFor, waitUntil, refServerTs } = playback
      const change = { positionMs, command, actorId }
      if (isPaused) this.show(salon, { ...change, reason, waitingFor, waitUntil })
      else if (status === 'countdown') this.show(salon, { ...change, refServerTs })
      else this.run(salon, change)
      this.note(salon, actorId, { kind: 'seek', toMs: positionMs })
    }
    return true
  }

  start(salon: SalonState, actorId: Snowflake, readyOnly: boolean) {
    if (salon.playback.status !== 'lobby') throw conflict('Film zaten başladı.', 'already_started')
    const ready = [...salon.members.values()].filter(countsAsReady).length
    // With 4 of 5 members ready the start is refused, unless the caller passes readyOnly or the
    // salon does not wait for all.
    if (salon.waitForAll && !readyOnly && ready < salon.members.size) {
      throw conflict('Herkes hazır olunca başlatabilirsin.', 'not_ready')
    }
    const { positionMs } = salon.playback
    const refServerTs = this.platform.now() + CINEMA_LIMITS.countdownMs
    this.show(salon, { status: 'countdown', refServerTs, command: 'start', actorId })
    // A lobby entered after a break keeps its position, so a start from anywhere but 0 is told as
    // a continuation.
    const meta = positionMs ? { kind: 'resumed', positionMs, actorId } : { kind: 'started', ready }
    this.note(salon, actorId, { total: salon.members.size, ...meta })
  }

  /** Small salons wait for a member who has to load the film; it continues when they are ready, or take too long. */
  buffering(salon: SalonState, member: SalonMemberState, isBuffering: boolean) {
    const wasBuffering = member.isBuffering
    // Must be set before lookWhoIsMissing, which reads these flags to decide whom the film waits
    // for.
    member.isBuffering = isBuffering
    const isSmall = salon.members.size <= CINEMA_LIMITS.bufferPauseMaxMembers && salon.sourceType !== 'screen'
    if (salon.playback.reason === 'buffering') this.lookWhoIsMissing(salon)
    else if (isSmall && isBuffering && !wasBuffering && this.statusOf(salon) === 'playing') {
      // The deadline is fixed when the wait begins and handed on when the list changes, so further
      // slow members do not prolong it. Somebody still loading when it passes causes no new pause
      // until they have reported being ready once.
      const waitUntil = this.platform.now() + CINEMA_LIMITS.bufferWaitMs
      salon.figures.bufferPauses += 1
      this.show(salon, { status: 'paused', reason: 'buffering', waitingFor: [member.userId], waitUntil })
    }
  }

  /** Called when a member that the film waits for is ready, or has left. */
  lookWhoIsMissing(salon: SalonState) {
    const { reason, waitUntil, waitingFor: before } = salon.playback
    if (reason !== 'buffering') return
    // Built from the present members, so one who leaves must be removed from the salon before this
    // is called. An unchanged list sends no new state.
    const waitingFor = [...salon.members.values()].filter((member) => member.isBuffering).map(({ userId }) => userId)
    if (!waitingFor.length) this.resume(salon)
    else if (waitingFor.join() !== before.join()) {
      this.show(salon, { status: 'paused', reason, waitingFor, waitUntil })
    }
  }

  startBreak(salon: SalonState, actorId: Snowflake, minutes: number = CINEMA_LIMITS.intermissionDefaultMin) {
    if (!['playing', 'countdown', 'paused'].includes(this.statusOf(salon))) {
      throw conflict('Ara, film başlayınca verilebilir.', 'not_allowed')
    }
    // Break suggestions count playing time from here again.
    salon.sinceBreakMs = 0
    salon.figures.beforeBreak += salon.members.size
    this.show(salon, { status: 'intermission', intermissionEndsAt: this.platform.now() + minutes * MINUTE_MS })
    this.note(salon, actorId, { kind: 'intermission', minutes })
  }

  /** Asks again whether everybody is ready; members who were ready before the break still are. */
  endBreak(salon: SalonState, actorId: Snowflake | null) {
    if (salon.playback.status !== 'intermission') throw conflict('Şu an ara verilmiş değil.', 'not_allowed')
    salon.figures.afterBreak += salon.members.size
    this.show(salon, { status: 'lobby' })
    // A break that ran out has no actor: the note is then written in the owner's name, while its
    // actorId stays null.
    this.note(salon, actorId ?? salon.ownerId, { kind: 'intermission_end', actorId })
  }

  /** Back to the lobby, for a showing that opens or a film that comes from elsewhere now. */
  openLobby(salon: SalonState) {
    this.show(salon, { status: 'lobby' })
  }

  end(salon: SalonState) {
    this.show(salon, { status: 'ended' })
  }

  /** Does what has become due within the last `elapsedMs`. */
  beat(salon: SalonState, elapsedMs: number) {
    const now = this.platform.now()
    const { playback } = salon
    if (playback.waitUntil && playback.waitUntil <= now) this.resume(salon)
    if (playback.intermissionEndsAt && playback.intermissionEndsAt <= now) this.endBreak(salon, null)
    // Asked only now, since the two steps above may have replaced the playback.
    const status = this.statusOf(salon)
    if (salon.plannedBreakAt && salon.plannedBreakAt <= now) {
      const { plannedBreakMin } = salon
      // Cleared before the break starts, so the next beat does not start it again. A planned break
      // that falls due while the film is not under way is dropped, not postponed.
      Object.assign(salon, { plannedBreakAt: null, plannedBreakMin: null })
      this.platform.cinema.salonChanged(salon)
      if (['playing', 'countdown', 'paused'].includes(status)) {
        return this.startBreak(salon, salon.ownerId, plannedBreakMin ?? undefined)
      }
    }
    if (status !== 'playing') return
    // Everyone present is credited with the whole beat, even if the film began to play partway
    // through it.
    for (const userId of salon.members.keys()) {
      salon.watchedMs.set(userId, (salon.watchedMs.get(userId) ?? 0) + elapsedMs)
    }
    this.suggestBreak(salon, elapsedMs)
    const isOver = salon.durationMs && expectedPositionMs(salon.playback, now) >= salon.durationMs
    if (isOver) this.show(salon, { status: 'paused' })
  }

  private suggestBreak(salon: SalonState, elapsedMs: number) {
    const every = salon.intermissionEveryMin ?? 0
    // With an interval of 45 minutes, going from 2,699,000 to 2,701,000 ms raises the result from
    // 0 to 1, and 45 minutes are suggested; the next suggestion comes at 90. A beat that crosses
    // several marks suggests once.
    const breaksDue = () => Math.floor(salon.sinceBreakMs / (every * MINUTE_MS))
    const before = breaksDue()
    salon.sinceBreakMs += elapsedMs
    // Time is added before this return, so it also counts while suggestions are off. Without an
    // interval the division above gives no usable number, hence the check on it first.
    if (!every || breaksDue() === before) return
    const extra = { kind: 'intermission_suggest', minutes: breaksDue() * every }
    for (const userId of salon.members.keys()) {
      if (hasRemote(salon, userId)) this.platform.cinema.notify(salon, userId, extra)
    }
  }

  /**
   * Reached when nobody is loading any more or when the deadline has passed; in the second case
   * ready can be below total.
   */
  private resume(salon: SalonState) {
    const members = [...salon.members.values()]
    const ready = members.filter(({ isBuffering }) => !isBuffering).length
    this.run(salon, { command: 'resume' })
    this.note(salon, salon.ownerId, { kind: 'resumed', total: members.length, ready })
  }

  /** Starts the film at a moment that everybody is told in time. */
  private run(salon: SalonState, change: Partial<Playback>) {
    this.show(salon, { status: 'playing', refServerTs: this.platform.now() + CINEMA_LIMITS.playLeadMs, ...change })
  }

  /** Sets the next state: it keeps the film's present position, but of the old state only the status. */
  private show(salon: SalonState, change: Partial<Playback>) {
    // Reason, waiting list, deadlines, actor and command fall back to their first values unless
    // the change names them, which is how a finished wait or break is cleared. seq is set after
    // the change, so no caller can override it.
    const now = this.platform.now()
    const { playback } = salon
    salon.playback = {
      ...firstPlayback(salon.id, 'lobby', now),
      status: playback.status,
      positionMs: expectedPositionMs(playback, now, salon.durationMs),
      ...change,
      seq: playback.seq + 1,
    }
    this.platform.cinema.playbackChanged(salon)
  }

  /** The chat tells what happens to the film. */
  note(salon: SalonState, actorId: Snowflake, meta: { kind: string; [more: string]: unknown }) {
    // Only the channel's very last message can be replaced, so a chat message in between starts a
    // new note. Pause followed quickly by seek from one person leaves just the seek; a start or a
    // break is never merged.
    const last = this.platform.world.messagesOf(salon.channelId).at(-1)
    const isSame =
      last?.type === 'SYSTEM_CINEMA' &&
      last.authorId === actorId &&
      this.platform.now() - Date.parse(last.createdAt) < CINEMA_LIMITS.systemMergeMs &&
      [last.meta?.kind, meta.kind].every((kind) => MERGED_NOTES.includes(String(kind)))
    if (!isSame) return void postMessage(this.platform, salon.channelId, actorId, { type: 'SYSTEM_CINEMA', meta })
    // createdAt is left alone here, so the merging time runs from the first note, not from the
    // latest change.
    last.meta = meta
    messageChanged(this.platform, last, 'meta')
  }
}
