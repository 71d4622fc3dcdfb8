import { RAID_LIMITS, type SafetySettings } from '@kelva/contract/moderation'
import { NumberField } from '../../../shell/parts/NumberField'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { SettingsBlock, SwitchRow } from '../../../shell/settingsKit'
import type { SafetyDraft } from './api'
import { useSafetyI18n } from './texts'

/** The number of joins a minute that is proposed when the alert is turned on. */
const DEFAULT_RAID_THRESHOLD = 20

export const RAID_THRESHOLD_ID = 'cs-raid-threshold'

interface RaidBlockProps {
  stored: SafetySettings
  value: SafetyDraft
  isThresholdValid: boolean
  update: (edits: Partial<SafetyDraft>) => void
}

/** The alert for sudden waves of joins. The present numbers do not depend on unsaved edits. */
export function RaidBlock({ stored, value, isThresholdValid, update }: RaidBlockProps) {
  const { t } = useSafetyI18n()
  const { t: tSettings } = useCommunitySettingsI18n()
  const { raidJoinThreshold: threshold, raidAutoPause } = value
  const isOn = threshold !== 0
  return (
    <SettingsBlock id="cs-sec-raid" title={tSettings('security.raid.title')} description={t('raid.description')}>
      <div role="group" className="mod-live" aria-label={t('raid.liveLabel')}>
        <span className="qv-t-label">{t('raid.live', { count: stored.joinsLastMinute })}</span>
        <span className="qv-t-caption qv-c-3">
          {stored.raidJoinThreshold > 0
            ? t('raid.liveThreshold', { threshold: stored.raidJoinThreshold })
            : t('raid.liveOff')}
        </span>
      </div>
      <SwitchRow
        label={t('raid.alertLabel')}
        description={t('raid.alertHelp')}
        checked={isOn}
        onChange={(on) => update({ raidJoinThreshold: on ? stored.raidJoinThreshold || DEFAULT_RAID_THRESHOLD : 0 })}
      />
      {isOn && (
        <NumberField
          id={RAID_THRESHOLD_ID}
          fieldClassName="mod-threshold"
          label={t('raid.threshold')}
          min={RAID_LIMITS.thresholdMin}
          max={RAID_LIMITS.thresholdMax}
          value={threshold}
          // Zero would turn the alert off and remove the field while somebody types 05.
          onValueChange={(joins) => update({ raidJoinThreshold: joins || Number.NaN })}
          help={t('raid.thresholdHelp')}
          error={!isThresholdValid && t('raid.thresholdError')}
        />
      )}
      <SwitchRow
        label={t('raid.autoPause')}
        description={t(isOn ? 'raid.autoPauseHelp' : 'raid.autoPauseOff')}
        disabled={!isOn}
        checked={raidAutoPause}
        onChange={(on) => update({ raidAutoPause: on })}
      />
    </SettingsBlock>
  )
}
