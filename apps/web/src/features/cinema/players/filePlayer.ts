import type { FilmPlayer, PlayerEvents } from './filmPlayer'

const { HAVE_FUTURE_DATA } = HTMLMediaElement

/** Plays the viewer's own copy of the film. */
export class FilePlayer implements FilmPlayer {
  readonly canChangeRate = true
  readonly hasControls = false
  private readonly video = document.createElement('video')
  private isWanted = false
  private isWaiting = false
  private isBlocked = false

  constructor(
    url: string,
    private readonly events: PlayerEvents,
    title: string,
  ) {
    const { video } = this
    video.className = 'cin-video'
    video.preload = 'auto'
    video.playsInline = true
    video.controls = false
    video.setAttribute('aria-label', title)
    video.src = url
  }

  mount(host: HTMLElement): void {
    const { video, events } = this
    video.onloadedmetadata = () => events.onReady?.({ durationMs: this.durationMs(), live: false })
    video.onerror = () => events.onError?.('unsupported')
    video.onwaiting = () => this.setWaiting(true)
    video.onplaying = video.oncanplay = video.onseeked = () => this.setWaiting(false)
    host.append(video)
  }

  destroy(): void {
    const { video } = this
    video.onloadedmetadata = video.onerror = video.onwaiting = video.onplaying = video.oncanplay = video.onseeked = null
    video.pause()
    // Releases the file.
    video.removeAttribute('src')
    video.load()
    video.remove()
  }

  positionMs(): number {
    return Math.round(this.video.currentTime * 1000)
  }

  playing(): boolean {
    return this.isWanted && !this.video.paused && !this.video.ended && !this.isBlocked
  }

  stalled(): boolean {
    const { video } = this
    // A film may end while it still waits for data.
    if (video.ended) return false
    return this.isWaiting || (this.isWanted && !video.paused && video.readyState < HAVE_FUTURE_DATA)
  }

  play(): void {
    this.isWanted = true
    // The element would begin again at the start.
    if (this.video.ended) return
    this.video.play().then(
      () => this.setBlocked(false),
      (refusal: unknown) => {
        if (refusal instanceof DOMException && refusal.name === 'NotAllowedError') this.setBlocked(true)
      },
    )
  }

  pause(): void {
    this.isWanted = false
    this.video.pause()
  }

  seek(positionMs: number): void {
    this.video.currentTime = Math.max(0, positionMs / 1000)
  }

  setRate(rate: number): void {
    this.video.preservesPitch = true
    this.video.playbackRate = rate
  }

  setVolume(level: number): void {
    this.video.volume = Math.min(1, Math.max(0, level))
  }

  durationMs(): number | null {
    const { duration } = this.video
    return Number.isFinite(duration) && duration > 0 ? Math.round(duration * 1000) : null
  }

  private setWaiting(isWaiting: boolean): void {
    this.isWaiting = isWaiting
  }

  private setBlocked(isBlocked: boolean): void {
    if (isBlocked === this.isBlocked) return
    this.isBlocked = isBlocked
    this.events.onBlocked?.(isBlocked)
  }
}
