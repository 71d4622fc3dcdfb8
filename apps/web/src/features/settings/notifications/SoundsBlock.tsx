/*
 * Sets the notification volume and a switch for each kind of sound, with a button to hear it. The
 * volume slider and the switches save through the same change function, which merges one field
 * into the newest sounds. The values shown come from the sounds prop, so nothing is stored here.
 */
import { SOUND_DEFAULTS, type SoundSettings } from '@kelva/contract/userSettings'
import { IconButton, Switch } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useSaveSettings } from '../../../core/account/userSettings'
import { playNotificationSound } from '../../../core/notifications/chimes'
import { percentText } from '../../../core/texts/i18n'
import { DebouncedSlider, SettingRow, SettingsBlock } from '../../../shell/settingsKit'

/**
 * Each entry serves as the field in the sound settings, the name of the sound to play, and part of
 * the text keys and element ids. A new kind therefore needs all of these.
 */
const KINDS = ['message', 'mention', 'call', 'voice'] as const

export function SoundsBlock({ sounds }: { sounds: SoundSettings }) {
  const { t } = useTranslation('notifications')
  const save = useSaveSettings()
  // Reads the newest settings when saving. Two switches clicked before the first save has rendered
  // would otherwise both start from the same old group, and the second would undo the first.
  const change = (part: Partial<SoundSettings>) =>
    void save((newest) => ({ notifications: { sounds: { ...newest.notifications.sounds, ...part } } }))
  return (
    <SettingsBlock id="nset-sounds" title={t('settings.soundsTitle')} description={t('settings.soundsHelp')}>
      <SettingRow
        label={t('settings.volume')}
        control={
          <DebouncedSlider
            label={t('settings.volume')}
            value={sounds.volume}
            min={0}
            max={100}
            format={percentText}
            onCommit={(volume) => change({ volume })}
          />
        }
      />
      {KINDS.map((kind) => {
        // The preview button plays at the chosen volume, but a volume of 0 counts as missing and
        // falls back to the default one: 40 plays at 40, 0 at SOUND_DEFAULTS.volume.
        const label = t(`settings.sound.${kind}`)
        return (
          <SettingRow
            key={kind}
            label={label}
            description={t(`settings.sound.${kind}Desc`)}
            controlId={`nset-sound-${kind}`}
            control={
              <span className="nset-sound">
                <IconButton
                  icon="speaker"
                  size="sm"
                  label={t('settings.preview', { name: label })}
                  onClick={() => playNotificationSound(kind, sounds.volume || SOUND_DEFAULTS.volume)}
                />
                <Switch
                  id={`nset-sound-${kind}`}
                  label={label}
                  checked={sounds[kind]}
                  onCheckedChange={(next) => change({ [kind]: next })}
                />
              </span>
            }
          />
        )
      })}
    </SettingsBlock>
  )
}
