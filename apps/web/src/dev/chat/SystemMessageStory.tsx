import { DayDivider, SystemMessage, UnreadDivider } from '@kelva/ui'
import { people } from '../sample/people'
import { MessageList } from './MessageList'
import { WelcomeMessage } from './WelcomeMessage'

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
