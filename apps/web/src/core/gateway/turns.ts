/** When the events of the connection are applied: in turns of their own, and the most frequent ones together. */

import type { GatewayEvent } from '@kelva/contract/gatewayEvents'
import type { Snowflake } from '@kelva/contract/records'
import type { GatheredEvent } from '../realtime/store'
import { reportError } from '../server/monitoring'

/** Changes of presence, members and communities can wait this long, and hundreds may come in a second. */
const GATHER_MS = 250
/** A message that comes right after others is shown together with those that follow: at 50 a second nobody reads each. */
const MESSAGES_MS = 100

const isGathered = (event: GatewayEvent): event is GatheredEvent =>
  event[0] === 'PRESENCE_UPDATE' || event[0] === 'COMMUNITY_MEMBER_ADD' || event[0] === 'COMMUNITY_CREATE'

interface TurnOptions {
  /** The signed-in user. Data for somebody else is dropped. */
  ownerId: () => Snowflake | null
  handleDispatch: (...event: GatewayEvent) => void
  /** Writes events into the store; the screen is drawn once for all of them. */
  applyTogether: (events: readonly GatheredEvent[]) => void
  tellListeners: (event: GatewayEvent) => void
}

export function createTurns({ ownerId, handleDispatch, applyTogether, tellListeners }: TurnOptions) {
  const waiting: { event: GatewayEvent; owner: Snowflake | null }[] = []
  let isTurnComing = false
  let gathering: ReturnType<typeof setTimeout> | undefined
  let gatheringEnds = Number.POSITIVE_INFINITY
  let gatheredAt = Number.NEGATIVE_INFINITY
  let messagesAt = Number.NEGATIVE_INFINITY

  /**
   * Applies an event in a turn of its own, together with those that have come by then. React takes fifty renderings
   * without a turn between them for an endless loop: in a burst of events it would give up, and the screen would lose some.
   */
  function dispatchInTurn(name: string, data: unknown): void {
    // The server keeps to the contract. Nobody listens to names that this version does not know.
    const event = [name, data] as GatewayEvent
    waiting.push({ event, owner: ownerId() })
    const due = dueTime(event)
    // These two belong to the connection's new state, which has already been reported.
    if (name === 'READY' || name === 'RESUMED') applyWaiting()
    else if (due > performance.now()) gatherUntil(due)
    else if (!isTurnComing) {
      isTurnComing = true
      inNextTurn(applyWaiting)
    }
  }

  function dueTime(event: GatewayEvent): number {
    if (isGathered(event)) return gatheredAt + GATHER_MS
    // A hidden page's timers are slow, and notifications must not be.
    return event[0] === 'MESSAGE_CREATE' && !document.hidden ? messagesAt + MESSAGES_MS : 0
  }

  function gatherUntil(time: number): void {
    if (time >= gatheringEnds) return
    clearTimeout(gathering)
    gatheringEnds = time
    gathering = setTimeout(applyWaiting, time - performance.now())
  }

  /** Keeps the order of the events, whatever they waited for. */
  function applyWaiting(): void {
    clearTimeout(gathering)
    gatheringEnds = Number.POSITIVE_INFINITY
    isTurnComing = false
    const gathered: GatheredEvent[] = []
    for (const { event, owner } of waiting.splice(0)) {
      if (owner !== ownerId()) continue
      if (isGathered(event)) gathered.push(event)
      else {
        applyGathered(gathered.splice(0))
        if (event[0] === 'MESSAGE_CREATE') messagesAt = performance.now()
        guarded(() => handleDispatch(...event))
      }
    }
    applyGathered(gathered)
  }

  function applyGathered(events: readonly GatheredEvent[]): void {
    if (events.length === 0) return
    gatheredAt = performance.now()
    guarded(() => applyTogether(events))
    for (const event of events) guarded(() => tellListeners(event))
  }

  return { dispatchInTurn, applyWaiting }
}

/** Runs `work`; its error is only reported. */
export function guarded(work: () => void): void {
  try {
    work()
  } catch (error) {
    reportError(error)
  }
}

/** Timers are slow on a hidden page, which would delay its notifications. */
function inNextTurn(callback: () => void): void {
  const { port1, port2 } = new MessageChannel()
  port1.onmessage = () => {
    port1.close()
    callback()
  }
  port2.postMessage(null)
}
