/*
 * Shows two polls side by side, one that takes votes and one that has ended. Votes in the first go
 * through `usePollVotes`, while the second gets its constant options directly and has no handler.
 */
import { Poll, type PollOption } from '@kelva/ui'
import { usePollVotes } from '../sample/polls'

/**
 * No option is marked `mine`, so the poll starts unvoted and `hideResultsUntilVoted` has something
 * to hide.
 */
const GAMES: PollOption[] = [
  { id: 'valorant', label: 'Valorant', votes: 18 },
  { id: 'rocket-league', label: 'Rocket League', votes: 22 },
  { id: 'stardew-valley', label: 'Stardew Valley', votes: 9 },
]
const ICONS: PollOption[] = [
  { id: 'mountains', label: 'Mor dağlar', votes: 31, mine: true },
  { id: 'wave', label: 'Mavi dalga', votes: 12 },
]

export function PollStatesStory() {
  const { options, vote } = usePollVotes(GAMES)
  return (
    <div className="qv-stage" style={{ alignItems: 'flex-start' }}>
      <Poll
        question="Turnuvada hangi oyunlar olsun? (birden fazla seçebilirsin)"
        options={options}
        multiple
        hideResultsUntilVoted
        timeLeft="2 gün kaldı"
        onVote={vote}
      />
      <Poll question="Yeni kanal ikonu hangisi olsun?" options={ICONS} ended />
    </div>
  )
}
