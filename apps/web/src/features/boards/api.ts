/** The requests of task boards and the cached reads over them. Callers say what a failure means. */

import type {
  Board,
  BoardCard,
  BoardDetail,
  BoardLabel,
  BoardList,
  BoardPriority,
  BoardSummary,
  BoardTemplate,
  CardDetail,
  MyCardsPage,
} from '@kelva/contract/boards'
import type { IsoTime, Snowflake } from '@kelva/contract/records'
import { useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { useMemo } from 'react'
import { useGatewayStore } from '../../core/realtime/store'
import { api, path } from '../../core/server/api'
import { unlessGone } from '../../core/server/unlessGone'
import { withPreviewedRights } from './previewedRights'

const MY_CARDS_PAGE_SIZE = 50

export interface ArchivedCards {
  cards: BoardCard[]
}

export interface NewBoard {
  name: string
  description: string
  template: BoardTemplate
}

export type BoardChange = Partial<Omit<Board, 'id' | 'communityId' | 'canEdit' | 'canManage'>>

/** One of them at a time. */
export type ListChange = { name: string } | { wipLimit: number | null } | { index: number }

export interface CardChange {
  title?: string
  description?: string
  priority?: BoardPriority | null
  dueAt?: IsoTime | null
  dueDone?: boolean
  labelIds?: Snowflake[]
  assigneeIds?: Snowflake[]
}

/** Whatever is read of boards is cached under one of these. */
export const boardKeys = {
  list: (communityId: Snowflake) => ['boards', communityId] as const,
  board: (boardId: Snowflake = '') => ['board', boardId] as const,
  card: (cardId: Snowflake = '') => ['board-card', cardId] as const,
  archive: (boardId: Snowflake) => ['board-archive', boardId] as const,
  mine: (withDone: boolean) => ['board-mine', withDone] as const,
  mineAll: ['board-mine'] as const,
  /** The beginning of every key of single boards, their archives and their cards. */
  contents: [['board'], ['board-archive'], ['board-card']] as const,
}

/** A card names its board, so any of its records will do. */
export type CardRef = Pick<BoardCard, 'id' | 'boardId'>

const pathOf = ({ boardId, id }: CardRef) => path`/boards/${boardId}/cards/${id}`

// ── Reads ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export const readBoards = (communityId: Snowflake, signal?: AbortSignal) =>
  api.get<BoardSummary[]>(path`/communities/${communityId}/boards`, { signal })

export function useBoards(communityId: Snowflake) {
  return useQuery({
    queryKey: boardKeys.list(communityId),
    queryFn: ({ signal }) => readBoards(communityId, signal),
  })
}

export const readBoard = (boardId: Snowflake, signal?: AbortSignal) =>
  api.get<BoardDetail>(path`/boards/${boardId}`, { signal })

export const readCard = (card: CardRef, signal?: AbortSignal) => api.get<CardDetail>(pathOf(card), { signal })

export function useBoard(boardId: Snowflake | undefined) {
  const preview = useGatewayStore((state) => state.rolePreview)
  const select = useMemo(() => preview && ((detail: BoardDetail) => withPreviewedRights(detail, preview)), [preview])
  return useQuery({
    queryKey: boardKeys.board(boardId),
    queryFn: ({ signal }) => readBoard(boardId!, signal),
    select: select ?? undefined,
    enabled: Boolean(boardId),
  })
}

export function useCard(boardId: Snowflake, cardId: Snowflake | undefined) {
  return useQuery({
    queryKey: boardKeys.card(cardId),
    queryFn: ({ signal }) => readCard({ boardId, id: cardId! }, signal),
    enabled: Boolean(cardId),
  })
}

export function useArchivedCards(boardId: Snowflake, enabled: boolean) {
  return useQuery({
    queryKey: boardKeys.archive(boardId),
    queryFn: ({ signal }) => api.get<ArchivedCards>(path`/boards/${boardId}/archive`, { signal }),
    enabled,
  })
}

/** The signed-in user's cards on all boards. */
export function useMyCards(withDone: boolean) {
  return useInfiniteQuery({
    queryKey: boardKeys.mine(withDone),
    queryFn: ({ signal, pageParam }) =>
      api.get<MyCardsPage>('/boards/@me/cards', {
        signal,
        query: { cursor: pageParam || undefined, limit: MY_CARDS_PAGE_SIZE, done: withDone ? '1' : undefined },
      }),
    initialPageParam: '',
    getNextPageParam: (last) => last.nextCursor || undefined,
  })
}

// ── Changes ─────────────────────────────────────────────────────────────────────────────────────────────────────────

export const boardsApi = {
  create: (communityId: Snowflake, board: NewBoard) =>
    api.post<BoardSummary>(path`/communities/${communityId}/boards`, board),
  patch: (boardId: Snowflake, change: BoardChange) => api.patch<Board>(path`/boards/${boardId}`, change),
  delete: (boardId: Snowflake) => unlessGone(api.delete(path`/boards/${boardId}`), 'UNKNOWN_BOARD'),

  createList: (boardId: Snowflake, name: string) => api.post<BoardList>(path`/boards/${boardId}/lists`, { name }),
  patchList: (boardId: Snowflake, listId: Snowflake, change: ListChange) =>
    api.patch(path`/boards/${boardId}/lists/${listId}`, change),
  deleteList: (boardId: Snowflake, listId: Snowflake) =>
    unlessGone(api.delete(path`/boards/${boardId}/lists/${listId}`), 'UNKNOWN_LIST'),

  createLabel: (boardId: Snowflake, label: Pick<BoardLabel, 'name' | 'color'>) =>
    api.post<BoardLabel>(path`/boards/${boardId}/labels`, label),
  deleteLabel: (boardId: Snowflake, labelId: Snowflake) =>
    unlessGone(api.delete(path`/boards/${boardId}/labels/${labelId}`), 'UNKNOWN_LABEL'),

  createCard: (boardId: Snowflake, listId: Snowflake, title: string) =>
    api.post<BoardCard>(path`/boards/${boardId}/cards`, { listId, title }),
}

/** The requests about one card. All but its deletion answer with the whole card, for `writeCard`. */
export const cardApi = {
  patch: (card: CardRef, change: CardChange) => api.patch<CardDetail>(pathOf(card), change),
  /** `index` counts the open cards of the column without this one. */
  move: (card: CardRef, listId: Snowflake, index: number) =>
    api.post<CardDetail>(`${pathOf(card)}/move`, { listId, index }),
  archive: (card: CardRef) => api.post<CardDetail>(`${pathOf(card)}/archive`),
  restore: (card: CardRef) => api.post<CardDetail>(`${pathOf(card)}/restore`),
  /** Only archived cards can be deleted. */
  delete: (card: CardRef) => unlessGone(api.delete(pathOf(card)), 'UNKNOWN_CARD'),

  attach: (card: CardRef, attachmentId: Snowflake) =>
    api.post<CardDetail>(`${pathOf(card)}/attachments`, { attachmentId }),
  detach: (card: CardRef, attachmentId: Snowflake) =>
    api.delete<CardDetail>(pathOf(card) + path`/attachments/${attachmentId}`),
  addItem: (card: CardRef, text: string) => api.post<CardDetail>(`${pathOf(card)}/checklist`, { text }),
  tickItem: (card: CardRef, itemId: Snowflake, done: boolean) =>
    api.patch<CardDetail>(pathOf(card) + path`/checklist/${itemId}`, { done }),
  removeItem: (card: CardRef, itemId: Snowflake) => api.delete<CardDetail>(pathOf(card) + path`/checklist/${itemId}`),
  comment: (card: CardRef, content: string) => api.post<CardDetail>(`${pathOf(card)}/comments`, { content }),
  removeComment: (card: CardRef, commentId: Snowflake) =>
    api.delete<CardDetail>(pathOf(card) + path`/comments/${commentId}`),
}
