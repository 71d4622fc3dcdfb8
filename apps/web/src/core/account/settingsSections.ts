/** The sections of the user's settings, for the page that shows them and everything that leads there. */
import { isDesktopApp } from '../host/config'

export const SETTINGS_GROUPS = ['account', 'app', 'privacy', 'desktop', 'other'] as const
export type SettingsGroupId = (typeof SETTINGS_GROUPS)[number]

interface SectionInfo {
  id: string
  group: SettingsGroupId
  /** Only where the desktop host can carry it out. */
  desktopOnly?: boolean
}

/** In the order of the navigation. */
const SETTINGS_SECTIONS = [
  { id: 'account', group: 'account' },
  { id: 'profiles', group: 'account' },
  { id: 'connections', group: 'account' },
  { id: 'devices', group: 'account' },
  { id: 'appearance', group: 'app' },
  { id: 'accessibility', group: 'app' },
  { id: 'voice', group: 'app' },
  { id: 'notifications', group: 'app' },
  { id: 'keybinds', group: 'app' },
  { id: 'language', group: 'app' },
  { id: 'privacy', group: 'privacy' },
  { id: 'desktop', group: 'desktop', desktopOnly: true },
  { id: 'updates', group: 'desktop', desktopOnly: true },
  { id: 'advanced', group: 'other' },
  { id: 'about', group: 'other' },
] as const satisfies readonly SectionInfo[]

export type SettingsSectionId = (typeof SETTINGS_SECTIONS)[number]['id']

/** The sections that this host can show. */
export function visibleSettingsSections(): (SectionInfo & { id: SettingsSectionId })[] {
  const sections: readonly (SectionInfo & { id: SettingsSectionId })[] = SETTINGS_SECTIONS
  return sections.filter(({ desktopOnly }) => isDesktopApp || !desktopOnly)
}

/** The key of a section's name in the `settings` texts. */
export function settingsSectionTitleKey(id: string): string {
  if (id !== 'desktop') return `sections.${id}`
  return navigator.platform.includes('Mac') ? 'sections.desktopMac' : 'sections.desktopWin'
}
