import { GatewayOp } from '@kelva/contract/protocol'
import type { Snowflake } from '@kelva/contract/records'
import { ACTIVITY_HEARTBEAT_MS, ACTIVITY_RECENT_MS, getPlatformConfig } from '../../core/server/platformConfig'
import { useVoiceSessionStore } from '../../core/voice/session'

const INPUT_EVENTS = ['pointerdown', 'keydown', 'wheel', 'pointermove'] as const

export interface ActivityHeartbeatPayload {
  focused: boolean
  input: boolean
  speaking: boolean
}

interface ActivityHeartbeatOptions {
  send: (op: number, data: unknown) => void
  myId: () => Snowflake | null
  enabled?: () => boolean
  win?: Window
  doc?: Document
  now?: () => number
}

/**
 * While the user is in a community's voice room, reports to the server once a minute whether they are active. Only the
 * server decides what that earns. Returns the function that ends it.
 */
export function startActivityHeartbeat({
  send,
  myId,
  enabled = () => getPlatformConfig().economy.heartbeat,
  win = window,
  doc = document,
  now = Date.now,
}: ActivityHeartbeatOptions): () => void {
  let lastInput = now()
  let lastSpeech = 0
  const isRecent = (moment: number) => now() - moment < ACTIVITY_RECENT_MS
  const onInput = () => {
    lastInput = now()
  }
  const tick = () => {
    const { status, isCall } = useVoiceSessionStore.getState()
    if (!enabled() || status !== 'connected' || isCall) return
    const payload: ActivityHeartbeatPayload = {
      focused: doc.hasFocus(),
      input: isRecent(lastInput),
      speaking: isRecent(lastSpeech),
    }
    send(GatewayOp.ACTIVITY_HEARTBEAT, payload)
  }

  for (const event of INPUT_EVENTS) win.addEventListener(event, onInput, { passive: true })
  const unsubscribe = useVoiceSessionStore.subscribe((voice, previous) => {
    const id = myId()
    if (id && voice.speaking[id]) lastSpeech = now()
    if (voice.status === 'connected' && previous.status !== 'connected') tick()
  })
  const timer = setInterval(tick, ACTIVITY_HEARTBEAT_MS)

  return () => {
    clearInterval(timer)
    unsubscribe()
    for (const event of INPUT_EVENTS) win.removeEventListener(event, onInput)
  }
}
