/*
 * Gives the Markdown below it an environment tied to one community and the current language. With
 * links on, a user mention opens the profile popover and a channel mention navigates to that
 * channel. With links off, neither handler is passed and `openLink` is null.
 */
import type { Snowflake } from '@kelva/contract/records'
import { type ReactNode, useMemo } from 'react'
import { useNavigate } from 'react-router'
import { toggleProfilePopover } from '../../../core/frame/shellStores'
import { useGatewayStore } from '../../../core/realtime/store'
import { useLanguage } from '../../../core/texts/i18n'
import { MarkdownEnvProvider, markdownEnv } from '../../chat'

interface ModerationMarkdownScopeProps {
  communityId: Snowflake | null
  /** Off where links in reported content must not be followed. */
  links?: boolean
  children: ReactNode
}

/** Renders what members wrote, with the names of their community. */
export function ModerationMarkdownScope({ communityId, links = true, children }: ModerationMarkdownScopeProps) {
  const locale = useLanguage()
  const navigate = useNavigate()
  // The store's getter is passed instead of its state, so a store change does not rebuild the
  // environment; only the listed dependencies do.
  const env = useMemo(
    () =>
      markdownEnv(
        useGatewayStore.getState,
        communityId,
        locale,
        links
          ? {
              onUserClick: (userId, chip) => toggleProfilePopover(userId, chip, communityId),
              onChannelClick: (channelId, community) => void navigate(`/c/${community ?? communityId}/${channelId}`),
            }
          : { openLink: null },
      ),
    [communityId, locale, links, navigate],
  )
  return <MarkdownEnvProvider env={env}>{children}</MarkdownEnvProvider>
}
