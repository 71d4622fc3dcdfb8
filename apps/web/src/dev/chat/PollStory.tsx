/*
 * Shows a running poll with a single choice. The poll reports a vote to the hook and draws the
 * options that the hook returns; `FILMS` is just the start, with one vote already `mine`.
 */
import { Poll, type PollOption } from '@kelva/ui'
import { usePollVotes } from '../sample/polls'

const FILMS: PollOption[] = [
  { id: 'train', label: 'Gece Treni', votes: 54, mine: true },
  { id: 'island', label: 'Kayıp Ada', votes: 37 },
  { id: 'clock', label: 'Saat Ustası', votes: 27 },
]

export function PollStory() {
  const { options, vote } = usePollVotes(FILMS)
  return (
    <div className="qv-stage">
      <Poll question="Cuma gecesi hangi filmi izleyelim?" options={options} timeLeft="6 saat kaldı" onVote={vote} />
    </div>
  )
}
