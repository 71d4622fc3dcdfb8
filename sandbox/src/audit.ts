/** What the log of a community's administration says about a change. */
import type { AuditLogEntry } from '@kelva/contract/communities'

type Fields = Record<string, unknown>

/** For actions whose first word does not name their target. */
const TARGET_TYPES: Record<string, string> = {
  MESSAGE_DELETE: 'USER',
  AUTOMOD_BLOCK_MESSAGE: 'USER',
  AUTOMOD_TIMEOUT: 'USER',
  AUTOMOD_SEND_ALERT: 'USER',
  MESSAGE: 'CHANNEL',
  OVERWRITE: 'CHANNEL',
  RECORDING: 'CHANNEL',
}

export function auditTargetType(action: string): string {
  const word = action.split('_')[0]!
  return TARGET_TYPES[action] ?? TARGET_TYPES[word] ?? word
}

/**
 * The fields of `after` that differ from `before`; for a deleted record, all fields of `before`. A name is always
 * included, since the log has to name records that no longer exist.
 */
export function auditChanges(before?: Fields, after?: Fields): AuditLogEntry['changes'] {
  const changed = Object.keys(after ?? before ?? {}).filter(
    (key) => JSON.stringify(before?.[key] ?? null) !== JSON.stringify(after?.[key] ?? null),
  )
  const isNamed = typeof before?.name === 'string' && !changed.includes('name')
  const named = isNamed ? [{ key: 'name', old: before.name, new: before.name }] : []
  return [...named, ...changed.map((key) => ({ key, old: before?.[key], new: after?.[key] }))]
}
