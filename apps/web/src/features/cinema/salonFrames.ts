/** The messages between the page and the server about an open salon, over the gateway. */
import { CINEMA_RATE_LIMITS, type SalonView } from '@kelva/contract/cinema'
import { GatewayOp } from '@kelva/contract/protocol'
import type { MessagePatch, Snowflake } from '@kelva/contract/records'
import { type EventListeners, gateway, onEvents, subscribeRaw } from '../../core/gateway/gateway'
import { useGatewayStore } from '../../core/realtime/store'
import { ApiError } from '../../core/server/api'
import { cinemaApi } from './api'
import { cinemaClock } from './clock'
import { useSalonStore } from './salonStore'

const CLOCK_TICK_MS = 1000
const REACTIONS_TICK_MS = 250
/** A command is answered by a new state of the film, or by a refusal. */
const ANSWER_MS = 4000
const NOTE_PREVIEW_LENGTH = 80
/** Status codes for a salon that this person cannot see any more. */
const GONE = new Set([403, 404, 410])

const send = (frame: Record<string, unknown>) => gateway.send(GatewayOp.CINEMA, frame)

// ── From the page to the server ─────────────────────────────────────────────────────────────────────────────────────

/**
 * Requests a change of the film for everybody, and reports it when that does not arrive. The player follows the
 * server's answer, never the command.
 */
export function sendCinemaCommand(salonId: Snowflake, type: 'play' | 'pause' | 'seek', positionMs?: number): void {
  const { playback, refusal, refuse } = useSalonStore.getState()
  // The browser would send it much later, when nobody expects it any more.
  if (useGatewayStore.getState().connection !== 'connected') {
    refuse('unanswered')
    return
  }
  const place = positionMs === undefined ? {} : { positionMs: Math.max(0, Math.round(positionMs)) }
  send({ t: 'command', salonId, type, seqSeen: playback?.seq ?? 0, ...place })
  setTimeout(() => {
    const state = useSalonStore.getState()
    if (state.salon?.id === salonId && state.playback === playback && state.refusal === refusal) refuse('unanswered')
  }, ANSWER_MS)
}

/** Also shows the server that this member is still there. */
export function sendDriftReport(salonId: Snowflake, driftMs: number, buffering: boolean): void {
  send({ t: 'drift', salonId, driftMs: Math.round(driftMs), buffering })
}

export function sendBufferingState(salonId: Snowflake, buffering: boolean): void {
  send({ t: 'member', salonId, buffering })
}

let lastReactionAt = Number.NEGATIVE_INFINITY

/** Returns false, and sends nothing, when the last reaction is too recent. */
export function sendReaction(salonId: Snowflake, emoji: string, now: number = performance.now()): boolean {
  if (now - lastReactionAt < CINEMA_RATE_LIMITS.reaction.windowMs) return false
  lastReactionAt = now
  send({ t: 'reaction', salonId, emoji })
  useSalonStore.getState().markMine(emoji)
  return true
}

// ── From the server to the page ─────────────────────────────────────────────────────────────────────────────────────

/** Something that another member, or the server, wants this person to notice. */
export interface CinemaNotice {
  kind: 'nudge' | 'intermission_suggest' | 'no_copy'
  from: string | null
  fromId: Snowflake | null
  minutes: number | null
}

const NOTICE_KINDS: ReadonlySet<unknown> = new Set<CinemaNotice['kind']>(['nudge', 'intermission_suggest', 'no_copy'])

export interface SalonListeners {
  onNotice: (notice: CinemaNotice) => void
  /** Called with the complete salon after a gap in the events, and with the time when that answer arrived. */
  onView: (view: SalonView, receivedAt: number) => void
}

/** Events about state that the REST interface also returns; `take` applies each change. */
function stateListeners(salonId: Snowflake, take: (change: () => void) => void): EventListeners {
  const store = useSalonStore.getState
  const ours =
    <Data extends { salonId: Snowflake }>(apply: (data: Data) => void) =>
    (data: Data) => {
      if (data.salonId === salonId) take(() => apply(data))
    }
  return {
    CINEMA_STATE: ours((playback) => store().applyState(playback)),
    CINEMA_MEMBERS: ours((update) => store().applyMembers(update)),
    CINEMA_SALON({ salon }) {
      if (salon.id === salonId) take(() => store().applySalon(salon))
    },
    CINEMA_ENDED: ours(({ reason }) => store().end(reason)),
    CINEMA_PAUSE_REQUESTS: ours(({ count }) => store().setPauseRequests(count)),
  }
}

/** Events that are sent once and change no state. */
function otherListeners(salonId: Snowflake, onNotice: SalonListeners['onNotice']): EventListeners {
  const store = useSalonStore.getState
  const isHere = (channelId: Snowflake) => channelId === store().salon?.channelId
  const keepNote = ({ id, channelId, author, content = '', mediaTsMs, deleted }: MessagePatch) => {
    if (!isHere(channelId) || typeof mediaTsMs !== 'number') return
    if (deleted) return store().removeNote(id)
    const preview = [...content].slice(0, NOTE_PREVIEW_LENGTH).join('')
    store().addNote({ messageId: id, mediaTsMs, authorId: author?.id ?? null, preview })
  }
  return {
    CINEMA_REACTION: (data) => store().receiveReactions(data),
    MESSAGE_CREATE: keepNote,
    MESSAGE_UPDATE: keepNote,
    MESSAGE_DELETE({ id, channelId }) {
      if (isHere(channelId)) store().removeNote(id)
    },
    MESSAGE_DELETE_BULK({ ids, channelId }) {
      if (isHere(channelId)) for (const id of ids) store().removeNote(id)
    },
    NOTIFICATION_CREATE({ type, actor, extra }) {
      if (type !== 'CINEMA' || extra.salonId !== salonId || !NOTICE_KINDS.has(extra.kind)) return
      onNotice({
        kind: extra.kind as CinemaNotice['kind'],
        from: actor?.displayName ?? null,
        fromId: actor?.id ?? null,
        minutes: typeof extra.minutes === 'number' ? extra.minutes : null,
      })
    },
  }
}

/**
 * Follows a salon until the returned function is called. The store then still has it; its page empties the store.
 */
export function subscribeSalon(salonId: Snowflake, { onNotice, onView }: SalonListeners): () => void {
  // While an answer is pending, events still change the store. The answer may be older than they are, so those events
  // are applied to it again.
  let question = 0
  let heard: (() => void)[] | null = null

  const askAgain = async () => {
    question += 1
    const asked = question
    const meanwhile: (() => void)[] = []
    heard = meanwhile
    const view = await cinemaApi.get(salonId).catch((error: unknown) => {
      // Without an answer the room stays as it is, and the next session asks again.
      const isGone = error instanceof ApiError && GONE.has(error.status)
      if (isGone && asked === question) useSalonStore.getState().end('gone')
    })
    if (asked !== question) return
    heard = null
    if (!view) return
    onView(view, Date.now())
    for (const apply of meanwhile) apply()
  }

  const follow = () => {
    send({ t: 'sub', salonId })
    cinemaClock.syncNow()
  }

  const keepAndMake = (change: () => void) => {
    heard?.push(change)
    change()
  }

  // The place of the salon was deleted, or this person had to leave it.
  const lose = (place: 'communityId' | 'channelId') => (gone: { id: Snowflake }) => {
    if (useSalonStore.getState().salon?.[place] === gone.id) void askAgain()
  }

  const onRaw = (op: number, data: unknown) => {
    if (op !== GatewayOp.CINEMA) return
    const frame = data as { t?: string; n: number; c: number; s: number; salonId?: Snowflake; code: string }
    if (frame.t === 'pong') cinemaClock.onPong(frame.n, frame.c, frame.s)
    else if (frame.t === 'error' && frame.salonId === salonId) {
      useSalonStore.getState().refuse(frame.code)
      // People who lost access to the channel get only this message about the salon.
      if (frame.code === 'not_found') void askAgain()
    }
  }

  const endings = [
    onEvents({
      READY() {
        follow()
        // The events of the gap are lost with the old session.
        void askAgain()
      },
      RESUMED: follow,
      COMMUNITY_DELETE: lose('communityId'),
      CHANNEL_DELETE: lose('channelId'),
      ...stateListeners(salonId, keepAndMake),
      ...otherListeners(salonId, onNotice),
    }),
    subscribeRaw(onRaw),
  ]
  const timers = [
    setInterval(() => cinemaClock.tick(), CLOCK_TICK_MS),
    setInterval(() => useSalonStore.getState().settleReactions(), REACTIONS_TICK_MS),
  ]
  follow()
  // For changes between the page's own request and the subscription.
  void askAgain()

  return () => {
    question += 1
    send({ t: 'unsub', salonId })
    for (const end of endings) end()
    for (const timer of timers) clearInterval(timer)
  }
}
