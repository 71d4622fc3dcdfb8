/*
 * Supplies the palette with entries that are not places: sections of the settings, actions, and a
 * way to join each voice room. Each hook returns a memoised list, because the palette ranks again
 * whenever a list changes its identity. Actions read stores or load the voice code only when they
 * are chosen, apart from the microphone toggles, which are taken when the list is built. Ids of
 * actions begin with ">", which keeps them apart from places and settings.
 */
import { THEME_GROUNDS } from '@kelva/tokens/themes'
import { useTheme } from '@kelva/ui'
import { PRIMARY_KEY } from '@kelva/ui/primaryKey'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useSessionStore } from '../../core/account/session'
import { settingsSectionTitleKey, visibleSettingsSections } from '../../core/account/settingsSections'
import { signOut } from '../../core/account/signOut'
import { useSaveSettings } from '../../core/account/userSettings'
import { loadFeatureService } from '../../core/frame/featureServices'
import { useShortcutsDialogStore } from '../../core/frame/shellStores'
import { hasPage } from '../../core/routes/pages'
import { useI18nNamespace } from '../../core/texts/i18n'
import { useVoiceSelfStore } from '../../core/voice/self'
import { useVoiceSessionStore } from '../../core/voice/session'
import { type OwnStatus, setOwnStatus } from '../ownStatus'
import type { PaletteChoice } from './places'

/**
 * Each status with its icon; the status also forms the id and the translation key, as in
 * ">status-dnd" and "status.dnd".
 */
const STATUSES = [
  ['online', 'activity'],
  ['dnd', 'bell-off'],
  ['invisible', 'eye'],
] as const satisfies readonly (readonly [OwnStatus, PaletteChoice['icon']])[]

/** The sections of the settings that this build has. Their names are there once the palette has been opened. */
export function useSettingsChoices(isOpen: boolean): readonly PaletteChoice[] {
  const { t } = useI18nNamespace('settings')
  return useMemo(() => {
    // Closed, or without the settings page, there is nothing to offer; opening the palette changes
    // the flag and so builds the list.
    if (!isOpen || !hasPage('/settings/account')) return []
    // The translation function is among the dependencies, so the titles are made again when it
    // changes.
    return visibleSettingsSections().map(({ id }) => ({
      id: `s:${id}`,
      group: 'settings',
      title: t(settingsSectionTitleKey(id)),
      icon: 'settings',
      action: `/settings/${id}`,
    }))
  }, [isOpen, t])
}

/** The actions in the palette. */
export function useCommands(): readonly PaletteChoice[] {
  const { t } = useTranslation('shell')
  const { t: staffText } = useI18nNamespace('moderation')
  const { resolved, setPreference } = useTheme()
  const saveSettings = useSaveSettings()
  // Reduced to a boolean, so that other changes to the account do not build the commands again.
  const isStaff = useSessionStore((state) => Boolean(state.me?.staffRole))
  const isInVoice = useVoiceSessionStore((state) => state.status !== 'idle')

  return useMemo(() => {
    // Decided by the ground of the theme in use, not by its name: any theme on a light ground
    // offers Midnight, any other offers Light.
    const isLight = THEME_GROUNDS[resolved] === 'light'
    // Read without subscribing: the commands need the functions, not the state of the microphone.
    const { toggleMic, toggleDeafen } = useVoiceSelfStore.getState()
    // Adds the prefix and the group. The recent choices leave out ">logout" by this finished id,
    // so a change to the prefix or to the name "logout" must be made there too.
    const command = (id: string, title: string, choice: Omit<PaletteChoice, 'id' | 'group' | 'title'>) => ({
      id: `>${id}`,
      group: 'commands' as const,
      title,
      ...choice,
    })
    // The theme is switched at once and then saved, without waiting for the save and with its
    // toast turned off.
    function changeTheme() {
      const theme = isLight ? 'midnight' : 'light'
      setPreference(theme)
      void saveSettings({ theme }, { toast: false })
    }
    // A command that does not apply is false in its place and filtered out at the end, so the
    // order stays fixed. With equal scores that order decides which one comes first.
    const choices: (PaletteChoice | false)[] = [
      command('home', t('palette.cmd.home'), { icon: 'home', action: '/home' }),
      hasPage('/settings/account') &&
        command('settings', t('palette.cmd.openSettings'), {
          icon: 'settings',
          keys: [PRIMARY_KEY, ','],
          action: '/settings/account',
        }),
      command('mute', t('palette.cmd.mute'), { icon: 'mic-off', keys: [PRIMARY_KEY, 'Shift', 'M'], action: toggleMic }),
      command('deafen', t('palette.cmd.deafen'), {
        icon: 'deafen',
        keys: [PRIMARY_KEY, 'Shift', 'D'],
        action: toggleDeafen,
      }),
      ...STATUSES.map(([status, icon]) =>
        command(`status-${status}`, `${t('palette.cmd.status')}: ${t(`status.${status}`)}`, {
          icon,
          action: () => setOwnStatus(status),
        }),
      ),
      command('theme', `${t('palette.cmd.theme')}: ${isLight ? 'Midnight' : 'Light'}`, {
        icon: isLight ? 'moon' : 'sun',
        action: changeTheme,
      }),
      command('shortcuts', t('palette.cmd.shortcuts'), {
        icon: 'keyboard',
        keys: [PRIMARY_KEY, '/'],
        action: () => useShortcutsDialogStore.getState().setOpen(true),
      }),
      command('logout', t('palette.cmd.logout'), { icon: 'logout', action: () => void signOut() }),
      isInVoice &&
        command('leave-voice', t('palette.cmd.leaveVoice'), {
          icon: 'leave-call',
          action: () => runVoice(({ leaveVoice }) => leaveVoice()),
        }),
      isStaff &&
        hasPage('/staff') &&
        command('staff', staffText('staff.paletteCommand'), { icon: 'shield', action: '/staff' }),
    ]
    // The comparison also narrows the type, so the result holds choices alone.
    return choices.filter((choice) => choice !== false)
  }, [t, staffText, resolved, setPreference, saveSettings, isStaff, isInVoice])
}

type VoiceService = Awaited<ReturnType<typeof loadFeatureService<'voice'>>>

/** Voice reports its failures itself. If its code cannot be loaded, nothing changes. */
function runVoice(operation: (voice: VoiceService) => unknown): void {
  // The second handler covers only a failed load; an error thrown by the operation itself does not
  // pass through it.
  loadFeatureService('voice').then(operation, () => {})
}

/** The rooms among the channels, as things to do. */
export function useVoiceCommands(lists: readonly (readonly PaletteChoice[])[]): readonly PaletteChoice[] {
  const { t } = useTranslation('shell')
  // Rooms are told by their icon, which community, conversation and friend entries do not have.
  // The lists keep their identity while nothing in sight changes, so the commands are not rebuilt
  // at each event.
  return useMemo(
    () =>
      lists.flatMap((list) =>
        list
          .filter(({ icon }) => icon === 'voice-channel' || icon === 'stage')
          .map(({ id, title, icon }) => {
            // The channel entry "ch:42" gives the id "42", and the command becomes
            // ">join-voice-42". Its own id lets the room and the joining of it be remembered
            // separately.
            const channelId = id.slice('ch:'.length)
            return {
              id: `>join-voice-${channelId}`,
              group: 'commands' as const,
              title: `${t('palette.cmd.joinVoice')}: ${title}`,
              icon,
              action: () => runVoice(({ joinVoice }) => joinVoice(channelId)),
            }
          }),
      ),
    [lists, t],
  )
}
