/**
 * Every tab hears that a team is ready for the user, and each would take them into its room and its voice. One does: the
 * tab in which they said yes, else one that they see, else any.
 */

import type { Snowflake } from '@kelva/contract/records'
import { useSessionStore } from '../../core/account/session'
import { useGatewayStore } from '../../core/realtime/store'

/** How much later than the tab of the answer the others ask. By then another device of the user is in the team's voice. */
const VISIBLE_DELAY_MS = 1500
const HIDDEN_DELAY_MS = 2000

let hasAccepted = false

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

/** Whether it is for the caller to lead the user into the room. One caller in the whole browser hears yes for a room. */
export async function isLeadingTab(sessionId: Snowflake): Promise<boolean> {
  const userId = myId()
  const delay = hasAccepted ? 0 : document.hidden ? HIDDEN_DELAY_MS : VISIBLE_DELAY_MS
  hasAccepted = false
  if (delay > 0) {
    const room = myVoiceRoom()
    await new Promise((resolve) => setTimeout(resolve, delay))
    const joined = myVoiceRoom()
    // Joining here as well would cut them off there. Whoever has only hung up meanwhile is on no way of their own.
    if (joined && joined !== room) return false
  }
  return myId() === userId && (await claim(`kelva-arena-room-${sessionId}`))
}

async function claim(name: string): Promise<boolean> {
  if (!navigator.locks) return true
  return new Promise((resolve) => {
    navigator.locks
      .request(name, { ifAvailable: true }, (lock) => {
        resolve(lock !== null)
        // Kept until the page goes: the timers of hidden tabs may be a minute late.
        return lock ? new Promise<never>(() => {}) : undefined
      })
      // Browsers that refuse locks here leave every tab to itself.
      .catch(() => resolve(true))
  })
}
