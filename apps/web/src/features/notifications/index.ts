export { ChannelNotificationPopover } from './ChannelNotificationPopover'
