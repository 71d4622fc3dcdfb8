import type { MessageRecord, Snowflake } from '@kelva/contract/records'
import { nextChance, RETRIED_FOR_MS } from '../../../core/gateway/nextChance'

/** The message did not reach the server lately. */
const isWaiting = ({ local, errorCode, createdAt }: MessageRecord) =>
  local === 'failed' && errorCode === 'NETWORK' && Date.parse(createdAt) > Date.now() - RETRIED_FOR_MS

interface Outbox {
  unsentIn: (channelId: Snowflake) => MessageRecord[]
  retry: (channelId: Snowflake, key: string) => Promise<unknown>
}

/**
 * Sends messages again that did not reach the server. Each conversation for itself, so that a message that never gets
 * through holds up no other.
 */
export function createResending({ unsentIn, retry }: Outbox) {
  const running = new Map<Snowflake, Promise<void>>()

  const firstWaiting = (channelId: Snowflake) =>
    unsentIn(channelId)
      .filter(isWaiting)
      .sort((a, b) => Date.parse(a.createdAt) - Date.parse(b.createdAt))[0]

  /** In the order in which they were written, until one does not get through again. */
  async function sendWaiting(channelId: Snowflake): Promise<void> {
    for (let copy = firstWaiting(channelId); copy; copy = firstWaiting(channelId)) {
      const { key } = copy
      await retry(channelId, key)
      if (unsentIn(channelId).find((item) => item.key === key)?.errorCode === 'NETWORK') return
    }
  }

  function resend(channelId: Snowflake): Promise<void> {
    const current = running.get(channelId) ?? sendWaiting(channelId).finally(() => running.delete(channelId))
    running.set(channelId, current)
    return current
  }

  return {
    isAnyWaiting: (channelId: Snowflake) => unsentIn(channelId).some(isWaiting),
    resend,
    resendLater: (channelId: Snowflake) => void nextChance().then(() => resend(channelId)),
  }
}
