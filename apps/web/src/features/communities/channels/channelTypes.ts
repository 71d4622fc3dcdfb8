/** The kinds of channels, as pickers and lists show them. */
export const CHANNEL_KINDS = ['TEXT', 'VOICE', 'FORUM', 'ANNOUNCEMENT', 'STAGE'] as const
export type ChannelKind = (typeof CHANNEL_KINDS)[number]
