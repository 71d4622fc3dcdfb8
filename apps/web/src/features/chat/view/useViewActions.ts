/*
 * Turns what a user does to a message into store calls, requests, dialogs, navigation and changes
 * of the view's state. The hook keeps no state itself: it builds its functions on each render from
 * the ids, refs and setters handed in. Requests whose answer is not needed go through one helper
 * that reports a failure as a toast, while voting, publishing and marking as unread handle theirs
 * alone. Toast ids are shared between the actions that raise and dismiss them, so an outdated
 * failure disappears when the user tries again.
 */
import type { MessageRecord, Snowflake, Thread } from '@kelva/contract/records'
import { MessageFlags } from '@kelva/contract/tables'
import { useToast } from '@kelva/ui'
import type { RefObject } from 'react'
import { useNavigate } from 'react-router'
import { openingThread, threadPath } from '../../../core/communities/threadPath'
import { toggleProfilePopover } from '../../../core/frame/shellStores'
import { copyText } from '../../../core/host/clipboard'
import { linkOrigin } from '../../../core/host/config'
import { actionErrorText } from '../../../core/server/actionErrorText'
import { ApiError } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useUserMenu } from '../../../shell/menus/useUserMenu'
import type { MediaTarget } from '../attachments/ChannelMediaViewer'
import type { ChatComposerHandle, ReplyTarget } from '../composer/ChatComposer'
import { isStillIn } from '../composer/openingFocus'
import { type PartRect, partRect } from '../emoji/anchorPlace'
import type { MessageListHandle } from '../list/MessageList'
import { useMessageStore } from '../messages/messageStore'
import { canTombstoneDeletes, threadParentId } from '../messages/messageSync'
import { announceEditor } from '../rows/editDrafts'
import { crosspostMessage, markMessageUnread, votePoll } from './api'
import type { ChatActions } from './chatActions'

/** What is open over the conversation; one thing at a time. */
export type ViewDialog =
  | { kind: 'delete' | 'end-poll' | 'start-thread'; message: MessageRecord }
  | { kind: 'react'; message: MessageRecord; anchor: HTMLElement; part?: PartRect }
  | ({ kind: 'media' } & MediaTarget)

interface ViewActionsInput {
  /**
   * Inside a thread this is the thread's own id; the parent channel's id is in `thread`.
   */
  channelId: Snowflake
  /**
   * Undefined in a direct conversation, which changes the address of messages and keeps threads
   * from opening.
   */
  communityId: Snowflake | undefined
  thread: Thread | null
  meId: Snowflake | null
  list: RefObject<MessageListHandle | null>
  composer: RefObject<ChatComposerHandle | null>
  setReply: (reply: Omit<ReplyTarget, 'author'> | null) => void
  setEditingId: (messageId: Snowflake | null) => void
  /**
   * Takes the last message that counts as read, or "0" when none does.
   */
  setReadMarker: (messageId: Snowflake) => void
  setAckPaused: (paused: boolean) => void
  setPinsOpen: (open: boolean) => void
  openDialog: (dialog: ViewDialog) => void
}

/** The address of a message inside the application; all messages of a direct conversation share one. */
function messagePath({ channelId, communityId, thread }: ViewActionsInput, messageId: Snowflake): string {
  if (!communityId) return `/messages/${channelId}`
  return thread
    ? threadPath(communityId, thread.parentId, channelId, { messageId })
    : `/c/${communityId}/${channelId}/${messageId}`
}

/** The actions of one conversation's view. */
export function useViewActions(input: ViewActionsInput): ChatActions {
  const { channelId, communityId, thread, meId, list, composer, openDialog } = input
  const { t } = useI18nNamespace('chat')
  const { toast, dismiss } = useToast()
  const navigate = useNavigate()
  const userMenu = useUserMenu()
  // Read without subscribing, so changes of messages do not render the view through this hook. It
  // is used for its methods only; code that needs the current items calls getState again.
  const store = useMessageStore.getState()

  /**
   * Runs a request and returns whether it succeeded. A failure is shown with the text of `key`, once for each kind.
   * Several requests may run at a time, for example on many messages.
   */
  async function attempt(request: Promise<unknown>, key: string): Promise<boolean> {
    // The request is already running here, since callers pass its promise. What is cleared is the
    // toast of an earlier failure with the same key.
    dismiss(key)
    try {
      await request
      return true
    } catch (error) {
      toast({ id: key, tone: 'error', title: actionErrorText(error, t(key)) })
      return false
    }
  }

  async function copy(text: string) {
    const copied = await copyText(text)
    if (copied) toast({ id: 'chat-copied', tone: 'success', title: t('copied') })
    else toast({ id: 'chat-copied', tone: 'error', title: t('copyFailed') })
  }

  return {
    reply(message) {
      input.setEditingId(null)
      // A reply to one's own message starts without a ping. A message without an author gives
      // undefined, which is never equal to `meId`, so it starts with one.
      input.setReply({ msg: message, ping: message.author?.id !== meId })
      composer.current?.focus()
    },
    edit(messageId) {
      input.setEditingId(messageId)
      // The refused edit has been given up or is open again.
      dismiss('edit.failed')
      if (messageId) {
        // The editing id set above has normally not rendered yet, so an editor found here was open
        // before and needs the focus directly. Otherwise announceEditor is told which message is
        // about to get one.
        const editor = document.querySelector<HTMLElement>(`#msg-${messageId} .chat-edit textarea`)
        if (editor) editor.focus()
        else announceEditor(messageId)
        // Replying and editing exclude each other: `reply` closes the editor in the same way.
        input.setReply(null)
        list.current?.jumpTo(messageId, false)
      } else if (isStillIn(document.activeElement?.closest('.chat-edit') ?? null)) composer.current?.focus()
    },
    saveEdit: (message, content) => attempt(store.edit(channelId, message.id, content), 'edit.failed'),
    async remove(message, withoutAsking) {
      const tombstone = canTombstoneDeletes(channelId)
      if (withoutAsking) await attempt(store.remove(channelId, message.id, { tombstone }), 'delete.failed')
      else openDialog({ kind: 'delete', message })
    },
    react: (message, emojiKey) => void attempt(store.toggleReaction(channelId, message.id, emojiKey), 'react.failed'),
    openReactionPicker: (message, anchor, part) =>
      openDialog({ kind: 'react', message, anchor, part: partRect(anchor, part) }),
    jump(messageId) {
      input.setPinsOpen(false)
      list.current?.jumpTo(messageId)
    },
    async markUnread(message) {
      // The pause comes before the request, because a view that goes on acknowledging messages
      // could mark this one as read again. It lasts after a success and is taken back here only
      // when the request fails.
      input.setAckPaused(true)
      try {
        await markMessageUnread(channelId, message.id)
        // Read after the wait, since messages may have come or gone during the request.
        const items = useMessageStore.getState().channels[channelId]?.items ?? []
        const index = items.findIndex((item) => item.id === message.id)
        // The marker goes to the nearest earlier message that is not local. With items 10, 11 and
        // 12, marking 12 gives 11, or 10 if 11 is local. For the first item, or one no longer in
        // the list (index -1), the slice is empty and the marker is "0".
        input.setReadMarker(items.slice(0, Math.max(0, index)).findLast((item) => !item.local)?.id ?? '0')
      } catch {
        input.setAckPaused(false)
        toast({ id: 'unread.failed', tone: 'error', title: t('unread.failed') })
      }
    },
    togglePin: (message) => void attempt(store.setPinned(channelId, message.id, !message.pinned), 'pin.failed'),
    copyText: (message) => void copy(message.content),
    copyLink: (message) => void copy(linkOrigin + messagePath(input, message.id)),
    copyId: (message) => void copy(message.id),
    openMedia: (messageId, attachmentId) => openDialog({ kind: 'media', messageId, attachmentId }),
    openPins: () => input.setPinsOpen(true),
    async retry(message) {
      // Retrying and discarding find the message by its key, where the other actions use its id.
      if (await store.retry(channelId, message.key)) dismiss('send.failed')
    },
    discard(message) {
      store.discard(channelId, message.key)
      dismiss('send.failed')
    },
    userClick: (userId, anchor) => toggleProfilePopover(userId, anchor, communityId ?? null),
    userMenu: (user, anchor) => userMenu(user.id, { user, communityId, anchor }),
    startThread: (message) => openDialog({ kind: 'start-thread', message }),
    openThread(threadId) {
      if (!communityId) return
      // If the store does not know the parent, a view that shows a thread itself lends its own
      // parent; otherwise the open channel is taken as the parent.
      const parentId = threadParentId(threadId) ?? thread?.parentId ?? channelId
      void navigate(threadPath(communityId, parentId, threadId), openingThread(parentId))
    },
    async vote(message, optionIds) {
      dismiss('poll.vote')
      try {
        const vote = await votePoll(channelId, message.id, optionIds)
        // The answer may come without a poll; the store is then left as it is.
        if (vote?.poll) store.applyPollVote(vote)
      } catch (error) {
        // An ended poll gets its own translated text in every language, where other failures may
        // show the server's words.
        const ended = error instanceof ApiError && error.details?.reason === 'POLL_ENDED'
        const title = ended ? t('poll.endedError') : actionErrorText(error, t('poll.voteFailed'))
        toast({ id: 'poll.vote', tone: 'error', title })
      }
    },
    endPoll: (message) => openDialog({ kind: 'end-poll', message }),
    async crosspost(message) {
      try {
        store.applyUpdate(await crosspostMessage(channelId, message.id))
        toast({ id: 'crosspost', tone: 'success', title: t('announce.publishedToast') })
      } catch (error) {
        // A conflict counts as reached, not as failed: the flag is added to the local message so
        // that it shows as published. The bitwise or keeps the message's other flags.
        if (error instanceof ApiError && error.code === 'CONFLICT') {
          // Somebody else has published it already.
          store.applyUpdate({ id: message.id, channelId, flags: message.flags | MessageFlags.CROSSPOSTED })
          toast({ id: 'crosspost', tone: 'info', title: t('announce.already') })
        } else toast({ id: 'crosspost', tone: 'error', title: actionErrorText(error, t('announce.failed')) })
      }
    },
  }
}
