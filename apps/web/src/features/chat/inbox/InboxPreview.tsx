/*
 * Shows the chosen inbox entry with its actions, in one of three forms picked by the row's tab.
 * All of them share a heading and a button that goes to the entry's place. Unsaving a message and
 * marking a channel as read follow one path: the entry is first taken out of the cached list, then
 * the server is asked, and a failure leads to the list being read again.
 */
import { Badge, Button, Skeleton, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { useGatewayStore } from '../../../core/realtime/store'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { SavedNoteEditor } from '../saved/SavedNoteEditor'
import { setSaved } from '../saved/savedMessages'
import { type InboxChannelItem, type InboxMention, inboxKeys, markChannelRead, type SavedItem } from './api'
import { InboxMessagePreview } from './InboxMessagePreview'
import { type InboxRow, refreshSavedLists, removeInboxChannel, removeSavedItem } from './inboxRows'
import { inboxPlaceText, rowDestination } from './places'

/** The chosen entry of the inbox in full, with what can be done with it. */
export function InboxPreview({ row }: { row: InboxRow }) {
  const { t } = useTranslation('notifications')
  const navigate = useNavigate()
  const { path, state } = rowDestination(row)
  const isConversation = row.tab === 'unread' || row.tab === 'threads'
  // Built once here and handed to whichever preview is drawn, so the destination is worked out in
  // a single place.
  const jump = (
    <Button size="sm" iconRight="chevron-right" onClick={() => navigate(path, { state })}>
      {t(isConversation ? 'inbox.openChannel' : 'inbox.jump')}
    </Button>
  )
  if (row.tab === 'mentions') return <MentionPreview item={row.item} jump={jump} />
  if (row.tab === 'saved') return <SavedPreview item={row.item} jump={jump} />
  // The two checks above narrow the row to unread or threads, whose items have the same shape.
  return <UnreadPreview tab={row.tab} item={row.item} jump={jump} />
}

function Head({ place, children }: { place: string; children: ReactNode }) {
  return (
    <header className="inbox-preview-head">
      <b className="qv-truncate" title={place}>
        {place}
      </b>
      {children}
    </header>
  )
}

/**
 * Gives a string even before the own user is known, so that callers can pass it to includes
 * without a check.
 */
const useMyId = () => useGatewayStore((state) => state.me?.id ?? '')

function MentionPreview({ item, jump }: { item: InboxMention; jump: ReactNode }) {
  const { t } = useTranslation('notifications')
  const myId = useMyId()
  const { message, reason } = item
  // The message is highlighted when it was addressed to the user directly or answers them. With
  // another reason it is highlighted only if the user's own identifier is among its mentions.
  return (
    <>
      <Head place={inboxPlaceText(item, t)}>
        <Badge tone="accent">{t(`inbox.reason.${reason}`)}</Badge>
        {jump}
      </Head>
      <InboxMessagePreview
        m={message}
        mention={reason === 'user' || reason === 'reply' || message.mentions.includes(myId)}
      />
    </>
  )
}

/** Runs a change whose entry has left the list already; after a failure it reports that and reads the list again. */
function useListChange() {
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const queryClient = useQueryClient()
  // The entry's preview may be unmounted by the time this runs, so it uses the toast and the query
  // client and sets no state of the component.
  return async (tab: InboxRow['tab'], change: () => Promise<unknown>, done: { id: string; title: string }) => {
    try {
      await change()
      toast({ tone: 'success', ...done })
    } catch (error) {
      // Success and failure share an id, so the outcome of a later attempt takes the place of an
      // earlier notice.
      toast({ id: done.id, tone: 'error', title: errorText(error) })
      // Reading the list again is what brings the entry back; nothing is restored by hand. For
      // saved messages a helper refreshes the lists, while the other tabs invalidate their own
      // query.
      void (tab === 'saved'
        ? refreshSavedLists(queryClient)
        : queryClient.invalidateQueries({ queryKey: inboxKeys.tab(tab) }))
    }
  }
}

function SavedPreview({ item, jump }: { item: SavedItem; jump: ReactNode }) {
  const { t } = useTranslation('notifications')
  const queryClient = useQueryClient()
  const changeList = useListChange()
  const { messageId, message, note } = item

  async function unsave() {
    // The removal has to be finished before the request starts. Otherwise the refresh after a
    // quick failure could bring the entry back, only for the removal to take it out again.
    await removeSavedItem(queryClient, messageId)
    await changeList('saved', () => setSaved(messageId, message.channelId, false), {
      id: 'inbox-unsave',
      title: t('savedMsg.removed'),
    })
  }
  return (
    <>
      <Head place={inboxPlaceText(item, t)}>
        <Button size="sm" variant="secondary" icon="save" onClick={unsave}>
          {t('inbox.unsave')}
        </Button>
        {jump}
      </Head>
      <InboxMessagePreview m={message} />
      <div className="inbox-preview-note">
        <SavedNoteEditor messageId={messageId} channelId={message.channelId} note={note} />
      </div>
    </>
  )
}

function UnreadPreview({ tab, item, jump }: { tab: 'unread' | 'threads'; item: InboxChannelItem; jump: ReactNode }) {
  const { t } = useTranslation('notifications')
  const queryClient = useQueryClient()
  const changeList = useListChange()
  const myId = useMyId()
  const { channel, lastMessageId, unreadCount } = item
  // Turned around for display, so that the message at index - 1 is the one drawn above. toReversed
  // makes a copy; reversing in place would flip the item's own array on each render.
  const messages = item.messages.toReversed()

  async function markRead() {
    await removeInboxChannel(queryClient, tab, channel.id)
    // Sends the lastMessageId of the entry as it was drawn, so the request names the state the
    // user was looking at.
    await changeList(tab, () => markChannelRead(channel.id, lastMessageId), {
      id: 'inbox-read',
      title: t('inbox.markedRead'),
    })
  }
  return (
    <>
      <Head place={inboxPlaceText(item, t)}>
        <small>{t('inbox.unreadCount', { count: unreadCount })}</small>
        <Button size="sm" variant="secondary" icon="check" onClick={markRead}>
          {t('inbox.markRead')}
        </Button>
        {jump}
      </Head>
      {messages.map((message, index) => {
        // A message continues the one above when both have the same author: for authors A, A, B
        // just the second does. Without the check for undefined, two neighbouring messages that
        // lack an author would be joined as if one person had written them.
        const author = message.author?.id
        return (
          <InboxMessagePreview
            key={message.id}
            m={message}
            cont={author !== undefined && messages[index - 1]?.author?.id === author}
            mention={message.mentions.includes(myId)}
          />
        )
      })}
    </>
  )
}

/** Shown instead of the preview while nothing is chosen. */
export function PreviewPlaceholder({ isLoading }: { isLoading: boolean }) {
  const { t } = useTranslation('notifications')
  // While the first page loads a skeleton holds the place; after that, having nothing selected
  // means an empty list, and a hint is shown.
  return isLoading ? <Skeleton h={120} r={12} className="inbox-preview-wait" /> : <p>{t('inbox.pick')}</p>
}
