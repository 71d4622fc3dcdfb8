import type { Quest, QuestBlockReason } from '@kelva/contract/market'
import { webLink } from '@kelva/ui/webLink'

export type QuestAction =
  | { kind: 'claim' }
  /** The user has to open the sponsor's page, and come back. */
  | { kind: 'visit'; address: string }
  | { kind: 'return' }
  | { kind: 'blocked'; reason: QuestBlockReason }

/** The one action that a quest needs from the user now. */
export function questAction({
  blocked,
  goalType,
  linkUrl,
  visitStartedAt,
}: Pick<Quest, 'blocked' | 'goalType' | 'linkUrl' | 'visitStartedAt'>): QuestAction {
  if (!blocked) return { kind: 'claim' }
  const address = goalType === 'LINK_CLICK_AND_RETURN' && webLink(linkUrl)
  if (address && blocked.reason === 'incomplete') {
    return visitStartedAt ? { kind: 'return' } : { kind: 'visit', address }
  }
  return { kind: 'blocked', reason: blocked.reason }
}
