/** The steps of a voice message, from the press of the button to its sending. Times are monotonic milliseconds. */

import { LIMITS } from '@kelva/contract/limits'

/** A shorter press starts a recording that continues by itself. */
const TAP_MS = 350
const SHORTEST_MS = 1000
/** How far to the left the held pointer slides to cancel. */
const CANCEL_SLIDE_PX = -80

/** Held by the pointer, or going on until a button ends it. */
export type VoiceNoteMode = 'hold' | 'locked'
export type VoiceNoteError = 'denied' | 'no-device' | 'unsupported' | 'too-short' | 'upload'

export type VoiceNoteState =
  | { status: 'idle' }
  | { status: 'requesting'; mode: VoiceNoteMode }
  | { status: 'recording'; mode: VoiceNoteMode; startedAt: number; elapsed: number; cancelArmed: boolean }
  | { status: 'sending'; elapsed: number }
  | { status: 'error'; error: VoiceNoteError }

export type VoiceNoteEvent =
  | { type: 'PRESS'; mode: VoiceNoteMode }
  | { type: 'GRANTED' | 'RELEASE' | 'TICK' | 'SEND'; at: number }
  | { type: 'DENIED'; error: VoiceNoteError }
  | { type: 'SLIDE'; dx: number }
  | { type: 'CANCEL' | 'SENT' | 'FAILED' | 'RESET' }

/** `start` opens the microphone, `send` ends the recording and sends it, `discard` drops it. */
export type VoiceNoteEffect = 'start' | 'send' | 'discard'

export type VoiceNoteTransition = [state: VoiceNoteState, effect?: VoiceNoteEffect]

const IDLE: VoiceNoteState = { status: 'idle' }

export function voiceNoteStep(state: VoiceNoteState, event: VoiceNoteEvent): VoiceNoteTransition {
  switch (state.status) {
    case 'idle':
    case 'error':
      if (event.type === 'PRESS') return [{ status: 'requesting', mode: event.mode }, 'start']
      return event.type === 'RESET' ? [IDLE] : [state]
    case 'requesting':
      return stepRequesting(state, event)
    case 'recording':
      return stepRecording(state, event)
    case 'sending':
      if (event.type === 'SENT') return [IDLE]
      return event.type === 'FAILED' ? [{ status: 'error', error: 'upload' }] : [state]
  }
}

type StateOf<Status> = Extract<VoiceNoteState, { status: Status }>

function stepRequesting(state: StateOf<'requesting'>, event: VoiceNoteEvent): VoiceNoteTransition {
  const { mode } = state
  switch (event.type) {
    case 'GRANTED':
      return [{ status: 'recording', mode, startedAt: event.at, elapsed: 0, cancelArmed: false }]
    case 'DENIED':
      return [{ status: 'error', error: event.error }, 'discard']
    case 'RELEASE':
      // The button cannot be held while answering the browser's question, so the recording continues by itself.
      return mode === 'hold' ? [{ status: 'requesting', mode: 'locked' }] : [state]
    case 'CANCEL':
      return [IDLE, 'discard']
    default:
      return [state]
  }
}

function stepRecording(state: StateOf<'recording'>, event: VoiceNoteEvent): VoiceNoteTransition {
  const held = 'at' in event ? Math.max(0, event.at - state.startedAt) : 0
  const isHold = state.mode === 'hold'
  const finish = (): VoiceNoteTransition =>
    held < SHORTEST_MS
      ? [{ status: 'error', error: 'too-short' }, 'discard']
      : [{ status: 'sending', elapsed: Math.min(held / 1000, LIMITS.voiceMessageSeconds) }, 'send']

  switch (event.type) {
    case 'TICK':
      if (held >= LIMITS.voiceMessageSeconds * 1000) return finish()
      return [held / 1000 === state.elapsed ? state : { ...state, elapsed: held / 1000 }]
    case 'SLIDE': {
      const cancelArmed = event.dx <= CANCEL_SLIDE_PX
      return [isHold && cancelArmed !== state.cancelArmed ? { ...state, cancelArmed } : state]
    }
    case 'RELEASE':
      if (!isHold) return [state]
      if (state.cancelArmed) return [IDLE, 'discard']
      return held < TAP_MS ? [{ ...state, mode: 'locked', cancelArmed: false }] : finish()
    case 'SEND':
      return finish()
    case 'CANCEL':
      return [IDLE, 'discard']
    case 'DENIED':
      return [{ status: 'error', error: event.error }, 'discard']
    default:
      return [state]
  }
}
