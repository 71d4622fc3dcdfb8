/*
 * Draws one fixed evening of chat, with dividers, a welcome line, replies, an attachment and a
 * mention. The words, their order and the times are set here. The caller decides how the head of a
 * message is written, through `sent`, and which reactions and actions two of the messages carry,
 * so screens of different kinds can show the same talk.
 */
import { DayDivider, ImageAttachment, MentionChip, Message, type MessageProps, UnreadDivider } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { SAMPLE_LINK_EMBED } from './media'
import { replyRef, TALK_LINES } from './messages'
import { people } from './people'
import { WelcomeMessage } from './WelcomeMessage'

/**
 * This text and the question below are each used twice, as a message and as the quote in a later
 * reply; sharing the constant keeps the quote equal to what was said.
 */
const PROPOSAL = 'Hafta sonu hep birlikte bir şeyler oynayalım mı?'
const QUESTION = 'Bu manzara hangi oyundan?'

type Reactions = Pick<MessageProps, 'reactions' | 'onToggleReaction' | 'onAddReaction' | 'actions'>

interface SampleTalkProps {
  /** Writes the head of a message that was sent at that time of day. */
  sent: (author: PersonView, hour: number, minute: number) => Pick<MessageProps, 'author' | 'timestamp' | 'badge'>
  /**
   * Spread onto lavo's message of 21:15.
   */
  answer: Reactions
  /**
   * Spread onto pirel's second message of 21:17, the one with the image and `cont`.
   */
  picture: Reactions
}

/** An evening in a channel: the same words wherever a whole chat is shown. */
export function SampleTalk({ sent, answer, picture }: SampleTalkProps) {
  const { lavo, nuve, pirel, tiko, ferin } = people
  return (
    <div className="qv-chatlog qv-msgs">
      <DayDivider>Bugün</DayDivider>
      <WelcomeMessage />
      <Message {...sent(nuve, 21, 14)}>Bu ara hangi oyunları oynuyorsunuz?</Message>
      <Message {...sent(lavo, 21, 15)} {...answer}>
        Valorant’ta rekabetçiye döndüm. Gelen olursa 5 kişi tamamlarız.
      </Message>
      <Message {...sent(pirel, 21, 17)}>{PROPOSAL}</Message>
      <Message
        {...sent(pirel, 21, 17)}
        cont
        attachments={<ImageAttachment art="peaks" seed={4} width={400} meta="elden-ring-manzara.png · 2560×1440" />}
        {...picture}
      >
        Dün akşam şunu yakaladım:
      </Message>
      <Message {...sent(tiko, 21, 19)}>{QUESTION}</Message>
      <Message {...sent(pirel, 21, 20)} reply={replyRef(tiko.id, QUESTION)} edited>
        Elden Ring, fotoğraf modunda çektim.
      </Message>
      <UnreadDivider>Yeni</UnreadDivider>
      <Message {...sent(nuve, 21, 22)} reply={replyRef(pirel.id, PROPOSAL)} hover>
        {TALK_LINES.nuve}
      </Message>
      <Message {...sent(ferin, 21, 24)} mention attachments={SAMPLE_LINK_EMBED}>
        <MentionChip>{lavo.name}</MentionChip> {TALK_LINES.ferin}
      </Message>
    </div>
  )
}
