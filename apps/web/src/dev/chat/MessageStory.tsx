/*
 * Lays out a short talk that shows the variants of a message: continued, reply, edited, mention,
 * highlight, deleted and bot. The flags are set by hand and not worked out from the rows, so
 * whoever reorders the messages must check `cont` again: the second row has it because the same
 * author wrote the row above. One message, the reply, is wired to live reactions.
 */
import { MentionChip, Message } from '@kelva/ui'
import { TALK_LINES } from '../sample/messages'
import { people } from '../sample/people'
import { sampleReaction, useSampleReactions } from '../sample/reactions'
import { todayAt } from '../sample/times'
import { MessageList } from './MessageList'
import { sentToday } from './sentToday'

export function MessageStory() {
  const reactions = useSampleReactions([sampleReaction('❤\uFE0F', 12, true), sampleReaction('🔥', 8)])
  return (
    <MessageList>
      <Message {...sentToday(people.nuve, 21, 14)}>Bu ara hangi oyunları oynuyorsunuz?</Message>
      <Message {...sentToday(people.nuve, 21, 14)} cont>
        Hafta sonu için birlikte oynanacak bir şey arıyorum.
      </Message>
      <Message
        {...sentToday(people.pirel, 21, 20)}
        reply={{ author: people.tiko, text: 'Bu manzara hangi oyundan?' }}
        edited
        editedAt={todayAt(21, 21)}
        hover
        reactions={reactions.items}
        onToggleReaction={reactions.toggle}
        onAddReaction={() => reactions.add('👀')}
        actions={{ onQuickReact: reactions.add }}
      >
        Elden Ring, fotoğraf modunda çektim.
      </Message>
      <Message {...sentToday(people.ferin, 21, 24)} mention>
        <MentionChip>{people.lavo.name}</MentionChip> {TALK_LINES.ferin}
      </Message>
      <Message {...sentToday(people.suvo, 21, 26)} highlight>
        Turnuva kuralları sabitlenmiş mesajlarda duruyor.
      </Message>
      <Message {...sentToday(people.tiko, 21, 27)} state="deleted">
        Bu mesaj silindi.
      </Message>
      <Message {...sentToday(people.yelo, 21, 28)} bot>
        Tebrikler {people.obel.name}, 12. seviyeye ulaştın!
      </Message>
    </MessageList>
  )
}
