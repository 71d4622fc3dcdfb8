import { messagePlainText } from '../../../../core/markup/plainText'
import { useGatewayStore } from '../../../../core/realtime/store'
import { selectDisplayName } from '../../../../core/realtime/views'
import type { Snowflake } from '../../../../core/records'

/** A message without its markup, with the names that people have in the community. */
export function communityPlainText(communityId: Snowflake, text: string): string {
  const state = useGatewayStore.getState()
  return messagePlainText(text, {
    user: (id) =>
      state.users[id] || state.members[communityId]?.[id] ? selectDisplayName(state, communityId, id) : undefined,
    role: (id) => state.roles[id]?.name,
    channel: (id) => state.channels[id]?.name,
  })
}

const LONGEST_TITLE = 90

/** The first line of an announcement is its title, unless it is one long paragraph. */
export function splitAnnouncement(plainText: string): { title: string; body: string } {
  const [first = '', ...rest] = plainText.trim().split(/[\r\n]+/)
  if (rest.length === 0 && first.length > LONGEST_TITLE) return { title: '', body: first }
  return { title: first, body: rest.join(' ') }
}
