/** What a test does to people's media connections; an empty name means everybody. */
import type { Snowflake } from '@kelva/contract/records'

export class MediaFaults {
  /** Whose new connections are turned away, as by a server that is overloaded. */
  readonly refused = new Set<Snowflake>()
  /** Whose connections stay open but carry nothing, as on a dead network. */
  readonly silent = new Set<Snowflake>()
  /** Tokens that a person got before this time are refused. */
  readonly goodSince = new Map<Snowflake, number>()

  hits(kind: 'refused' | 'silent', userId: Snowflake): boolean {
    return this[kind].has(userId) || this[kind].has('')
  }

  clear() {
    this.refused.clear()
    this.silent.clear()
    this.goodSince.clear()
  }
}
