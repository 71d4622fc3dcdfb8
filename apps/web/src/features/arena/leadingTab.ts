/**
 * Every tab hears that a team is ready for the user, and each would take them into its room and its voice. One does: the
 * tab in which they said yes, else one that they see, else any.
 */
import { useSessionStore } from '../../core/account/session'
import type { Snowflake } from '../../core/records'

/** How much later than the tab of the answer the others ask. */
const VISIBLE_DELAY_MS = 250
const HIDDEN_DELAY_MS = 750

let hasAccepted = false

/** Remembers whether the user has just said yes to a team in this tab. */
export function setAcceptedHere(accepted: boolean): void {
  hasAccepted = accepted
}

const myId = () => useSessionStore.getState().me?.id

/** Whether it is for the caller to lead the user into the room. One caller in the whole browser hears yes for a room. */
export async function isLeadingTab(sessionId: Snowflake): Promise<boolean> {
  const userId = myId()
  const delay = hasAccepted ? 0 : document.hidden ? HIDDEN_DELAY_MS : VISIBLE_DELAY_MS
  hasAccepted = false
  if (delay > 0) await new Promise((resolve) => setTimeout(resolve, delay))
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
