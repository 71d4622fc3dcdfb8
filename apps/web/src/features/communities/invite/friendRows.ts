/*
 * Builds the friend list for an invitation from relationships, known users and member ids.
 */
import type { Relationship, Snowflake, User } from '@kelva/contract/records'
import { toLowerTr } from '@kelva/shared/folding'
import { compareNames } from '../../../core/texts/compareNames'

export interface FriendRow {
  user: User
  isMember: boolean
}

/** The friends whose names contain the text: first those who can still be invited, each group by name. */
export function friendRows(
  relationships: Readonly<Record<Snowflake, Relationship>>,
  users: Readonly<Record<Snowflake, User>>,
  memberIds: ReadonlySet<Snowflake>,
  search: string,
): FriendRow[] {
  // A blank search becomes an empty text, which each name contains, so all friends stay.
  const wanted = toLowerTr(search.trim())
  // Other relationship types are dropped first. The entry in users wins over the copy inside the
  // relationship, which serves when there is none. False counts as 0, so friends who are not
  // members come first.
  return Object.values(relationships)
    .filter(({ type }) => type === 'FRIEND')
    .map(({ user }) => ({ user: users[user.id] ?? user, isMember: memberIds.has(user.id) }))
    .filter(({ user }) => toLowerTr(user.displayName).includes(wanted) || toLowerTr(user.username).includes(wanted))
    .sort((a, b) => Number(a.isMember) - Number(b.isMember) || compareNames(a.user.displayName, b.user.displayName))
}
