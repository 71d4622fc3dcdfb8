import { parseMarkdown } from '@kelva/contract/markup'
import type { Snowflake } from '@kelva/contract/records'
import { useMemo } from 'react'
import { knownPlainText } from '../markup/knownText'
import { useGatewayStore } from '../realtime/store'
import { useMentionedMembers } from './useMissingMembers'

/**
 * A message as plain text, outside its channel. People whom it mentions and whom the page does not know yet are
 * requested, and the text is updated.
 */
export function usePreviewText(content: string, communityId: Snowflake | null = null): string {
  const parsed = useMemo(() => parseMarkdown(content), [content])
  useMentionedMembers(communityId, content)
  return useGatewayStore(() => knownPlainText(parsed, communityId))
}
