import type { Snowflake } from '@kelva/contract/records'
import type { StaffUserDetail } from '@kelva/contract/staff/accounts'
import { useQueryClient } from '@tanstack/react-query'
import { useRef } from 'react'
import { readNewest } from '../../../core/server/cachedData'
import { ChangedMeanwhileError } from '../kit'
import { staffUserQuery } from '../users/api'
import { useSuspensionText } from './useSuspensionText'

/**
 * Returns a function that rejects if the suspension differs from the one that the user saw, so that nobody replaces or
 * ends a colleague's newer decision unknowingly. Otherwise it resolves to whether the person is suspended. `shown` is
 * the account as it was shown.
 */
export function useKnownSuspension(
  userId: Snowflake,
  shown: StaffUserDetail | null,
  say: (suspension: string) => string,
) {
  const queryClient = useQueryClient()
  const suspensionText = useSuspensionText()
  const known = useRef(shown)

  return async function requireKnown() {
    const current = await readNewest(queryClient, staffUserQuery(userId))
    const { state, suspendedUntil, suspensionReason } = current
    const isKnown =
      known.current?.suspendedUntil === suspendedUntil && known.current.suspensionReason === suspensionReason
    const isSuspended = state === 'suspended'
    if (isKnown || !isSuspended) return isSuspended
    known.current = current
    throw new ChangedMeanwhileError(say(suspensionText(current)))
  }
}
