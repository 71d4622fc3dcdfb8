/** The platform's own list of what nobody may write in any community, as the platform itself judges by it. */
import { type AutoModOptions, evaluateAutoModTrigger, prepareTrigger } from '../automodMatcher'
import type { SettingValues } from './settings'

export type PlatformList = Pick<SettingValues['globalAutomod'], 'keywords' | 'allowList' | 'regexes' | 'domains'>

/** The parts of the list that take time to prepare, for callers that check many messages. */
export const preparePlatformList = (list: PlatformList): AutoModOptions => prepareTrigger('KEYWORD', list)

/** The first word or expression of the list in a message, or null. */
export const findBlockedText = (
  list: PlatformList,
  content: string,
  prepared = preparePlatformList(list),
): string | null => evaluateAutoModTrigger('KEYWORD', list, { content }, prepared)?.matched ?? null

/** The host of a link that the list closes, or null. */
export const findBlockedLink = ({ domains }: PlatformList, content: string): string | null =>
  evaluateAutoModTrigger('LINK', { linkMode: 'deny', domains }, { content })?.matched ?? null

/** What of a message the list blocks, or null. */
export function testGlobalAutoMod(list: PlatformList, content: string, prepared?: AutoModOptions): string | null {
  if (!content.trim()) return null
  return findBlockedText(list, content, prepared) ?? findBlockedLink(list, content)
}
