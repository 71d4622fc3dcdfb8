/** Measures the two events whose costs grow with the account: a new session, and one message in it. */

import type { ReadyPayload } from '@kelva/contract/records'
import { channelsOfCommunity } from '../src/core/realtime/channelIndex'
import { selectChannelTree } from '../src/core/realtime/channels'
import { channelOf, communityOf, partialEvent, readyOf, roleOf } from '../src/core/realtime/fixtures'
import { useGatewayStore } from '../src/core/realtime/store'
import { selectCommunityUnread } from '../src/core/realtime/views'

const COMMUNITIES = 100
const CHANNELS_PER_COMMUNITY = 50
const ROLES_PER_COMMUNITY = 20
const ROUNDS = 40

let lastId = 7_000_000_000_000_000_000n
const nextId = () => String(++lastId)

function largeAccount(): ReadyPayload {
  const communities = Array.from({ length: COMMUNITIES }, () => {
    const id = nextId()
    return communityOf(id, {
      roles: [roleOf(id, { isEveryone: true }), ...Array.from({ length: ROLES_PER_COMMUNITY }, () => roleOf(nextId()))],
      channels: Array.from({ length: CHANNELS_PER_COMMUNITY }, (_, position) =>
        channelOf(id, nextId(), { position, lastMessageId: nextId() }),
      ),
    })
  })
  const readStates = communities.flatMap(({ channels }) =>
    channels.map(({ id, lastMessageId }) => ({ channelId: id, lastReadMessageId: lastMessageId, mentionCount: 0 })),
  )
  return readyOf({ communities, readStates })
}

/** The median of several runs in ms; the first ones are for warming up. */
function measure(run: () => void): number {
  const times = Array.from({ length: ROUNDS }, () => {
    const start = performance.now()
    run()
    return performance.now() - start
  })
  return times.slice(ROUNDS / 4).sort((a, b) => a - b)[Math.floor((ROUNDS * 3) / 8)]!
}

const text = JSON.stringify(largeAccount())
const payload = JSON.parse(text) as ReadyPayload
const { apply } = useGatewayStore.getState()

// What the rail and an open sidebar read after every event.
const open = payload.communities[0]!
const look = () => {
  const state = useGatewayStore.getState()
  for (const { id } of payload.communities) selectCommunityUnread(state, id)
  selectChannelTree(state, open.id)
}

const parsing = measure(() => JSON.parse(text))
const ready = measure(() => apply('READY', payload))
look()
const channels = channelsOfCommunity(useGatewayStore.getState().channels, open.id)
let turn = 0
const message = measure(() => {
  const channelId = channels[turn++ % channels.length]!.id
  apply(...partialEvent('MESSAGE_CREATE', { id: nextId(), channelId, author: null }))
  look()
})

const report = (name: string, time: number) =>
  console.log(
    `${name.padEnd(58)} ${time.toFixed(2).padStart(7)} ms  ${(time / parsing).toFixed(3).padStart(7)} × parsing`,
  )

console.log(
  `An account with ${COMMUNITIES * CHANNELS_PER_COMMUNITY} channels; READY is ${(text.length / 1e6).toFixed(1)} MB of JSON.`,
)
report('Parsing READY', parsing)
report('Applying READY', ready)
report('One message, with the rail and a sidebar looking at it', message)
