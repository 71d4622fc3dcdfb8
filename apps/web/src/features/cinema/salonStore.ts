/** The salon that this page shows. The server owns it; its events and answers keep this copy up to date. */

import {
  CINEMA_LIMITS,
  hasRemote,
  type Playback,
  type Salon,
  type SalonMember,
  type SalonMembersUpdate,
  type SalonNote,
  type SalonReactions,
  type SalonView,
} from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { create } from 'zustand'
import { onAccountChange } from '../../core/account/accountReset'
import { AUDIBLE_VOLUME, clampFilmVolume, readFilmVolume, writeFilmVolume } from './filmVolume'

const { notesMax, reactionsShownMax, reactionFloatMs } = CINEMA_LIMITS
/** Spreads successive bubbles across the band in which they rise. */
const LANE_STEP = 0.37

/** What the signed-in user may do here. */
export interface SalonMe {
  id: Snowflake | null
  member: boolean
  owner: boolean
  remote: boolean
}

export interface FloatingReaction {
  id: number
  emoji: string
  /** The horizontal place of the bubble, 0 to 1 across the band. */
  lane: number
}

export interface SalonState {
  salon: Salon | null
  playback: Playback | null
  members: SalonMember[]
  memberCount: number
  /** What members last reported, in ms. */
  drift: Record<Snowflake, number>
  me: SalonMe
  /** Why the salon has ended; `gone` when this person cannot see it any more. */
  ended: string | null
  /** The last command that the server refused; each refusal is a new object. */
  refusal: { code: string; at: number } | null
  muted: boolean
  /** Percent. */
  volume: number
  /** Members who said that they have no copy of the film. */
  noCopy: Snowflake[]
  /** Whether to ask the owner to share the screen instead. */
  switchAsk: boolean
  /** Ordered by the time in the film. */
  notes: SalonNote[]
  floating: FloatingReaction[]
  /** The number of reactions that had no room on the screen. */
  overflow: number
  /** All reactions since the salon was opened. */
  reactionCounts: Record<string, number>
  myReaction: string | null
  pauseRequests: number
}

interface SalonOperations {
  load: (view: SalonView, userId: Snowflake | null) => void
  /** Takes a state unless the stored one is newer. */
  applyState: (playback: Playback) => boolean
  applyMembers: (update: SalonMembersUpdate) => void
  applySalon: (salon: Salon) => void
  end: (reason: string) => void
  refuse: (code: string) => void
  setMuted: (muted: boolean) => void
  setVolume: (volume: number) => void
  toggleMute: () => void
  markNoCopy: (userId: Snowflake) => void
  askSwitch: (open: boolean) => void
  setNotes: (notes: SalonNote[]) => void
  addNote: (note: SalonNote) => void
  removeNote: (messageId: Snowflake) => void
  receiveReactions: (reactions: SalonReactions, now?: number) => void
  /** Removes the bubbles whose time is over. */
  settleReactions: (now?: number) => void
  markMine: (emoji: string) => void
  setPauseRequests: (count: number) => void
  reset: () => void
}

const EMPTY: SalonState = {
  salon: null,
  playback: null,
  members: [],
  memberCount: 0,
  drift: {},
  me: { id: null, member: false, owner: false, remote: false },
  ended: null,
  refusal: null,
  muted: false,
  volume: 100,
  noCopy: [],
  switchAsk: false,
  notes: [],
  floating: [],
  overflow: 0,
  reactionCounts: {},
  myReaction: null,
  pauseRequests: 0,
}

function meIn(salon: Salon, id: Snowflake | null, member: boolean): SalonMe {
  const owner = id !== null && id === salon.owner.id
  return { id, member, owner, remote: id !== null && hasRemote({ ...salon, ownerId: salon.owner.id }, id) }
}

const isNewer = (playback: Playback, held: Playback | null) =>
  playback.salonId !== held?.salonId || playback.seq > held.seq

const byFilmTime = (notes: SalonNote[]) => notes.toSorted((a, b) => a.mediaTsMs - b.mediaTsMs)

/** The salon's own fields of an answer that carries more. */
export function salonOf({
  playback: _playback,
  members: _members,
  memberCount: _memberCount,
  me: _me,
  serverNow: _serverNow,
  event: _event,
  pauseRequests: _pauseRequests,
  ...salon
}: SalonView): Salon {
  return salon
}

// Bubbles have ids that are unique for the life of the page, and disappear at these times.
let lastReactionId = 0
const bubbleEnds = new Map<number, number>()
let overflowEnds = 0

export const useSalonStore = create<SalonState & SalonOperations>()((set, get) => ({
  ...EMPTY,

  load: (view, userId) => {
    const salon = salonOf(view)
    const { salon: shown, me, volume, playback: held } = get()
    // An event may have overtaken the answer.
    const isOvertaken = held?.salonId === view.playback.salonId && held.seq > view.playback.seq
    set({
      salon,
      playback: isOvertaken ? held : view.playback,
      members: view.members,
      memberCount: view.memberCount,
      me: meIn(salon, userId, view.me.member),
      ended: view.endedAt ? 'owner' : null,
      pauseRequests: view.pauseRequests ?? 0,
      // The film keeps its volume, also when another tab has stored a different one for its own film.
      volume: shown?.id === salon.id && me.id === userId ? volume : readFilmVolume(userId),
    })
  },

  applyState: (playback) => {
    const isTaken = isNewer(playback, get().playback)
    if (isTaken) set({ playback })
    return isTaken
  },

  applyMembers: ({ upsert = [], remove = [], memberCount, drift }) =>
    set((state) => {
      const members = new Map(state.members.map((member) => [member.user.id, member]))
      for (const id of remove) members.delete(id)
      for (const member of upsert) members.set(member.user.id, member)
      const { salon, me } = state
      const isGone = salon !== null && me.id !== null && remove.includes(me.id)
      const noCopy = state.noCopy.filter((id) => {
        const readyState = members.get(id)?.readyState
        return readyState === 'waiting' || readyState === 'loading'
      })
      return {
        members: upsert.length + remove.length > 0 ? [...members.values()] : state.members,
        memberCount,
        drift: drift ?? state.drift,
        me: isGone ? meIn(salon, me.id, false) : me,
        noCopy: noCopy.length < state.noCopy.length ? noCopy : state.noCopy,
      }
    }),

  applySalon: (salon) =>
    set(({ me }) => ({
      salon,
      me: meIn(salon, me.id, me.member),
      ...(salon.sourceType !== 'local_file' && { noCopy: [], switchAsk: false }),
    })),

  end: (reason) => set({ ended: reason }),
  refuse: (code) => set({ refusal: { code, at: Date.now() } }),

  setMuted: (muted) => set({ muted }),
  setVolume: (percent) => {
    const volume = clampFilmVolume(percent)
    writeFilmVolume(get().me.id, volume)
    set(volume > 0 ? { volume, muted: false } : { volume })
  },
  toggleMute: () => {
    const { muted, volume, setVolume } = get()
    if (!muted && volume > 0) set({ muted: true })
    else if (volume > 0) set({ muted: false })
    else setVolume(AUDIBLE_VOLUME)
  },

  markNoCopy: (userId) =>
    set((state) => (state.noCopy.includes(userId) ? state : { noCopy: [...state.noCopy, userId] })),
  askSwitch: (switchAsk) => set({ switchAsk }),

  setNotes: (notes) => set({ notes: byFilmTime(notes).slice(0, notesMax) }),
  addNote: (note) =>
    set((state) => {
      const isKnown = state.notes.some(({ messageId }) => messageId === note.messageId)
      return isKnown || state.notes.length >= notesMax ? state : { notes: byFilmTime([...state.notes, note]) }
    }),
  removeNote: (messageId) =>
    set((state) => {
      const notes = state.notes.filter((note) => note.messageId !== messageId)
      return notes.length < state.notes.length ? { notes } : state
    }),

  receiveReactions: ({ salonId, counts }, now = performance.now()) => {
    const state = get()
    if (state.salon?.id !== salonId) return
    const floating = state.floating.filter(({ id }) => (bubbleEnds.get(id) ?? 0) > now)
    const reactionCounts = { ...state.reactionCounts }
    let overflow = overflowEnds > now ? state.overflow : 0
    for (const [emoji, count] of Object.entries(counts)) {
      reactionCounts[emoji] = (reactionCounts[emoji] ?? 0) + count
      const shown = Math.max(0, Math.min(count, reactionsShownMax - floating.length))
      for (let left = shown; left > 0; left -= 1) {
        lastReactionId += 1
        bubbleEnds.set(lastReactionId, now + reactionFloatMs)
        floating.push({ id: lastReactionId, emoji, lane: (lastReactionId * LANE_STEP) % 1 })
      }
      if (count > shown) {
        overflow += count - shown
        overflowEnds = now + reactionFloatMs
      }
    }
    set({ floating, overflow, reactionCounts })
  },

  settleReactions: (now = performance.now()) => {
    for (const [id, endsAt] of bubbleEnds) if (endsAt <= now) bubbleEnds.delete(id)
    const state = get()
    const floating = state.floating.filter(({ id }) => bubbleEnds.has(id))
    const overflow = overflowEnds > now ? state.overflow : 0
    if (floating.length < state.floating.length || overflow !== state.overflow) set({ floating, overflow })
  },

  markMine: (myReaction) => set({ myReaction }),
  setPauseRequests: (pauseRequests) => set({ pauseRequests }),

  reset: () => {
    bubbleEnds.clear()
    overflowEnds = 0
    set(EMPTY)
  },
}))

onAccountChange(() => useSalonStore.getState().reset())
