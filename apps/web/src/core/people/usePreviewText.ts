import { parseMarkdown } from '@kelva/contract/markup'
import type { Snowflake } from '@kelva/contract/records'
import { useMemo } from 'react'
import { knownPlainText } from '../markup/knownText'
import { useGatewayStore } from '../realtime/store'
import { useMissingMembers } from './useMissingMembers'

/**
 * A message as plain text, outside its channel. People whom it names and of whom the page knows nothing yet are asked for,
 * and the text follows.
 */
export function usePreviewText(content: string, communityId: Snowflake | null = null): string {
  const parsed = useMemo(() => parseMarkdown(content), [content])
  const named = useMemo(() => [...content.matchAll(/<@!?(\d{1,20})>/g)].map(([, id]) => id!), [content])
  useMissingMembers(communityId ?? undefined, named)
  return useGatewayStore(() => knownPlainText(parsed, communityId))
}
