import { useParams } from 'react-router'
import { useArenaSession } from '../api'
import { ReadFailure } from '../ReadFailure'
import { EmptyRoom, RoomSkeleton } from './placeholders'
import { TeamRoom } from './TeamRoom'
import { useArrival } from './useArrival'

/** The room of one team, at `/arena/team/:sessionId`. */
export function TeamRoomPage() {
  const { sessionId = '' } = useParams()
  const arrival = useArrival(sessionId)
  const { data: session, error, refetch } = useArenaSession(sessionId)
  // A later read that fails does not close a running room.
  if (session) return <TeamRoom key={session.id} session={session} arrival={arrival} />
  if (!error) return <RoomSkeleton blocks={2} />
  return (
    <EmptyRoom>
      <ReadFailure error={error} onRetry={() => void refetch()} />
    </EmptyRoom>
  )
}
