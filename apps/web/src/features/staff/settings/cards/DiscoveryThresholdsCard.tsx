/*
 * Edits the minimum age in days and the minimum number of members for discovery, one by one or
 * through two presets. Both ways change only the draft, so a preset still has to be saved.
 */
import { DISCOVERY_BOUNDS } from '@kelva/contract/staff/settings'
import { Button } from '@kelva/ui'
import { StaffNumberField, useStaffI18n } from '../../kit'
import { SettingCard, SettingSaveFooter } from '../SettingCard'
import { useSettingDraft } from '../useSettingDraft'
import type { SettingCardOf } from './cardProps'

/**
 * Each name is the key in the draft and in `DISCOVERY_BOUNDS` as well as the end of a translation
 * key.
 */
const FIELDS = ['minAgeDays', 'minMembers'] as const
/**
 * Spread over the draft, a preset replaces both numbers: with 5 and 20 typed, `launch` gives 7 and
 * 10. The values do not pass through the number fields, so they have to lie within
 * `DISCOVERY_BOUNDS`.
 */
const PRESETS = { beta: { minAgeDays: 1, minMembers: 3 }, launch: { minAgeDays: 7, minMembers: 10 } } as const

export function DiscoveryThresholdsCard({ setting, canEdit }: SettingCardOf<'discovery'>) {
  const { t } = useStaffI18n()
  const edit = useSettingDraft('discovery', setting)
  const { draft, setDraft } = edit
  return (
    <SettingCard
      id="setting-discovery"
      title={t('settings.discovery.title')}
      description={t('settings.discovery.description')}
      setting={setting}
      footer={<SettingSaveFooter draft={edit} canEdit={canEdit} />}
    >
      <div className="staff-numbers">
        {FIELDS.map((name) => (
          <StaffNumberField
            key={name}
            label={t(`settings.discovery.${name}`)}
            value={draft[name]}
            min={DISCOVERY_BOUNDS[name][0]}
            max={DISCOVERY_BOUNDS[name][1]}
            disabled={!canEdit}
            onValueChange={(value) => setDraft({ ...draft, [name]: value })}
          />
        ))}
      </div>
      {canEdit && (
        <div className="staff-presets">
          {(['beta', 'launch'] as const).map((preset) => (
            <Button
              key={preset}
              size="sm"
              variant="secondary"
              onClick={() => setDraft({ ...draft, ...PRESETS[preset] })}
            >
              {t(`settings.discovery.${preset}`)}
            </Button>
          ))}
        </div>
      )}
    </SettingCard>
  )
}
