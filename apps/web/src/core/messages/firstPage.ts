/**
 * The newest messages of the first conversation of the page. They are requested as soon as the gateway's first state
 * arrives, perhaps long before the code that shows them; events that come meanwhile are kept for it.
 */

import type { GatewayEvent } from '@kelva/contract/gatewayEvents'
import type { ReadyPayload, ServerMessage, Snowflake } from '@kelva/contract/records'
import { useSessionStore } from '../account/session'
import { onArrival } from '../gateway/connection'
import { api, path } from '../server/api'

/** If nobody has taken the messages by then, the page shows something else. */
const KEPT_MS = 30_000

export interface FirstPage {
  channelId: Snowflake
  answer: Promise<ServerMessage[]>
  isAnswered: boolean
  /** Events between the request and its answer, which may already contain them. */
  before: GatewayEvent[]
  /** Those since the answer. */
  after: GatewayEvent[]
}

let firstPage: FirstPage | null = null
let stopWaiting = () => {}

/** Asks for the messages with the next state that the gateway sends, and again if another one follows. */
export function expectFirstPage(channelId: Snowflake): void {
  const stopListening = onArrival((name, data) => {
    if (name === 'READY') firstPage = hasMessages(data as ReadyPayload, channelId) ? ask(channelId) : null
    else firstPage?.[firstPage.isAnswered ? 'after' : 'before'].push([name, data] as GatewayEvent)
  })
  // They are for this person alone.
  const stopWatching = useSessionStore.subscribe(({ me }, { me: before }) => before && !me && stopWaiting())
  const timer = setTimeout(() => stopWaiting(), KEPT_MS)
  stopWaiting = () => {
    stopListening()
    stopWatching()
    clearTimeout(timer)
    firstPage = null
  }
}

function ask(channelId: Snowflake): FirstPage {
  // Without a limit the server sends as many as everybody else asks for.
  const answer = api.get<ServerMessage[]>(path`/channels/${channelId}/messages`)
  const page: FirstPage = { channelId, answer, isAnswered: false, before: [], after: [] }
  const note = () => {
    page.isAnswered = true
  }
  // The code that takes the page handles a failure.
  answer.then(note, note)
  return page
}

/** The page goes to the first who asks for it; null when there is none, or none yet. */
export function takeFirstPage(): FirstPage | null {
  const taken = firstPage
  if (taken) stopWaiting()
  return taken
}

function hasMessages({ communities, privateChannels }: ReadyPayload, channelId: Snowflake): boolean {
  const channels = [...privateChannels, ...communities.flatMap((community) => community.channels)]
  const type = channels.find(({ id }) => id === channelId)?.type
  return type !== undefined && ['TEXT', 'ANNOUNCEMENT', 'DM', 'GROUP_DM'].includes(type)
}
