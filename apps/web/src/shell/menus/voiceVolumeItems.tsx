/*
 * Builds the menu group that sets how loud one person is for this user: a slider, a reset and a
 * local mute. Values are read from the voice preferences and the mute store while the menu is
 * built. On iOS a disabled line takes the slider's place and the reset is left out.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { MenuEntry } from '@kelva/ui'
import { isIosDevice } from '../../core/host/config'
import { setUserVolume, userVolume } from '../../core/voice/prefs'
import { useLocalMuteStore } from '../../core/voice/self'
import { UserVolumeSlider } from './UserVolumeSlider'

export type VolumeText = (
  key: 'volumeHead' | 'volume' | 'volumeIos' | 'volumeOf' | 'volumeReset' | 'localMute',
  values?: { name: string },
) => string

/** The volume of somebody in the same voice room, for this user alone, in the menu's texts. */
export function voiceVolumeItems(userId: Snowflake, name: string, text: VolumeText): MenuEntry[] {
  // The presence of the key means muted, whatever value it holds.
  const isMuted = userId in useLocalMuteStore.getState().muted
  return [
    { head: text('volumeHead', { name }) },
    isIosDevice
      ? { id: 'volume-ios', label: text('volumeIos'), disabled: true }
      : {
          id: 'volume-slider',
          label: text('volume'),
          render: <UserVolumeSlider userId={userId} label={text('volumeOf', { name })} />,
        },
    !isIosDevice &&
      userVolume(userId) !== 100 && {
        id: 'volume-reset',
        icon: 'refresh',
        label: text('volumeReset'),
        // Offered only while the volume differs from 100: at 60 the entry is there, at 100 it is
        // not.
        onSelect: () => setUserVolume(userId, 100),
      },
    {
      id: 'voice-mute',
      icon: isMuted ? 'speaker-off' : 'speaker',
      label: text('localMute'),
      checked: isMuted,
      onSelect: () => useLocalMuteStore.getState().toggle(userId),
    },
  ]
}
