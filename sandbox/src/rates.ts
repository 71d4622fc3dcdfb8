/** Counts what people do, so that nobody does it too often. */
export class Rates {
  private readonly times = new Map<string, number[]>()

  constructor(private readonly now: () => number) {}

  /** Counts one more, or returns how many milliseconds are left until it is allowed. */
  take(key: string, { limit, windowMs }: { limit: number; windowMs: number }): number {
    const now = this.now()
    const recent = (this.times.get(key) ?? []).filter((at) => at > now - windowMs)
    const oldest = recent.length >= limit ? recent[0] : undefined
    if (oldest === undefined) recent.push(now)
    this.times.set(key, recent)
    return oldest === undefined ? 0 : oldest + windowMs - now
  }

  clear() {
    this.times.clear()
  }
}
