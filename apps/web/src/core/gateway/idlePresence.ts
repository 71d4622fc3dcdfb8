import { GatewayOp } from '@kelva/contract/protocol'

const IDLE_AFTER_MS = 10 * 60_000
/** Input counts at most this often. */
const INPUT_THROTTLE_MS = 5000
const INPUT_EVENTS = ['pointerdown', 'keydown', 'wheel', 'pointermove'] as const
const CHANNEL_NAME = 'kelva-input'

interface IdlePresenceOptions {
  send: (op: number, data: unknown) => void
  /** Registers a callback for every time the connection stands, in a new session or the old one; returns its removal. */
  onConnect: (callback: (isNewSession: boolean) => void) => () => void
}

/**
 * Reports the user idle after ten minutes without input, and active again at the first input. All tabs share one gateway
 * session, so input in one of them counts for all. Returns the function that ends it.
 */
export function trackIdlePresence({ send, onConnect }: IdlePresenceOptions): () => void {
  const tabs = typeof BroadcastChannel === 'undefined' ? null : new BroadcastChannel(CHANNEL_NAME)
  let idle = false
  let lastInput = Number.NEGATIVE_INFINITY
  let timer: ReturnType<typeof setTimeout> | undefined

  const report = (value: boolean) => {
    idle = value
    send(GatewayOp.PRESENCE_UPDATE, { idle })
  }
  const arm = () => {
    clearTimeout(timer)
    if (idle) report(false)
    timer = setTimeout(report, IDLE_AFTER_MS, true)
  }
  const acceptInput = () => {
    lastInput = Date.now()
    arm()
  }
  const onInput = () => {
    if (!idle && Date.now() - lastInput < INPUT_THROTTLE_MS) return
    acceptInput()
    tabs?.postMessage('input')
  }

  for (const event of INPUT_EVENTS) addEventListener(event, onInput, { passive: true })
  if (tabs) tabs.onmessage = acceptInput
  const removeOnConnect = onConnect((isNewSession) => {
    // A new session begins as active. A resumed one keeps the last reported state, but a report after the computer's
    // sleep may have gone to a dead connection.
    if (idle || !isNewSession) report(idle)
  })
  arm()

  return () => {
    clearTimeout(timer)
    for (const event of INPUT_EVENTS) removeEventListener(event, onInput)
    removeOnConnect()
    tabs?.close()
  }
}
