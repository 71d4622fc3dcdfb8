import type { ArenaQueueState } from '@kelva/contract/arena'
import { holdsLink } from '@kelva/contract/linkText'
import { formatDuration } from '@kelva/ui'

/** Hosts of other chat services whose invitations count as links everywhere. */
const INVITE_HOSTS = (import.meta.env.VITE_INVITE_HOSTS ?? '')
  .split(',')
  .map((host: string) => host.trim().toLowerCase())
  .filter(Boolean)

/**
 * The queue's state to keep when a whole one arrives that may be older than the proposal on the screen: a team that
 * still waits for answers stays.
 */
export function mergeQueueProposal(
  cached: ArenaQueueState | undefined,
  fresh: ArenaQueueState,
  now: number = Date.now(),
): ArenaQueueState {
  const proposal = cached?.proposal
  if (fresh.proposal || proposal?.status !== 'PENDING' || Date.parse(proposal.expiresAt) <= now) return fresh
  return { ...fresh, proposal }
}

/** A running clock: 0:59, 12:00, 1:02:05. A second counts once it is over. */
export const formatMatchDuration = (ms: number): string => formatDuration(ms / 1000)

/** Whether a text holds an address or something that looks like one. */
export function hasLink(text: string): boolean {
  return holdsLink(text) || INVITE_HOSTS.some((host) => text.toLowerCase().includes(host))
}
