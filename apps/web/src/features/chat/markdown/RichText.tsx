import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useMemo } from 'react'
import { useMentionedMembers } from '../../../core/people/useMissingMembers'
import { useGatewayStore } from '../../../core/realtime/store'
import { ensureNamespaces, useLanguage } from '../../../core/texts/i18n'
import { Markdown } from './Markdown'
import { MarkdownEnvProvider, markdownEnv } from './markdownEnv'

export interface RichTextProps {
  content: string
  communityId: Snowflake | null
  inline?: boolean
}

/** Text that members wrote outside a chat: descriptions, rules, comments. */
export function RichText({ content, communityId, inline }: RichTextProps) {
  const locale = useLanguage()
  const env = useMemo(() => markdownEnv(useGatewayStore.getState, communityId, locale), [communityId, locale])
  useMentionedMembers(communityId, content)
  // Outside a chat nobody else has loaded the few texts it needs.
  useEffect(() => void ensureNamespaces(['chat']), [])
  return (
    <div className="c-rich qv-t-body">
      <MarkdownEnvProvider env={env}>
        <Markdown content={content} inline={inline} />
      </MarkdownEnvProvider>
    </div>
  )
}
