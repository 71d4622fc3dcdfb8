/*
 * Shows a card for each reward rule and saves its edits once a reason is given. A card keeps two
 * drafts, one for the limits that all rules share and one for the numbers particular to the rule,
 * but has one footer for both. The footer's save only opens a dialog; confirming it joins the
 * changes of both drafts into one call of useSaveRule.
 */
import type { RewardRule } from '@kelva/contract/staff/economy'
import { REWARD_RULE_BOUNDS } from '@kelva/contract/staff/settings'
import { Badge } from '@kelva/ui'
import { useState } from 'react'
import { useDraft } from '../../../../shell/parts/draft'
import { SwitchRow } from '../../../../shell/settingsKit'
import {
  OptionalNumberField,
  ReasonConfirmDialog,
  StaffData,
  StaffNumberField,
  staffQueryKeys,
  useStaffI18n,
  useStaffPermission,
  useStaffWrite,
} from '../../kit'
import { SettingCard, SettingSaveFooter } from '../../settings/SettingCard'
import { limitsOf, useEconomyRules, useSaveRule } from '../api'
import { useRuleName } from '../useRuleName'
import '../../kit/staffGrids.css'

/**
 * These maxima apply to all rules alike, unlike the config numbers, whose ranges depend on the
 * code of the rule.
 */
const AMOUNT_MAX = 100_000
const TIMES_MAX = 10_000
const PERIOD_AMOUNT_MAX = 1_000_000

/** The activities that earn ZEL, with their amounts and limits. */
export function EconomyRulesTab() {
  const { t } = useStaffI18n()
  // Without the permission the tab still shows all the numbers, but the fields are disabled and
  // the introduction says that they are read-only.
  const canEdit = useStaffPermission('economy.manage')
  const query = useEconomyRules()
  return (
    <StaffData query={query} rows={4}>
      {({ rules }) => (
        <>
          <p className="qv-t-sm qv-c-3">{t(canEdit ? 'economy.rules.lead' : 'economy.rules.readOnly')}</p>
          <div className="staff-panels staff-economy-rules">
            {rules.map((rule) => (
              <RuleCard key={rule.code} rule={rule} canEdit={canEdit} />
            ))}
          </div>
        </>
      )}
    </StaffData>
  )
}

function RuleCard({ rule, canEdit }: { rule: RewardRule; canEdit: boolean }) {
  const { t } = useStaffI18n()
  const name = useRuleName()(rule.code)
  const write = useStaffWrite()
  const saveRule = useSaveRule(rule)
  // True for as long as the dialog is open, from the click on save until it closes, and not just
  // while the request runs.
  const [isSaving, setSaving] = useState(false)
  // The drafts are separate because useSaveRule takes the two groups apart: the limits lie
  // directly on the rule, and the other numbers in its nested config.
  const limits = useDraft(limitsOf(rule))
  const config = useDraft(rule.config)
  // The draft starts from limitsOf, which returns an object, hence the assertion. The config is
  // read more carefully below, where a missing number becomes null.
  const { amount, maxPerPeriod, maxAmountPerPeriod, enabled } = limits.value!
  // Each entry is a field with its lowest and highest value. A code without bounds gives an empty
  // list, and its card then shows only the shared fields. A new field also needs a text under
  // economy.rules.config.
  const bounds = Object.entries(REWARD_RULE_BOUNDS[rule.code as keyof typeof REWARD_RULE_BOUNDS] ?? {})
  // The notice is held back while the dialog is open, because a successful save writes the new
  // numbers into the cached rule, and the drafts could take that for a colleague's change.
  const isContested = !isSaving && (limits.isOvertaken || config.isOvertaken)
  const ask = async () => setSaving(true)
  // The footer has a single reset, so it must clear both drafts; otherwise edits of one would
  // remain and keep the card dirty.
  const reset = () => {
    limits.reset()
    config.reset()
  }
  // On confirmation the two saves are nested, so each draft contributes its changes and a single
  // request carries them all under one reason. Two separate requests could leave a rule half
  // saved. Of the three limits, only maxAmountPerPeriod uses a field that may be left empty.
  return (
    <SettingCard
      id={`economy-rule-${rule.code}`}
      title={name}
      description={t(`economy.rules.help.${rule.code}`, { defaultValue: '' })}
      badges={
        <span className="staff-cell">
          {rule.routine && <Badge>{t('economy.rules.routine')}</Badge>}
          <Badge tone="outline">{t(`economy.rules.period.${rule.period}`)}</Badge>
        </span>
      }
      setting={rule}
      footer={
        <SettingSaveFooter
          draft={{
            dirty: limits.dirty || config.dirty,
            busy: false,
            error: isContested ? t('errors.CHANGED_TOO') : null,
            reset,
            save: ask,
          }}
          canEdit={canEdit}
          testId={`economy-rule-save-${rule.code}`}
        />
      }
    >
      <SwitchRow
        label={t('economy.rules.enabled')}
        checked={enabled}
        disabled={!canEdit}
        onChange={(checked) => limits.update({ enabled: checked })}
      />
      <div className="staff-fields">
        <StaffNumberField
          label={t('economy.rules.amount')}
          value={amount}
          min={0}
          max={AMOUNT_MAX}
          disabled={!canEdit}
          onValueChange={(value) => limits.update({ amount: value })}
        />
        <StaffNumberField
          label={t('economy.rules.maxPerPeriod')}
          value={maxPerPeriod}
          min={0}
          max={TIMES_MAX}
          disabled={!canEdit}
          onValueChange={(value) => limits.update({ maxPerPeriod: value })}
        />
        <OptionalNumberField
          label={t('economy.rules.maxAmountPerPeriod')}
          help={t('economy.rules.maxAmountHelp')}
          value={maxAmountPerPeriod}
          min={0}
          max={PERIOD_AMOUNT_MAX}
          disabled={!canEdit}
          onValueChange={(value) => limits.update({ maxAmountPerPeriod: value })}
        />
        {bounds.map(([field, [min, max]]) => (
          <StaffNumberField
            key={field}
            label={t(`economy.rules.config.${field}`)}
            value={config.value?.[field] ?? null}
            min={min}
            max={max}
            disabled={!canEdit}
            onValueChange={(value) => config.update({ [field]: value })}
          />
        ))}
      </div>
      {isSaving && (
        <ReasonConfirmDialog
          title={t('economy.rules.confirmTitle', { name })}
          description={t('economy.rules.confirmDescription')}
          confirmLabel={t('actions.save')}
          onConfirm={(reason) =>
            limits.save((limitChanges) =>
              config.save((configChanges) =>
                write(() => saveRule(limitChanges, configChanges, reason), { refresh: [staffQueryKeys.economy] }),
              ),
            )
          }
          onClose={() => setSaving(false)}
        />
      )}
    </SettingCard>
  )
}
