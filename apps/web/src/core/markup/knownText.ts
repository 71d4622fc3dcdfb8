/** Messages as plain text, with the names that the realtime store knows. */
import type { MarkdownBlock } from '@kelva/contract/markup'
import type { Snowflake } from '@kelva/contract/records'
import { useMemo } from 'react'
import { useGatewayStore } from '../realtime/store'
import { selectDisplayName } from '../realtime/views'
import { messagePlainText, type PlainTextNames } from './plainText'

/** `messagePlainText` with the names that the realtime store knows. */
export function usePlainTextRenderer(): (source: string | MarkdownBlock[]) => string {
  const users = useGatewayStore((state) => state.users)
  const roles = useGatewayStore((state) => state.roles)
  const channels = useGatewayStore((state) => state.channels)
  return useMemo(() => {
    const names: PlainTextNames = {
      user: (id) => users[id]?.displayName,
      role: (id) => roles[id]?.name,
      channel: (id) => channels[id]?.name,
    }
    return (source) => messagePlainText(source, names)
  }, [users, roles, channels])
}

/** A message without its markup, with the names that people have in the community. It does not follow later changes. */
export function knownPlainText(text: string, communityId: Snowflake | null = null): string {
  const state = useGatewayStore.getState()
  return messagePlainText(text, {
    user: (id) =>
      state.users[id] || (communityId && state.members[communityId]?.[id])
        ? selectDisplayName(state, communityId, id)
        : undefined,
    role: (id) => state.roles[id]?.name,
    channel: (id) => state.channels[id]?.name,
  })
}
