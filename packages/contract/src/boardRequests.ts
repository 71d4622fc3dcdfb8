/** The bodies and queries of board requests, with their limits: what the platform accepts. */
import { ROLE_COLORS } from '@kelva/tokens/roleColors'
import { z } from 'zod'
import { idSchema } from './authSchemas'
import { BOARD_LIMITS, BOARD_PRIORITIES, BOARD_TEMPLATES, DEFAULT_BOARD_TEMPLATE } from './boards'

/**
 * Used when a query names no limit. Zod does not check a default against the schema, so this has
 * to stay between 1 and `myCardsPage` by itself. A limit that is sent arrives as text and is
 * converted first: `20` becomes a number, while an empty one becomes 0 and is refused.
 */
const MY_CARDS_PAGE_SIZE = 50

/**
 * Trimming comes before the count, so 60 letters with a space at each end still fit a limit of 60.
 * Empty text passes, which lets a patch clear a description and a label go without a name.
 */
const trimmed = (max: number) => z.string().trim().max(max)
/**
 * The minimum sees the trimmed text, so a name of spaces alone is refused too.
 */
const named = (max: number) => trimmed(max).min(1, 'Bir ad yaz.')
/**
 * Counts from zero and has no upper limit on purpose of the move to `LAST_CARD_INDEX`, which lies
 * far beyond the 2000 open cards a board can hold.
 */
const place = z.int().min(0)
/**
 * The limit counts entries as sent, so an identifier written twice takes two places. In a patch an
 * empty list is a value of its own and differs from a missing field.
 */
const idList = (max: number) => z.array(idSchema).max(max)

/** POST /communities/:id/boards */
export const CreateBoardRequest = z.object({
  name: named(BOARD_LIMITS.nameLength),
  description: trimmed(BOARD_LIMITS.descriptionLength).default(''),
  template: z.enum(BOARD_TEMPLATES).default(DEFAULT_BOARD_TEMPLATE),
})

/** PATCH /boards/:id */
export const BoardPatch = z
  .object({
    name: named(BOARD_LIMITS.nameLength),
    description: trimmed(BOARD_LIMITS.descriptionLength),
    viewAll: z.boolean(),
    viewRoleIds: idList(BOARD_LIMITS.rolesPerRule),
    editAll: z.boolean(),
    editRoleIds: idList(BOARD_LIMITS.rolesPerRule),
  })
  .partial()

/** POST /boards/:id/lists */
export const CreateListRequest = z.object({ name: named(BOARD_LIMITS.listNameLength) })

/** PATCH /boards/:id/lists/:listId */
export const ListPatch = z
  .object({
    name: named(BOARD_LIMITS.listNameLength),
    wipLimit: z.int().min(1).max(BOARD_LIMITS.wipMax).nullable(),
    index: place,
  })
  .partial()

/** POST /boards/:id/labels */
export const LabelRequest = z
  .object({ name: trimmed(BOARD_LIMITS.labelNameLength), color: z.enum(ROLE_COLORS) })
  .partial()

/** POST /boards/:id/cards */
export const CreateCardRequest = z.object({ listId: idSchema, title: named(BOARD_LIMITS.cardTitleLength) })

/** PATCH /boards/:id/cards/:cardId */
export const CardPatch = z
  .object({
    title: named(BOARD_LIMITS.cardTitleLength),
    /** Stored as it was typed. */
    description: z.string().max(BOARD_LIMITS.cardDescriptionLength),
    priority: z.enum(BOARD_PRIORITIES).nullable(),
    dueAt: z.iso.datetime('Geçerli bir tarih gir.').nullable(),
    dueDone: z.boolean(),
    labelIds: idList(BOARD_LIMITS.labelsPerCard),
    assigneeIds: idList(BOARD_LIMITS.assigneesPerCard),
  })
  .partial()

/** POST /boards/:id/cards/:cardId/move */
export const MoveCardRequest = z.object({ listId: idSchema, index: place })

/**
 * Shared by creation and change: a patch may leave the text out, but may not blank it.
 */
const itemText = named(BOARD_LIMITS.checklistItemLength)

/** POST /boards/:id/cards/:cardId/checklist */
export const CreateChecklistItemRequest = z.object({ text: itemText })

/** PATCH /boards/:id/cards/:cardId/checklist/:itemId */
export const ChecklistItemPatch = z.object({ text: itemText, done: z.boolean() }).partial()

/** POST /boards/:id/cards/:cardId/comments */
export const CreateCommentRequest = z.object({
  content: trimmed(BOARD_LIMITS.commentLength).min(1, 'Bir yorum yaz.'),
})

/** POST /boards/:id/cards/:cardId/attachments */
export const AttachFileRequest = z.object({ attachmentId: idSchema })

/** GET /boards/@me/cards. The cursor holds when the last card is due, `n` for never, and which one it was. */
export const MyCardsQuery = z.object({
  cursor: z
    .string()
    .regex(/^(\d{1,15}|n)\.\d{1,20}$/, 'Geçersiz sayfa.')
    .optional(),
  limit: z.coerce.number().pipe(z.int().min(1).max(BOARD_LIMITS.myCardsPage)).default(MY_CARDS_PAGE_SIZE),
  done: z.enum(['0', '1']).default('0'),
})
