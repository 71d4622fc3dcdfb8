import { DAY_MS } from '@kelva/contract/durations'
import type { HomeConversation } from '@kelva/contract/home'
import type { LocaleCode } from '@kelva/contract/records'
import { threadPath } from '../../core/communities/threadPath'
import { formatShortDate, formatTime, localeTag } from '../../core/texts/format'

export function conversationRoute({ kind, channel, community }: HomeConversation): string {
  if (kind === 'dm' || kind === 'group_dm' || !community) return `/messages/${channel.id}`
  if (kind === 'thread' && channel.parentId) return threadPath(community.id, channel.parentId, channel.id)
  return `/c/${community.id}/${channel.id}`
}

const startOfDay = (time: number) => new Date(time).setHours(0, 0, 0, 0)

/** When somebody wrote last: the time today, then yesterday, the weekday, and after a week the date. */
export function formatConversationTime(time: number, now: number, language: LocaleCode): string {
  if (Number.isNaN(time)) return ''
  // Rounded, since days on which the clocks change are shorter or longer.
  const days = Math.round((startOfDay(now) - startOfDay(time)) / DAY_MS)
  if (days <= 0) return formatTime(time, language)
  if (days === 1) return language === 'en' ? 'Yesterday' : 'Dün'
  if (days < 7) return new Date(time).toLocaleDateString(localeTag(language), { weekday: 'short' })
  return formatShortDate(time, language)
}
