/*
 * Draws the filter controls of the audit log without keeping any state of its own. The parent
 * passes in the current values, and an edit goes back to it as a complete new set of values.
 * Whether the target is valid and whether there is something to clear is also decided by the
 * parent.
 */
import type { Snowflake, User } from '@kelva/contract/records'
import { AUDIT_ACTIONS } from '@kelva/contract/tables'
import { Button, Input, Segmented, SelectField } from '@kelva/ui'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { AUDIT_DATE_RANGE_IDS, type AuditDateRange } from './auditEntries'

/**
 * Limits typing only and does not replace validation: 9223372036854775808 has 19 digits, fits, and
 * is still refused as an identifier.
 */
const ID_LENGTH = 20

/**
 * An empty string means no restriction for the first three fields, matching the empty option of
 * the selects. The target is kept exactly as typed, spaces included, so that the input stays
 * controlled.
 */
export interface AuditFilterValues {
  actorId: Snowflake
  action: string
  target: string
  range: AuditDateRange
}

/**
 * Serves both as the starting state and as what the clear button restores, so the two cannot drift
 * apart.
 */
export const NO_AUDIT_FILTERS: AuditFilterValues = { actorId: '', action: '', target: '', range: 'all' }

interface AuditFilterBarProps {
  values: AuditFilterValues
  onChange: (values: AuditFilterValues) => void
  /**
   * Must still contain the chosen person when the current results don't mention them, or the
   * select has no option to show for its value.
   */
  actors: readonly User[]
  isTargetValid: boolean
  canClear: boolean
}

export function AuditFilterBar({ values, onChange, actors, isTargetValid, canClear }: AuditFilterBarProps) {
  const { t } = useCommunitySettingsI18n()
  // Merges one changed field over the values of this render, so the other filters survive an edit.
  const change = (changed: Partial<AuditFilterValues>) => onChange({ ...values, ...changed })
  return (
    <div role="search" aria-label={t('audit.filters')} className="adm-audit-filters">
      <SelectField
        label={t('audit.actor')}
        value={values.actorId}
        onChange={(event) => change({ actorId: event.target.value })}
      >
        <option value="">{t('audit.allActors')}</option>
        {actors.map(({ id, displayName, username }) => (
          <option key={id} value={id}>
            {displayName} (@{username})
          </option>
        ))}
      </SelectField>
      <SelectField
        label={t('audit.action')}
        value={values.action}
        onChange={(event) => change({ action: event.target.value })}
      >
        <option value="">{t('audit.allActions')}</option>
        {AUDIT_ACTIONS.map((action) => (
          <option key={action} value={action}>
            {t(`audit.actions.${action}`)}
          </option>
        ))}
      </SelectField>
      <Input
        label={t('audit.target')}
        placeholder={t('audit.targetPlaceholder')}
        inputMode="numeric"
        maxLength={ID_LENGTH}
        autoComplete="off"
        value={values.target}
        onChange={(event) => change({ target: event.target.value })}
        error={!isTargetValid && t('audit.targetInvalid')}
      />
      <div className="qv-field">
        <span className="qv-field-label">{t('audit.date')}</span>
        <Segmented
          label={t('audit.date')}
          value={values.range}
          onValueChange={(range) => change({ range })}
          options={AUDIT_DATE_RANGE_IDS.map((range) => ({ value: range, label: t(`audit.ranges.${range}`) }))}
        />
      </div>
      {canClear && (
        <Button size="sm" variant="ghost" icon="close" onClick={() => onChange(NO_AUDIT_FILTERS)}>
          {t('audit.clearFilters')}
        </Button>
      )}
    </div>
  )
}
