/** The bodies of voice, call and recording requests, with their limits: what the platform accepts. */
import { z } from 'zod'
import { idSchema } from './authSchemas'
import { LIMITS } from './limits'
import { RECORDING_LIMITS } from './recordings'

const CONNECTION_ID_MAX = 64

/** POST /voice/join */
export const JoinVoiceRequest = z.object({
  channelId: idSchema,
  selfMute: z.boolean().default(false),
  selfDeaf: z.boolean().default(false),
  /** The running recording that the user has accepted. */
  recordingAck: idSchema.optional(),
  /** A phone's native connection carries the voice, so the page needs a connection of its own for pictures. */
  companion: z.boolean().optional(),
})

/** POST /voice/token */
export const VoiceTokenRequest = z.object({ channelId: idSchema })

/** POST /voice/leave */
export const LeaveVoiceRequest = z.object({ connectionId: z.string().min(1).max(CONNECTION_ID_MAX).optional() })

/** PATCH /voice/state */
export const VoiceStatePatch = z
  .object({ selfMute: z.boolean(), selfDeaf: z.boolean(), selfVideo: z.boolean(), selfStream: z.boolean() })
  .partial()
  .refine((patch) => Object.keys(patch).length > 0, 'Değiştirilecek bir alan gönder.')

/** PATCH /voice/stage/:channelId */
export const StagePatch = z.object({ topic: z.string().trim().max(LIMITS.stageTopicLength).nullable() })

/** POST /channels/:id/call */
export const CallRequest = z.object({
  ring: z
    .array(idSchema)
    .min(1)
    .max(LIMITS.groupDmRecipients - 1)
    .optional(),
  video: z.boolean().optional(),
})

/** PATCH /communities/:id/members/:userId/voice; null takes the member out of voice. */
export const MoveMemberRequest = z.object({ channelId: idSchema.nullable() })

/** POST /channels/:id/recordings */
export const StartRecordingRequest = z.object({ mode: z.enum(['audio', 'video']) })

/** GET /communities/:id/recordings */
export const RecordingListQuery = z.object({
  channelId: idSchema.optional(),
  before: idSchema.optional(),
  limit: z.coerce.number().int().min(1).max(RECORDING_LIMITS.pageSizeMax).default(RECORDING_LIMITS.pageSize),
})

/** POST /recordings/:id/url */
export const RecordingLinkRequest = z.object({ download: z.boolean().default(false) })
