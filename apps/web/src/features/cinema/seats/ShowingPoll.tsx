import type { MessageRecord, Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useId } from 'react'
import { subscribeDispatch } from '../../../core/gateway/gateway'
import { updateCachedData } from '../../../core/server/cachedData'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { MessagePollCard, type PollVoteEvent, pollAfterVote, votePoll } from '../../chat'
import { cinemaApi } from '../api'
import { salonErrorText } from '../salonErrorText'
import { useSalonStore } from '../salonStore'
import '../panels.css'
import './seats.css'

const MESSAGE_CHANGES = new Set(['MESSAGE_CREATE', 'MESSAGE_UPDATE', 'MESSAGE_DELETE', 'MESSAGE_DELETE_BULK'])

interface ShowingPollProps {
  salonId: Snowflake
  /** The showing's chat. */
  channelId: Snowflake
  pollMessageId: Snowflake | null
}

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
  if (!message?.poll) return null

  async function vote(optionIds: number[]) {
    if (!message) return
    try {
      const event = await votePoll(channelId, message.id, optionIds)
      if (event) takeVote(event)
    } catch (error) {
      toast({ tone: 'error', title: salonErrorText(error, t('showing.voteFailed')) })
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
  const { data } = useQuery({
    queryKey: ['cinema-poll', salonId, pollMessageId],
    queryFn: () => cinemaApi.poll(salonId),
  })
  const shownId = data?.message?.id

  const takeVote = (event: PollVoteEvent) =>
    updateCachedData<PollAnswer>(queryClient, { queryKey: ['cinema-poll', salonId] }, (answer) => {
      const { message } = answer
      if (message?.id !== event.messageId || !message.poll) return answer
      const poll = pollAfterVote(message.poll, event, useSalonStore.getState().me.id)
      return { message: { ...message, poll } }
    })

  // biome-ignore lint/correctness/useExhaustiveDependencies: what it does with a vote depends on the salon alone.
  useEffect(
    () =>
      subscribeDispatch((event, data) => {
        if (event === 'MESSAGE_POLL_VOTE_ADD' || event === 'MESSAGE_POLL_VOTE_REMOVE') takeVote(data as PollVoteEvent)
        else if (event === 'READY' || isPollChange(event, data, channelId, shownId)) {
          void queryClient.invalidateQueries({ queryKey: ['cinema-poll', salonId] })
        }
      }),
    [queryClient, salonId, channelId, shownId],
  )
  return { message: data?.message ?? null, takeVote }
}

/** Whether a poll of the chat begins or changes, or the shown one goes. Any other message would make hundreds ask. */
function isPollChange(event: string, data: unknown, channelId: Snowflake, shownId: Snowflake | undefined): boolean {
  if (!MESSAGE_CHANGES.has(event)) return false
  const { id, ids = [id], poll, ...message } = data as Partial<MessageRecord> & { ids?: (Snowflake | undefined)[] }
  return message.channelId === channelId && (Boolean(poll) || (shownId !== undefined && ids.includes(shownId)))
}
