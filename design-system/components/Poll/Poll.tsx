/*
 * Draws a poll card and collects a vote, while the votes themselves stay with the caller. Single
 * choice reports through onVote on the first press; multiple choice gathers presses in a local
 * selection until the submit button sends them together. Nothing is marked as voted here: the card
 * leaves voting mode once the caller passes options with mine set. Someone who has voted can
 * reopen the choice, which the changing flag tracks until they vote or cancel.
 */
import { useState } from 'react'
import { clickableProps } from '../../clickableProps'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { Button } from '../Button/Button'
import { Icon } from '../Icon/Icon'
import './Poll.css'

export interface PollOption {
  id: string
  label: string
  votes?: number
  /** A ready percentage, instead of one computed from the votes. */
  percent?: number
  /** The viewer has voted for it. */
  mine?: boolean
}

export interface PollProps {
  question: string
  options: readonly PollOption[]
  totalVotes?: number
  timeLeft?: string
  multiple?: boolean
  hideResultsUntilVoted?: boolean
  ended?: boolean
  /** Receives the chosen options; without it the card can only be read. */
  onVote?: (optionIds: string[]) => void
}

export function Poll({
  question,
  options,
  totalVotes,
  timeLeft,
  multiple = false,
  hideResultsUntilVoted = false,
  ended = false,
  onVote,
}: PollProps) {
  const text = useUiText()
  const [changing, setChanging] = useState(false)
  // Ids ticked but not yet sent. Only multiple choice fills it; single choice goes straight to
  // vote.
  const [selection, setSelection] = useState<readonly string[]>([])
  /** The vote was given here, not before. */
  const [isGiven, setIsGiven] = useState(false)

  const chosen = options.filter((option) => option.mine)
  const mine = chosen.map((option) => option.id)
  const hasVoted = mine.length > 0
  const mayVote = !!onVote && !ended
  // A first vote needs no extra step, while a reader who has voted must ask to change it before
  // the options react again.
  const voting = mayVote && (!hasVoted || changing)
  // A given totalVotes wins, even 0. The sum counts votes rather than voters, so in a multiple
  // choice poll one person can add several.
  const total = totalVotes ?? options.reduce((sum, option) => sum + (option.votes ?? 0), 0)
  // Hiding ends with the reader's own vote or with the poll, whichever comes first.
  const showResults = ended || !hideResultsUntilVoted || hasVoted

  // Each option is rounded alone, so the shares need not add up to 100: three options with one
  // vote each give 33, 33 and 33. A total of 0 gives 0 instead of dividing by zero.
  function percentOf({ percent, votes = 0 }: PollOption): number {
    if (percent !== undefined) return Math.round(percent)
    return total > 0 ? Math.round((votes / total) * 100) : 0
  }

  // Closes the local choice before telling the caller. The status line for screen readers needs
  // isGiven as well as an option with mine, so it speaks when the new options arrive and stays
  // silent for a vote that was there at mount.
  function vote(optionIds: readonly string[]) {
    setChanging(false)
    setSelection([])
    setIsGiven(true)
    onVote?.([...optionIds])
  }

  function toggle(id: string) {
    setSelection((ids) => (ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]))
  }

  const status = [
    text(total === 1 ? 'chat.poll.votes.one' : 'chat.poll.votes', { count: total }),
    ended ? text('chat.poll.ended') : timeLeft,
    !showResults && text('chat.poll.hidden'),
  ]
  return (
    <div
      className={joinClassNames('qv-poll', voting && 'is-voting', ended && 'is-ended')}
      role="group"
      aria-label={text('chat.poll.label')}
    >
      <span className="qv-sr" role="status">
        {isGiven && hasVoted && `${text('chat.poll.mine')}: ${chosen.map(({ label }) => label).join(', ')}`}
      </span>
      <p className="qv-poll-question">{question}</p>
      {options.map((option) => {
        const selected = selection.includes(option.id)
        // While several can be ticked, the mark follows the unsent selection; otherwise it follows
        // the vote the caller reports.
        const marked = voting && multiple ? selected : !!option.mine
        // Hidden results give the bar a width of 0 too, so that it does not reveal the share.
        const percent = showResults ? percentOf(option) : 0
        const choice = multiple
          ? { ...clickableProps(() => toggle(option.id)), role: 'checkbox', 'aria-checked': selected }
          : { ...clickableProps(() => vote([option.id])), 'aria-pressed': !!option.mine }
        return (
          <div
            key={option.id}
            className={joinClassNames('qv-poll-option', marked && 'is-mine')}
            // After a vote by keyboard the focus stays here.
            {...(voting ? choice : { tabIndex: -1 })}
          >
            <i className="qv-poll-bar" style={{ width: `${percent}%` }} />
            {marked && <Icon name="check" size={16} />}
            <span className="qv-poll-label">
              {option.label}
              {option.mine && !voting && <span className="qv-sr"> ({text('chat.poll.mine')})</span>}
            </span>
            {showResults && <span className="qv-poll-percent">{percent}%</span>}
          </div>
        )
      })}
      <div className="qv-poll-foot">
        <span>{status.filter(Boolean).join(' · ')}</span>
        {voting && multiple && (
          <Button size="sm" disabled={selection.length === 0} onClick={() => vote(selection)}>
            {text('chat.poll.submit')}
          </Button>
        )}
        {voting && changing && (
          <button type="button" className="qv-poll-link" onClick={() => setChanging(false)}>
            {text('chat.poll.cancel')}
          </button>
        )}
        {mayVote && hasVoted && !changing && (
          <button
            type="button"
            className="qv-poll-link"
            onClick={() => {
              // A multiple vote is sent as a whole set, so the change starts from the present
              // votes; starting empty would drop those that are not ticked again.
              setSelection(multiple ? mine : [])
              setChanging(true)
            }}
          >
            {text('chat.poll.change')}
          </button>
        )}
      </div>
    </div>
  )
}
