/*
 * Runs a small chat in memory: older pages load at the top, messages can be answered and reacted
 * to, and new ones are sent. The feed holds the items together with the index of the first one and
 * whether older pages exist. Reactions and sending change only the items, while loading a page
 * replaces the whole feed. The message being answered is held apart, as both the composer and
 * sending need it.
 */
import { ChatScroller, type ChatScrollerHandle, Composer, DayDivider, JumpToPresent, Message } from '@kelva/ui'
import { useEffect, useRef, useState } from 'react'
import { sampleBadge } from '../sample/messages'
import { people, SAMPLE_ME } from '../sample/people'
import { addSampleReaction, type SampleReaction, toggleSampleReaction } from '../sample/reactions'
import { SampleChannel } from '../sample/SampleChannel'
import { firstFeed, type SampleChatItem, type SampleMessage, withOlderPage, withSent } from './sampleChat'

const LOADING_MS = 500
const ADDED_REACTION = '👀'

/** A channel that can be read back, answered and reacted to. */
export function ChatScrollerStory() {
  const scroller = useRef<ChatScrollerHandle>(null)
  const input = useRef<HTMLTextAreaElement>(null)
  // Given as a function, so the first feed is built once and its dates do not move with later
  // renders.
  const [feed, setFeed] = useState(() => firstFeed(new Date()))
  const [loading, setLoading] = useState(false)
  // Starts as true, so the jump button stays hidden until the scroller reports otherwise.
  const [atBottom, setAtBottom] = useState(true)
  const [answered, setAnswered] = useState<SampleMessage | null>(null)
  const [ping, setPing] = useState(true)

  // Stands in for a request: reaching the start sets the flag only if older pages exist, and the
  // page arrives 500 ms later.
  useEffect(() => {
    if (!loading) return
    const timer = setTimeout(() => {
      // React calls the function with the current feed, so messages sent during the wait are kept.
      setFeed(withOlderPage)
      setLoading(false)
    }, LOADING_MS)
    // Drops the pending page when the story is unmounted.
    return () => clearTimeout(timer)
  }, [loading])

  // Leaves the first index and the older-page flag as they are.
  const changeItems = (change: (items: readonly SampleChatItem[]) => readonly SampleChatItem[]) =>
    setFeed((current) => ({ ...current, items: change(current.items) }))

  // Replaces just the message with this id; day entries and other messages keep their identity.
  const changeReactions = (id: string, change: (list: readonly SampleReaction[]) => readonly SampleReaction[]) =>
    changeItems((items) =>
      items.map((item) =>
        item.kind === 'msg' && item.id === id ? { ...item, reactions: change(item.reactions) } : item,
      ),
    )

  // Finds the position among the loaded items. A quoted message that is not loaded gives -1, and
  // the click does nothing.
  function showMessage(id: string) {
    const index = feed.items.findIndex((item) => item.id === id)
    if (index >= 0) scroller.current?.scrollToIndex({ index, align: 'center', behavior: 'smooth' })
  }

  function drawMessage(message: SampleMessage) {
    const { id, author, at, text, cont, reactions, isNew, reply } = message
    const add = (emoji: string) => changeReactions(id, (list) => addSampleReaction(list, emoji))
    return (
      <Message
        id={`msg-${id}`}
        author={author}
        timestamp={at}
        cont={cont}
        badge={cont ? null : sampleBadge(author.id)}
        isNew={isNew}
        reply={reply && { author: reply.author, text: reply.text, onClick: () => showMessage(reply.targetId) }}
        mention={text.includes(`@${SAMPLE_ME.name}`)}
        reactions={reactions}
        onToggleReaction={(key) => changeReactions(id, (list) => toggleSampleReaction(list, key))}
        onAddReaction={() => add(ADDED_REACTION)}
        actions={{
          onQuickReact: add,
          onReact: () => add(ADDED_REACTION),
          onReply: () => {
            // The whole message is kept, so the composer can name its author and sending can pass
            // it on.
            setAnswered(message)
            input.current?.focus()
          },
        }}
      >
        {text}
      </Message>
    )
  }

  return (
    <SampleChannel height={640}>
      <ChatScroller
        ref={scroller}
        label="#genel-sohbet mesajları"
        items={feed.items}
        itemKey={(item) => item.id}
        renderItem={(item, index) =>
          item.kind === 'msg' ? drawMessage(item) : <NewDay date={item.date} before={feed.items[index - 1]} />
        }
        firstItemIndex={feed.firstIndex}
        startReached={() => setLoading(feed.hasOlder)}
        atBottomStateChange={setAtBottom}
        loading={loading}
        header={<div style={{ height: 8 }} />}
        footer={<div style={{ height: 12 }} />}
      />
      {!atBottom && (
        <div className="sample-jump">
          <JumpToPresent onJump={() => scroller.current?.scrollToIndex({ index: 'LAST', behavior: 'smooth' })} />
        </div>
      )}
      <Composer
        ref={input}
        channel="genel-sohbet"
        typing={[people.ferin.name]}
        reply={answered && { author: answered.author, ping, onPingChange: setPing, onCancel: () => setAnswered(null) }}
        onCancel={() => setAnswered(null)}
        onSubmit={(text) => {
          // Reads the answered message from this render, so clearing it on the next line does not
          // take the reply away from the new message.
          changeItems((items) => withSent(items, text, answered, new Date()))
          setAnswered(null)
        }}
      />
    </SampleChannel>
  )
}

/** Every page begins with its day, which an older page may have announced already. */
function NewDay({ date, before }: { date: Date; before: SampleChatItem | undefined }) {
  // Compares calendar days in local time: a message at 23:50 announces its own day but not the one
  // that begins ten minutes later.
  const isAnnounced = before?.kind === 'msg' && before.at.toDateString() === date.toDateString()
  return isAnnounced ? null : <DayDivider date={date} inFeed />
}
