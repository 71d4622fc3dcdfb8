import type { Member, Snowflake } from '@kelva/contract/records'
import { useMemo } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'

/** The loaded members in their order. Events tell of a change sooner than the list, which is fetched again for it. */
export function useNewestRecords(communityId: Snowflake, pages: readonly { members: readonly Member[] }[] | undefined) {
  const newest = useGatewayStore((state) => state.members[communityId])
  return useMemo(
    () =>
      (pages ?? []).flatMap((page) =>
        page.members.map((member) => {
          const known = newest?.[member.user.id]
          return known && !known.joinedAt ? { ...known, joinedAt: member.joinedAt } : (known ?? member)
        }),
      ),
    [pages, newest],
  )
}
