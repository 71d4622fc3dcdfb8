/** Measures whether a new message costs more in a long list than in a short one. */

import { CHANNEL, serverMessages } from '../src/core/messages/fixtures'
import { applyIncomingMessage, emptyMessageWindow, toMessageItem } from '../src/core/messages/window'

const FIRST = 100_000
const ARRIVALS = 2000

/** The median time in µs for adding a message to a list of the given length. */
function arrivalTime(length: number): number {
  const items = serverMessages(FIRST, FIRST + length - 1).map((message) => toMessageItem(message))
  const window = { ...emptyMessageWindow(CHANNEL), items, status: 'ready' as const, generation: 1 }
  const times = serverMessages(FIRST + length, FIRST + length + ARRIVALS - 1).map((message) => {
    const start = performance.now()
    applyIncomingMessage(window, message)
    return (performance.now() - start) * 1000
  })
  return times.sort((a, b) => a - b)[ARRIVALS / 2]!
}

arrivalTime(5000) // warms up
const short = arrivalTime(50)
const long = arrivalTime(5000)
const ratio = (long / short).toFixed(1)
console.log(
  `A message into a window of 5,000 messages takes ${long.toFixed(1)} µs, ${ratio} times as long as into one of 50.`,
)
