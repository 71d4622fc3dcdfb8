/*
 * Draws what an audit log entry changed, as a term and its description inside a definition list.
 * The view handed in has already been sorted by kind, and Change picks the drawing for that kind.
 * Kinds with an old and a new side go through FromTo, which lays out both sides and leaves the
 * drawing of a present value to a callback. Roles, channels and owners are looked up by id in the
 * gateway store while drawing, so they appear under their current names, with a fallback where the
 * store has none.
 */
import { PERMISSION_INFO } from '@kelva/contract/permissionInfo'
import type { Snowflake } from '@kelva/contract/records'
import { isRoleColor, roleColorVar } from '@kelva/tokens/roleColors'
import { Badge, Chip, Icon } from '@kelva/ui'
import type { TFunction } from 'i18next'
import type { ReactNode } from 'react'
import { maskInviteLink, useStreamerMode } from '../../../core/account/streamerMode'
import { useGatewayStore } from '../../../core/realtime/store'
import { useDateText } from '../../../shell/parts/dates'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { AUDIT_CHANGE_KEYS, type AuditChangeView } from './auditChanges'

type ViewOf<Kind extends AuditChangeView['kind']> = Extract<AuditChangeView, { kind: Kind }>

/** One line of what an entry changed: the field, and what became of it. */
export function AuditChangeRow({ view }: { view: AuditChangeView }) {
  const { t } = useCommunitySettingsI18n()
  // A key outside AUDIT_CHANGE_KEYS has no text to look up, so it is shown raw, as with futureKey.
  const { key } = view
  return (
    <div className="adm-audit-change">
      <dt>{AUDIT_CHANGE_KEYS.includes(key) ? t(`audit.keys.${key}`) : key}</dt>
      <dd>
        <Change view={view} />
      </dd>
    </div>
  )
}

function Change({ view }: { view: AuditChangeView }) {
  const { t } = useCommunitySettingsI18n()
  const { full } = useDateText()
  // The cases cover the whole AuditChangeView union. A kind added there without a case here would
  // fall through and return undefined.
  switch (view.kind) {
    case 'permissions':
      return <PermissionChange view={view} />
    case 'roles':
      return view.ids.map((id) => <RoleBadge key={id} id={id} sign={view.mode === 'add' ? '+' : '−'} />)
    case 'color':
      return <FromTo view={view} draw={(color) => <ColorName color={color} />} />
    case 'channel':
      return <FromTo view={view} draw={(id) => <ChannelName id={id} />} />
    case 'date':
      return <FromTo view={view} draw={(date) => full(date) || date} />
    case 'bool':
      return <FromTo view={view} draw={(isOn) => t(isOn ? 'audit.on' : 'audit.off')} />
    case 'value':
      return <FromTo view={view} draw={(text) => <Value name={view.key} text={text} />} />
  }
}

interface FromToProps<Value> {
  view: { old?: Value; new?: Value }
  draw: (value: Value) => ReactNode
}

function FromTo<Value>({ view: { old, new: now }, draw }: FromToProps<Value>) {
  // The test is for undefined alone, because false is a real value: a switch turned off must read
  // as off, not as a dash.
  const side = (value: Value | undefined) =>
    value === undefined ? <span className="qv-c-3">—</span> : <span>{draw(value)}</span>
  return (
    <>
      {side(old)}
      <Icon name="forward" size={14} />
      {side(now)}
    </>
  )
}

function PermissionChange({ view: { added, removed } }: { view: ViewOf<'permissions'> }) {
  const { t, lang } = useCommunitySettingsI18n()
  if (added.length + removed.length === 0) return <span className="qv-c-3">{t('audit.noPermissionChange')}</span>
  // Gains come before losses. The name can serve as the React key because a one-bit flag is never
  // both gained and lost in the same change.
  const signed = [...added.map((name) => ['+', name] as const), ...removed.map((name) => ['−', name] as const)]
  return signed.map(([sign, name]) => (
    <Chip key={name} tag>
      {sign} {PERMISSION_INFO[name][lang].label}
    </Chip>
  ))
}

function RoleBadge({ id, sign }: { id: Snowflake; sign: string }) {
  const { t } = useCommunitySettingsI18n()
  // Missing for a role that has since been deleted; the badge then has no colour and shows the
  // deleted-role text after its sign.
  const role = useGatewayStore((state) => state.roles[id])
  return (
    <Badge tone="role" role={role?.color}>
      <span className="qv-truncate">
        {sign} {role?.name ?? t('audit.deletedRole')}
      </span>
    </Badge>
  )
}

function ColorName({ color }: { color: string }) {
  const { t } = useCommunitySettingsI18n()
  return (
    <span className="adm-audit-color">
      <i aria-hidden="true" style={{ background: roleColorVar(color, 'transparent') }} />
      {isRoleColor(color) ? t(`roles.colors.${color}`) : color}
    </span>
  )
}

function ChannelName({ id }: { id: Snowflake }) {
  const { t } = useCommunitySettingsI18n()
  const name = useGatewayStore((state) => state.channels[id]?.name)
  return `#${name ?? t('audit.deletedChannel')}`
}

/** A value in words where it has some. */
function Value({ name, text }: { name: string; text: string }) {
  // Hooks must run in the same order on each render, so all three come before the early return for
  // masked invites.
  const { t } = useCommunitySettingsI18n()
  const isStreaming = useStreamerMode()
  // Other fields can hold digits that happen to match a user id, so the lookup is tied to ownerId.
  // An owner the store doesn't know stays a bare id.
  const owner = useGatewayStore((state) => (name === 'ownerId' ? state.users[text]?.displayName : undefined))
  if (name === 'code' && isStreaming) return maskInviteLink(text)
  return owner ?? valueInWords(name, text, t)
}

const SECONDS_KEYS = ['afkTimeout', 'maxAgeSec', 'rateLimitPerUser', 'deleteMessageSeconds']
/**
 * Ordered from longest to shortest, since valueInWords takes the first unit that divides the value
 * evenly.
 */
const UNITS = [
  ['d', 86_400],
  ['h', 3600],
  ['m', 60],
  ['s', 1],
] as const

/**
 * Works on the text form, so a number 2 and a string "2" read alike. Whatever matches no rule
 * comes back unchanged, including levels outside the ranges that have texts.
 */
function valueInWords(name: string, text: string, t: TFunction): string {
  if (name === 'verificationLevel' && /^[0-4]$/.test(text)) return t(`security.levels.${text}.label`)
  if (name === 'explicitContentFilter' && /^[0-2]$/.test(text)) return t(`security.filters.${text}.label`)
  if (name === 'defaultNotifications' && text === 'ALL') return t('overview.notifyAll')
  if (name === 'defaultNotifications' && text === 'MENTIONS') return t('overview.notifyMentions')
  if (name === 'maxUses' && text === '0') return '∞'
  if (SECONDS_KEYS.includes(name) && /^\d+$/.test(text)) {
    const seconds = Number(text)
    // Zero is handled before the units: it divides evenly by a day and would otherwise read as 0
    // days.
    if (seconds === 0) return t(name === 'maxAgeSec' ? 'audit.never' : 'audit.none')
    // 86400 gives 1 day, 5400 gives 90 minutes, and 90 stays 90 seconds because 60 leaves a rest.
    // The last unit, 1, divides any whole number, which is what the non-null assertion relies on.
    const [unit, length] = UNITS.find((one) => seconds % one[1] === 0)!
    return t(`audit.units.${unit}`, { count: seconds / length })
  }
  return text
}
