/** How changes of cards affect the cached boards. The gateway reports each change a moment later, see `realtime.ts`. */

import type { BoardCard, BoardDetail, CardDetail } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import type { QueryClient } from '@tanstack/react-query'
import { useGatewayStore } from '../../core/realtime/store'
import { updateCachedData } from '../../core/server/cachedData'
import { boardKeys, type CardRef } from './api'

/** A whole card as its board lists it. */
export function cardSummary(card: CardDetail): BoardCard {
  const { description, checklistItems, commentList, activity, attachmentList, users, ...summary } = card
  return summary
}

/** Puts a card on its cached board, replacing an earlier copy. */
export function putCard(queryClient: QueryClient, card: BoardCard): void {
  changeCards(queryClient, card, (others) => [...others, card])
}

/** The newest activity of others on a card. Of two copies, the one with the newer activity is the newer copy. */
function newestOfOthers({ activity, commentList }: CardDetail): Snowflake {
  const me = useGatewayStore.getState().me?.id
  const left = [
    ...activity.filter(({ actorId }) => actorId !== me),
    ...commentList.filter((one) => one.authorId !== me),
  ]
  return left.reduce((newest, { id }) => (compareIdStrings(id, newest) > 0 ? id : newest), '')
}

/** Takes in the answer of every change to a card; the promise resolves when the screens may show it. */
export async function writeCard(queryClient: QueryClient, card: CardDetail): Promise<void> {
  const queryKey = boardKeys.card(card.id)
  const before = queryClient.getQueryData<CardDetail>(queryKey)
  const readAgain = () =>
    Promise.all(
      [queryKey, boardKeys.board(card.boardId)].map((old) => queryClient.invalidateQueries({ queryKey: old })),
    )
  // The answer is late: others' newer changes are shown already, and only a new read has both.
  if (before && compareIdStrings(newestOfOthers(before), newestOfOthers(card)) > 0) return void (await readAgain())
  // A running read began before this change, and would undo it.
  void queryClient.cancelQueries({ queryKey })
  queryClient.setQueryData(queryKey, card)

  updateCachedData<BoardDetail>(queryClient, { queryKey: boardKeys.board(card.boardId) }, (detail) => {
    const shown = detail.cards.find(({ id }) => id === card.id)
    const cards = detail.cards.filter(({ id }) => id !== card.id)
    if (!card.archivedAt) {
      // After a move the board numbers its cards itself until it is fetched again. A card that stayed where the server
      // had it stays where the board shows it.
      const stayed = shown?.listId === card.listId && before?.position === card.position
      cards.push({ ...cardSummary(card), position: stayed ? shown.position : card.position })
    }
    const known = new Set(detail.users.map(({ id }) => id))
    const newcomers = card.users.filter(({ id }) => !known.has(id))
    return { ...detail, cards, users: newcomers.length > 0 ? [...detail.users, ...newcomers] : detail.users }
  })
  // The card does not contain everything that others do.
  void readAgain()
}

/** Forgets a card that has been deleted. */
export function dropCard(queryClient: QueryClient, card: CardRef): void {
  changeCards(queryClient, card, (others) => others)
  queryClient.removeQueries({ queryKey: boardKeys.card(card.id) })
  void queryClient.invalidateQueries({ queryKey: boardKeys.archive(card.boardId) })
}

function changeCards(queryClient: QueryClient, card: CardRef, change: (others: BoardCard[]) => BoardCard[]): void {
  updateCachedData<BoardDetail>(queryClient, { queryKey: boardKeys.board(card.boardId) }, (detail) => ({
    ...detail,
    cards: change(detail.cards.filter(({ id }) => id !== card.id)),
  }))
}
