import type { ArenaSession } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'

export type TeamMember = ArenaSession['members'][number]

/** Whether the match is still to come or going on. */
export const isOpen = ({ status }: Pick<ArenaSession, 'status'>): boolean => status === 'FORMING' || status === 'ACTIVE'

export const memberOf = ({ members }: ArenaSession, userId: Snowflake | null): TeamMember | undefined =>
  members.find(({ user }) => user.id === userId)
