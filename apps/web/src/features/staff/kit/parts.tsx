/** The parts that every section of the console uses. */

import type { UserState } from '@kelva/contract/staff/choices'
import type { StaffPerson } from '@kelva/contract/staff/governance'
import type { StaffRole } from '@kelva/contract/staff/roles'
import { Avatar, Badge, type BadgeTone, joinClassNames } from '@kelva/ui'
import type { TFunction } from 'i18next'
import type { ReactNode } from 'react'
import { toPersonView } from '../../../core/people/relationships'
import { useStaffI18n } from './texts'
import './staffKit.css'

/** The id of the page's title, which names its landmark. */
export const STAFF_TITLE_ID = 'staff-section-title'

interface StaffSectionHeaderProps {
  title: ReactNode
  description?: ReactNode
  actions?: ReactNode
  titleId?: string
}

/**
 * The heading carries the shared title id unless `titleId` is given. An id may occur only once in
 * a document, so a second header on the same page needs its own.
 */
export function StaffSectionHeader({ title, description, actions, titleId = STAFF_TITLE_ID }: StaffSectionHeaderProps) {
  return (
    <header className="staff-header">
      <div className="staff-header-text">
        <h1 id={titleId} className="qv-t-h1">
          {title}
        </h1>
        {description && <p className="qv-t-sm qv-c-3">{description}</p>}
      </div>
      {actions && <div className="staff-header-actions">{actions}</div>}
    </header>
  )
}

interface StaffTileProps {
  label: ReactNode
  value: ReactNode
  hint?: ReactNode
  tone?: 'warning' | 'danger'
  testId?: string
}

/** One number, large. */
export function StaffTile({ label, value, hint, tone, testId }: StaffTileProps) {
  return (
    <div className={joinClassNames('staff-tile', tone && `is-${tone}`)} data-testid={testId}>
      <span className="qv-t-caption qv-c-3">{label}</span>
      <span className="staff-tile-value">{value}</span>
      {hint && <span className="qv-t-caption qv-c-3">{hint}</span>}
    </div>
  )
}

/** The person who did something; without one, the platform itself. */
export function StaffPersonChip({ user, sub }: { user: StaffPerson | null | undefined; sub?: ReactNode }) {
  // The hook stands before the early return, because React needs the same hooks in every render,
  // with or without a user.
  const { t } = useStaffI18n()
  if (!user) return <span className="qv-t-caption qv-c-3">{t('common.system')}</span>
  return (
    <span className="staff-person">
      <Avatar person={toPersonView(user, null)} size={28} decorative />
      <span className="staff-person-names">
        <span className="qv-t-sm qv-truncate">{user.displayName}</span>
        <span className="qv-t-caption qv-c-3 qv-truncate">{sub ?? `@${user.username}`}</span>
      </span>
    </span>
  )
}

/**
 * The `Record` over the whole union makes the type check fail when the contract gains a role that
 * has no tone here.
 */
const ROLE_TONES: Record<StaffRole, BadgeTone> = {
  OWNER: 'accent',
  ADMIN: 'accent',
  MODERATOR: 'role',
  SUPPORT: 'neutral',
  ANALYST: 'outline',
}

/** A newer server may send further roles. */
export const staffRoleName = (role: string, t: TFunction): string => t([`roles.${role}.label`, 'roles.other.label'])

/**
 * The tone comes from the table and the name from the texts, so a new role needs an entry in both.
 * Without a text of its own it is shown with the `other` label.
 */
export function StaffRoleBadge({ role }: { role: StaffRole }) {
  const { t } = useStaffI18n()
  return (
    <Badge tone={ROLE_TONES[role]} className="staff-role-badge">
      {staffRoleName(role, t)}
    </Badge>
  )
}

const STATE_TONES: Record<UserState, BadgeTone> = {
  active: 'success',
  suspended: 'danger',
  deactivated: 'neutral',
  deleting: 'warning',
  purged: 'outline',
}

/**
 * State names have no fallback key, unlike role names: a new state needs a text under
 * `users.state` as well as a tone.
 */
export function UserStateBadge({ state }: { state: UserState }) {
  const { t } = useStaffI18n()
  return <Badge tone={STATE_TONES[state]}>{t(`users.state.${state}`)}</Badge>
}

/** A list of details with their labels. */
export function StaffFactList({ rows }: { rows: readonly (readonly [label: string, value: ReactNode])[] }) {
  // The label is also the React key, so two rows of one list must not share a label. The `div`
  // keeps each `dt` with its `dd`, which HTML allows inside `dl`.
  return (
    <dl className="staff-facts qv-t-sm">
      {rows.map(([label, value]) => (
        <div key={label}>
          <dt className="qv-c-3">{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  )
}
