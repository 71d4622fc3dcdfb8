import { useTranslation } from 'react-i18next'
import { useSaveSettings } from '../../../core/account/userSettings'
import { isDesktopApp } from '../../../core/host/config'
import { useChangeDesktopPrefs } from '../../../shell/desktop/useDesktopPrefs'
import { SettingsBlock, SettingsLoader, SwitchRow } from '../../../shell/settingsKit'

/** Switches that few people need. */
export function AdvancedSection() {
  const { t } = useTranslation('settings')
  const save = useSaveSettings()
  const changeDesktop = useChangeDesktopPrefs()
  return (
    <SettingsLoader>
      {({ developerMode, desktop }) => (
        <>
          <SettingsBlock id="us-developer" title={t('advanced.developerTitle')}>
            <SwitchRow
              label={t('advanced.developerMode')}
              description={t('advanced.developerModeHelp')}
              checked={developerMode}
              onChange={(next) => void save({ developerMode: next })}
            />
          </SettingsBlock>
          <SettingsBlock id="us-performance" title={t('advanced.performanceTitle')}>
            <SwitchRow
              label={t('advanced.hardwareAcceleration')}
              description={t(isDesktopApp ? 'advanced.hardwareAccelerationHelp' : 'advanced.hardwareAccelerationWeb')}
              checked={!isDesktopApp || desktop.hardwareAcceleration}
              disabled={!isDesktopApp}
              onChange={(hardwareAcceleration) => changeDesktop({ hardwareAcceleration })}
            />
          </SettingsBlock>
        </>
      )}
    </SettingsLoader>
  )
}
