/** One interface over the film players, so that whoever keeps them in step need not know which one runs. */

export interface FilmPlayer {
  /** Whether `setRate` does anything. */
  readonly canChangeRate: boolean
  /** Whether the viewer can play, pause and seek inside it. */
  readonly hasControls: boolean
  mount(host: HTMLElement): void
  destroy(): void
  positionMs(): number
  /** Whether it plays as far as anybody has to act on it. */
  playing(): boolean
  /** Whether it waits for data. */
  stalled(): boolean
  play(): void
  pause(): void
  seek(positionMs: number): void
  setRate(rate: number): void
  /** 0 to 1. */
  setVolume(level: number): void
  durationMs(): number | null
}

export type PlayerErrorCode = 'unsupported' | 'not_found' | 'not_embeddable' | 'unknown'

export type PlayerAction = { type: 'play' | 'pause' } | { type: 'seek'; positionMs: number }

export interface PlayerEvents {
  /** Once, when the film is known. */
  onReady?: (film: { durationMs: number | null; live: boolean }) => void
  onError?: (code: PlayerErrorCode) => void
  /** The browser refuses to start without a click, or no longer does. */
  onBlocked?: (blocked: boolean) => void
  /** The viewer used the player's own controls. */
  onUserAction?: (action: PlayerAction) => void
}
