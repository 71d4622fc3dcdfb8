import { matchRoutes } from 'react-router'
import { visibleSettingsSections } from '../account/settingsSections'
import { COMMUNITY_SETTINGS_SECTIONS } from '../communities/communitySettings'
import { routeTable } from './routeTable'

/** Whether the application has a page at the path. Navigation leaves out what a build does not have. */
export function hasPage(path: string): boolean {
  const match = matchRoutes(routeTable, path)?.at(-1)
  if (!match || match.route.path === '*') return false
  const { section } = match.params
  if (section) {
    const sections = match.params.communityId ? COMMUNITY_SETTINGS_SECTIONS : visibleSettingsSections()
    return sections.some(({ id }) => id === section)
  }
  // A word instead of an identifier means a page that this build does not have.
  return Object.entries(match.params).every(([name, value]) => !name.endsWith('Id') || !value || /^\d+$/.test(value))
}
