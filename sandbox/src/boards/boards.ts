/** Task boards as each person sees them, who may do what there, and what the platform does with cards by itself. */

import {
  type Board,
  type BoardCard,
  type BoardDetail,
  type BoardSummary,
  type BoardTemplate,
  type CardDetail,
  type CardFile,
  type CardHistoryEntry,
  compareCardPosition,
} from '@kelva/contract/boards'
import { DAY_MS } from '@kelva/contract/durations'
import type { Snowflake, UserNotification } from '@kelva/contract/records'
import type { RoleColor } from '@kelva/tokens/roleColors'
import type { Platform } from '../platform'
import { allows, communityRights } from '../rights'
import type { BoardState, CardState, CommunityState, World } from '../state'
import { attachmentView, communityBrief, userView } from '../views'

/** Room between neighbouring cards, so that one more fits without moving the others. */
const POSITION_GAP = 1024
/** Halving the room between two cards again and again uses it up. */
const SMALLEST_GAP = 1e-3

// ── Rights ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface BoardRights {
  /**
   * Without this the other three are false as well.
   */
  see: boolean
  /** Writing comments, and what assignees may do with their cards. */
  takePart: boolean
  /**
   * Changing anybody's cards, not just those assigned to oneself.
   */
  edit: boolean
  manage: boolean
}

const NOTHING: BoardRights = { see: false, takePart: false, edit: false, manage: false }

/**
 * Sight is decided first, and whoever lacks it gets nothing else. With viewAll off, viewRoleIds
 * [A] and editRoleIds [B], a member who holds only B gets NOTHING, since a role for editing does
 * not open the board.
 */
export function boardRights(world: World, board: BoardState, userId: Snowflake): BoardRights {
  const community = world.communities.get(board.communityId)
  const member = community?.members.get(userId)
  if (!community || !member) return NOTHING
  const holdsOne = (roleIds: readonly Snowflake[]) => roleIds.some((roleId) => member.roleIds.includes(roleId))
  // Members still pending manage nothing, whatever their roles allow.
  const manage = allows(communityRights(world, community, userId), 'MANAGE_BOARDS') && !member.pending
  if (!manage && !board.viewAll && !holdsOne(board.viewRoleIds)) return NOTHING
  // A timeout in the past counts as none, so it needs no clearing to end here.
  const isTimedOut = member.timeoutUntil !== null && Date.parse(member.timeoutUntil) > world.now()
  const takePart = !member.pending && !isTimedOut
  // Managers edit by that right alone. Others need takePart too, so a timeout or pending
  // membership takes editing away but leaves the board readable.
  return { see: true, takePart, edit: manage || (takePart && (board.editAll || holdsOne(board.editRoleIds))), manage }
}

const audienceOf = (world: World, board: BoardState): Set<Snowflake> => {
  const members = world.communities.get(board.communityId)?.members.keys() ?? []
  return new Set([...members].filter((userId) => boardRights(world, board, userId).see))
}

/** Runs a change of a board and tells everybody who sees it, or did until now. */
export function changingBoard<Result>(
  platform: Platform,
  board: BoardState,
  change: () => Result,
  cardId?: Snowflake,
): Result {
  // This has to be read before the change, since afterwards nobody can tell who has just lost
  // sight of the board. The change must be synchronous: with a promise, the second audience would
  // be read before the work is done. If it throws, nothing is sent.
  const before = audienceOf(platform.world, board)
  const result = change()
  const { id: boardId, communityId } = board
  // A change may delete the board, and then only those who saw it before are told.
  const audience = platform.world.boards.has(boardId) ? audienceOf(platform.world, board) : []
  platform.gateway.send(new Set([...before, ...audience]), 'BOARD_UPDATE', { communityId, boardId, cardId })
  return result
}

/** Call the returned function after rights have changed: it tells everybody whose rights differ to load them again. */
export function watchBoardRights({ world, gateway }: Platform, community: CommunityState): () => void {
  // Only members with a session are noted, since the message merely asks a running client to load
  // again. Rights are kept as text so that they compare by value.
  const rights = () =>
    [...world.boards.values()]
      .filter(({ communityId }) => communityId === community.id)
      .flatMap((board) =>
        [...community.members.keys()]
          .filter((userId) => gateway.sessionsOf(userId).length > 0)
          .map((userId) => ({ board, userId, text: JSON.stringify(boardRights(world, board, userId)) })),
      )
  // Taken at once, when the watch begins, so the call has to come before the rights are touched.
  const before = rights()
  return () => {
    // Goes through the members noted earlier and not the present ones. Somebody removed in between
    // now gets NOTHING, which differs from before if they saw the board, and so is told too.
    for (const { board, userId, text } of before) {
      if (JSON.stringify(boardRights(world, board, userId)) === text) continue
      gateway.send([userId], 'BOARD_UPDATE', { communityId: community.id, boardId: board.id })
    }
  }
}

// ── Views ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export const openCards = (board: BoardState): CardState[] =>
  [...board.cards.values()].filter((card) => !card.archivedAt)

/**
 * Returns a new array in display order, which callers may rearrange without touching the board.
 */
export const cardsOf = (board: BoardState, listId: Snowflake): CardState[] =>
  openCards(board)
    .filter((card) => card.listId === listId)
    .sort(compareCardPosition)

/**
 * Lists, labels and cards are taken out and everything else is passed on, so a field newly added
 * to BoardState reaches clients unless it is removed here.
 */
export function boardView(world: World, board: BoardState, userId: Snowflake): Board {
  const { lists: _lists, labels: _labels, cards: _cards, ...fields } = board
  const { edit, manage } = boardRights(world, board, userId)
  return { ...fields, canEdit: edit, canManage: manage }
}

/**
 * Both numbers cover open cards only; an archived card no longer counts for its assignee either.
 */
export function boardSummary(board: BoardState, userId: Snowflake): BoardSummary {
  const open = openCards(board)
  const { id, name, description, viewAll } = board
  const myCards = open.filter((card) => card.assigneeIds.includes(userId)).length
  return { id, name, description, viewAll, openCards: open.length, myCards }
}

/**
 * Long contents shrink to counts and a flag, while history and the reminder state stay out
 * altogether. Any other field of CardState goes to the client as it is.
 */
export function cardView(card: CardState): BoardCard {
  const { description, checklistItems, commentList, activity: _activity, files, reminded: _reminded, ...fields } = card
  return {
    ...fields,
    checklist: { done: checklistItems.filter(({ done }) => done).length, total: checklistItems.length },
    comments: commentList.length,
    attachments: files.length,
    hasDescription: description !== '',
  }
}

/**
 * Names each person once, however often the id occurs. Empty ids are skipped, such as the actor of
 * an entry that the platform made by itself.
 */
const usersNamed = (world: World, ids: Iterable<Snowflake | null | undefined>) =>
  [...new Set(ids)].flatMap((userId) => (userId ? [userView(world, userId)] : []))

export function boardDetail(world: World, board: BoardState, userId: Snowflake): BoardDetail {
  const cards = openCards(board)
  return {
    board: boardView(world, board, userId),
    lists: board.lists,
    cards: cards.map(cardView),
    labels: board.labels,
    users: usersNamed(
      world,
      cards.flatMap((card) => card.assigneeIds),
    ),
  }
}

export function cardDetail(world: World, card: CardState): CardDetail {
  const { description, checklistItems, commentList, activity } = card
  // A file whose attachment is no longer known is left out of the list.
  const attachmentList: CardFile[] = card.files.flatMap(({ attachmentId, createdAt }) => {
    const file = world.attachments.get(attachmentId)
    return file ? [{ ...attachmentView(file), uploaderId: file.ownerId, createdAt }] : []
  })
  // Everybody whose id appears in the detail has to be named here, including people whom a history
  // entry is about and not just those who acted.
  const users = usersNamed(world, [
    ...card.assigneeIds,
    ...commentList.map(({ authorId }) => authorId),
    ...activity.flatMap(({ actorId, data }) => [actorId, data.userId]),
    ...attachmentList.map(({ uploaderId }) => uploaderId),
  ])
  return { ...cardView(card), description, checklistItems, commentList, activity, attachmentList, users }
}

// ── New boards and cards ────────────────────────────────────────────────────────────────────────────────────────────

const TEMPLATES: Record<BoardTemplate, { lists: string[]; labels: [string, RoleColor][] }> = {
  empty: { lists: ['Yapılacak'], labels: [] },
  basic: { lists: ['Yapılacak', 'Yapılıyor', 'Bitti'], labels: [] },
  software: {
    lists: ['Fikirler', 'Yapılacak', 'Yapılıyor', 'İncelemede', 'Bitti'],
    labels: [
      ['Hata', 'role-coral'],
      ['Özellik', 'role-blue'],
      ['İyileştirme', 'role-mint'],
    ],
  },
}

/**
 * Given fields come last and so override the defaults, for instance to create a board that only
 * some roles see. The template is taken out first, so it is not stored on the board.
 */
export function createBoard(
  world: World,
  communityId: Snowflake,
  { template, ...fields }: { name: string; description: string; template: BoardTemplate } & Partial<BoardState>,
): BoardState {
  const { lists, labels } = TEMPLATES[template]
  const board: BoardState = {
    id: world.newId(),
    communityId,
    viewAll: true,
    viewRoleIds: [],
    editAll: true,
    editRoleIds: [],
    lists: lists.map((name) => ({ id: world.newId(), name, wipLimit: null })),
    labels: labels.map(([name, color]) => ({ id: world.newId(), name, color })),
    cards: new Map(),
    ...fields,
  }
  world.boards.set(board.id, board)
  return board
}

/** A new card is added behind the others of its column. */
export function createCard(
  world: World,
  board: BoardState,
  { creatorId, ...fields }: { listId: Snowflake; title: string; creatorId: Snowflake } & Partial<CardState>,
  at = world.now(),
): CardState {
  // The position of 0 only holds until placeCard sets the real one a few lines on.
  const card: CardState = {
    id: world.newId(at),
    boardId: board.id,
    position: 0,
    priority: null,
    dueAt: null,
    dueDone: false,
    labelIds: [],
    assigneeIds: [],
    archivedAt: null,
    description: '',
    checklistItems: [],
    commentList: [],
    activity: [],
    files: [],
    reminded: 'none',
    ...fields,
  }
  board.cards.set(card.id, card)
  // The size of the whole board is at least the number of other cards in the column, so this index
  // means the end. The first card lands between 0 and 2048, at 1024, and the second between 1024
  // and 3072, at 2048.
  placeCard(board, card, card.listId, board.cards.size)
  const list = board.lists.find(({ id }) => id === card.listId)?.name
  // The name of the column is written down as text, so the entry still reads right after the
  // column is renamed or deleted.
  remember(world, card, creatorId, 'created', { list }, at)
  return card
}

// ── Cards ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export function remember(
  world: World,
  card: CardState,
  actorId: Snowflake | null,
  kind: CardHistoryEntry['kind'],
  data: CardHistoryEntry['data'] = {},
  at = world.now(),
) {
  // The newest entry comes first.
  card.activity.unshift({ id: world.newId(at), kind, actorId, data, createdAt: world.iso(at) })
}

/** Puts a card at a place among the open cards of a column, counted without it; behind the last where there is none. */
export function placeCard(board: BoardState, card: CardState, listId: Snowflake, index: number) {
  // The card itself is left out, so that moving it within its column counts places as if it had
  // been lifted out. The index must not be negative.
  const others = cardsOf(board, listId).filter((other) => other !== card)
  const place = Math.min(index, others.length)
  // Nothing before the card counts as 0, so positions stay above zero.
  const before = others[place - 1]?.position ?? 0
  // With nothing behind it, the card lands one full gap after the last one.
  const after = others[place]?.position ?? before + 2 * POSITION_GAP
  card.listId = listId
  card.position = (before + after) / 2
  // Usually only the moved card changes. From a gap of 1024, twenty moves into the same spot leave
  // about 0.00098, which is below the smallest gap, so the 21st goes on to renumber the column.
  if (after - before > SMALLEST_GAP) return
  others.splice(place, 0, card)
  // Open cards get 1024, 2048, 3072 and so on in their new order. Archived ones are not among them
  // and keep their old positions.
  for (const [index, other] of others.entries()) other.position = (index + 1) * POSITION_GAP
}

export function tellAbout(
  platform: Platform,
  board: BoardState,
  card: CardState,
  userIds: Iterable<Snowflake>,
  type: 'BOARD_ASSIGNED' | 'BOARD_COMMENT' | 'BOARD_DUE',
  more: { actorId?: Snowflake; phase?: 'soon' | 'overdue' } = {},
) {
  const { world } = platform
  const community = world.communities.get(board.communityId)
  if (!community) return
  // The actor is sent as a user view, so only the phase is left to go into extra.
  const { actorId, ...extra } = more
  const notification: Pick<UserNotification, 'type' | 'tab'> & Partial<UserNotification> = {
    type,
    tab: 'system',
    actor: actorId ? userView(world, actorId) : null,
    community: communityBrief(community),
    extra: { boardId: board.id, boardName: board.name, cardId: card.id, cardTitle: card.title, ...extra },
  }
  for (const userId of userIds) {
    // Nobody is notified of what they did themselves. Rights are checked for each recipient,
    // because an assignee may have lost sight of the board since, and the notification would
    // reveal the card's title.
    if (userId !== actorId && boardRights(world, board, userId).see) platform.notify(userId, notification)
  }
}

/** Assignees are notified of a due date a day before it comes, and when it has come. */
export function remindOfDueCards(platform: Platform) {
  // Can run as often as needed: the phase kept on each card ensures that the same one is not
  // announced twice.
  for (const board of platform.world.boards.values()) {
    for (const card of board.cards.values()) {
      // Overdue is the last phase. A card marked so stays silent, even with a new date, until
      // reminded is set back.
      if (!card.dueAt || card.dueDone || card.archivedAt || card.reminded === 'overdue') continue
      const left = Date.parse(card.dueAt) - platform.now()
      // With 30 hours left the phase is none, with 23 it is soon, and from the due moment on it is
      // overdue. If the last day passes between two runs, soon is skipped.
      const phase = left <= 0 ? 'overdue' : left <= DAY_MS ? 'soon' : 'none'
      if (phase === 'none' || phase === card.reminded) continue
      // Noted even when the card has no assignees, so somebody assigned later does not hear of a
      // phase that has already been handled.
      card.reminded = phase
      tellAbout(platform, board, card, card.assigneeIds, 'BOARD_DUE', { phase })
    }
  }
}
