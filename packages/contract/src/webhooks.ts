/** What webhooks may be called and how much they may do, for the page that asks and the server that decides. */
import { toLowerTr } from '@kelva/shared/folding'

export const WEBHOOK_LIMITS = {
  /** Those that bring the announcements of another channel do not count. */
  perChannel: 15,
  perCommunity: 1000,
  nameLength: 80,
  /** In one message. */
  embeds: 10,
  executePer2s: 5,
  executePerChannelPerMinute: 30,
} as const

/** A webhook with one of these names could be mistaken for the platform itself. */
const RESERVED_WEBHOOK_NAMES: ReadonlySet<string> = new Set(['kelva', 'automod', 'sistem', 'system'])

export type WebhookNameProblem = 'required' | 'tooLong' | 'reserved'

export function webhookNameProblem(text: string): WebhookNameProblem | null {
  const name = text.trim()
  if (!name) return 'required'
  if (name.length > WEBHOOK_LIMITS.nameLength) return 'tooLong'
  // Tried by English and by Turkish rules, so that both `SISTEM` and `SİSTEM` are found.
  return [name.toLowerCase(), toLowerTr(name)].some((one) => RESERVED_WEBHOOK_NAMES.has(one)) ? 'reserved' : null
}
