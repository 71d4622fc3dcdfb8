/** The part of the film's volume that remains while people talk. */
const DUCK_LEVEL = 0.3
/** For the whole ramp. */
const LOWER_MS = 120
const RAISE_MS = 600

/** Changes the film's level gradually. A ramp that is reversed midway starts from the level reached. */
export class DuckRamp {
  private from = 1
  private to = 1
  private start = 0
  private duration = 0

  constructor(private readonly now: () => number = () => performance.now()) {}

  set(ducked: boolean): void {
    const to = ducked ? DUCK_LEVEL : 1
    if (to === this.to) return
    this.from = this.level
    this.to = to
    this.start = this.now()
    this.duration = ((ducked ? LOWER_MS : RAISE_MS) * Math.abs(to - this.from)) / (1 - DUCK_LEVEL)
  }

  get level(): number {
    if (this.duration === 0) return this.to
    return this.from + (this.to - this.from) * Math.min(1, (this.now() - this.start) / this.duration)
  }

  get ducked(): boolean {
    return this.to < 1
  }

  get settled(): boolean {
    return this.now() - this.start >= this.duration
  }
}

/** The final level of the ramp. */
export const duckLevel = (ducked: boolean) => (ducked ? DUCK_LEVEL : 1)
