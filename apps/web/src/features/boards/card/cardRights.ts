import type { Board, CardDetail } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'

/** The signed-in user's rights for a card. Everybody who can open it may read and comment. */
export interface CardRights {
  edit: boolean
  /** Assignees tick and move their own cards on boards that they cannot edit. */
  tick: boolean
  manage: boolean
}

export function cardRights(board: Board, card: CardDetail, meId: Snowflake | undefined): CardRights {
  const isAssigned = meId !== undefined && card.assigneeIds.includes(meId)
  return { edit: board.canEdit, tick: board.canEdit || isAssigned, manage: board.canManage }
}
