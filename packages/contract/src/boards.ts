/** What task boards speak of: their records, limits and choices, for the page that asks and the platform that decides. */
import type { RoleColor } from '@kelva/tokens/roleColors'
import type { Attachment, IsoTime, Snowflake, User } from './records'

/** Characters for lengths, counts otherwise. */
export const BOARD_LIMITS = {
  boardsPerCommunity: 25,
  listsPerBoard: 20,
  /** Cards that are not archived. */
  openCardsPerBoard: 2000,
  labelsPerBoard: 30,
  labelsPerCard: 10,
  assigneesPerCard: 10,
  checklistPerCard: 50,
  rolesPerRule: 50,
  attachmentsPerCard: 20,
  myCardsPage: 100,
  nameLength: 60,
  descriptionLength: 300,
  listNameLength: 40,
  wipMax: 999,
  labelNameLength: 30,
  cardTitleLength: 200,
  cardDescriptionLength: 5000,
  checklistItemLength: 200,
  commentLength: 2000,
} as const

/** A move to this place puts a card behind all others, however many there are. */
export const LAST_CARD_INDEX = 10_000

/** In the order in which they are offered. */
export const BOARD_TEMPLATES = ['empty', 'basic', 'software'] as const
export type BoardTemplate = (typeof BOARD_TEMPLATES)[number]
export const DEFAULT_BOARD_TEMPLATE: BoardTemplate = 'basic'

export const BOARD_PRIORITIES = ['LOW', 'MEDIUM', 'HIGH', 'URGENT'] as const
export type BoardPriority = (typeof BOARD_PRIORITIES)[number]

// ── Boards ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface Board {
  id: Snowflake
  communityId: Snowflake
  name: string
  description: string
  /** Every member of the community sees it; otherwise those with one of `viewRoleIds`, and people who manage boards. */
  viewAll: boolean
  viewRoleIds: Snowflake[]
  /** Everyone who sees it may add and edit cards; otherwise those with one of `editRoleIds`. */
  editAll: boolean
  editRoleIds: Snowflake[]
  /** Whether the signed-in user may add and edit cards. */
  canEdit: boolean
  /** Whether they may change settings, columns and labels, delete archived cards and anybody's comments. */
  canManage: boolean
}

/** A board among the others of its community. */
export interface BoardSummary extends Pick<Board, 'id' | 'name' | 'description' | 'viewAll'> {
  openCards: number
  /** Open cards of the signed-in user. */
  myCards: number
}

/** A column. */
export interface BoardList {
  id: Snowflake
  name: string
  /** How many cards it should hold at most; exceeding it only warns. */
  wipLimit: number | null
}

export interface BoardLabel {
  id: Snowflake
  /** May be empty. */
  name: string
  color: RoleColor
}

/** All that a board shows at once. */
export interface BoardDetail {
  board: Board
  /** From left to right. */
  lists: BoardList[]
  /** The open ones, in no order. */
  cards: BoardCard[]
  labels: BoardLabel[]
  /** Everybody whom the cards name. */
  users: User[]
}

// ── Cards ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface BoardCard {
  id: Snowflake
  boardId: Snowflake
  listId: Snowflake
  /** Orders the cards of a column, see `compareCardPosition`. */
  position: number
  title: string
  priority: BoardPriority | null
  dueAt: IsoTime | null
  dueDone: boolean
  labelIds: Snowflake[]
  assigneeIds: Snowflake[]
  checklist: { done: number; total: number }
  comments: number
  attachments: number
  hasDescription: boolean
  archivedAt: IsoTime | null
}

export interface ChecklistItem {
  id: Snowflake
  text: string
  done: boolean
}

export interface CardComment {
  id: Snowflake
  authorId: Snowflake | null
  content: string
  createdAt: IsoTime
}

export interface CardFile extends Attachment {
  uploaderId: Snowflake
  createdAt: IsoTime
}

export type CardHistoryKind =
  | 'created'
  | 'moved'
  | 'assigned'
  | 'unassigned'
  | 'due'
  | 'done'
  | 'undone'
  | 'archived'
  | 'restored'
  | 'renamed'
  | 'checked'
  | 'attached'
  | 'detached'

export interface CardHistoryEntry {
  id: Snowflake
  kind: CardHistoryKind
  actorId: Snowflake | null
  /** The fields depend on the kind. Names are those of that time; `due` has no date if it was removed. */
  data: {
    /** Names of columns. */
    list?: string
    from?: string
    to?: string
    title?: string
    text?: string
    filename?: string
    userId?: Snowflake
    dueAt?: IsoTime | null
  }
  createdAt: IsoTime
}

/** A whole card. */
export interface CardDetail extends BoardCard {
  description: string
  checklistItems: ChecklistItem[]
  commentList: CardComment[]
  activity: CardHistoryEntry[]
  attachmentList: CardFile[]
  /** Everybody whom the card names. */
  users: User[]
}

/** A card of the signed-in user's own tasks. */
export interface MyCard extends BoardCard {
  communityId: Snowflake
  communityName: string
  boardName: string
  listName: string
}

export interface MyCardsPage {
  /** By due date. */
  cards: MyCard[]
  users: User[]
  labels: BoardLabel[]
  nextCursor?: string | null
}

/** The order of cards within a column. Equal positions are ordered by identifier as plain text, as on the platform. */
export function compareCardPosition(
  a: Pick<BoardCard, 'id' | 'position'>,
  b: Pick<BoardCard, 'id' | 'position'>,
): number {
  return a.position - b.position || (a.id < b.id ? -1 : Number(a.id > b.id))
}
