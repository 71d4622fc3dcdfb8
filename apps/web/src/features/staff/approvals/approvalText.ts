/** The names of requests that wait for a second person, and links to their targets. */

import type { ApprovalRequest, StaffAuditTarget } from '@kelva/contract/staff/governance'
import type { TFunction } from 'i18next'
import { path } from '../../../core/server/api'
import { staffRoleName } from '../kit'

const signed = (amount: unknown) => (typeof amount !== 'number' ? '?' : amount > 0 ? `+${amount}` : String(amount))

export function approvalTitle({ action, payload, targetId }: ApprovalRequest, t: TFunction): string {
  // A newer server may send further actions.
  return t([`approvals.actions.${action}`, 'approvals.actions.other'], {
    role: payload.role ? staffRoleName(String(payload.role), t) : t('approvals.noRole'),
    version: payload.version || t('approvals.serverSetting'),
    amount: signed(payload.amount),
    setting: t(`approvals.relax.${targetId}`, { defaultValue: targetId }),
  })
}

const settingPath = (key: string) => {
  if (key === 'desktop') return '/staff/releases'
  return key === 'economy' ? '/staff/economy' : '/staff/settings'
}

export const APPROVAL_TARGET_PATHS: Partial<Record<StaffAuditTarget, (id: string) => string>> = {
  USER: (id) => path`/staff/users/${id}`,
  COMMUNITY: (id) => path`/staff/communities/${id}`,
  ANNOUNCEMENT: () => '/staff/announcements',
  SETTING: settingPath,
  LEGAL_HOLD: () => '/staff/privacy',
  /** Wallets have the address of their owner. */
  WALLET: (id) => path`/staff/users/${id}`,
  CONTENT_GRANT: () => '/staff/content?tab=private',
}
