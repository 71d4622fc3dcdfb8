/*
 * Channels and commands for the palette stories. Each channel is written as a pair and resolved
 * when the module loads: 'turnuva' with 'game-lab' becomes a channel of 'Game Lab'. A misspelt
 * community raises no error; it yields 'Pixel World', the first one.
 */
import type { IconName } from '@kelva/ui'
import { sampleCommunity } from './communities'

/** Each channel with the name of its community. */
export const PALETTE_CHANNELS = [
  ['genel-sohbet', 'pixel-world'],
  ['medya', 'pixel-world'],
  ['turnuva', 'game-lab'],
  ['duyurular', 'pixel-world'],
  ['typescript', 'yazilim-kulubu'],
  ['film-onerileri', 'film-kulubu'],
].map(([id, community]) => ({ id: id!, community: sampleCommunity(community!).name }))

interface PaletteCommand {
  id: string
  title: string
  icon: IconName
  /**
   * One string for each key of the combination, as in 'Ctrl', 'Shift', 'M'. Absent if the command
   * has no shortcut; nothing here binds the keys.
   */
  keys?: readonly string[]
}

export const PALETTE_COMMANDS: readonly PaletteCommand[] = [
  { id: 'go-channel', title: 'Kanala git', icon: 'text-channel' },
  { id: 'dm', title: 'Kişiye mesaj gönder', icon: 'messages' },
  { id: 'join-voice', title: 'Sese katıl', icon: 'voice-channel' },
  { id: 'new-channel', title: 'Kanal oluştur', icon: 'plus' },
  { id: 'settings', title: 'Ayarları aç', icon: 'settings', keys: ['Ctrl', ','] },
  { id: 'status', title: 'Durumu değiştir', icon: 'emoji' },
  { id: 'theme', title: 'Tema değiştir', icon: 'palette' },
  { id: 'mute', title: 'Mikrofonu kapat', icon: 'mic-off', keys: ['Ctrl', 'Shift', 'M'] },
]
