/*
 * Shows the rows of a channel that are not ordinary messages: the day, a welcome, a pinned-message
 * notice and the unread line, inside the same list wrapper as real messages.
 */
import { DayDivider, SystemMessage, UnreadDivider } from '@kelva/ui'
import { people } from '../sample/people'
import { WelcomeMessage } from '../sample/WelcomeMessage'
import { MessageList } from './MessageList'

export function SystemMessageStory() {
  return (
    <MessageList>
      <DayDivider>Bugün</DayDivider>
      <WelcomeMessage />
      <SystemMessage icon="pin" time="21:02">
        <b>{people.lavo.name}</b> bir mesajı sabitledi.
      </SystemMessage>
      <UnreadDivider>Yeni</UnreadDivider>
    </MessageList>
  )
}
