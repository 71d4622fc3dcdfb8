import type { CardDetail } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { attemptsAt } from '../../../core/server/attempts'
import { readCard } from '../api'

interface Addition<Part> {
  /** What is added, with everything that was written or chosen. */
  asked: unknown
  listIn: (card: CardDetail) => readonly Part[]
  isIt: (part: Part) => boolean
}

/** Adds a part to a card, which is the answer. After a lost one, the same once more finds the part that is there by now. */
export function addToCard<Part extends { id: Snowflake }>(
  card: CardDetail,
  { asked, listIn, isIt }: Addition<Part>,
  request: () => Promise<CardDetail>,
): Promise<CardDetail> {
  const known = new Set(listIn(card).map(({ id }) => id))
  const find = async () => {
    const now = await readCard(card)
    return listIn(now).some((part) => !known.has(part.id) && isIt(part)) ? now : undefined
  }
  return attemptsAt(`card ${card.id}`)(asked, request, find)
}
