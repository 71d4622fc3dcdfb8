/*
 * Shows the audit log as a filtered list, with the chain check in the header. The filters live in
 * the address: a control writes its parameter there, the next render reads it back, and the query
 * is built from these values. Changing a filter therefore needs no state of its own on this page.
 */
import { STAFF_AUDIT_ACTIONS, STAFF_AUDIT_TARGETS } from '@kelva/contract/staff/governance'
import { EmptyState, Input, SelectField } from '@kelva/ui'
import { useSearchParams } from 'react-router'
import { useDebouncedValue } from '../../../core/hooks/useDebouncedValue'
import { StaffList, StaffSectionHeader, useAddressFilter, useStaffI18n } from '../kit'
import { AuditChainVerify } from './AuditChainVerify'
import { useStaffAudit } from './api'
import { StaffAuditRow } from './StaffAuditRow'
import './audit.css'
import '../kit/staffLists.css'

/** Everything that the staff did and looked at. The address has the filters, for links to a filtered list. */
export function StaffAuditPage() {
  const { t } = useStaffI18n()
  const [action, setAction] = useAddressFilter('action')
  const [targetType, setTargetType] = useAddressFilter('targetType')
  const [targetId, setTargetId] = useAddressFilter('targetId')
  // An absent parameter becomes an empty string, which useStaffAudit leaves out of the request.
  const actorId = useSearchParams()[0].get('actorId') ?? ''
  // Only the typed id is delayed, so that not every keystroke sends a request; the two selections
  // apply at once. The input itself shows the undelayed value.
  const query = useStaffAudit({ action, targetType, targetId: useDebouncedValue(targetId), actorId })
  return (
    <>
      <StaffSectionHeader title={t('sections.audit')} description={t('audit.lead')} actions={<AuditChainVerify />} />
      <div className="staff-audit-filters">
        <CodeFilter name="action" codes={STAFF_AUDIT_ACTIONS} texts="actions" value={action} onChange={setAction} />
        <CodeFilter
          name="targetType"
          codes={STAFF_AUDIT_TARGETS}
          texts="targets"
          value={targetType}
          onChange={setTargetType}
        />
        <Input
          label={t('audit.targetId')}
          value={targetId}
          inputMode="numeric"
          autoComplete="off"
          onChange={(event) => setTargetId(event.target.value.trim())}
        />
      </div>
      <StaffList
        query={query}
        rows={6}
        empty={<EmptyState kind="no-search-results" size={110} headingLevel={2} title={t('audit.empty')} />}
      >
        {(entries) => (
          <ol className="staff-sheet">
            {entries.map((entry) => (
              <StaffAuditRow key={entry.seq} entry={entry} />
            ))}
          </ol>
        )}
      </StaffList>
    </>
  )
}

interface CodeFilterProps {
  name: 'action' | 'targetType'
  /**
   * Each code is both the option's value and the end of its text key: SETTING_UPDATE with the
   * group "actions" looks up audit.actions.SETTING_UPDATE.
   */
  codes: readonly string[]
  /** The group of texts with the codes' names. */
  texts: 'actions' | 'targets'
  value: string
  onChange: (value: string) => void
}

/**
 * The first option has an empty value, so choosing it passes an empty string on, which means no
 * filter.
 */
function CodeFilter({ name, codes, texts, value, onChange }: CodeFilterProps) {
  const { t } = useStaffI18n()
  return (
    <SelectField label={t(`audit.${name}`)} value={value} onChange={(event) => onChange(event.target.value)}>
      <option value="">{t('audit.all')}</option>
      {codes.map((code) => (
        <option key={code} value={code}>
          {t(`audit.${texts}.${code}`)}
        </option>
      ))}
    </SelectField>
  )
}
