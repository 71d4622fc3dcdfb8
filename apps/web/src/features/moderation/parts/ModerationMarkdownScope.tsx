import { type ReactNode, useMemo } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import type { Snowflake } from '../../../core/records'
import { useLanguage } from '../../../core/texts/i18n'
import { MarkdownEnvProvider, markdownEnv } from '../../chat'

interface ModerationMarkdownScopeProps {
  communityId: Snowflake | null
  /** Off where nobody should be led on by what was reported. */
  links?: boolean
  children: ReactNode
}

const NOWHERE = { openLink: () => {} }

/** What members wrote, with the names of their community. */
export function ModerationMarkdownScope({ communityId, links = true, children }: ModerationMarkdownScopeProps) {
  const locale = useLanguage()
  const env = useMemo(
    () => markdownEnv(useGatewayStore.getState, communityId, locale, links ? {} : NOWHERE),
    [communityId, locale, links],
  )
  return <MarkdownEnvProvider env={env}>{children}</MarkdownEnvProvider>
}
