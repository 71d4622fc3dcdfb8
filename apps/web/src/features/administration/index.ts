/** What the rest of the application may use of a community's administration. Screens arrive through the lazy tables. */
export { ChannelSelectOptions } from './ChannelSelectOptions'
export { useChannelsOfTypes, useChannelTree, useCommunityRolesByPosition, WEBHOOK_CHANNEL_TYPES } from './channels'
