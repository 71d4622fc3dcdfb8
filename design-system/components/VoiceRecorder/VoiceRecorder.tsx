/*
 * Draws the strip shown while a voice message is recorded: the time, a scrolling picture of the
 * loudness, and either a hint or buttons. It records nothing and keeps no state; the caller
 * supplies time and levels and reacts to cancel and send. `busy` goes before the mode: it takes
 * away the hold hint and the buttons and shows the sending text instead.
 */
import { joinClassNames } from '../../joinClassNames'
import { formatDuration } from '../../kitFormat'
import { useUiText } from '../../locale'
import { usedKeyboardLast } from '../../overlayKit'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import { barHeight } from '../VoiceMessage/waveform'
import './VoiceRecorder.css'

/**
 * The number of bars is fixed, so the wave keeps its width however many levels have come in.
 */
const BARS = 32
const BAR_HEIGHT = 24
/**
 * With the default maximum of 180 seconds, the time is marked from 170 on.
 */
const WARNING_S = 10

export interface VoiceRecorderProps {
  /** Seconds recorded. */
  elapsed: number
  /**
   * In seconds, like `elapsed`. It is only displayed and compared here; nothing in the strip ends
   * the recording when it is reached.
   */
  max?: number
  /** Recent loudness, 0 to 1, oldest first. */
  levels: readonly number[]
  /** Held by the pointer, or locked and ended by buttons. */
  mode?: 'hold' | 'locked'
  /** Letting go now cancels. */
  cancelArmed?: boolean
  busy?: boolean
  /**
   * Called from the button of the locked mode only. In hold mode the caller has to notice the
   * release and act on it.
   */
  onCancel?: () => void
  onSend?: () => void
  className?: string
}

/** The strip that replaces the message box while a voice message is recorded. */
export function VoiceRecorder({
  elapsed,
  max = 180,
  levels,
  mode = 'hold',
  cancelArmed = false,
  busy = false,
  onCancel,
  onSend,
  className,
}: VoiceRecorderProps) {
  const text = useUiText()
  // The list may grow without limit; only its newest 32 entries are drawn.
  const recent = levels.slice(-BARS)
  // Silence is put in front, so the newest level stays at the end and older ones move away from
  // it: 5 levels get 27 zeros before them. The slice above keeps the difference from going below
  // zero, which would throw.
  const bars = [...Array<number>(BARS - recent.length).fill(0), ...recent]
  const time = { elapsed: formatDuration(elapsed), max: formatDuration(max) }
  const states = [mode === 'locked' && 'is-locked', cancelArmed && 'is-cancel', busy && 'is-busy']
  return (
    <div
      className={joinClassNames('qv-vrec', ...states, className)}
      role="group"
      aria-label={text(busy ? 'discussions.voice.sending' : 'discussions.voice.recording')}
      // Keeps the focus while it has no button.
      {...(busy && { tabIndex: -1, 'data-focus-home': true })}
    >
      <span className="qv-vrec-dot" aria-hidden="true" />
      <span
        className={joinClassNames('qv-vrec-time', max - elapsed <= WARNING_S && 'is-warning')}
        role="timer"
        aria-label={text('discussions.voice.timer', time)}
      >
        {time.elapsed} / {time.max}
      </span>
      <span className="qv-vrec-wave" aria-hidden="true">
        {bars.map((level, index) => (
          <i key={index} style={{ height: barHeight(level, BAR_HEIGHT) }} />
        ))}
      </span>
      {busy ? (
        // After a key the strip itself has the focus, and its name says the same.
        <span className="qv-vrec-hint" role={usedKeyboardLast() ? undefined : 'status'}>
          {text('discussions.voice.sending')}
        </span>
      ) : (
        mode === 'hold' && (
          <span className="qv-vrec-hint" aria-live="polite">
            {!cancelArmed && <Icon name="back" size={14} />}
            {text(cancelArmed ? 'discussions.voice.releaseToCancel' : 'discussions.voice.holdHint')}
          </span>
        )
      )}
      {mode === 'locked' && !busy && (
        <>
          <IconButton icon="delete" label={text('discussions.voice.cancel')} onClick={onCancel} />
          <IconButton
            icon="send"
            label={text('discussions.voice.send')}
            className="qv-composer-send"
            data-focus-home
            onClick={onSend}
          />
        </>
      )}
    </div>
  )
}
