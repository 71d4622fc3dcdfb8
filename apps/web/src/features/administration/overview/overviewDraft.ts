/** How editing a community's identity and basic behaviour changes its record. */
import type { CommunityDetail } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { attachmentOf, type ImageChange } from '../../../shell/parts/useImageUpload'

export interface OverviewDraft {
  name: string
  description: string
  rulesChannelId: Snowflake | null
  systemChannelId: Snowflake | null
  /** Bits of `SYSTEM_CHANNEL_FLAGS`. */
  systemChannelFlags: number
  defaultNotifications: CommunityDetail['defaultNotifications']
  icon: ImageChange | null
  banner: ImageChange | null
}

export const toOverviewDraft = (detail: CommunityDetail): OverviewDraft => ({
  name: detail.name,
  // A missing text is the same as an empty one.
  description: detail.description ?? '',
  rulesChannelId: detail.rulesChannelId,
  systemChannelId: detail.systemChannelId,
  systemChannelFlags: detail.systemChannelFlags,
  defaultNotifications: detail.defaultNotifications,
  icon: null,
  banner: null,
})

/** The request's body: the changed fields alone, since other administrators may be changing the rest. */
export function buildOverviewPatch({ icon, banner, ...changes }: Partial<OverviewDraft>) {
  return {
    ...changes,
    ...(changes.name !== undefined && { name: changes.name.trim() }),
    ...(changes.description !== undefined && { description: changes.description.trim() }),
    ...(icon && { iconAttachmentId: attachmentOf(icon) }),
    ...(banner && { bannerAttachmentId: attachmentOf(banner) }),
  }
}
