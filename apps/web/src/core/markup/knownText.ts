/** Messages as plain text, with the names that this page knows at the moment. */
import type { MarkdownBlock } from '@kelva/contract/markup'
import type { Snowflake, User } from '@kelva/contract/records'
import { type GatewayState, useGatewayStore } from '../realtime/store'
import { messagePlainText, type PlainTextNames } from './plainText'

type FindPerson = (id: Snowflake) => Pick<User, 'displayName'> | undefined

let findWriter: FindPerson = () => undefined

/** Chat knows the authors of old messages, who may be missing in the realtime store. */
export function findWritersBy(find: FindPerson): void {
  findWriter = find
}

/** Names for mentions, as people are called in the community. */
export function knownNames(
  communityId: Snowflake | null,
  readState: () => GatewayState = useGatewayStore.getState,
): Required<PlainTextNames> {
  return {
    user(id) {
      const { users, members, communities } = readState()
      const member = communityId ? members[communityId]?.[id] : undefined
      const own = communityId ? communities[communityId]?.member : undefined
      const nickname = member?.nickname || (own?.user.id === id && own.nickname)
      return nickname || (users[id] ?? findWriter(id) ?? member?.user)?.displayName
    },
    // The "@" is added when a mention is drawn, but the role of everybody has one in its name.
    role: (id) => readState().roles[id]?.name.replace(/^@/, ''),
    channel(id) {
      const { channels, privateChannels } = readState()
      return (channels[id] ?? privateChannels[id])?.name ?? undefined
    },
  }
}

/** A message without its markup. It does not follow later changes of names. */
export const knownPlainText = (source: string | MarkdownBlock[], communityId: Snowflake | null = null): string =>
  messagePlainText(source, knownNames(communityId))
