/*
 * Edits the notification setting stored under GLOBAL_TARGET, which consists here of a level and
 * two switches. The controls hold no state of their own: they show the entry in the gateway store,
 * and each change is sent at once.
 */
import type { NotificationSetting } from '@kelva/contract/records'
import { RadioGroup } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { GLOBAL_TARGET } from '../../../core/notifications/levels'
import { type NotificationSettingPatch, saveNotificationSetting } from '../../../core/notifications/mutes'
import { useNotificationSave } from '../../../core/notifications/useNotificationSave'
import { useGatewayStore } from '../../../core/realtime/store'
import { SwitchRow } from '../../../shell/settingsKit'

/**
 * The order on screen, after INHERIT. Each value also completes the translation keys of its label
 * and its hint, while INHERIT has texts of its own.
 */
const LEVELS = ['ALL', 'MENTIONS', 'NONE'] as const

/** The level that applies where nothing more specific is chosen. */
export function DefaultLevel() {
  const { t } = useTranslation('notifications')
  // May be undefined; the controls then show INHERIT and both switches off.
  const setting = useGatewayStore((state) => state.notificationSettings[GLOBAL_TARGET])
  const save = useNotificationSave()
  // Sends only the field that changed, for instance { scope: 'GLOBAL', level: 'NONE' }. The type
  // leaves out the scope, which is filled in here for all three controls.
  const change = (patch: Omit<NotificationSettingPatch, 'scope'>) =>
    void save(saveNotificationSetting(GLOBAL_TARGET, { scope: 'GLOBAL', ...patch }, null))
  return (
    <>
      <RadioGroup<NotificationSetting['level']>
        label={t('settings.defaultsTitle')}
        value={setting?.level ?? 'INHERIT'}
        options={[
          { value: 'INHERIT', label: t('settings.globalInherit'), description: t('settings.globalInheritDesc') },
          ...LEVELS.map((value) => ({ value, label: t(`level.${value}`), description: t(`level.${value}Hint`) })),
        ]}
        onValueChange={(level) => change({ level })}
      />
      <SwitchRow
        label={t('modal.suppressEveryone')}
        description={t('settings.globalSuppressEveryone')}
        checked={setting?.suppressEveryone ?? false}
        onChange={(suppressEveryone) => change({ suppressEveryone })}
      />
      <SwitchRow
        label={t('modal.suppressRoles')}
        description={t('settings.globalSuppressRoles')}
        checked={setting?.suppressRoles ?? false}
        onChange={(suppressRoles) => change({ suppressRoles })}
      />
    </>
  )
}
