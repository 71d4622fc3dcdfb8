/** The screens of a community's settings. Each loads by itself, with the texts that it needs beside the page's own. */

import type { Snowflake } from '@kelva/contract/records'
import type { ComponentType } from 'react'
import type { CommunitySettingsSectionId } from '../../core/communities/communitySettings'
import { type LazyPage, lazyRoute } from '../../core/routes/routes'
import { loadModerationSection, loadSafetySection } from '../moderation'

/**
 * The props of every section. A section shows its own loading and failure, and reports unsaved edits through
 * `useCommunityDraftForm` or `useDirtyFlag`.
 */
export interface SectionProps {
  communityId: Snowflake
}

const section = (load: () => Promise<ComponentType<SectionProps>>, furtherTexts: readonly string[] = []) =>
  lazyRoute(load, furtherTexts)

export const COMMUNITY_SETTINGS_SCREENS: Record<CommunitySettingsSectionId, LazyPage<SectionProps>> = {
  overview: section(() => import('./overview/OverviewSection').then((module) => module.OverviewSection)),
  profile: section(() => import('./profile/CommunityProfileSection').then((module) => module.CommunityProfileSection)),
  members: section(() => import('./members/MembersSection').then((module) => module.MembersSection)),
  roles: section(() => import('./roles/RolesSection').then((module) => module.RolesSection)),
  permissions: section(() => import('./matrix/PermissionMatrix').then((module) => module.PermissionMatrix)),
  channels: section(() => import('./channelSettings/ChannelsSection').then((module) => module.ChannelsSection)),
  emojis: section(() => import('./emojis/EmojisSection').then((module) => module.EmojisSection)),
  events: section(() => import('./events/EventsSection').then((module) => module.EventsSection)),
  moderation: section(loadModerationSection, ['moderation', 'chat']),
  security: section(loadSafetySection, ['safety', 'chat']),
  'audit-log': section(() => import('./auditLog/AuditLogSection').then((module) => module.AuditLogSection)),
  integrations: section(() =>
    import('./integrations/IntegrationsSection').then((module) => module.IntegrationsSection),
  ),
  webhooks: section(() => import('./webhooks/WebhooksSection').then((module) => module.WebhooksSection)),
  invites: section(() => import('./invites/InvitesSection').then((module) => module.InvitesSection)),
  bans: section(() => import('./bans/BansSection').then((module) => module.BansSection)),
  discover: section(
    () => import('./discovery/DiscoverySection').then((module) => module.DiscoverySection),
    ['discover'],
  ),
  advanced: section(() =>
    import('./advanced/CommunityAdvancedSection').then((module) => module.CommunityAdvancedSection),
  ),
  delete: section(() => import('./deletion/DeleteCommunitySection').then((module) => module.DeleteCommunitySection)),
}
