import type { AccessibilityPrefs, UserSettings } from '@kelva/contract/userSettings'
import { RadioGroup, Segmented } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useSaveSettings } from '../../../core/account/userSettings'
import { percentText } from '../../../core/texts/i18n'
import { DebouncedSlider, SettingRow, SettingsBlock, SettingsLoader, SwitchRow } from '../../../shell/settingsKit'
import { useLivePreview } from '../appearance/useLivePreview'

/** Settings that make the application easier to see, to follow and to hear. */
export function AccessibilitySection() {
  return (
    <SettingsLoader>
      {(settings) => (
        <>
          <ColorBlock settings={settings} />
          <MotionBlock settings={settings} />
          <HintsBlocks prefs={settings.accessibility} />
        </>
      )}
    </SettingsLoader>
  )
}

function ColorBlock({ settings }: { settings: UserSettings }) {
  const { t } = useTranslation('settings')
  const save = useSaveSettings()
  const { preview } = useLivePreview(settings)
  return (
    <SettingsBlock id="us-a11y-color" title={t('accessibility.colorTitle')}>
      <SettingRow
        label={t('accessibility.saturation')}
        description={t('accessibility.saturationHelp')}
        control={
          <DebouncedSlider
            label={t('accessibility.saturation')}
            value={settings.saturation}
            min={0}
            max={100}
            step={5}
            format={percentText}
            onPreview={(saturation) => preview({ saturation })}
            onCommit={(saturation) => void save({ saturation })}
          />
        }
      />
      <SwitchRow
        label={t('accessibility.highContrast')}
        description={t('accessibility.highContrastHelp')}
        checked={settings.highContrast}
        onChange={(highContrast) => void save({ highContrast })}
      />
    </SettingsBlock>
  )
}

function MotionBlock({ settings: { reducedMotion, accessibility } }: { settings: UserSettings }) {
  const { t } = useTranslation('settings')
  const save = useSaveSettings()
  return (
    <SettingsBlock
      id="us-a11y-motion"
      title={t('accessibility.motionTitle')}
      description={t('accessibility.motionHelp')}
    >
      <RadioGroup
        label={t('accessibility.motionTitle')}
        value={reducedMotion}
        options={(['system', 'reduce', 'full'] as const).map((value) => ({
          value,
          label: t(`accessibility.motion.${value}`),
          description: t(`accessibility.motionHints.${value}`),
        }))}
        onValueChange={(choice) => void save({ reducedMotion: choice })}
      />
      <SettingRow
        label={t('accessibility.animationTitle')}
        description={t('accessibility.animationHelp')}
        control={
          <Segmented
            label={t('accessibility.animationTitle')}
            value={accessibility.animationLevel}
            options={(['full', 'reduced', 'none'] as const).map((value) => ({
              value,
              label: t(`accessibility.animation.${value}`),
            }))}
            onValueChange={(animationLevel) => void save({ accessibility: { animationLevel } })}
          />
        }
      />
    </SettingsBlock>
  )
}

function HintsBlocks({ prefs }: { prefs: AccessibilityPrefs }) {
  const { t } = useTranslation('settings')
  const save = useSaveSettings()
  return (
    <>
      <SettingsBlock id="us-a11y-focus" title={t('accessibility.focusTitle')}>
        <SwitchRow
          label={t('accessibility.focusAlways')}
          description={t('accessibility.focusAlwaysHelp')}
          checked={prefs.focusIndicators === 'always'}
          onChange={(always) => void save({ accessibility: { focusIndicators: always ? 'always' : 'auto' } })}
        />
      </SettingsBlock>
      <SettingsBlock
        id="us-a11y-colorblind"
        title={t('accessibility.colorBlindTitle')}
        description={t('accessibility.colorBlindHelp')}
      >
        <SwitchRow
          label={t('accessibility.presenceLabels')}
          description={t('accessibility.presenceLabelsHelp')}
          checked={prefs.presenceLabels}
          onChange={(presenceLabels) => void save({ accessibility: { presenceLabels } })}
        />
      </SettingsBlock>
      <SettingsBlock id="us-a11y-sr" title={t('accessibility.screenReaderTitle')}>
        <SwitchRow
          label={t('accessibility.announceMessages')}
          description={t('accessibility.announceMessagesHelp')}
          checked={prefs.announceMessages}
          onChange={(announceMessages) => void save({ accessibility: { announceMessages } })}
        />
      </SettingsBlock>
    </>
  )
}
