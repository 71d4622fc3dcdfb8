/** Asking somebody for their friendship by username, and what became of it. */
import { ApiError } from '../server/api'
import { type FriendRequestOutcome, friendRequestOutcome, sendFriendRequest } from './relationships'

export interface FriendRequestResult {
  outcome: FriendRequestOutcome | 'self'
  name: string
  /** The server's error for the name, in Turkish. */
  complaint?: string
}

export const hasReachedFriend = ({ outcome }: FriendRequestResult): boolean =>
  outcome === 'sent' || outcome === 'accepted'

/** Never rejects: a failure is an outcome too. */
export async function requestFriendship(username: string): Promise<FriendRequestResult> {
  try {
    const { type, user } = await sendFriendRequest(username)
    return { outcome: friendRequestOutcome(null, type), name: user.username }
  } catch (error) {
    const outcome = friendRequestOutcome(error)
    const complaint = outcome === 'invalid' && error instanceof ApiError ? error.message : undefined
    return { outcome, name: username, complaint }
  }
}
