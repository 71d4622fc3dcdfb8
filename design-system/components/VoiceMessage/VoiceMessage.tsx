/*
 * Plays a recorded voice message with a clickable waveform, keyboard seeking and a choice of
 * speeds. The audio element is the source of truth for playing: the buttons only command it, and
 * its events write the state that is drawn. Seeking also sets the position itself, so the slider
 * answers before the audio does. A ref remembers that a jump has not yet led to sound; the error
 * handler uses it to choose between one retry from the beginning and reporting a failure.
 */
import { type KeyboardEvent, type MouseEvent, useRef, useState } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { formatDuration } from '../../kitFormat'
import { useUiLocale, useUiText } from '../../locale'
import { Icon } from '../Icon/Icon'
import { barHeight, resampleLevels } from './waveform'
import './VoiceMessage.css'

/**
 * The button steps through these in order and wraps round; the initial rate is the first of them.
 */
const RATES = [1, 1.5, 2]
const SEEK_S = 5
/**
 * In pixels. The default levels are divided by it and the bars multiplied by it again, so a
 * default of 13 becomes 0.5 and is drawn 13 high.
 */
const BAR_HEIGHT = 26
/** Drawn for a message that came without its loudness. */
const DEFAULT_LEVELS = [
  6, 10, 16, 22, 14, 8, 18, 24, 20, 12, 7, 15, 21, 26, 18, 10, 6, 12, 19, 14, 9, 16, 22, 13, 8, 5, 11, 17, 9, 6,
].map((height) => height / BAR_HEIGHT)

export interface VoiceMessageProps {
  src?: string | null
  /** Loudness, 0 to 1. */
  waveform?: readonly number[] | null
  /** In seconds; without it, the audio's own length. */
  duration?: number | null
  /** The part already heard, 0 to 1. */
  played?: number
  bars?: number
  onPlay?: () => void
}

/**
 * `played` matters only until there is a position of its own; from then on the position decides
 * which bars are marked.
 */
export function VoiceMessage({ src, waveform, duration, played = 0, bars = 30, onPlay }: VoiceMessageProps) {
  const text = useUiText()
  const locale = useUiLocale()
  const audio = useRef<HTMLAudioElement>(null)
  // Follows the audio's events and not the button press, so a pause that comes from elsewhere
  // shows as well.
  const [playing, setPlaying] = useState(false)
  /** Null until the audio has reported one. */
  const [position, setPosition] = useState<number | null>(null)
  // Zero stands for unknown, which also switches seeking off.
  const [loadedLength, setLoadedLength] = useState(0)
  const [rate, setRate] = useState(1)
  const [hasFailed, setHasFailed] = useState(false)
  /** Set by a jump, until sound from the new place is heard. */
  const hasJumped = useRef(false)

  // `||` lets a duration of 0 fall back to the audio's own length, just as null does.
  const total = duration || loadedLength
  // At 21 of 42 seconds the fraction is 0.5, which marks bars 0 to 14 of 30. It is capped at 1
  // because the audio may run longer than the stated duration.
  const fraction = position !== null && total > 0 ? Math.min(1, position / total) : played
  const at = position ?? 0
  const levels = resampleLevels(waveform?.length ? waveform : DEFAULT_LEVELS, bars)

  // After an error the source has to be loaded again before it can play. Otherwise the first press
  // resumes where the listener left off: `played` 0.5 of 42 seconds jumps to 21. Without a source
  // there is no audio element and nothing happens.
  function toggle() {
    const player = audio.current
    if (!player) return
    if (!player.paused) return player.pause()
    if (player.error) player.load()
    else if (position === null && played > 0 && total > 0) jump(player, played * total)
    start(player)
  }

  // `onPlay` waits for the promise, so it reports only playback that really began, and does so
  // again after a pause. A rejection resets the button, while the failure text comes from the
  // error handler.
  function start(player: HTMLAudioElement) {
    setHasFailed(false)
    player.play().then(
      () => onPlay?.(),
      () => setPlaying(false),
    )
  }

  // Jumps have to go through here: without the mark, an error caused by the new position would be
  // reported instead of retried.
  function jump(player: HTMLAudioElement, seconds: number) {
    hasJumped.current = true
    player.currentTime = seconds
  }

  /** Some recordings only play from their beginning: after a jump the browser gives up with an error. */
  function onError(player: HTMLAudioElement) {
    // Read before `load()`, which itself puts a playing element into the paused state.
    const isWanted = !player.paused
    if (hasJumped.current) {
      // Cleared before the retry, so that a second error ends in the failure text and not in an
      // endless round of loading.
      hasJumped.current = false
      setPosition(0)
      player.load()
      if (isWanted) start(player)
    } else if (isWanted) {
      // An error while paused shows nothing, as nobody asked for sound; the next press loads
      // again.
      player.pause()
      setHasFailed(true)
    }
  }

  // Clamps to the length, and does nothing while that is unknown. The position is set here too,
  // since it has to move even when no audio has loaded.
  function seek(seconds: number) {
    if (total <= 0) return
    const next = Math.min(total, Math.max(0, seconds))
    if (audio.current) jump(audio.current, next)
    setPosition(next)
  }

  function seekToClick(event: MouseEvent<HTMLElement>) {
    const { left, width } = event.currentTarget.getBoundingClientRect()
    // A click 50 pixels into a wave 200 wide, with 42 seconds in all, seeks to 10.5. The check
    // avoids dividing by a width of zero.
    if (width > 0) seek(((event.clientX - left) / width) * total)
  }

  function onSeekKey(event: KeyboardEvent) {
    // Before any position exists, steps count from the part already heard: half of 42 seconds plus
    // one step gives 26.
    const now = position ?? played * total
    if (event.key === 'ArrowRight' || event.key === 'ArrowUp') seek(now + SEEK_S)
    else if (event.key === 'ArrowLeft' || event.key === 'ArrowDown') seek(now - SEEK_S)
    else if (event.key === 'Home') seek(0)
    else if (event.key === 'End') seek(total)
    else if (event.key === ' ' || event.key === 'Enter') toggle()
    else return
    // Reached only for keys handled above. It stops the page from scrolling, while Tab and the
    // rest keep their usual effect.
    event.preventDefault()
  }

  function nextRate() {
    const next = RATES[(RATES.indexOf(rate) + 1) % RATES.length]!
    setRate(next)
    // The state alone would not change sound that is already running.
    if (audio.current) audio.current.playbackRate = next
  }

  const rateText = new Intl.NumberFormat(locale).format(rate)
  return (
    <div
      className={joinClassNames('qv-voicemsg', playing && 'is-playing')}
      role="group"
      aria-label={text('chat.voice.label')}
    >
      <button
        type="button"
        onClick={toggle}
        className="qv-voicemsg-play"
        aria-label={text(playing ? 'chat.voice.pause' : 'chat.voice.play')}
        aria-disabled={!src || undefined}
      >
        <Icon name={playing ? 'pause' : 'play'} size={18} />
      </button>
      <div
        className="qv-voicemsg-wave"
        role="slider"
        tabIndex={0}
        aria-label={text('chat.voice.seek')}
        aria-valuemin={0}
        aria-valuemax={Math.round(total)}
        aria-valuenow={Math.round(at)}
        aria-valuetext={text('chat.voice.position', { current: formatDuration(at), total: formatDuration(total) })}
        onClick={seekToClick}
        onKeyDown={onSeekKey}
      >
        {levels.map((level, index) => (
          <i
            key={index}
            className={index / levels.length < fraction ? 'is-played' : undefined}
            style={{ height: barHeight(level, BAR_HEIGHT) }}
          />
        ))}
      </div>
      {hasFailed ? (
        <span role="alert" className="qv-voicemsg-time">
          {text('chat.voice.failed')}
        </span>
      ) : (
        <span className="qv-voicemsg-time">{formatDuration(playing || at > 0 ? at : total)}</span>
      )}
      <button
        type="button"
        onClick={nextRate}
        className="qv-voicemsg-rate"
        aria-label={text('chat.voice.speed', { rate: rateText })}
      >
        {rateText}×
      </button>
      {src && (
        // biome-ignore lint/a11y/useMediaCaption: a recorded voice has no captions
        <audio
          ref={audio}
          src={src}
          preload={duration ? 'none' : 'metadata'}
          onPlay={() => setPlaying(true)}
          onPlaying={() => {
            // Sound has arrived, so the jump worked; a later error is a real failure and must not
            // restart the message.
            hasJumped.current = false
          }}
          onPause={() => setPlaying(false)}
          onTimeUpdate={(event) => setPosition(event.currentTarget.currentTime)}
          onLoadedMetadata={(event) => {
            const player = event.currentTarget
            // Loading resets the playback rate to its default, so the chosen speed has to be set
            // again each time.
            player.playbackRate = rate
            // Recordings made in a browser can report an endless length.
            if (Number.isFinite(player.duration)) setLoadedLength(player.duration)
          }}
          onError={(event) => onError(event.currentTarget)}
          onEnded={() => {
            // Playing again after the end makes the browser seek back to the start, so an error
            // from that is treated like one after a jump.
            hasJumped.current = true
            setPlaying(false)
            setPosition(0)
          }}
        />
      )}
    </div>
  )
}
