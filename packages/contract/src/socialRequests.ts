/** The bodies and queries of friendship, conversation and profile requests, with their limits: what the platform accepts. */
import { toCode } from '@kelva/shared/folding'
import { z } from 'zod'
import { idSchema } from './authSchemas'
import { LIMITS } from './limits'

/**
 * Counts the note as it was sent: the schema does not trim it, so spaces at either end use up
 * length, and an empty note passes.
 */
const NOTE_MAX = 256
/**
 * Serves as both the ceiling and the default: a query without a limit gets 20, while 21 is
 * refused, not cut down to 20.
 */
const SUGGESTIONS_MAX = 20

/**
 * Trimmed before it is measured, so outer spaces do not count. There is no minimum: a name of
 * spaces becomes an empty string and passes, which is not the same as null.
 */
const groupName = z.string().trim().max(LIMITS.groupNameLength)

/** POST /users/@me/relationships */
export const FriendRequest = z.object({
  username: z
    .string()
    .trim()
    .transform((text) => toCode(text.replace(/^@/, '')))
    .pipe(z.string().min(2).max(32)),
})

/** PUT /users/@me/relationships/:userId */
export const RelationshipChange = z.object({ type: z.enum(['FRIEND', 'BLOCKED']) })

/** POST /users/@me/channels */
export const OpenConversationRequest = z
  .object({
    recipientId: idSchema.optional(),
    recipientIds: z
      .array(idSchema)
      .min(1)
      .max(LIMITS.groupDmRecipients - 1)
      .optional(),
    name: groupName.optional(),
  })
  .refine(
    ({ recipientId, recipientIds }) => (recipientId === undefined) !== (recipientIds === undefined),
    'recipientId veya recipientIds alanlarından yalnızca biri gönderilmeli.',
  )

/** PATCH /channels/:id/group */
export const GroupPatch = z
  .object({ name: groupName.nullish(), iconAttachmentId: idSchema.nullish() })
  .refine(
    ({ name, iconAttachmentId }) => name !== undefined || iconAttachmentId !== undefined,
    'Değiştirilecek bir alan gönder.',
  )

/** PUT /users/@me/notes/:userId */
export const NoteRequest = z.object({ note: z.string().max(NOTE_MAX) })

/** GET /users/:id/profile */
export const ProfileQuery = z.object({ communityId: idSchema.optional() })

/** GET /users/@me/suggestions */
export const SuggestionsQuery = z.object({
  limit: z.coerce.number().int().min(1).max(SUGGESTIONS_MAX).default(SUGGESTIONS_MAX),
})

/**
 * Has to tell three cases apart: true or false is a choice, null clears it, and undefined means
 * that the field was not named. The refinement below compares with undefined for that reason; a
 * truthiness test would refuse a change to false or null.
 */
const choice = z.boolean().nullish()

/** PUT /users/@me/community-privacy/:id; null returns to the default. */
export const CommunityPrivacyPatch = z
  .object({ allowDms: choice, allowFriendRequests: choice })
  .refine(
    ({ allowDms, allowFriendRequests }) => allowDms !== undefined || allowFriendRequests !== undefined,
    'Değiştirilecek bir ayar seç.',
  )
