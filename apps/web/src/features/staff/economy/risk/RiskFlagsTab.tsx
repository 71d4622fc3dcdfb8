/*
 * Lists the flagged events of the chosen filter and lets staff with the right permission resolve
 * them. The tab holds two pieces of state: the filter, which selects the query, and the flag being
 * resolved, whose presence opens the dialog. A row only reports the click on its button; the
 * dialog then asks for the resolution, sends it and requests a refresh of the economy's queries.
 */
import { RISK_FLAG_FILTERS, type RiskFlagFilter } from '@kelva/contract/staff/choices'
import type { RiskFlag } from '@kelva/contract/staff/economy'
import { Badge, type BadgeTone, Button, EmptyState, Segmented } from '@kelva/ui'
import { useState } from 'react'
import { Link } from 'react-router'
import { path } from '../../../../core/server/api'
import { RelativeTime } from '../../../../shell/parts/dates'
import { recordRow } from '../../../../shell/parts/recordRow'
import {
  MISSING,
  ReasonConfirmDialog,
  StaffBlock,
  StaffList,
  StaffPersonChip,
  staffQueryKeys,
  useStaffI18n,
  useStaffPermission,
  useStaffWrite,
} from '../../kit'
import { resolveRiskFlag, useRiskFlags } from '../api'
import '../../kit/staffLists.css'

/**
 * Each severity must have a tone here, or the file does not compile.
 */
const RISK_SEVERITY_TONES: Record<RiskFlag['severity'], BadgeTone> = {
  LOW: 'outline',
  MEDIUM: 'warning',
  HIGH: 'danger',
}

/** Events that the server suspects of cheating. */
export function RiskFlagsTab() {
  const { t } = useStaffI18n()
  // Without this permission the rows get no onResolve and so show no button, while the list itself
  // stays readable.
  const canResolve = useStaffPermission('economy.manage')
  const [filter, setFilter] = useState<RiskFlagFilter>('open')
  // Keeps the whole flag, not its identifier, so the open dialog does not depend on the flag still
  // being in the list after a refresh. Null means that no dialog is open.
  const [resolving, setResolving] = useState<RiskFlag | null>(null)
  const query = useRiskFlags(filter)
  return (
    <StaffBlock
      title={t('economy.risk.title')}
      lead={t('economy.risk.lead')}
      actions={
        <Segmented
          label={t('economy.risk.filter')}
          value={filter}
          options={RISK_FLAG_FILTERS.map((value) => ({ value, label: t(`economy.risk.filters.${value}`) }))}
          onValueChange={setFilter}
        />
      }
    >
      <StaffList
        query={query}
        avatars={false}
        empty={
          <EmptyState
            kind="no-messages"
            size={90}
            headingLevel={3}
            title={t('economy.risk.empty')}
            description={t('economy.risk.emptyHelp')}
          />
        }
      >
        {(flags) => (
          <ul className="staff-items">
            {flags.map((flag) => (
              <RiskRow key={flag.id} flag={flag} onResolve={canResolve ? () => setResolving(flag) : undefined} />
            ))}
          </ul>
        )}
      </StaffList>
      {resolving && <ResolveDialog flag={resolving} onClose={() => setResolving(null)} />}
    </StaffBlock>
  )
}

const RiskRow = recordRow(function RiskRow({ flag, onResolve }: { flag: RiskFlag; onResolve?: () => void }) {
  const { t } = useStaffI18n()
  // The time of resolution decides what a row offers: once it is set, the row shows the resolution
  // and no button, even to staff who may resolve flags. Several values can be absent. A kind
  // without a text appears as its raw code, a resolution without a known person shows MISSING in
  // place of the name, and a flag without a user has no link.
  const { severity, kind, createdAt, user, resolvedAt, resolvedBy, resolution } = flag
  return (
    <li className="staff-item is-row">
      <div className="staff-item-main">
        <span className="staff-cell">
          <Badge tone={RISK_SEVERITY_TONES[severity]}>{t(`economy.risk.severity.${severity}`)}</Badge>
          <span className="qv-t-label">{t(`economy.risk.kinds.${kind}`, { defaultValue: kind })}</span>
          <span className="qv-t-caption qv-c-3">
            <RelativeTime date={createdAt} />
          </span>
        </span>
        {resolvedAt && (
          <p className="qv-t-caption qv-c-3">
            {t('economy.risk.resolvedBy', { name: resolvedBy?.displayName ?? MISSING })} — {resolution}
          </p>
        )}
      </div>
      {user && (
        <Link to={path`/staff/users/${user.id}`} className="staff-person-link">
          <StaffPersonChip user={user} />
        </Link>
      )}
      {!resolvedAt && onResolve && (
        <Button size="sm" variant="secondary" onClick={onResolve}>
          {t('economy.risk.resolve')}
        </Button>
      )}
    </li>
  )
}, 'li')

function ResolveDialog({ flag, onClose }: { flag: RiskFlag; onClose: () => void }) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  // The dialog's reason field is given another label here, because its text is the resolution
  // itself and not a note beside it. The result of the write goes back to the dialog through
  // onConfirm, and done is null, so no success text is passed.
  return (
    <ReasonConfirmDialog
      title={t('economy.risk.resolveTitle')}
      confirmLabel={t('economy.risk.resolve')}
      reasonLabel={t('economy.risk.resolution')}
      isOnce
      onConfirm={(resolution) =>
        write(() => resolveRiskFlag(flag.id, resolution), { done: null, refresh: [staffQueryKeys.economy] })
      }
      onClose={onClose}
    />
  )
}
