import type { Snowflake } from '@kelva/contract/records'

/** Somebody must speak, or be silent, for this long before it is shown. */
const SETTLE_MS = 150

/** Removes the flicker from reports about who speaks. */
export class SpeakingDebouncer {
  private readonly raw = new Map<Snowflake, boolean>()
  private readonly shown = new Set<Snowflake>()
  private readonly timers = new Map<Snowflake, ReturnType<typeof setTimeout>>()

  constructor(
    private readonly onChange: (speaking: Readonly<Record<Snowflake, true>>) => void,
    private readonly delayMs = SETTLE_MS,
  ) {}

  set(userId: Snowflake, isSpeaking: boolean): void {
    if (this.raw.get(userId) === isSpeaking) return
    this.raw.set(userId, isSpeaking)
    clearTimeout(this.timers.get(userId))
    if (this.shown.has(userId) === isSpeaking) return
    const show = () => {
      if (isSpeaking) this.shown.add(userId)
      else this.shown.delete(userId)
      this.emit()
    }
    this.timers.set(userId, setTimeout(show, this.delayMs))
  }

  /** Takes the list of all people who speak now, except one person whose flag has another source. */
  setActiveSpeakers(userIds: readonly Snowflake[], except: Snowflake | null = null): void {
    for (const userId of this.raw.keys()) {
      if (userId !== except && !userIds.includes(userId)) this.set(userId, false)
    }
    for (const userId of userIds) {
      if (userId !== except) this.set(userId, true)
    }
  }

  remove(userId: Snowflake): void {
    clearTimeout(this.timers.get(userId))
    this.timers.delete(userId)
    this.raw.delete(userId)
    if (this.shown.delete(userId)) this.emit()
  }

  clear(): void {
    for (const timer of this.timers.values()) clearTimeout(timer)
    this.timers.clear()
    this.raw.clear()
    if (this.shown.size === 0) return
    this.shown.clear()
    this.emit()
  }

  private emit(): void {
    this.onChange(Object.freeze(Object.fromEntries([...this.shown].sort().map((userId) => [userId, true as const]))))
  }
}
