import { useTranslation } from 'react-i18next'
import { DataExportCard } from '../../../shell/DataExportCard'
import { SettingsBlock } from '../../../shell/settingsKit'

/** Who may reach the user and what others learn of them. */
export function PrivacySection() {
  const { t } = useTranslation('settings')
  return (
    <SettingsBlock id="us-privacy-export" title={t('privacy.export.title')} description={t('privacy.export.help')}>
      <DataExportCard />
    </SettingsBlock>
  )
}
