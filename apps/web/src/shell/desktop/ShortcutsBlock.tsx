/*
 * Lists the global shortcuts with their keys and, where it applies, a badge for the result of
 * registering them. The keys come from the account's settings, while the results come from the
 * report that the host left in its store. Nothing can be edited here: the button leads to the
 * keybind settings. Notes below the list explain a push-to-talk key that is not in use and one
 * that works as a toggle.
 */
import type { UserSettings } from '@kelva/contract/userSettings'
import { GLOBAL_SHORTCUTS, type ShortcutStatus } from '@kelva/shared/desktopBridge'
import { Badge, type BadgeTone, Banner, Button, Keycap } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { isTypingKeyBinding, keyLabel, pushToTalkKeys } from '../../core/frame/keybinds'
import { SettingRow, SettingsBlock } from '../settingsKit'
import { useDesktopShortcuts } from './hostState'
import { shortcutBindings, talksByKey } from './shortcuts'

/**
 * Being a full Record, this stops compiling when ShortcutStatus gains a value without a tone.
 */
const TONES: Record<ShortcutStatus, BadgeTone> = {
  ok: 'success',
  unset: 'neutral',
  invalid: 'warning',
  conflict: 'danger',
  duplicate: 'danger',
}

/** The shortcuts that work everywhere on this computer, and whether the system let the host have them. */
export function ShortcutsBlock({ settings }: { settings: UserSettings }) {
  const { t } = useTranslation('desktop')
  const navigate = useNavigate()
  const report = useDesktopShortcuts((state) => state.report)
  // Decides whether push-to-talk gets a badge or the note that it is off, so the two do not appear
  // together.
  const isKeyHeard = talksByKey(settings)
  // The key is always shown, but the host listens to it only in push-to-talk mode.
  const bindings = { ...shortcutBindings(settings), pushToTalk: pushToTalkKeys(settings) }

  return (
    <SettingsBlock
      id="desktop-shortcuts"
      title={t('shortcuts.title')}
      description={t('shortcuts.help')}
      actions={
        <Button
          variant="secondary"
          size="sm"
          icon="keyboard"
          onClick={() => navigate('/settings/keybinds', { replace: true })}
        >
          {t('shortcuts.edit')}
        </Button>
      }
    >
      <div>
        {GLOBAL_SHORTCUTS.map((action) => {
          const keys = bindings[action]
          // The overlay's shortcut gets no row while it is unset. The other actions keep theirs
          // and say that no key is set.
          if (action === 'toggleOverlay' && !keys) return null
          // Before the first report there is no result to show, and a shortcut with keys counts as
          // ok.
          const status = report?.[action].status ?? 'ok'
          return (
            <SettingRow
              key={action}
              label={t(`shortcuts.${action}`)}
              control={
                <span className="desk-keys">
                  {keys ? (
                    <Keycap keys={keys.map(keyLabel)} />
                  ) : (
                    <span className="qv-t-sm qv-c-3">{t('shortcuts.notSet')}</span>
                  )}
                  {keys && (action !== 'pushToTalk' || isKeyHeard) && (
                    <Badge tone={TONES[status]}>{t(`shortcuts.status.${status}`)}</Badge>
                  )}
                </span>
              }
            />
          )
        })}
      </div>
      {bindings.pushToTalk && !isKeyHeard && <p className="desk-note">{t('shortcuts.pushToTalkOff')}</p>}
      {report?.pushToTalk.mode === 'toggle' && (
        <Banner tone="warning" icon="warning">
          {t('shortcuts.toggleMode')}
          {bindings.pushToTalk && isTypingKeyBinding(bindings.pushToTalk) && ` ${t('shortcuts.toggleTakesKey')}`}
        </Banner>
      )}
    </SettingsBlock>
  )
}
