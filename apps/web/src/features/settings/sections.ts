/** The screens of the user's settings. Each is loaded separately, with its texts. */
import type { SettingsSectionId } from '../../core/account/settingsSections'
import { type LazyPage, lazyRoute } from '../../core/routes/routes'
import { loadProfilesSection } from '../profiles'
import { loadVoiceSection } from '../voice'

/**
 * Every screen asks for the texts 'settings' and 'communitySettings', and a caller names only what
 * it needs beyond these. The voice screen, for example, ends up with 'settings',
 * 'communitySettings' and 'voice'. The type of the loader is taken from the first parameter of
 * lazyRoute, so the two can't drift apart.
 */
const section = (load: Parameters<typeof lazyRoute>[0], furtherTexts: readonly string[] = []) =>
  lazyRoute(load, ['settings', 'communitySettings', ...furtherTexts])

/**
 * The Record type makes the compiler refuse a missing section as well as an id that
 * SettingsSectionId doesn't have, so a new id needs an entry here. Each import stands inside a
 * function, so that building this table loads no screen; the function then picks the named export
 * out of the loaded module. The profiles and voice screens pass the loaders that their own
 * features export.
 */
export const SETTINGS_SCREENS: Record<SettingsSectionId, LazyPage> = {
  account: section(() => import('./account/AccountSection').then((module) => module.AccountSection)),
  profiles: section(loadProfilesSection, ['profile', 'social']),
  connections: section(() => import('./connections/ConnectionsSection').then((module) => module.ConnectionsSection)),
  devices: section(() => import('./devices/DevicesSection').then((module) => module.DevicesSection)),
  appearance: section(() => import('./appearance/AppearanceSection').then((module) => module.AppearanceSection)),
  accessibility: section(() =>
    import('./accessibility/AccessibilitySection').then((module) => module.AccessibilitySection),
  ),
  voice: section(loadVoiceSection, ['voice']),
  notifications: section(() =>
    import('./notifications/NotificationsSection').then((module) => module.NotificationsSection),
  ),
  keybinds: section(() => import('../../shell/keyboard/KeybindsSection').then((module) => module.KeybindsSection)),
  language: section(() => import('./language/LanguageSection').then((module) => module.LanguageSection)),
  privacy: section(() => import('./privacy/PrivacySection').then((module) => module.PrivacySection)),
  desktop: section(
    () => import('../../shell/desktop/DesktopSection').then((module) => module.DesktopSection),
    ['desktop'],
  ),
  updates: section(
    () => import('../../shell/desktop/UpdatesSection').then((module) => module.UpdatesSection),
    ['desktop'],
  ),
  advanced: section(() => import('./about/AdvancedSection').then((module) => module.AdvancedSection)),
  about: section(() => import('./about/AboutSection').then((module) => module.AboutSection)),
}
