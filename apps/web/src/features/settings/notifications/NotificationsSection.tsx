/*
 * Builds the notification settings page. SettingsLoader hands the loaded settings to a render
 * function, which passes each block the part it needs, so no second copy of the values is kept
 * here. A switch row takes its state from those settings and sends a change as a patch with a
 * single field, so it moves when the settings themselves change. The phone app leaves out the
 * desktop block; the other blocks do not depend on the platform here.
 */
import type { NotificationPrefs, UserSettings } from '@kelva/contract/userSettings'
import { useTranslation } from 'react-i18next'
import { useSaveSettings } from '../../../core/account/userSettings'
import { isDesktopApp, isPhoneApp } from '../../../core/host/config'
import { useEconomyVisible } from '../../../core/server/platformConfig'
import { SettingsBlock, SettingsLoader, SwitchRow } from '../../../shell/settingsKit'
import { CommunityList } from './CommunityList'
import { DefaultLevel } from './DefaultLevel'
import { PermissionBanner } from './PermissionBanner'
import { PushBlock } from './PushBlock'
import { QuietHoursEditor } from './QuietHoursEditor'
import { SoundsBlock } from './SoundsBlock'
import './notifications.css'

/** Which notifications reach the user, on which device, and when none may. */
export function NotificationsSection() {
  const { t } = useTranslation('notifications')
  return (
    <SettingsLoader>
      {(settings) => (
        <>
          {!isPhoneApp && <DesktopBlock prefs={settings.notifications} />}
          <PushBlock previews={settings.notifications.pushPreviews} />
          <SoundsBlock sounds={settings.notifications.sounds} />
          <SettingsBlock
            id="nset-defaults"
            title={t('settings.defaultsTitle')}
            description={t('settings.defaultsHelp')}
          >
            <DefaultLevel />
          </SettingsBlock>
          <SettingsBlock
            id="nset-communities"
            title={t('settings.communitiesTitle')}
            description={t('settings.communitiesHelp')}
          >
            <CommunityList />
          </SettingsBlock>
          <OtherBlock settings={settings} />
        </>
      )}
    </SettingsLoader>
  )
}

/**
 * Maps each boolean preference to its own name and the others to never. Indexing the type with its
 * own keys, as PrefRowProps does, gives the union of the boolean names: desktop stays in it, while
 * quietHours, which holds an object, drops out.
 */
type Switches = { [Field in keyof NotificationPrefs]: NotificationPrefs[Field] extends boolean ? Field : never }

interface PrefRowProps {
  prefs: NotificationPrefs
  field: Switches[keyof Switches]
  /** The key of its texts. */
  text: string
  /**
   * Takes the place of the text under the Desc key. Undefined means that PrefRow falls back to
   * that key.
   */
  description?: string
}

/**
 * The text key need not match the field. The row for dndAllowCalls passes dndCalls, so its texts
 * come from settings.dndCalls and settings.dndCallsDesc, while the patch still names
 * dndAllowCalls.
 */
function PrefRow({ prefs, field, text, description }: PrefRowProps) {
  const { t } = useTranslation('notifications')
  const save = useSaveSettings()
  return (
    <SwitchRow
      label={t(`settings.${text}`)}
      description={description ?? t(`settings.${text}Desc`)}
      checked={prefs[field]}
      onChange={(next) => void save({ notifications: { [field]: next } })}
    />
  )
}

/**
 * Outside the desktop app the taskbar row gets a description of its own. The zelToasts row depends
 * on the economy being visible; hiding it leaves the stored preference as it is.
 */
function DesktopBlock({ prefs }: { prefs: NotificationPrefs }) {
  const { t } = useTranslation('notifications')
  const hasEconomy = useEconomyVisible()
  return (
    <SettingsBlock id="nset-desktop" title={t('settings.desktopTitle')} description={t('settings.desktopHelp')}>
      <PermissionBanner />
      <PrefRow prefs={prefs} field="desktop" text="desktop" />
      <PrefRow prefs={prefs} field="unreadBadge" text="unreadBadge" />
      <PrefRow
        prefs={prefs}
        field="taskbarFlash"
        text="taskbarFlash"
        description={isDesktopApp ? undefined : t('settings.taskbarFlashWeb')}
      />
      <PrefRow prefs={prefs} field="dndAllowCalls" text="dndCalls" />
      {hasEconomy && <PrefRow prefs={prefs} field="zelToasts" text="zelToasts" />}
    </SettingsBlock>
  )
}

/**
 * Takes the whole settings because the time zone sits beside the notification preferences, not
 * among them, and the quiet hours editor needs both.
 */
function OtherBlock({ settings: { notifications, timezone } }: { settings: UserSettings }) {
  const { t } = useTranslation('notifications')
  return (
    <SettingsBlock id="nset-other" title={t('settings.otherTitle')}>
      <PrefRow prefs={notifications} field="eventReminders" text="eventReminders" />
      <PrefRow prefs={notifications} field="emailDigest" text="emailDigest" />
      <QuietHoursEditor stored={notifications.quietHours} timezone={timezone} />
    </SettingsBlock>
  )
}
