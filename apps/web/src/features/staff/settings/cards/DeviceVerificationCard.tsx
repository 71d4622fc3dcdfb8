/*
 * Switches device verification on or off and shows two independent warnings below the switch. One
 * follows the server's environment flag from the settings answer, the other compares the draft
 * with the value in force.
 */
import { isRelaxingChange } from '@kelva/contract/staff/settings'
import { Banner } from '@kelva/ui'
import { SwitchRow } from '../../../../shell/settingsKit'
import { useStaffI18n } from '../../kit'
import { useStaffSettings, valueInForce } from '../api'
import { RelaxNote, SettingCard, SettingSaveFooter } from '../SettingCard'
import { useSettingDraft } from '../useSettingDraft'
import type { SettingCardOf } from './cardProps'

export function DeviceVerificationCard({ setting, canEdit }: SettingCardOf<'deviceVerification'>) {
  const { t } = useStaffI18n()
  // Needed for the environment flag, which belongs to the whole answer and not to the setting
  // passed in. The banner asks for exactly `false`, so a missing answer does not raise it.
  const { data } = useStaffSettings()
  const edit = useSettingDraft('deviceVerification', setting)
  const { draft, setDraft } = edit
  // A setting that was never saved counts as its default here, since the comparison needs a
  // complete value.
  const stored = valueInForce(setting, 'deviceVerification')
  return (
    <SettingCard
      id="setting-device"
      title={t('settings.deviceVerification.title')}
      description={t('settings.deviceVerification.description')}
      setting={setting}
      footer={<SettingSaveFooter draft={edit} canEdit={canEdit} />}
    >
      <SwitchRow
        label={t('settings.deviceVerification.enabled')}
        description={t('settings.deviceVerification.help')}
        checked={draft.enabled}
        disabled={!canEdit}
        onChange={(enabled) => setDraft({ ...draft, enabled })}
      />
      {data?.deviceVerificationEnv === false && (
        <Banner tone="warning" icon="warning">
          {t('settings.deviceVerification.offByServer')}
        </Banner>
      )}
      <RelaxNote show={canEdit && isRelaxingChange('deviceVerification', stored, draft)} />
    </SettingCard>
  )
}
