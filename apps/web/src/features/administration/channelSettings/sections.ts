/** The screens of one channel's settings, and who sees them. Each loads by itself. */

import { hasPermission, PERMISSION_FLAGS, type PermissionName } from '@kelva/contract/permissions'
import type { Channel, Snowflake } from '@kelva/contract/records'
import type { ComponentType } from 'react'
import { type LazyPage, lazyRoute } from '../../../core/routes/routes'
import { WEBHOOK_CHANNEL_TYPES } from '../channels'

/**
 * The order here is the order of the navigation, since the visible sections are filtered from this
 * list. The id type is derived from it too.
 */
const CHANNEL_SETTINGS_SECTIONS = ['overview', 'permissions', 'invites', 'integrations'] as const
export type ChannelSettingsSectionId = (typeof CHANNEL_SETTINGS_SECTIONS)[number]

export interface ChannelSectionProps {
  communityId: Snowflake
  channelId: Snowflake
  channel: Channel
}

/**
 * Gives each screen the same props, so that the page showing them need not know which one it has.
 */
const section = (load: () => Promise<ComponentType<ChannelSectionProps>>) => lazyRoute(load, [])

/**
 * The record type demands a loader for each id, so a section added to the list without one does
 * not compile. The imports sit inside functions and do not run when this table is built.
 */
export const CHANNEL_SETTINGS_SCREENS: Record<ChannelSettingsSectionId, LazyPage<ChannelSectionProps>> = {
  overview: section(() => import('./ChannelOverviewTab').then((module) => module.ChannelOverviewTab)),
  permissions: section(() => import('./ChannelOverwritesEditor').then((module) => module.ChannelOverwritesEditor)),
  invites: section(() => import('./ChannelInvitesTab').then((module) => module.ChannelInvitesTab)),
  integrations: section(() => import('../webhooks/WebhooksSection').then((module) => module.WebhooksSection)),
}

/** In the order of the navigation; empty for people without rights over the channel. */
export function visibleChannelSections({ type }: Channel, rights: bigint): ChannelSettingsSectionId[] {
  const may = (name: PermissionName) => hasPermission(rights, PERMISSION_FLAGS[name])
  const canManage = may('MANAGE_CHANNELS')
  // Either right opens the settings; MANAGE_WEBHOOKS alone does not.
  if (!canManage && !may('MANAGE_ROLES')) return []
  // `permissions` can be true outright because of the return above. With MANAGE_ROLES and
  // MANAGE_WEBHOOKS but not MANAGE_CHANNELS, a TEXT channel shows permissions and integrations.
  const isVisible: Record<ChannelSettingsSectionId, boolean> = {
    overview: canManage,
    permissions: true,
    invites: canManage && type !== 'CATEGORY',
    integrations: WEBHOOK_CHANNEL_TYPES.includes(type) && may('MANAGE_WEBHOOKS'),
  }
  return CHANNEL_SETTINGS_SECTIONS.filter((id) => isVisible[id])
}
