/** Events of communities: who is notified, and how they remind, begin and end by the platform's clock. */
import { MINUTE_MS } from '@kelva/contract/durations'
import { EVENT_LIMITS } from '@kelva/contract/events'
import type { GatewayEventName, GatewayEvents } from '@kelva/contract/gatewayEvents'
import type { Snowflake } from '@kelva/contract/records'
import { SYSTEM_CHANNEL_FLAGS } from '@kelva/contract/tables'
import type { Platform } from './platform'
import { postMessage } from './posting'
import { seesEvent } from './rights'
import type { EventState } from './state'
import { communityBrief, eventCounts, eventView } from './views'

export class Events {
  /** The latest reminder that was sent for each event that has not begun. */
  private readonly told = new Map<Snowflake, 'soon' | 'start'>()

  constructor(private readonly platform: Platform) {
    platform.watchClock(() => this.keepTime())
  }

  reset() {
    this.told.clear()
  }

  /** Sends something about an event to everybody who may see it. */
  send<Name extends GatewayEventName>(event: EventState, t: Name, data: (userId: Snowflake) => GatewayEvents[Name]) {
    const { world, gateway } = this.platform
    const members = world.communities.get(event.communityId)?.members.keys() ?? []
    gateway.send(members, t, (userId) => (seesEvent(world, event, userId) ? data(userId) : undefined))
  }

  /** Sends the same record to everybody; fields that depend on the viewer are filled in for the creator. */
  tell(event: EventState, t: 'EVENT_CREATE' | 'EVENT_UPDATE', previousStatus?: EventState['status']) {
    const { world } = this.platform
    const record = { ...eventView(world, event, event.creatorId), previousStatus }
    this.send(event, t, (userId) => ({ ...record, counts: eventCounts(world, event.communityId, userId) }))
  }

  private setStatus(event: EventState, status: EventState['status'], fields: Partial<EventState> = {}) {
    const previousStatus = event.status
    Object.assign(event, { status, ...fields })
    this.told.delete(event.id)
    this.tell(event, 'EVENT_UPDATE', previousStatus)
  }

  start(event: EventState, startedBy = event.creatorId) {
    const { world } = this.platform
    this.setStatus(event, 'ACTIVE', { startedAt: world.iso() })
    const community = world.communities.get(event.communityId)
    const isQuiet = (community?.systemChannelFlags ?? 0) & SYSTEM_CHANNEL_FLAGS.SUPPRESS_EVENT_MESSAGES
    if (community?.systemChannelId && !isQuiet) {
      const post = { type: 'SYSTEM_EVENT_START', content: event.name } as const
      postMessage(this.platform, community.systemChannelId, startedBy, post)
    }
    this.remind(event, { phase: 'start' })
  }

  end(event: EventState) {
    this.setStatus(event, 'COMPLETED')
  }

  /** Events do not outlive the channel in which they take place. */
  channelDeleted(channelId: Snowflake) {
    for (const event of this.platform.world.events.values()) {
      if (event.channelId !== channelId) continue
      this.setStatus(event, event.status === 'COMPLETED' ? 'COMPLETED' : 'CANCELED', { channelId: null })
    }
  }

  notify(event: EventState, userId: Snowflake, type: 'EVENT_CREATED' | 'EVENT_STARTING', extra = {}) {
    const community = this.platform.world.communities.get(event.communityId)
    if (!community || !seesEvent(this.platform.world, event, userId)) return
    const { id, name, location } = event
    const about = { community: communityBrief(community), event: { id, name, location } }
    this.platform.notify(userId, { type, tab: 'events', extra, ...about })
  }

  private remind(event: EventState, extra: { phase: 'start' } | { minutes: number }) {
    this.told.set(event.id, 'phase' in extra ? 'start' : 'soon')
    for (const userId of event.interested) this.notify(event, userId, 'EVENT_STARTING', extra)
  }

  /** Does what is due. */
  private keepTime() {
    const now = this.platform.now()
    for (const event of [...this.platform.world.events.values()]) {
      if (event.status === 'SCHEDULED') this.keepPlanned(event, now)
      if (event.status !== 'ACTIVE' && (event.status !== 'SCHEDULED' || event.channelId)) continue
      const startedAt = Date.parse(event.startedAt ?? event.startsAt)
      const end = event.endsAt ? Date.parse(event.endsAt) : startedAt + EVENT_LIMITS.endsAfterMs
      if (now >= end) this.end(event)
    }
  }

  private keepPlanned(event: EventState, now: number) {
    const left = Date.parse(event.startsAt) - now
    const told = this.told.get(event.id)
    if (left > EVENT_LIMITS.reminderMs) this.told.delete(event.id)
    else if (left <= 0 && event.channelId) this.start(event)
    // An event elsewhere has to be started by hand, so people are only reminded of it.
    else if (left <= 0 && told !== 'start') this.remind(event, { phase: 'start' })
    else if (left > 0 && !told) this.remind(event, { minutes: Math.ceil(left / MINUTE_MS) })
  }

  /** If the new event begins very soon, its invitation already serves as the reminder. */
  planned(event: EventState) {
    if (Date.parse(event.startsAt) - this.platform.now() <= EVENT_LIMITS.reminderMs) this.told.set(event.id, 'soon')
  }
}
