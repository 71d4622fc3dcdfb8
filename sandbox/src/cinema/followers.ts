/** Which sessions follow which salon. Several tabs of one browser share a session and follow for themselves. */
import type { GatewayEventName, GatewayEvents } from '@kelva/contract/gatewayEvents'
import type { Snowflake } from '@kelva/contract/records'
import type { GatewaySession } from '../gateway'
import type { Platform } from '../platform'

/**
 * Counts tabs per session under each salon, so closing one tab does not cut off the session's
 * others. A session that the gateway no longer knows is dropped only when send next comes across
 * it; until then has still reports it.
 */
export class Followers {
  /** The tabs of each session, by salon. */
  private readonly tabs = new Map<Snowflake, Map<GatewaySession, number>>()

  constructor(private readonly platform: Platform) {}

  add(session: GatewaySession, salonId: Snowflake) {
    const sessions = this.tabs.get(salonId) ?? new Map<GatewaySession, number>()
    this.tabs.set(salonId, sessions.set(session, (sessions.get(session) ?? 0) + 1))
  }

  has(session: GatewaySession, salonId: Snowflake): boolean {
    return this.tabs.get(salonId)?.has(session) ?? false
  }

  /**
   * A count of 2 falls to 1 and the session stays; at 1 the session goes, and one that was never
   * added is ignored. The salon's own entry may remain empty until forget or clear.
   */
  remove(session: GatewaySession, salonId: Snowflake) {
    const sessions = this.tabs.get(salonId)
    const count = sessions?.get(session) ?? 0
    if (count > 1) sessions?.set(session, count - 1)
    else sessions?.delete(session)
  }

  send<Name extends GatewayEventName>(salonId: Snowflake, t: Name, data: GatewayEvents[Name]) {
    const { gateway } = this.platform
    const sessions = this.tabs.get(salonId)
    // A Map allows deleting the current key while its keys are walked, so no copy is needed.
    for (const session of sessions?.keys() ?? []) {
      if (gateway.sessions.has(session.id)) gateway.dispatch(session, t, data)
      else sessions?.delete(session)
    }
  }

  forget(salonId: Snowflake) {
    this.tabs.delete(salonId)
  }

  clear() {
    this.tabs.clear()
  }
}
