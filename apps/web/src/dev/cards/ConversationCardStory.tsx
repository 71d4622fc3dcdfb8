/*
 * Shows a direct, a channel and a group conversation side by side, each spread from its sample
 * object, in two columns with an action that does nothing.
 */
import { ConversationCard } from '@kelva/ui'
import { Columns } from '../Columns'
import { doNothing } from '../sample/doNothing'
import { CHANNEL_CONVERSATION, DIRECT_CONVERSATION, GROUP_CONVERSATION } from '../sample/home'

export function ConversationCardStory() {
  return (
    <Columns count={2} least={280}>
      <ConversationCard {...DIRECT_CONVERSATION} onOpen={doNothing} />
      <ConversationCard {...CHANNEL_CONVERSATION} onOpen={doNothing} />
      <ConversationCard {...GROUP_CONVERSATION} onOpen={doNothing} />
    </Columns>
  )
}
