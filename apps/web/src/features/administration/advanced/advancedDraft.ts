/** How editing the further settings of a community changes its record. */
import type { CommunityDetail } from '@kelva/contract/communities'
import { AFK_TIMEOUT_OPTIONS } from '@kelva/contract/tables'
import { SUPPORTED_LANGUAGES } from '../../../core/texts/language'

export interface AdvancedDraft extends Pick<CommunityDetail, 'afkChannelId' | 'afkTimeout' | 'defaultNotifications'> {
  /** One that this version does not offer is kept. */
  preferredLocale: string
}

export const toAdvancedDraft = ({
  afkChannelId,
  afkTimeout,
  defaultNotifications,
  preferredLocale,
}: CommunityDetail): AdvancedDraft => ({ afkChannelId, afkTimeout, defaultNotifications, preferredLocale })

export const isOffered = <Value>(offered: readonly Value[], value: unknown): boolean => offered.includes(value as Value)

/** The request's body: the changed fields alone, and only what the server takes. */
export function advancedPatchBody({ afkTimeout, preferredLocale, ...changes }: Partial<AdvancedDraft>) {
  return {
    ...changes,
    ...(isOffered(AFK_TIMEOUT_OPTIONS, afkTimeout) && { afkTimeout }),
    ...(isOffered(SUPPORTED_LANGUAGES, preferredLocale) && { preferredLocale }),
  }
}
