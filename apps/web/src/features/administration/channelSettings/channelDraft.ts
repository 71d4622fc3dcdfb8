/** How editing a channel changes its record. */
import { SLOWMODE_OPTIONS } from '@kelva/contract/limits'
import type { Channel } from '@kelva/contract/records'
import { storedChannelName } from '@kelva/contract/validators'

export interface ChannelSettingsDraft {
  name: string
  topic: string
  /** Seconds between a member's messages. */
  rateLimitPerUser: number
  nsfw: boolean
  /** Bits per second. */
  bitrate: number
  /** 0 is no limit. */
  userLimit: number
  defaultReactionEmoji: string
  forumRequireTag: boolean
}

const USUAL_BITRATE = 64_000

export const isVoiceChannel = ({ type }: Pick<Channel, 'type'>) => type === 'VOICE' || type === 'STAGE'

export const channelDraft = (channel: Channel): ChannelSettingsDraft => ({
  name: channel.name ?? '',
  topic: channel.topic ?? '',
  rateLimitPerUser: channel.rateLimitPerUser ?? 0,
  nsfw: channel.nsfw ?? false,
  bitrate: channel.bitrate ?? USUAL_BITRATE,
  userLimit: channel.userLimit ?? 0,
  defaultReactionEmoji: channel.defaultReactionEmoji ?? '',
  forumRequireTag: channel.forumRequireTag ?? false,
})

/** The name that the text would become, or null for one that the user has left alone, whatever its form. */
export const typedName = (channel: Channel, { name }: ChannelSettingsDraft): string | null =>
  name === (channel.name ?? '') ? null : storedChannelName(channel.type, name)

type PlainField = Exclude<keyof ChannelSettingsDraft, 'name' | 'defaultReactionEmoji'>

function plainFields(channel: Channel): PlainField[] {
  if (channel.type === 'CATEGORY') return []
  if (isVoiceChannel(channel)) return ['nsfw', 'bitrate', 'userLimit']
  return ['topic', 'rateLimitPerUser', 'nsfw', ...(channel.type === 'FORUM' ? (['forumRequireTag'] as const) : [])]
}

/** The request's body: the changed fields alone, of those that the type has. */
export function channelPatch(channel: Channel, draft: ChannelSettingsDraft): Partial<Channel> {
  const stored = channelDraft(channel)
  const name = typedName(channel, draft)
  const changed = plainFields(channel).filter((field) => draft[field] !== stored[field])
  const emoji = draft.defaultReactionEmoji
  return {
    ...(name && name !== stored.name && { name }),
    ...Object.fromEntries(changed.map((field) => [field, draft[field]])),
    ...(channel.type === 'FORUM' && emoji !== stored.defaultReactionEmoji && { defaultReactionEmoji: emoji || null }),
  }
}

/** The choices of slow mode, and the stored value where it is none of them. */
export function slowModeChoices(stored: number): number[] {
  return [...new Set([...SLOWMODE_OPTIONS, stored])].sort((a, b) => a - b)
}
