/** Task boards with their columns and labels. Their cards are `boardCards`. */
import {
  BoardPatch,
  CreateBoardRequest,
  CreateListRequest,
  LabelRequest,
  ListPatch,
} from '@kelva/contract/boardRequests'
import { BOARD_LIMITS } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import {
  boardDetail,
  boardRights,
  boardSummary,
  boardView,
  cardsOf,
  cardView,
  changingBoard,
  createBoard,
} from '../boards/boards'
import { body, type Family, me, param } from '../http'
import type { Platform } from '../platform'
import { conflict, limitReached, missingPermission, unknown } from '../refusals'
import { requireCommunity } from '../rights'
import type { BoardState } from '../state'

/** People who may not see a board do not learn that it exists. */
export function requireBoard(platform: Platform, boardId: Snowflake, userId: Snowflake) {
  const board = platform.world.boards.get(boardId)
  if (!board) throw unknown('BOARD')
  // The rights are returned with the board, so callers check edit, takePart or manage themselves.
  // This function only guarantees that the board can be seen.
  const rights = boardRights(platform.world, board, userId)
  if (!rights.see) throw unknown('BOARD')
  return { board, rights }
}

/**
 * Two different refusals are possible: a board the caller can't see is reported as unknown, while
 * one they see but may not manage is refused for the missing permission.
 */
function requireManaged(platform: Platform, boardId: Snowflake, userId: Snowflake): BoardState {
  const { board, rights } = requireBoard(platform, boardId, userId)
  if (!rights.manage) throw missingPermission('MANAGE_BOARDS')
  return board
}

export const boards: Family = (app, platform) => {
  // The world keeps the boards of all communities in one map, so those of a single community are
  // filtered out on each call.
  const boardsOf = (communityId: Snowflake) =>
    [...platform.world.boards.values()].filter((board) => board.communityId === communityId)
  // Copies the settings into a new object for the log. Boards are changed in place, so keeping a
  // reference to the board would make before and after identical.
  const settingsOf = ({ name, description, viewAll, viewRoleIds, editAll, editRoleIds }: BoardState) => ({
    name,
    description,
    viewAll,
    viewRoleIds,
    editAll,
    editRoleIds,
  })

  app.get('/communities/:id/boards', (c) => {
    const { id: userId } = me(c).user
    const { community } = requireCommunity(platform.world, param(c, 'id'), userId)
    // Being in the community is enough to ask, but boards the caller may not see are left out
    // without notice.
    const seen = boardsOf(community.id).filter((board) => boardRights(platform.world, board, userId).see)
    return c.json(seen.map((board) => boardSummary(board, userId)))
  })

  app.post('/communities/:id/boards', async (c) => {
    const { id: userId } = me(c).user
    const { community, member } = requireCommunity(platform.world, param(c, 'id'), userId, 'MANAGE_BOARDS')
    // A pending member is refused even when their roles grant MANAGE_BOARDS.
    if (member.pending) throw missingPermission('MANAGE_BOARDS')
    const plan = await body(c, CreateBoardRequest)
    // All boards of the community count towards the limit, including those hidden from the caller.
    if (boardsOf(community.id).length >= BOARD_LIMITS.boardsPerCommunity) {
      throw limitReached(BOARD_LIMITS.boardsPerCommunity)
    }
    const board = createBoard(platform.world, community.id, plan)
    // The board is already stored by createBoard. The empty change is there to announce it.
    changingBoard(platform, board, () => {})
    platform.log(community, userId, 'BOARD_CREATE', board.id, { after: { name: board.name } })
    return c.json(boardSummary(board, userId))
  })

  app.get('/boards/:id', (c) => {
    const { id: userId } = me(c).user
    return c.json(boardDetail(platform.world, requireBoard(platform, param(c, 'id'), userId).board, userId))
  })

  app.patch('/boards/:id', async (c) => {
    const { id: userId } = me(c).user
    const board = requireManaged(platform, param(c, 'id'), userId)
    const patch = await body(c, BoardPatch)
    // Must be taken before the patch is applied on the next line, or the log would show the new
    // settings twice.
    const before = settingsOf(board)
    changingBoard(platform, board, () => Object.assign(board, patch))
    const community = platform.world.communities.get(board.communityId)
    if (community) platform.log(community, userId, 'BOARD_UPDATE', board.id, { before, after: settingsOf(board) })
    return c.json(boardView(platform.world, board, userId))
  })

  app.delete('/boards/:id', (c) => {
    const { id: userId } = me(c).user
    const board = requireManaged(platform, param(c, 'id'), userId)
    // The local reference outlives the deletion, so the board's communityId and name can still be
    // read for the log.
    changingBoard(platform, board, () => platform.world.boards.delete(board.id))
    const community = platform.world.communities.get(board.communityId)
    if (community) platform.log(community, userId, 'BOARD_DELETE', board.id, { before: { name: board.name } })
    return c.body(null, 204)
  })

  app.get('/boards/:id/archive', (c) => {
    const { board } = requireBoard(platform, param(c, 'id'), me(c).user.id)
    const archived = [...board.cards.values()].filter((card) => card.archivedAt)
    // Most recently archived first. The filter above keeps only cards with an archive date, which
    // is why the assertions hold.
    archived.sort((a, b) => Date.parse(b.archivedAt!) - Date.parse(a.archivedAt!))
    return c.json({ cards: archived.map(cardView) })
  })

  // ── Columns ─────────────────────────────────────────────────────────────────────────────────────────────────────

  app.post('/boards/:id/lists', async (c) => {
    const board = requireManaged(platform, param(c, 'id'), me(c).user.id)
    const { name } = await body(c, CreateListRequest)
    if (board.lists.length >= BOARD_LIMITS.listsPerBoard) throw limitReached(BOARD_LIMITS.listsPerBoard)
    // A new column has no limit on its cards and goes to the end of the board.
    const list = { id: platform.world.newId(), name, wipLimit: null }
    changingBoard(platform, board, () => board.lists.push(list))
    return c.json(list)
  })

  app.patch('/boards/:id/lists/:listId', async (c) => {
    const board = requireManaged(platform, param(c, 'id'), me(c).user.id)
    // The index is a position in board.lists and not a property of the column, so it is split off
    // before the rest is assigned to the list.
    const { index, ...patch } = await body(c, ListPatch)
    const list = board.lists.find(({ id }) => id === param(c, 'listId'))
    if (!list) throw unknown('LIST')
    changingBoard(platform, board, () => {
      Object.assign(list, patch)
      if (index === undefined) return
      // The column is taken out first, so index counts positions among the remaining ones. Moving
      // A to index 1 in A, B, C leaves B, C and then gives B, A, C. An index past the end puts it
      // last.
      board.lists = board.lists.filter((other) => other !== list)
      board.lists.splice(index, 0, list)
    })
    return c.json(list)
  })

  app.delete('/boards/:id/lists/:listId', (c) => {
    const board = requireManaged(platform, param(c, 'id'), me(c).user.id)
    const listId = param(c, 'listId')
    if (!board.lists.some(({ id }) => id === listId)) throw unknown('LIST')
    // Open cards block the deletion, so no current work disappears with a column. They have to be
    // moved or archived first.
    if (cardsOf(board, listId).length > 0) {
      throw conflict('Sütunda açık kartlar var. Önce onları taşı ya da arşivle.', 'LIST_NOT_EMPTY')
    }
    changingBoard(platform, board, () => {
      board.lists = board.lists.filter(({ id }) => id !== listId)
      // What is left in the column at this point are archived cards. They are deleted with it, as
      // they would otherwise name a column that no longer exists and could not be restored into
      // one.
      for (const card of [...board.cards.values()]) if (card.listId === listId) board.cards.delete(card.id)
    })
    return c.body(null, 204)
  })

  // ── Labels ──────────────────────────────────────────────────────────────────────────────────────────────────────

  app.post('/boards/:id/labels', async (c) => {
    const board = requireManaged(platform, param(c, 'id'), me(c).user.id)
    // Both fields may be missing from the request. The label then gets an empty name and the
    // default colour.
    const { name = '', color = 'role-violet' } = await body(c, LabelRequest)
    if (board.labels.length >= BOARD_LIMITS.labelsPerBoard) throw limitReached(BOARD_LIMITS.labelsPerBoard)
    const label = { id: platform.world.newId(), name, color }
    changingBoard(platform, board, () => board.labels.push(label))
    return c.json(label)
  })

  app.delete('/boards/:id/labels/:labelId', (c) => {
    const board = requireManaged(platform, param(c, 'id'), me(c).user.id)
    const labelId = param(c, 'labelId')
    if (!board.labels.some(({ id }) => id === labelId)) throw unknown('LABEL')
    changingBoard(platform, board, () => {
      board.labels = board.labels.filter(({ id }) => id !== labelId)
      // Goes through all cards of the board, archived ones included, so that no card keeps the id
      // of a deleted label and brings it back when restored.
      for (const card of board.cards.values()) card.labelIds = card.labelIds.filter((id) => id !== labelId)
    })
    return c.body(null, 204)
  })
}
