/** The cards of task boards, and everybody's own ones. */
import {
  AttachFileRequest,
  CardPatch,
  ChecklistItemPatch,
  CreateCardRequest,
  CreateChecklistItemRequest,
  CreateCommentRequest,
  MoveCardRequest,
  MyCardsQuery,
} from '@kelva/contract/boardRequests'
import { BOARD_LIMITS, type CardHistoryEntry, type CardHistoryKind, type MyCard } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import {
  type BoardRights,
  boardRights,
  cardDetail,
  cardView,
  changingBoard,
  createCard,
  openCards,
  placeCard,
  remember,
  remindOfDueCards,
  tellAbout,
} from '../boards/boards'
import { body, type Family, me, param, query } from '../http'
import { invalid, limitReached, missingPermission, Refusal, unknown } from '../refusals'
import type { BoardState, CardState } from '../state'
import { userView } from '../views'
import { readyAttachment } from './attachments'
import { requireBoard } from './boards'

/**
 * Serves the cards of task boards: a paged list of the cards assigned to the caller, and the
 * reading, editing, moving, archiving and deleting of single cards with their files, checklist and
 * comments. Handlers for an existing card start from find, directly or through requireEdit or
 * requireTick, which resolves the caller, board, card and rights. Checks come before any change,
 * so a refused request leaves the card as it was. Most changes then run inside changing, where
 * note adds the history entry, and answer with the whole card.
 */
const readOnly = () => new Refusal(403, 'MISSING_PERMISSIONS', 'Bu panoda yalnızca bakabilirsin.')

/**
 * Taken from the signature of me, so the helpers below accept exactly the context that me can
 * read.
 */
type Asking = Parameters<typeof me>[0]

/**
 * What find gathers for one request. The board and card are the stored objects themselves, so
 * assigning to them changes the world and belongs inside changing.
 */
interface Found {
  userId: Snowflake
  board: BoardState
  card: CardState
  rights: BoardRights
  /** Everybody may move and tick the cards that are assigned to them. */
  mayTick: boolean
}

/** The place of a card in the order of due dates: cards without a date come last. */
const duePlace = ({ id, dueAt }: CardState) => ({ due: dueAt ? Date.parse(dueAt) : Number.POSITIVE_INFINITY, id })
/**
 * Equal dates must be caught before subtracting: two cards without a date are both at infinity,
 * and infinity minus infinity is NaN, which would break the sort. The id settles ties, which gives
 * the cursor a definite position.
 */
const comparePlaces = (a: ReturnType<typeof duePlace>, b: typeof a) =>
  a.due === b.due ? compareIdStrings(a.id, b.id) : a.due - b.due

export const boardCards: Family = (app, platform) => {
  platform.watchClock(() => remindOfDueCards(platform))

  // The board is checked before the card, so somebody who may not see the board gets the refusal
  // for an unknown board and learns nothing about its cards. The card is looked up within that
  // board only, so a card id from another board is unknown here.
  function find(c: Asking): Found {
    const { id: userId } = me(c).user
    const { board, rights } = requireBoard(platform, param(c, 'id'), userId)
    const card = board.cards.get(param(c, 'cardId'))
    if (!card) throw unknown('CARD')
    const mayTick = rights.edit || (rights.takePart && card.assigneeIds.includes(userId))
    return { userId, board, card, rights, mayTick }
  }
  // For changes that need full edit rights. Being assigned to the card is not enough.
  const requireEdit = (c: Asking): Found => {
    const found = find(c)
    if (!found.rights.edit) throw readOnly()
    return found
  }
  // The weaker gate: editors pass, and so do assignees who may take part. Handlers that accept
  // more than ticking or moving must check rights.edit themselves for the rest.
  const requireTick = (c: Asking): Found => {
    const found = find(c)
    if (!found.mayTick) throw readOnly()
    return found
  }
  /** Changes the card, tells everybody and gives the whole card back. */
  const changing = ({ board, card }: Found, change: () => unknown) => {
    // The detail is built after the change has been made, so the answer shows the new state.
    changingBoard(platform, board, change, card.id)
    return cardDetail(platform.world, card)
  }
  const note = ({ card, userId }: Found, kind: CardHistoryKind, data: CardHistoryEntry['data'] = {}) =>
    remember(platform.world, card, userId, kind, data)

  // ── One's own ───────────────────────────────────────────────────────────────────────────────────────────────────

  app.get('/boards/@me/cards', (c) => {
    const { id: userId } = me(c).user
    const { cursor, limit, done } = query(c, MyCardsQuery)
    // A cursor is the due time in milliseconds and the card id, joined by a dot. '5000.42' means
    // after card 42 due at 5000, and 'n.42' means after card 42 among those without a date. No
    // cursor leaves due undefined and start null.
    const [due, after = ''] = cursor?.split('.') ?? []
    const start = due ? { due: due === 'n' ? Number.POSITIVE_INFINITY : Number(due), id: after } : null
    // Boards the caller can no longer see are dropped first, even if cards there are still
    // assigned to them. Finished cards appear only with done '1'. The cursor comparison is strict,
    // so the last card of the previous page is not repeated.
    const found = [...platform.world.boards.values()]
      .filter((board) => boardRights(platform.world, board, userId).see)
      .flatMap((board) => openCards(board).map((card) => ({ board, card, place: duePlace(card) })))
      .filter(({ card }) => card.assigneeIds.includes(userId) && (done === '1' || !card.dueDone))
      .filter(({ place }) => !start || comparePlaces(place, start) > 0)
      .sort((a, b) => comparePlaces(a.place, b.place))
    // With 45 matches and a limit of 20 the pages hold 20, 20 and 5. The third request finds just
    // 5 after its cursor, which equals its page length, so nextCursor becomes null.
    const page = found.slice(0, limit)
    // Several cards of the page may share a board. The set keeps that board's labels from being
    // sent once per card.
    const boards = new Set(page.map(({ board }) => board))
    const last = page.at(-1)?.card
    return c.json({
      cards: page.map(({ board, card }): MyCard => {
        const { name: communityName = '' } = platform.world.communities.get(board.communityId) ?? {}
        const { name: listName = '' } = board.lists.find(({ id }) => id === card.listId) ?? {}
        return { ...cardView(card), communityId: board.communityId, communityName, boardName: board.name, listName }
      }),
      users: [...new Set(page.flatMap(({ card }) => card.assigneeIds))].map((id) => userView(platform.world, id)),
      labels: [...boards].flatMap(({ labels }) => labels),
      nextCursor: last && found.length > page.length ? `${last.dueAt ? Date.parse(last.dueAt) : 'n'}.${last.id}` : null,
    })
  })

  // ── Cards ───────────────────────────────────────────────────────────────────────────────────────────────────────

  const requireRoom = (board: BoardState) => {
    // Asked both when a card is created and when one is restored, since either adds to the open
    // cards.
    if (openCards(board).length >= BOARD_LIMITS.openCardsPerBoard) throw limitReached(BOARD_LIMITS.openCardsPerBoard)
  }
  const requireList = (board: BoardState, listId: Snowflake) => {
    const list = board.lists.find(({ id }) => id === listId)
    if (!list) throw unknown('LIST')
    return list
  }

  app.post('/boards/:id/cards', async (c) => {
    const { id: userId } = me(c).user
    const { board, rights } = requireBoard(platform, param(c, 'id'), userId)
    if (!rights.edit) throw readOnly()
    const { listId, title } = await body(c, CreateCardRequest)
    requireList(board, listId)
    requireRoom(board)
    const card = createCard(platform.world, board, { listId, title, creatorId: userId })
    // createCard has already done the work. The empty change is there to announce the board's new
    // state.
    changingBoard(platform, board, () => {}, card.id)
    return c.json(cardDetail(platform.world, card))
  })

  app.get('/boards/:id/cards/:cardId', (c) => c.json(cardDetail(platform.world, find(c).card)))

  app.patch('/boards/:id/cards/:cardId', async (c) => {
    const found = requireTick(c)
    const patch = await body(c, CardPatch)
    const { board, card, userId } = found
    // Assignees without edit rights may send dueDone and nothing else. One other field refuses the
    // whole patch, so nothing is applied in part.
    if (!found.rights.edit && Object.keys(patch).some((field) => field !== 'dueDone')) throw readOnly()
    // Worked out before the patch is applied. Afterwards the card would already list these people
    // and nobody would count as new.
    const newcomers = (patch.assigneeIds ?? []).filter((id) => !card.assigneeIds.includes(id))
    // Only new assignees must be able to see the board. Somebody assigned earlier who has since
    // lost sight of it does not block the patch.
    if (newcomers.some((id) => !boardRights(platform.world, board, id).see)) {
      throw invalid('Yalnızca panoyu görebilen üyeler atanabilir.', 'assigneeIds')
    }
    // Label ids the board does not know are dropped silently instead of refusing the patch, unlike
    // unknown assignees.
    if (patch.labelIds) patch.labelIds = patch.labelIds.filter((id) => board.labels.some((label) => label.id === id))

    // All history entries are written before Object.assign, because each one compares the patch
    // with the card's old values. A field sent with an unchanged value leaves no entry.
    const detail = changing(found, () => {
      if (patch.title !== undefined && patch.title !== card.title) note(found, 'renamed', { title: patch.title })
      if (patch.dueAt !== undefined && patch.dueAt !== card.dueAt) {
        note(found, 'due', patch.dueAt ? { dueAt: patch.dueAt } : {})
        // A new or removed date makes earlier reminders meaningless, so the card starts again as
        // not reminded.
        card.reminded = 'none'
      }
      if (patch.dueDone !== undefined && patch.dueDone !== card.dueDone) note(found, patch.dueDone ? 'done' : 'undone')
      for (const id of newcomers) note(found, 'assigned', { userId: id })
      for (const id of card.assigneeIds) {
        // A patch without assigneeIds leaves the people alone, while an empty list unassigns
        // everybody.
        if (patch.assigneeIds && !patch.assigneeIds.includes(id)) note(found, 'unassigned', { userId: id })
      }
      Object.assign(card, patch)
    })
    // Only people added by this patch are told, not those who were assigned before.
    tellAbout(platform, board, card, newcomers, 'BOARD_ASSIGNED', { actorId: userId })
    return c.json(detail)
  })

  app.post('/boards/:id/cards/:cardId/move', async (c) => {
    const found = requireTick(c)
    const { listId, index } = await body(c, MoveCardRequest)
    const { board, card } = found
    const to = requireList(board, listId)
    if (card.archivedAt) throw invalid('Arşivdeki kart taşınamaz.')
    const from = board.lists.find(({ id }) => id === card.listId)
    return c.json(
      changing(found, () => {
        // Both lists come from board.lists, so comparing the objects is enough. Reordering within
        // one column leaves no history entry. If the old column can't be found, its name is
        // recorded as empty.
        if (from !== to) note(found, 'moved', { from: from?.name ?? '', to: to.name })
        placeCard(board, card, listId, index)
      }),
    )
  })

  app.post('/boards/:id/cards/:cardId/archive', (c) => {
    const found = requireEdit(c)
    const { card } = found
    // Archiving twice is harmless: the second request returns the card as it is, with the first
    // archive time kept and no further history entry.
    if (card.archivedAt) return c.json(cardDetail(platform.world, card))
    return c.json(
      changing(found, () => {
        card.archivedAt = platform.world.iso()
        note(found, 'archived')
      }),
    )
  })

  app.post('/boards/:id/cards/:cardId/restore', (c) => {
    const found = requireEdit(c)
    const { board, card } = found
    // A card that is not archived is returned unchanged. This comes before the room check, so a
    // full board does not refuse a request that has nothing to do.
    if (!card.archivedAt) return c.json(cardDetail(platform.world, card))
    requireRoom(board)
    return c.json(
      changing(found, () => {
        card.archivedAt = null
        note(found, 'restored')
      }),
    )
  })

  app.delete('/boards/:id/cards/:cardId', (c) => {
    const { board, card, rights } = find(c)
    if (!rights.manage) throw missingPermission('MANAGE_BOARDS')
    // Deleting takes two steps: the card must be archived first, and then only somebody with
    // manage rights can remove it.
    if (!card.archivedAt) throw invalid('Önce kartı arşivle.')
    changingBoard(platform, board, () => board.cards.delete(card.id), card.id)
    return c.body(null, 204)
  })

  // ── Files, checklist and comments ───────────────────────────────────────────────────────────────────────────────

  app.post('/boards/:id/cards/:cardId/attachments', async (c) => {
    const found = requireEdit(c)
    const { attachmentId } = await body(c, AttachFileRequest)
    const { card, userId } = found
    const { filename } = readyAttachment(platform, attachmentId, userId)
    const file = platform.world.attachments.get(attachmentId)
    // The file must have been uploaded for boards and not be tied to anything yet. That keeps one
    // upload from being attached to two cards or twice to the same card.
    if (file?.purpose !== 'board' || file.messageId) throw unknown('ATTACHMENT')
    if (card.files.length >= BOARD_LIMITS.attachmentsPerCard) throw limitReached(BOARD_LIMITS.attachmentsPerCard)
    return c.json(
      changing(found, () => {
        // The messageId field holds the card's id here. Setting it marks the file as taken for the
        // check above.
        file.messageId = card.id
        card.files.push({ attachmentId, createdAt: platform.world.iso() })
        note(found, 'attached', { filename })
      }),
    )
  })

  app.delete('/boards/:id/cards/:cardId/attachments/:attachmentId', (c) => {
    const found = requireEdit(c)
    const { card } = found
    const attachmentId = param(c, 'attachmentId')
    // The attachment must be on this card. Without this check, the id of a file from elsewhere
    // would be deleted from world.attachments below.
    if (!card.files.some((file) => file.attachmentId === attachmentId)) throw unknown('ATTACHMENT')
    return c.json(
      changing(found, () => {
        // The filename is read before the attachment is deleted, since the lookup would find
        // nothing afterwards.
        note(found, 'detached', { filename: platform.world.attachments.get(attachmentId)?.filename })
        card.files = card.files.filter((file) => file.attachmentId !== attachmentId)
        platform.world.attachments.delete(attachmentId)
      }),
    )
  })

  app.post('/boards/:id/cards/:cardId/checklist', async (c) => {
    const found = requireEdit(c)
    const { text } = await body(c, CreateChecklistItemRequest)
    const { checklistItems } = found.card
    if (checklistItems.length >= BOARD_LIMITS.checklistPerCard) throw limitReached(BOARD_LIMITS.checklistPerCard)
    return c.json(changing(found, () => checklistItems.push({ id: platform.world.newId(), text, done: false })))
  })

  app.patch('/boards/:id/cards/:cardId/checklist/:itemId', async (c) => {
    const found = requireTick(c)
    const patch = await body(c, ChecklistItemPatch)
    // Ticking is open to assignees, but rewording an item needs edit rights.
    if (patch.text !== undefined && !found.rights.edit) throw readOnly()
    const item = found.card.checklistItems.find(({ id }) => id === param(c, 'itemId'))
    if (!item) throw unknown('ITEM')
    return c.json(
      changing(found, () => {
        // Noted only when an item goes from open to done. Unticking, or ticking a done item again,
        // adds nothing. The entry has the text from before the patch, because the patch is applied
        // on the next line.
        if (patch.done && !item.done) note(found, 'checked', { text: item.text })
        Object.assign(item, patch)
      }),
    )
  })

  app.delete('/boards/:id/cards/:cardId/checklist/:itemId', (c) => {
    const found = requireEdit(c)
    const { card } = found
    const kept = card.checklistItems.filter(({ id }) => id !== param(c, 'itemId'))
    // An unchanged length means that no item had this id.
    if (kept.length === card.checklistItems.length) throw unknown('ITEM')
    return c.json(changing(found, () => Object.assign(card, { checklistItems: kept })))
  })

  app.post('/boards/:id/cards/:cardId/comments', async (c) => {
    const found = find(c)
    // Commenting needs takePart, so people without edit rights can comment even if the card is not
    // assigned to them.
    if (!found.rights.takePart) throw readOnly()
    const { content } = await body(c, CreateCommentRequest)
    const { board, card, userId } = found
    const comment = { id: platform.world.newId(), authorId: userId, content, createdAt: platform.world.iso() }
    // Added at the front, so commentList runs from newest to oldest.
    const detail = changing(found, () => card.commentList.unshift(comment))
    tellAbout(platform, board, card, card.assigneeIds, 'BOARD_COMMENT', { actorId: userId })
    return c.json(detail)
  })

  app.delete('/boards/:id/cards/:cardId/comments/:commentId', (c) => {
    const found = find(c)
    const { card, userId, rights } = found
    const comment = card.commentList.find(({ id }) => id === param(c, 'commentId'))
    if (!comment) throw unknown('COMMENT')
    // Authors may remove their own comments. For anybody else's, manage rights are needed, and
    // edit rights do not suffice.
    if (comment.authorId !== userId && !rights.manage) throw missingPermission('MANAGE_BOARDS')
    return c.json(
      changing(found, () => {
        card.commentList = card.commentList.filter((other) => other !== comment)
      }),
    )
  })
}
