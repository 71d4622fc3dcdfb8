import type { Channel, ServerMessage } from '@kelva/contract/records'
import { isClosedByAge } from '../../core/communities/ageRestriction'
import { notificationText } from '../../core/notifications/mutes'

/** A channel, or a thread, which is as closed as its channel. */
type Place = Pick<Channel, 'id'> & Partial<Pick<Channel, 'parentId'>>

export const isClosedPlace = ({ id, parentId }: Place): boolean =>
  isClosedByAge(id) || Boolean(parentId && isClosedByAge(parentId))

/** A message of a closed channel as lists outside of the channel show it: they do not tell what it says. */
export const withoutContent = (message: ServerMessage): ServerMessage => ({
  ...message,
  content: notificationText('inbox.ageRestricted'),
  attachments: [],
  embeds: [],
  poll: null,
  reference: null,
})
