/**
 * Every tab learns that a team is ready for the user, but only one may take them into its room and voice: the tab in
 * which they accepted, else a visible one, else any.
 */

import { MINUTE_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import { useSessionStore } from '../../core/account/session'
import { useGatewayStore } from '../../core/realtime/store'

/** How much later the other tabs ask than the one with the answer. By then another device may have joined the voice. */
const VISIBLE_DELAY_MS = 1500
const HIDDEN_DELAY_MS = 2000
/** By then the timers of hidden tabs, which may be a minute late, have ended. Later, the same team may be joined again. */
const CLAIM_MS = 2 * MINUTE_MS

let hasAccepted = false
/** The teams to which this tab has led the user. */
const claimed = new Set<Snowflake>()

/** Remembers whether the user has just said yes to a team in this tab. */
export function setAcceptedHere(accepted: boolean): void {
  hasAccepted = accepted
}

const myId = () => useSessionStore.getState().me?.id

/** The voice room or call in which the user is, on whatever device. */
function myVoiceRoom(): Snowflake | undefined {
  const userId = myId()
  const rooms = Object.entries(useGatewayStore.getState().voice)
  return userId && rooms.find(([, states]) => states[userId])?.[0]
}

/** Whether the caller may lead the user into the room. In the whole browser, only one caller per room may. */
export async function isLeadingTab(sessionId: Snowflake): Promise<boolean> {
  const userId = myId()
  const isAnswerHere = hasAccepted
  const delay = isAnswerHere ? 0 : document.hidden ? HIDDEN_DELAY_MS : VISIBLE_DELAY_MS
  hasAccepted = false
  if (delay > 0) {
    const room = myVoiceRoom()
    await new Promise((resolve) => setTimeout(resolve, delay))
    const joined = myVoiceRoom()
    // Joining here would cut the user off in another room. If they have only hung up, they can be led.
    if (joined && joined !== room) return false
  }
  if (myId() !== userId) return false
  const isFirst = await claim(`kelva-arena-room-${sessionId}`)
  if (isFirst) claimed.add(sessionId)
  // Whoever has left the team may join it again at once.
  return isFirst || (isAnswerHere && claimed.has(sessionId))
}

async function claim(name: string): Promise<boolean> {
  if (!navigator.locks) return true
  return new Promise((resolve) => {
    navigator.locks
      .request(name, { ifAvailable: true }, (lock) => {
        resolve(lock !== null)
        return lock ? new Promise((end) => setTimeout(end, CLAIM_MS)) : undefined
      })
      // Browsers that refuse locks here leave every tab to itself.
      .catch(() => resolve(true))
  })
}
