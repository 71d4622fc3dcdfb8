/*
 * Turns an account's details into label and value rows and hands them to the shared fact list. The
 * address row prefers the revealed address to the masked one, and absent values become a
 * placeholder or a worded answer. The rows about deactivation and deletion are appended only when
 * their dates are set, so an account without either has a shorter list.
 */
import type { StaffUserDetail } from '@kelva/contract/staff/accounts'
import type { ReactNode } from 'react'
import { RelativeTime, useDateText } from '../../../shell/parts/dates'
import { formatStaffNumber, MISSING, StaffFactList, StaffPanel, useStaffI18n } from '../kit'

interface AccountPanelProps {
  detail: StaffUserDetail
  revealedEmail: string | null
}

export function AccountPanel({ detail, revealedEmail }: AccountPanelProps) {
  const { t, lang } = useStaffI18n()
  const { full } = useDateText()
  const { sessions, minor, birthDateCorrectedAt, deactivatedAt, deletionScheduledAt } = detail
  const yesNo = (value: boolean) => t(value ? 'common.yes' : 'common.no')
  // A null date gives MISSING, unless the caller passes its own words: the age check passes "no",
  // because there a missing date is an answer.
  const when = (date: string | null, otherwise: string = MISSING) => (date ? <RelativeTime date={date} /> : otherwise)

  const email = revealedEmail ? <span data-testid="staff-email">{revealedEmail}</span> : (detail.emailMasked ?? MISSING)
  // The order here is the order on the page. Two active sessions on web and ios read "2 · web,
  // ios"; without platforms the empty text is filtered out, so no separator is left hanging. A
  // null minor means unknown and must not fall through to "no".
  const rows: [string, ReactNode][] = [
    [t('users.email'), email],
    [t('users.emailVerified'), yesNo(detail.emailVerified)],
    [t('users.twoFactor'), t(detail.twoFactorEnabled ? 'common.on' : 'common.off')],
    [t('users.created'), when(detail.createdAt)],
    [t('users.lastActive'), when(sessions.lastActiveAt)],
    [
      t('users.sessions'),
      [formatStaffNumber(sessions.active, lang), sessions.platforms.join(', ')].filter(Boolean).join(' · '),
    ],
    [t('users.locale'), detail.locale],
    [t('users.minor'), minor === null ? t('users.minorUnknown') : yesNo(minor)],
    [t('users.phoneVerified'), yesNo(detail.phoneVerified)],
    [t('users.ageVerified'), when(detail.ageVerifiedAt, t('common.no'))],
    [
      t('users.birthDateCorrection'),
      birthDateCorrectedAt
        ? t('users.birthDateCorrectionUsed', { date: full(birthDateCorrectedAt) })
        : t('users.birthDateCorrectionFree'),
    ],
    [t('users.premium'), detail.premiumTier ?? t('users.premiumNone')],
  ]
  if (deactivatedAt) rows.push([t('users.deactivated'), when(deactivatedAt)])
  if (deletionScheduledAt) rows.push([t('users.deletion'), when(deletionScheduledAt)])

  return (
    <StaffPanel title={t('users.account')}>
      <StaffFactList rows={rows} />
    </StaffPanel>
  )
}
