/** The requirements for the public directory, as texts. */

import type { DiscoveryRequirements } from '@kelva/contract/discovery'
import type { TFunction } from 'i18next'
import { COMMUNITY_SETTINGS_SECTIONS } from '../../../core/communities/communitySettings'

export type DiscoveryRequirement = DiscoveryRequirements['requirements'][number]

/** The section of the settings in which an unmet requirement can be met. */
const DISCOVERY_FIX_SECTIONS: Record<DiscoveryRequirement['id'], string | null> = {
  age: null,
  members: null,
  rules: 'overview',
  description: 'profile',
  safety: 'security',
}

/** A newer server may ask for more. */
export const isKnownRequirement = (id: string) => Object.hasOwn(DISCOVERY_FIX_SECTIONS, id)

export const fixSectionOf = (id: DiscoveryRequirement['id']) =>
  COMMUNITY_SETTINGS_SECTIONS.find((section) => section.id === DISCOVERY_FIX_SECTIONS[id])?.id

/** The state of a requirement; `t` translates the texts of the directory. */
export function requirementStatusText({ id, met, current = 0 }: DiscoveryRequirement, t: TFunction): string | null {
  switch (id) {
    case 'age':
    case 'members':
      return t(`settings.cur.${id}`, { count: current })
    case 'rules':
    case 'description':
      return t(`settings.cur.${id}${met ? 'Ok' : 'Missing'}`)
    case 'safety':
      return met ? t('settings.cur.safetyOk') : t('settings.cur.safetyStrikes', { count: current })
    default:
      return null
  }
}
