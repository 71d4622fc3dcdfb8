import { GatewayOp } from '@kelva/contract/protocol'
import { render, screen, waitFor } from '@testing-library/react'
import { useEffect, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { useGatewayStore } from '../realtime/store'
import { gateway } from './gateway'

const EVENTS = 200

/** Answers each change with one of its own, as a list does that measures what it has drawn. */
function Follower() {
  const people = useGatewayStore((state) => Object.keys(state.presences).length)
  const [measured, setMeasured] = useState(0)
  useEffect(() => setMeasured(people), [people])
  return <output>{measured}</output>
}

class FakeSocket {
  static last: FakeSocket
  onmessage: (message: { data: string }) => void = () => {}
  constructor() {
    FakeSocket.last = this
  }
  close() {}
}

test('a burst of events reaches the screen whole', async () => {
  vi.stubGlobal('BroadcastChannel', undefined)
  vi.stubGlobal('WebSocket', FakeSocket)
  render(<Follower />)
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false)
  gateway.start()
  for (let count = 1; count <= EVENTS; count++) {
    const d = { userId: String(count), status: 'online', activities: [] }
    FakeSocket.last.onmessage({ data: JSON.stringify({ op: GatewayOp.DISPATCH, t: 'PRESENCE_UPDATE', d, s: count }) })
    // Time to draw, and no turn for anything else.
    for (let step = 0; step < 5; step++) await Promise.resolve()
  }
  await waitFor(() => expect(screen.getByRole('status').textContent).toBe(String(EVENTS)))
  gateway.stop()
  vi.unstubAllGlobals()
})
