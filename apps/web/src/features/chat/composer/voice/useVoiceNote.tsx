/*
 * Turns pointer, keyboard and timer input into events for `voiceNoteStep` and carries out the
 * effects it returns. `dispatch` is the one way to change the state: it stores the next state,
 * then starts the recorder, finishes and sends the recording, or discards it. Those steps are
 * asynchronous and report back with further events, and the attempt number keeps an abandoned
 * start from doing so. The returned button, strip and banner are drawn from the state, with the
 * button and the strip never shown together.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { Snowflake } from '@kelva/contract/records'
import { Banner, IconButton, Tooltip, useToast, VoiceRecorder } from '@kelva/ui'
import { type ReactNode, useCallback, useEffect, useId, useRef, useState } from 'react'
import { Link } from 'react-router'
import { hasPage } from '../../../../core/routes/pages'
import { actionErrorText } from '../../../../core/server/actionErrorText'
import { isPassing } from '../../../../core/server/api'
import { uploadFile } from '../../../../core/server/upload'
import { useI18nNamespace } from '../../../../core/texts/i18n'
import { sendMessage } from '../sending'
import type { VoiceNoteRecorder } from './VoiceNoteRecorder'
import { type VoiceNoteError, type VoiceNoteEvent, type VoiceNoteState, voiceNoteStep } from './voiceNoteStep'
import './voiceNote.css'

const TICK_MS = 100
/**
 * With a level every 50 ms the strip shows about the last 1.6 seconds.
 */
const LIVE_BARS = 32
const FAILURE_TOAST_MS = 8000

const REFUSED = ['NotAllowedError', 'SecurityError', 'PermissionDeniedError']
const WITHOUT_DEVICE = ['NotFoundError', 'OverconstrainedError', 'NotReadableError', 'DevicesNotFoundError']

/**
 * What neither list names counts as 'unsupported', including a recorder module that fails to load.
 */
function errorKind(error: unknown): VoiceNoteError {
  const name = error instanceof Error || error instanceof DOMException ? error.name : ''
  if (REFUSED.includes(name)) return 'denied'
  return WITHOUT_DEVICE.includes(name) ? 'no-device' : 'unsupported'
}

interface VoiceNoteOptions {
  channelId: Snowflake
  communityId: Snowflake | undefined
  enabled: boolean
  /** Nothing can be written any more, which also ends a recording. */
  locked: boolean
  /** Runs just before the message is sent. */
  onSent: () => void
  /** Takes a recording that could not be uploaded, to send it as a file. */
  keep: (files: File[]) => void
  /** The strip is gone and the message box is back. */
  onFinished: () => void
}

/** Voice messages of a composer: the button that records, the strip in place of the text row, and what went wrong. */
export function useVoiceNote(options: VoiceNoteOptions): { button: ReactNode; strip: ReactNode; banner: ReactNode } {
  const { t } = useI18nNamespace('chat')
  const { toast } = useToast()
  const hintId = useId()
  const [state, setState] = useState<VoiceNoteState>({ status: 'idle' })
  const [levels, setLevels] = useState<readonly number[]>([])
  // Holds the newest state between renders, so that two events in a row do not both start from the
  // rendered one.
  const current = useRef(state)
  const recorder = useRef<VoiceNoteRecorder | null>(null)
  /** Grows with every start and end; what belongs to an older number has been given up. */
  const attempt = useRef(0)
  // Where the pointer went down, or null when none is held. A start by key leaves it null, so
  // letting go of a pointer elsewhere does not end that recording.
  const pressX = useRef<number | null>(null)
  const queued = useRef<{ levels: number[]; frame: number }>({ levels: [], frame: 0 })

  function showLevel(level: number) {
    const queue = queued.current
    queue.levels.push(level)
    // Levels that arrive before the next frame share one render. The frame then puts a new queue
    // in place, whose zero lets the next level ask for a frame again.
    queue.frame ||= requestAnimationFrame(() => {
      const fresh = queue.levels
      queued.current = { levels: [], frame: 0 }
      setLevels((shown) => [...shown, ...fresh].slice(-LIVE_BARS))
    })
  }

  async function start() {
    // A later start or end raises the number, and each wait below is followed by a comparison with
    // it.
    const own = ++attempt.current
    setLevels([])
    try {
      const { VoiceNoteRecorder } = await import('./VoiceNoteRecorder')
      // Given up while the module was loading, so the browser is not asked for the microphone at
      // all.
      if (own !== attempt.current) return
      const started = new VoiceNoteRecorder(showLevel)
      recorder.current = started
      const at = await started.start()
      if (own === attempt.current) dispatch({ type: 'GRANTED', at })
      else started.release()
    } catch (error) {
      // A release during the browser's question rejects with 'AbortError'; the number has changed
      // by then, so no error is shown.
      if (own === attempt.current) dispatch({ type: 'DENIED', error: errorKind(error) })
    }
  }

  // Hands the recorder over without releasing it, since `stop` still needs its data. After this,
  // `discard` no longer finds it.
  function takeRecorder(): VoiceNoteRecorder | null {
    attempt.current++
    const taken = recorder.current
    recorder.current = null
    return taken
  }

  const discard = useCallback(() => {
    attempt.current++
    const dropped = recorder.current
    recorder.current = null
    // Stops the microphone also when it opens only now.
    dropped?.release()
  }, [])

  async function finish() {
    // The message belongs to the conversation it was recorded in, wherever the user is by the time it is uploaded.
    const { channelId, communityId, onSent, keep } = options
    // Set only once a file exists, so a failure before that has nothing to hand to `keep`.
    let unsent: File | undefined
    const fail = (reason: string) => {
      dispatch({ type: 'FAILED' })
      const title = reason ? t('voice.uploadFailedWith', { reason }) : t('voice.uploadFailed')
      toast({ id: 'voice-failed', tone: 'error', title, duration: FAILURE_TOAST_MS })
    }
    try {
      // No recorder and an empty recording both end up as the 'voice.empty' failure.
      const recording = await takeRecorder()?.stop(true)
      if (!recording) return fail(t('voice.empty'))
      const { file, durationSec, waveform } = recording
      unsent = file
      const attachment = await uploadFile(file, 'voice_note', { durationSec, waveform })
      onSent()
      const { sent } = sendMessage({
        channelId,
        communityId,
        body: { content: '', voiceNote: true, attachmentIds: [attachment.id] },
        attachments: [attachment],
      })
      sent.catch(() => {}) // its copy in the list offers to try again
      dispatch({ type: 'SENT' })
    } catch (error) {
      fail(actionErrorText(error, ''))
      // Only after a failure that `isPassing` accepts is the file kept for sending in the ordinary
      // way; after others the recording is gone.
      if (unsent && isPassing(error)) keep([unsent])
    }
  }

  // Applies one event. The new state is stored before its effect runs, because the effect and the
  // code after it may dispatch again.
  function dispatch(event: VoiceNoteEvent) {
    const before = current.current
    const [next, effect] = voiceNoteStep(before, event)
    // `voiceNoteStep` returns the same object for an event that changes nothing, so most ignored
    // input ends here without a render.
    if (next === before) return
    current.current = next
    setState(next)
    if (effect === 'start') void start()
    else if (effect === 'send') void finish()
    else if (effect === 'discard') discard()
    // What follows is only for a recording that has ended, well or badly.
    if (next.status !== 'idle' && next.status !== 'error') return
    pressX.current = null
    // Dismissing an error goes from 'error' to 'idle' and does not count as a second finish.
    if (before.status !== 'idle' && before.status !== 'error') options.onFinished()
    // This error is told in a toast and reset at once, so the button is ready again without a
    // banner to close.
    if (next.status === 'error' && next.error === 'too-short') {
      toast({ id: 'voice-short', tone: 'info', title: t('voice.tooShort') })
      dispatch({ type: 'RESET' })
    }
  }

  // The window listeners outlive single renders; through this they reach the `dispatch` that sees
  // the latest options.
  const latestDispatch = useRef(dispatch)
  latestDispatch.current = dispatch
  const isOpen = state.status === 'requesting' || state.status === 'recording'
  // Both open states give the same `isOpen`, so the listeners stay attached when permission turns
  // a request into a recording.
  useEffect(() => {
    if (!isOpen) return
    const send = (event: VoiceNoteEvent) => latestDispatch.current(event)
    const listeners = new AbortController()
    const { signal } = listeners
    const release = () => {
      // Without a held press, as after a start by key, the pointer has nothing to end.
      if (pressX.current === null) return
      pressX.current = null
      send({ type: 'RELEASE', at: performance.now() })
    }
    const timer = setInterval(() => send({ type: 'TICK', at: performance.now() }), TICK_MS)
    window.addEventListener(
      'pointermove',
      ({ clientX }) => pressX.current !== null && send({ type: 'SLIDE', dx: clientX - pressX.current }),
      { signal },
    )
    // On the window, because the button is removed as soon as the strip appears and could not hear
    // the release.
    window.addEventListener('pointerup', release, { signal })
    window.addEventListener('pointercancel', release, { signal })
    window.addEventListener(
      'keydown',
      (event) => {
        // Caught before the page's other handlers and stopped there, so Escape cancels the
        // recording without also closing something else.
        if (event.key !== 'Escape') return
        event.preventDefault()
        event.stopImmediatePropagation()
        send({ type: 'CANCEL' })
      },
      { signal, capture: true },
    )
    return () => {
      clearInterval(timer)
      listeners.abort()
    }
  }, [isOpen])

  // Ends a request or a recording; a message already being sent ignores the event and goes on.
  useEffect(() => {
    if (options.locked) latestDispatch.current({ type: 'CANCEL' })
  }, [options.locked])

  // When the composer goes away, an open microphone is released. An upload under way continues, as
  // `finish` has already taken its recorder.
  useEffect(
    () => () => {
      discard()
      cancelAnimationFrame(queued.current.frame)
    },
    [discard],
  )

  const button = options.enabled && (state.status === 'idle' || state.status === 'error') && (
    <Tooltip content={t('voice.hint')} describes={false}>
      <IconButton
        icon="mic"
        label={t('voice.record')}
        nativeTitle={false}
        aria-describedby={hintId}
        className="chat-voice-button"
        onPointerDown={(event) => {
          // Only the main button records; a right click does not.
          if (event.button !== 0) return
          pressX.current = event.clientX
          dispatch({ type: 'PRESS', mode: 'hold' })
        }}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' && event.key !== ' ') return
          // Without this the key would also click.
          event.preventDefault()
          // A key starts in locked mode, so letting it go does not end the recording.
          dispatch({ type: 'PRESS', mode: 'locked' })
        }}
        onClick={(event) => event.detail === 0 && dispatch({ type: 'PRESS', mode: 'locked' })}
        onContextMenu={(event) => event.preventDefault()}
      />
    </Tooltip>
  )

  const strip = state.status !== 'idle' && state.status !== 'error' && (
    <VoiceRecorder
      elapsed={state.status === 'requesting' ? 0 : state.elapsed}
      max={LIMITS.voiceMessageSeconds}
      levels={levels}
      mode={state.status === 'sending' ? 'locked' : state.mode}
      cancelArmed={state.status === 'recording' && state.cancelArmed}
      busy={state.status === 'sending'}
      onCancel={() => dispatch({ type: 'CANCEL' })}
      onSend={() => dispatch({ type: 'SEND', at: performance.now() })}
    />
  )

  // Failed uploads and too short recordings have had their toast; only trouble with the microphone
  // gets the banner.
  const shownError = state.status === 'error' && state.error !== 'upload' && state.error !== 'too-short' && state.error
  const banner = shownError && (
    <Banner
      icon="mic-off"
      tone={shownError === 'denied' ? 'warning' : undefined}
      action={
        <>
          {shownError !== 'unsupported' && hasPage('/settings/voice') && (
            <Link className="qv-btn qv-btn--secondary qv-btn--sm" to="/settings/voice">
              {t('voice.openSettings')}
            </Link>
          )}
          <IconButton icon="close" size="sm" label={t('voice.dismiss')} onClick={() => dispatch({ type: 'RESET' })} />
        </>
      }
    >
      <b>{t(`voice.errors.${shownError}.title`)}</b> {t(`voice.errors.${shownError}.body`)}
    </Banner>
  )

  return {
    button: button && (
      <>
        {button}
        <span id={hintId} hidden>
          {t('voice.hint')}
        </span>
      </>
    ),
    strip: strip || undefined,
    banner: banner || undefined,
  }
}
