/** Rules as short texts. `t` translates the safety texts. */

import {
  AUTOMOD_METADATA_DEFAULTS,
  type AutoModAction,
  type AutoModMetadata,
  type AutoModTrigger,
} from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import type { IconName } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { durationParts } from '../actionRules'

export const TRIGGER_ICONS: Readonly<Record<AutoModTrigger, IconName>> = {
  KEYWORD: 'filter',
  SPAM: 'messages',
  MENTION_SPAM: 'mention',
  LINK: 'link',
  INVITE_LINK: 'invite',
}

export const ACTION_ICONS: Readonly<Record<AutoModAction['type'], IconName>> = {
  BLOCK_MESSAGE: 'block',
  SEND_ALERT: 'warning',
  TIMEOUT: 'clock',
}

const UNIT_TEXTS = { w: 'week', d: 'day', h: 'hour', m: 'minute', s: 'second' } as const

/** A duration in the largest unit that divides it. */
export function formatAutoModDuration(t: TFunction, seconds: number): string {
  const { unit, count } = durationParts(seconds)
  return t(`duration.${UNIT_TEXTS[unit]}`, { count })
}

export function triggerSummary(t: TFunction, trigger: AutoModTrigger, given: Partial<AutoModMetadata>): string {
  const metadata = { ...AUTOMOD_METADATA_DEFAULTS, ...given }
  const { keywords, regexes, allowList, domains, linkMode, mentionLimit, duplicateLimit, duplicateWindowSec } = metadata
  switch (trigger) {
    case 'KEYWORD':
      return [
        t('summary.keywords', { count: keywords.length }),
        regexes.length > 0 && t('summary.regexes', { count: regexes.length }),
        allowList.length > 0 && t('summary.allowList', { count: allowList.length }),
      ]
        .filter(Boolean)
        .join(' · ')
    case 'MENTION_SPAM':
      return t('summary.mentions', { count: mentionLimit })
    case 'LINK':
      return t(linkMode === 'allow' ? 'summary.linkAllow' : 'summary.linkDeny', { count: domains.length })
    case 'INVITE_LINK':
      return t('summary.invites')
    case 'SPAM':
      return t('summary.spam', { limit: duplicateLimit, window: formatAutoModDuration(t, duplicateWindowSec) })
  }
}

/** `channelName` returns nothing for channels that the user cannot see. */
export function actionSummary(
  t: TFunction,
  action: AutoModAction,
  channelName: (id: Snowflake) => string | null | undefined,
): string {
  if (action.type === 'TIMEOUT') {
    return t('actionSummary.TIMEOUT', { duration: formatAutoModDuration(t, action.durationSec) })
  }
  if (action.type === 'BLOCK_MESSAGE') return t('actionSummary.BLOCK_MESSAGE')
  const channel = channelName(action.channelId)
  return channel ? t('actionSummary.SEND_ALERT', { channel }) : t('actionSummary.SEND_ALERT_unknown')
}
