import type { Snowflake } from '@kelva/contract/records'
import { isMessageDeleted } from '../../../core/messages/window'
import { useMessageStore } from './messageStore'

/** Whether a message is known to be deleted. It may also lie on a page that is not loaded. */
export const useIsDeleted = (channelId: Snowflake, messageId: Snowflake | null | undefined): boolean =>
  useMessageStore(({ channels }) => {
    const window = messageId && channels[channelId]
    return window ? isMessageDeleted(window, messageId) : false
  })
