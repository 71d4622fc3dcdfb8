/*
 * Edits the numeric limits of the platform, with one field for each entry of the contract's
 * bounds. Range, texts and draft value are all found by the same key.
 */
import { RECORDING_LIMITS } from '@kelva/contract/recordings'
import { LIMIT_BOUNDS } from '@kelva/contract/staff/settings'
import { StaffNumberField, useStaffI18n } from '../../kit'
import { SettingCard, SettingSaveFooter } from '../SettingCard'
import { useSettingDraft } from '../useSettingDraft'
import type { SettingCardOf } from './cardProps'

/**
 * `Object.keys` returns plain strings, so the cast restores the key type needed for the lookups
 * below. A new entry in the bounds gets a field by itself, but still needs its label and help
 * text.
 */
const FIELDS = Object.keys(LIMIT_BOUNDS) as (keyof typeof LIMIT_BOUNDS)[]

export function LimitsCard({ setting, canEdit }: SettingCardOf<'limits'>) {
  const { t } = useStaffI18n()
  const edit = useSettingDraft('limits', setting)
  const { draft, setDraft } = edit
  return (
    <SettingCard
      id="setting-limits"
      title={t('settings.limits.title')}
      description={t('settings.limits.description')}
      setting={setting}
      footer={<SettingSaveFooter draft={edit} canEdit={canEdit} />}
    >
      <div className="staff-numbers">
        {FIELDS.map((name) => {
          // Each entry is a pair with the lower bound first. All help texts receive the same three
          // numbers and can use those they need.
          const [min, max] = LIMIT_BOUNDS[name]
          return (
            <StaffNumberField
              key={name}
              label={t(`settings.limits.${name}.label`)}
              help={t(`settings.limits.${name}.help`, { min, max, capacity: RECORDING_LIMITS.concurrent })}
              value={draft[name]}
              min={min}
              max={max}
              disabled={!canEdit}
              onValueChange={(value) => setDraft({ ...draft, [name]: value })}
            />
          )
        })}
      </div>
    </SettingCard>
  )
}
