/** The list that the platform's staff keep for every community. */
import type { AutoModOptions } from '@kelva/contract/automodMatcher'
import { findBlockedLink, findBlockedText, preparePlatformList } from '@kelva/contract/staff/platformList'
import { DEFAULT_BLOCK_MESSAGE, type SettingValues } from '@kelva/contract/staff/settings'
import { dayOf } from '../economy/calendar'
import type { Platform } from '../platform'
import { Refusal } from '../refusals'
import { withinLimit } from './timeLimit'

type Setting = SettingValues['globalAutomod']

/** Prepared once for each saved list; a changed list is a new record, and so prepared again. */
const prepared = new WeakMap<Setting, AutoModOptions>()

function optionsOf(setting: Setting): AutoModOptions {
  const known = prepared.get(setting)
  if (known) return known
  const options = preparePlatformList(setting)
  prepared.set(setting, options)
  return options
}

/** Throws when the list blocks a text for a community, whatever the author's role is. */
export function enforcePlatformList({ world }: Platform, content: string) {
  const setting = world.staff.setting('globalAutomod')
  if (!setting.enabled) return
  const options = optionsOf(setting)
  // Only expressions can take too long. If one does, the text is still checked for blocked words and links.
  const findExpression = () => findBlockedText(setting, content, options)
  const matched =
    findBlockedText(setting, content, { ...options, regexes: [] }) ??
    findBlockedLink(setting, content) ??
    (options.regexes?.length ? withinLimit(findExpression) : null)
  if (matched === null) return
  const today = dayOf(world.now())
  const { blockedOn } = world.staff
  blockedOn.set(today, (blockedOn.get(today) ?? 0) + 1)
  const tr = setting.message.tr || DEFAULT_BLOCK_MESSAGE.tr
  const en = setting.message.en || DEFAULT_BLOCK_MESSAGE.en
  throw new Refusal(403, 'AUTOMOD_BLOCKED', tr, { details: { message: { tr, en } } })
}
