import type { LocaleCode, MessagePoll } from '@kelva/contract/records'
import { Poll } from '@kelva/ui'
import { useRedrawAt } from '../../../core/hooks/runAt'
import { formatRelativeTime, useNowWhile } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import './attachments.css'

export interface PollHandlers {
  onVote: (optionIds: number[]) => void
  onUnvote?: () => void
  /** For those who may end the poll before its time. */
  onEnd?: () => void
  /** Shows results to somebody who has not voted. */
  showResults?: boolean
}

interface MessagePollCardProps {
  poll: MessagePoll
  locale: LocaleCode
  handlers?: PollHandlers
  /** Says when it ends, in place of the chat's own words. */
  endsText?: (when: string) => string
}

export function MessagePollCard({ poll, locale, handlers, endsText }: MessagePollCardProps) {
  const { t } = useI18nNamespace('chat')
  const endsWhen = endsText ?? ((when: string) => t('poll.endsIn', { when }))
  const endsAt = poll.expiresAt === null ? null : Date.parse(poll.expiresAt)
  useRedrawAt(endsAt)
  const ended = poll.ended || (endsAt !== null && endsAt <= Date.now())
  const now = useNowWhile(!ended && endsAt !== null)
  const hasVoted = poll.myVotes.length > 0
  return (
    <div className="chat-poll">
      <Poll
        question={poll.question}
        options={poll.options.map(({ id, text, emoji, votes }) => ({
          id: String(id),
          label: emoji ? `${emoji} ${text}` : text,
          votes,
          mine: poll.myVotes.includes(id),
        }))}
        totalVotes={poll.totalVotes}
        multiple={poll.allowMultiselect}
        ended={ended}
        hideResultsUntilVoted={!handlers?.showResults}
        timeLeft={ended || endsAt === null ? undefined : endsWhen(formatRelativeTime(endsAt, now, locale))}
        onVote={handlers && ((ids) => handlers.onVote(ids.map(Number).filter(Number.isInteger)))}
      />
      {!ended && handlers && (
        <div className="chat-poll-more">
          {hasVoted && handlers.onUnvote && (
            <button type="button" className="qv-link" onClick={handlers.onUnvote}>
              {t('poll.unvote')}
            </button>
          )}
          {handlers.onEnd && (
            <button type="button" className="qv-link" onClick={handlers.onEnd}>
              {t('poll.end')}
            </button>
          )}
        </div>
      )}
    </div>
  )
}
