import type { MessageRecord, Snowflake } from '@kelva/contract/records'
import { useMemo } from 'react'
import { useMissingMembers } from '../../../core/people/useMissingMembers'

/** Asks for the member records of authors and mentioned people: names, colours and badges come with them. */
export function useMemberRequests(communityId: Snowflake | undefined, messages: readonly MessageRecord[]): void {
  const people = useMemo(() => (communityId ? messages.flatMap(peopleIn) : []), [communityId, messages])
  useMissingMembers(communityId, people)
}

// This runs outside the rows, so a record without its mentions would break the whole list, not only its own row.
const peopleIn = ({ author, webhookId, reference, mentions }: MessageRecord): Snowflake[] =>
  [webhookId ? null : author?.id, reference?.author?.id, ...(mentions ?? [])].filter((id) => typeof id === 'string')
