/*
 * Picks the one line that a community shows about itself. The order of the checks is the ranking,
 * and the first that applies wins; without any news there is no line.
 */
import type { HomeRecentCommunity } from '@kelva/contract/home'
import type { TFunction } from 'i18next'
import { knownPlainText } from '../../core/markup/knownText'

/** The most interesting news of a community, in one line. `t` translates the `home` texts. */
export function recentActivityLine(recent: HomeRecentCommunity, t: TFunction): string | undefined {
  const { community, voice, topUnread, newAnnouncement, latest } = recent
  if (voice) return t('home:recent.voice', { channel: voice.channel.name, count: voice.count })
  if (topUnread) return t('home:recent.unread', { channel: topUnread.channel.name, count: topUnread.count })
  if (newAnnouncement) return t('home:recent.announcement')
  if (!latest) return
  // `||` and not `??`, since a message without words gives an empty string, which is then
  // described as an attachment.
  const text = knownPlainText(latest.text, community.id) || t('home:conversations.attachment')
  return t('home:recent.latest', { author: latest.authorName, text })
}
