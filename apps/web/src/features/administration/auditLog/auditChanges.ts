/** The audit log's description of a change, by the type of its value. */
import type { AuditLogEntry } from '@kelva/contract/communities'
import { PERMISSION_FLAGS, PERMISSION_NAMES, type PermissionName } from '@kelva/contract/permissions'
import type { Snowflake } from '@kelva/contract/records'

export type AuditChange = AuditLogEntry['changes'][number]

/** The keys that have a name in the texts. A newer server may send others. */
export const AUDIT_CHANGE_KEYS: readonly string[] = [
  'name',
  'description',
  'longDescription',
  'tags',
  'category',
  'links',
  'preferredLocale',
  'verificationLevel',
  'explicitContentFilter',
  'defaultNotifications',
  'systemChannelId',
  'systemChannelFlags',
  'rulesChannelId',
  'afkChannelId',
  'afkTimeout',
  'discoverable',
  'welcomeText',
  'homeLayout',
  'bannerArt',
  'iconKey',
  'bannerKey',
  'ownerId',
  'color',
  'hoist',
  'mentionable',
  'permissions',
  'position',
  'topic',
  'nsfw',
  'rateLimitPerUser',
  'bitrate',
  'userLimit',
  'parentId',
  'type',
  'private',
  'overwrites',
  'allow',
  'deny',
  'target',
  'nickname',
  'timeoutUntil',
  'mute',
  'deaf',
  '$add',
  '$remove',
  'code',
  'channelId',
  'maxUses',
  'maxAgeSec',
  'temporary',
  'deleteMessageSeconds',
]
/**
 * Their values are permission bit masks, compared bit by bit instead of shown as numbers.
 */
const AUDIT_PERMISSION_KEYS: readonly string[] = ['permissions', 'allow', 'deny']
const AUDIT_CHANNEL_KEYS: readonly string[] = [
  'systemChannelId',
  'rulesChannelId',
  'afkChannelId',
  'channelId',
  'parentId',
]
const AUDIT_DATE_KEYS: readonly string[] = ['timeoutUntil']

/**
 * Applies to objects written out as JSON; strings, numbers and lists are returned before this
 * limit is looked at.
 */
const VALUE_TEXT_LENGTH = 160

interface Sides<Value> {
  key: string
  /** Nothing where there was or is no value. */
  old?: Value
  new?: Value
}

/**
 * The kind tells the drawing code which fields exist. Permissions and roles carry lists of what
 * came and went, the others an old and a new side.
 */
export type AuditChangeView =
  | { kind: 'permissions'; key: string; added: PermissionName[]; removed: PermissionName[] }
  | { kind: 'roles'; key: string; mode: 'add' | 'remove'; ids: Snowflake[] }
  | ({ kind: 'color' | 'channel' | 'date' | 'value' } & Sides<string>)
  | ({ kind: 'bool' } & Sides<boolean>)

/**
 * Known keys are decided first, then the type of the value, and plain text is what remains. The
 * key has to come first because a mask or a channel id would otherwise pass as ordinary text.
 */
export function describeAuditChange({ key, old, new: now }: AuditChange): AuditChangeView {
  // Reads both sides with the same function, so they end up with the same type or undefined.
  const sides = <Value>(read: (value: unknown) => Value | undefined) => ({ key, old: read(old), new: read(now) })
  if (AUDIT_PERMISSION_KEYS.includes(key)) return { kind: 'permissions', key, ...permissionMaskDiff(old, now) }
  if (key === '$add' || key === '$remove') {
    // The ids may be on either side: with ['50'] as old and null as new, the old list is used. If
    // neither is a list, no roles are shown.
    const ids = [now, old].find(Array.isArray) ?? []
    return { kind: 'roles', key, mode: key === '$add' ? 'add' : 'remove', ids: ids.map(String) }
  }
  if (key === 'color') return { kind: 'color', ...sides(auditValueText) }
  if (AUDIT_CHANNEL_KEYS.includes(key)) return { kind: 'channel', ...sides(idText) }
  if (AUDIT_DATE_KEYS.includes(key)) return { kind: 'date', ...sides(auditValueText) }
  // One boolean side is enough, since a field set for the first time has no old value. The side
  // that isn't boolean becomes undefined and is drawn as a dash.
  if (typeof old === 'boolean' || typeof now === 'boolean') {
    return { kind: 'bool', ...sides((value) => (typeof value === 'boolean' ? value : undefined)) }
  }
  return { kind: 'value', ...sides(auditValueText) }
}

const idText = (value: unknown) =>
  (typeof value === 'string' && value !== '') || typeof value === 'number' ? String(value) : undefined

/** Which permissions a role or an exception has gained and lost, in the order of their bits. */
function permissionMaskDiff(old: unknown, now: unknown): { added: PermissionName[]; removed: PermissionName[] } {
  // Something that isn't a mask reads as 0, so a newly written mask shows all its named
  // permissions as added.
  const [before, after] = [readMask(old), readMask(now)]
  // Keeps bits set in the first mask and clear in the second. From 0b01 to 0b11, 0b10 is added and
  // nothing removed. Bits without a name in PERMISSION_NAMES don't show up at all.
  const only = (some: bigint, others: bigint) =>
    PERMISSION_NAMES.filter((name) => (some & ~others & PERMISSION_FLAGS[name]) !== 0n)
  return { added: only(after, before), removed: only(before, after) }
}

function readMask(value: unknown): bigint {
  const text = String(value)
  // BigInt throws on text such as "null" or "8.5", so the pattern is tested first. BigInt also
  // keeps bits beyond the 53 a number holds exactly.
  return /^\d{1,20}$/.test(text) ? BigInt(text) : 0n
}

/** The value as one line of text; nothing for what is empty. */
export function auditValueText(value: unknown): string | undefined {
  // Only these count as empty; 0 and false go on and become "0" and "false".
  if (value === null || value === undefined || value === '') return
  // Empty items keep their place as a dash: ['a', null, 3] gives "a, —, 3". An empty list joins to
  // '' and so becomes undefined.
  if (Array.isArray(value)) return value.map((one) => auditValueText(one) ?? '—').join(', ') || undefined
  if (typeof value !== 'object') return String(value)
  if ('label' in value && 'url' in value) return `${value.label} (${value.url})`
  const text = JSON.stringify(value)
  return text.length > VALUE_TEXT_LENGTH ? `${text.slice(0, VALUE_TEXT_LENGTH - 3)}…` : text
}
