/*
 * Shows a showing's poll and keeps it current. The query fetches the message, and its cache entry
 * is the single source for the card. Votes are merged into that entry, whether they come from the
 * gateway or as the answer to the user's own vote. New, changed or deleted messages can't be
 * merged this way and lead to a new request when they concern a poll.
 */
import type { MessagePatch, MessageRecord, PollVoteEvent, Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useId } from 'react'
import { onEvents } from '../../../core/gateway/gateway'
import { actionErrorText } from '../../../core/server/actionErrorText'
import { updateCachedData } from '../../../core/server/cachedData'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { MessagePollCard, pollAfterVote, votePoll } from '../../chat'
import { cinemaApi } from '../api'
import { useSalonStore } from '../salonStore'
import '../panels.css'
import './seats.css'

interface ShowingPollProps {
  salonId: Snowflake
  /** The showing's chat. */
  channelId: Snowflake
  pollMessageId: Snowflake | null
}

/** A new, changed or deleted message, or several deleted together. */
type MessageChange = Pick<MessagePatch, 'channelId' | 'poll'> & { id?: Snowflake; ids?: (Snowflake | undefined)[] }

interface PollAnswer {
  message: MessageRecord | null
}

/** The poll of a showing, kept above its chat. */
export function ShowingPoll({ salonId, channelId, pollMessageId }: ShowingPollProps) {
  const { t } = useI18nNamespace('cinema')
  const { toast } = useToast()
  const locale = useLanguage()
  const titleId = useId()
  const { message, takeVote } = useShowingPoll(salonId, channelId, pollMessageId)
  // Covers loading, a salon without a poll and a deleted poll alike.
  if (!message?.poll) return null

  // An empty list takes the vote back.
  async function vote(optionIds: number[]) {
    // The check above doesn't narrow the type inside this hoisted function, so it is repeated.
    if (!message) return
    try {
      const event = await votePoll(channelId, message.id, optionIds)
      if (event) takeVote(event)
    } catch (error) {
      toast({ id: 'cinema-vote', tone: 'error', title: actionErrorText(error, t('showing.voteFailed')) })
    }
  }

  return (
    <section aria-labelledby={titleId} className="cin-poll">
      <h3 id={titleId} className="cin-eyebrow">
        {t('showing.pollTitle')}
      </h3>
      <MessagePollCard
        poll={message.poll}
        locale={locale}
        endsText={(when) => t('showing.pollLeft', { when })}
        handlers={{ onVote: (ids) => void vote(ids), onUnvote: () => void vote([]), showResults: true }}
      />
    </section>
  )
}

function useShowingPoll(salonId: Snowflake, channelId: Snowflake, pollMessageId: Snowflake | null) {
  const queryClient = useQueryClient()
  // The poll's id is part of the key though the request doesn't send it: when the salon points to
  // another poll, the key changes and the poll is fetched anew.
  const { data } = useQuery({
    queryKey: ['cinema-poll', salonId, pollMessageId],
    queryFn: () => cinemaApi.poll(salonId),
  })
  const shownId = data?.message?.id

  // Depends on nothing but the query client and the salon. Both restart the effect below, so a
  // listener from an earlier render still works.
  const takeVote = (event: PollVoteEvent) =>
    updateCachedData<PollAnswer>(queryClient, { queryKey: ['cinema-poll', salonId] }, (answer) => {
      const { message } = answer
      // Returns the same object for votes on other polls, which leaves the answer as it is.
      if (message?.id !== event.messageId || !message.poll) return answer
      // Reads the user's id when the vote arrives, not when the listener was registered.
      const poll = pollAfterVote(message.poll, event, useSalonStore.getState().me.id)
      return { message: { ...message, poll } }
    })

  // biome-ignore lint/correctness/useExhaustiveDependencies: the listener for votes depends only on the salon.
  useEffect(() => {
    // Leaves out the poll's id, because invalidation matches keys by their beginning.
    const askAgain = () => void queryClient.invalidateQueries({ queryKey: ['cinema-poll', salonId] })
    // Whether a poll of the chat is new or changed, or the shown one deleted. Other messages must not cause requests.
    const look = ({ channelId: place, id, ids = [id], poll }: MessageChange) => {
      // With 7 shown, deleting 5 and 6 asks nothing, while deleting 6 and 7 does. Without the test
      // for `undefined`, a change without an id would match while no poll is shown.
      if (place === channelId && (Boolean(poll) || (shownId !== undefined && ids.includes(shownId)))) askAgain()
    }
    // The returned function is the effect's cleanup and ends the subscription.
    return onEvents({
      READY: askAgain,
      MESSAGE_POLL_VOTE_ADD: takeVote,
      MESSAGE_POLL_VOTE_REMOVE: takeVote,
      MESSAGE_CREATE: look,
      MESSAGE_UPDATE: look,
      MESSAGE_DELETE: look,
      MESSAGE_DELETE_BULK: look,
    })
  }, [queryClient, salonId, channelId, shownId])
  return { message: data?.message ?? null, takeVote }
}
