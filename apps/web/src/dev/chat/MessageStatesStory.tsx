/*
 * Draws messages in their sending states next to webhook, role, channel and everyone-mention
 * variants. The first row is alive: `FailedMessage` holds its own state and reactions, while the
 * other rows are fixed by their props. A retry there leads from failed through pending to an
 * ordinary message, and deleting is a separate way out.
 */
import { MentionChip, Message, type MessageProps } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { people } from '../sample/people'
import { sampleReaction, useSampleReactions } from '../sample/reactions'
import { stageLabel } from '../sample/stageLabel'
import { MessageList } from './MessageList'
import { sentToday } from './sentToday'

const SENDING_MS = 1200
const PARTY = '🎉'

export function MessageStatesStory() {
  return (
    <>
      <div className="qv-stage" style={{ paddingBottom: 0 }}>
        {stageLabel('Gönderim durumları · eylem çubuğu (üzerine gel ya da Tab)')}
      </div>
      <MessageList>
        <FailedMessage />
        <Message {...sentToday(people.lavo, 21, 31)} cont state="pending">
          Takım isimlerini de yazar mısınız?
        </Message>
        <Message {...sentToday(people.lirya, 21, 33)} webhook>
          Yeni video yayında: “Bir oyun müziği nasıl doğar?”
        </Message>
        <Message {...sentToday(people.obel, 21, 35)}>
          <MentionChip kind="role" color="role-mint">
            Moderatör
          </MentionChip>{' '}
          <MentionChip kind="channel">turnuva</MentionChip> kanalına bakabilir mi?{' '}
          <MentionChip kind="everyone">@here</MentionChip>
        </Message>
      </MessageList>
    </>
  )
}

/** Can be sent again, or deleted, also while it is on its way. */
function FailedMessage() {
  // `undefined` is the ordinary, delivered state, which is why the type comes from the optional
  // `state` prop and not from a list of strings.
  const [state, setState] = useState<MessageProps['state']>('failed')
  const reactions = useSampleReactions([sampleReaction('👍', 2, false, [people.pirel.name, people.tiko.name])])
  // Runs on each change of state but starts a timer just for 'pending'. The cleanup matters when
  // the message is deleted within the 1200 ms: without it the late timer would set the state back
  // to `undefined` and the deleted message would return.
  useEffect(() => {
    if (state !== 'pending') return
    // The third argument is handed to `setState` when the time is up, so this clears the state
    // without a closure.
    const timer = setTimeout(setState, SENDING_MS, undefined)
    return () => clearTimeout(timer)
  }, [state])

  // Serves both `onAddReaction` and `onReact`, which therefore add the same fixed emoji;
  // `onQuickReact` passes on the one it is given.
  const addParty = () => reactions.add(PARTY)
  const remove = () => setState('deleted')
  return (
    <Message
      {...sentToday(people.lavo, 21, 30)}
      isNew
      state={state}
      failedActions={{ onRetry: () => setState('pending'), onDelete: remove }}
      reactions={reactions.items}
      onToggleReaction={reactions.toggle}
      onAddReaction={addParty}
      actions={{
        onQuickReact: reactions.add,
        onReact: addParty,
        moreItems: [
          { label: 'Düzenle', icon: 'edit' },
          { label: 'Yanıtla', icon: 'reply' },
          { label: 'Metni kopyala', icon: 'copy', keys: ['Ctrl', 'C'] },
          '-',
          { label: 'Mesajı sil', icon: 'delete', danger: true, onSelect: remove },
        ],
      }}
    >
      {state !== 'deleted' && 'Turnuva saatini 21:30’a alalım mı?'}
    </Message>
  )
}
