/*
 * Opens or closes registration and holds the message for the time it is closed. The message stays
 * editable while registration is open, so it can be prepared beforehand.
 */
import { SwitchRow } from '../../../../shell/settingsKit'
import { useStaffI18n } from '../../kit'
import { SettingCard, SettingSaveFooter } from '../SettingCard'
import { useSettingDraft } from '../useSettingDraft'
import type { SettingCardOf } from './cardProps'
import { MessageFields } from './MessageFields'

export function RegistrationCard({ setting, canEdit }: SettingCardOf<'registration'>) {
  const { t } = useStaffI18n()
  const edit = useSettingDraft('registration', setting)
  // This setting is in effect while `open` is false. `saveSetting` therefore refuses a text edited
  // with registration open if a colleague has closed it meanwhile, as that would publish the text
  // at once.
  const { draft, setDraft } = edit
  return (
    <SettingCard
      id="setting-registration"
      title={t('settings.registration.title')}
      description={t('settings.registration.description')}
      setting={setting}
      footer={<SettingSaveFooter draft={edit} canEdit={canEdit} />}
    >
      <SwitchRow
        label={t('settings.registration.open')}
        description={t('settings.registration.openHelp')}
        checked={draft.open}
        disabled={!canEdit}
        onChange={(open) => setDraft({ ...draft, open })}
      />
      <MessageFields
        labels={{ tr: t('settings.registration.messageTr'), en: t('settings.registration.messageEn') }}
        value={draft.closedMessage}
        disabled={!canEdit}
        onChange={(closedMessage) => setDraft({ ...draft, closedMessage })}
      />
    </SettingCard>
  )
}
