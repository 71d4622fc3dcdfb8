import { BOARD_LIMITS, type CardDetail } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import type { QueryClient } from '@tanstack/react-query'
import { useGatewayStore } from '../../../core/realtime/store'
import { boardKeys, cardApi } from '../api'
import type { WriteCard } from './useCardWrite'

const MOST = { labelIds: BOARD_LIMITS.labelsPerCard, assigneeIds: BOARD_LIMITS.assigneesPerCard }

/** The newest change of each list that is still on its way. */
const changes = new Map<string, Promise<void>>()

/**
 * Puts a person or a label on a card, or takes it off. The request carries the whole list, so changes of one list follow
 * one another, and each starts from what the one before it has left.
 */
export function toggleOnCard(
  queryClient: QueryClient,
  write: WriteCard,
  card: CardDetail,
  field: keyof typeof MOST,
  id: Snowflake,
  add: boolean,
): Promise<void> {
  const key = `${field} ${card.id}`
  const actorId = useGatewayStore.getState().me?.id
  const send = async () => {
    // Somebody else has signed in while this one waited.
    if (useGatewayStore.getState().me?.id !== actorId) return
    const ids = (queryClient.getQueryData<CardDetail>(boardKeys.card(card.id)) ?? card)[field]
    const others = ids.filter((other) => other !== id)
    const next = add ? (ids.includes(id) ? ids : [...ids, id]).slice(0, MOST[field]) : others
    await write(() => cardApi.patch(card, { [field]: next }))
  }
  const change = (changes.get(key) ?? Promise.resolve()).then(send).finally(() => {
    if (changes.get(key) === change) changes.delete(key)
  })
  changes.set(key, change)
  return change
}
