/** The kinds of channels, as pickers and lists show them. */
import { MESSAGE_CHANNEL_TYPES } from '../../../core/domain/tables'
import { slugify } from '../../../core/domain/validators'
import type { ChannelType } from '../../../core/records'

export const CHANNEL_KINDS = ['TEXT', 'VOICE', 'FORUM', 'ANNOUNCEMENT', 'STAGE'] as const
export type ChannelKind = (typeof CHANNEL_KINDS)[number]

/** The name as it will be stored: channels for messages have names like addresses, the others keep theirs. */
export function channelNamePreview(type: ChannelType, input: string): string {
  return (MESSAGE_CHANNEL_TYPES as readonly ChannelType[]).includes(type) ? slugify(input) : input.trim()
}
