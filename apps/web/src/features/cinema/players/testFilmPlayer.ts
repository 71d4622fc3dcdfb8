import { formatPlaybackTime } from '../../../core/texts/format'
import type { FilmPlayer, PlayerEvents } from './filmPlayer'

const READY_AFTER_MS = 50
const REDRAW_MS = 250

const page = window as { __kelvaCinemaPlayer?: TestFilmPlayer }

/** A film without pictures, for platforms that reach no video site. Tests read and drive it through the window. */
export class TestFilmPlayer implements FilmPlayer {
  readonly canChangeRate = true
  readonly hasControls = false
  private position = 0
  private foldedAt = performance.now()
  private rate = 1
  private isPlaying = false
  private volume = 1
  private element: HTMLElement | null = null
  private timers: number[] = []

  constructor(
    private readonly filmMs: number,
    private readonly events: PlayerEvents,
  ) {}

  mount(host: HTMLElement): void {
    const element = document.createElement('div')
    element.className = 'cin-fake'
    element.dataset.testid = 'cinema-test-film'
    host.append(element)
    this.element = element
    this.draw()
    this.timers = [
      window.setInterval(() => this.draw(), REDRAW_MS),
      window.setTimeout(() => this.events.onReady?.({ durationMs: this.filmMs, live: false }), READY_AFTER_MS),
    ]
    page.__kelvaCinemaPlayer = this
  }

  destroy(): void {
    for (const timer of this.timers) clearTimeout(timer)
    this.element?.remove()
    this.element = null
    if (page.__kelvaCinemaPlayer === this) delete page.__kelvaCinemaPlayer
  }

  positionMs(): number {
    this.fold()
    return Math.round(this.position)
  }

  /** At its end a film stops. */
  playing(): boolean {
    return this.isPlaying && this.positionMs() < this.filmMs
  }

  stalled(): boolean {
    return false
  }

  play(): void {
    this.fold()
    this.isPlaying = true
  }

  pause(): void {
    this.fold()
    this.isPlaying = false
  }

  seek(positionMs: number): void {
    this.fold()
    this.position = Math.min(this.filmMs, Math.max(0, positionMs))
  }

  setRate(rate: number): void {
    this.fold()
    this.rate = rate
  }

  setVolume(level: number): void {
    this.volume = level
  }

  durationMs(): number {
    return this.filmMs
  }

  /** Updates the position to the current moment. */
  private fold(): void {
    const now = performance.now()
    if (this.isPlaying) this.position = Math.min(this.filmMs, this.position + (now - this.foldedAt) * this.rate)
    this.foldedAt = now
  }

  private draw(): void {
    if (!this.element) return
    this.element.textContent = formatPlaybackTime(this.positionMs())
    this.element.dataset.playing = String(this.playing())
    this.element.dataset.volume = String(this.volume)
  }
}
