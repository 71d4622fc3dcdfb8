/*
 * Draws a switch for each listed feature and keeps them all in one draft, so several can be
 * changed and saved together.
 */
import type { FeatureFlags } from '@kelva/contract/platformConfig'
import { SwitchRow } from '../../../../shell/settingsKit'
import { useStaffI18n } from '../../kit'
import { SettingCard, SettingSaveFooter } from '../SettingCard'
import { useSettingDraft } from '../useSettingDraft'
import type { SettingCardOf } from './cardProps'

/**
 * The order here is the order on the page. `satisfies` rejects a name that is not a flag, but a
 * flag missing from the list goes unnoticed and gets no switch.
 */
const FEATURE_SWITCHES = [
  'gifs',
  'boards',
  'voice',
  'video',
  'screenShare',
  'recording',
  'communityCreation',
  'cinema',
  'arena',
] as const satisfies readonly (keyof FeatureFlags)[]

/** These features exist only within calls. */
const PARTS_OF_CALLS: ReadonlySet<keyof FeatureFlags> = new Set(['video', 'screenShare', 'recording'])

export function FeatureSwitchesCard({ setting, canEdit }: SettingCardOf<'features'>) {
  const { t } = useStaffI18n()
  const edit = useSettingDraft('features', setting)
  // The lock on parts of calls follows the draft, so turning voice on frees them before any save.
  // Turning voice off leaves their own values as they were.
  const { draft, setDraft } = edit
  return (
    <SettingCard
      id="setting-features"
      title={t('settings.features.title')}
      description={t('settings.features.description')}
      setting={setting}
      footer={<SettingSaveFooter draft={edit} canEdit={canEdit} />}
    >
      {FEATURE_SWITCHES.map((feature) => (
        <SwitchRow
          key={feature}
          label={t(`settings.features.${feature}.label`)}
          description={t(`settings.features.${feature}.help`)}
          checked={draft[feature]}
          disabled={!canEdit || (PARTS_OF_CALLS.has(feature) && !draft.voice)}
          onChange={(isOn) => setDraft({ ...draft, [feature]: isOn })}
        />
      ))}
    </SettingCard>
  )
}
