/*
 * Draws two menus as open lists, without a trigger, so their entries can be compared side by side.
 * The entries carry no `onSelect`, so these menus are for looks only. Top alignment keeps the
 * shorter one from being centred against the longer.
 */
import { type MenuEntry, MenuList } from '@kelva/ui'

const MESSAGE_MENU: readonly MenuEntry[] = [
  { icon: 'reaction', label: 'Tepki ekle', sub: true },
  { icon: 'reply', label: 'Yanıtla', hover: true },
  { icon: 'thread', label: 'Akış oluştur' },
  '-',
  { icon: 'edit', label: 'Düzenle' },
  { icon: 'pin', label: 'Sabitle' },
  { icon: 'eye', label: 'Okunmadı olarak işaretle' },
  { icon: 'copy', label: 'Metni kopyala' },
  { icon: 'link', label: 'Bağlantıyı kopyala' },
  '-',
  { icon: 'delete', label: 'Mesajı sil', danger: true },
]

/**
 * Covers what the message menu lacks: a value in `meta`, a shortcut in `keys`, and two danger
 * entries in a row.
 */
const USER_MENU: readonly MenuEntry[] = [
  { icon: 'profile', label: 'Profil' },
  { icon: 'messages', label: 'Mesaj' },
  { icon: 'phone', label: 'Ara' },
  '-',
  { icon: 'speaker', label: 'Kullanıcı sesi', meta: '80%' },
  { icon: 'mic-off', label: 'Sustur', keys: ['M'] },
  '-',
  { icon: 'block', label: 'Engelle', danger: true },
  { icon: 'report', label: 'Bildir', danger: true },
]

export function MenuStory() {
  return (
    <div className="qv-stage" style={{ alignItems: 'flex-start', gap: 20 }}>
      <MenuList items={MESSAGE_MENU} />
      <MenuList items={USER_MENU} />
    </div>
  )
}
