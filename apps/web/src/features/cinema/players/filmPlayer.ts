/** One interface for all film players, so that the synchronisation need not know which one runs. */

export interface FilmPlayer {
  /** Whether `setRate` does anything. */
  readonly canChangeRate: boolean
  /** Whether it has controls of its own, with which the viewer can play, pause and seek. */
  readonly hasControls: boolean
  mount(host: HTMLElement): void
  destroy(): void
  positionMs(): number
  /** Whether it plays or is about to. */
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
  /** Called once, when the film is known. */
  onReady?: (film: { durationMs: number | null; live: boolean }) => void
  onError?: (code: PlayerErrorCode) => void
  /** Called when the browser refuses to start without a click, and when that is over. */
  onBlocked?: (blocked: boolean) => void
  /** Called when the viewer used the player's own controls. */
  onUserAction?: (action: PlayerAction) => void
}
