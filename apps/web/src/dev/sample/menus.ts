import type { ChannelRowProps, MenuEntry } from '@kelva/ui'

const nothing = () => {}

export const SAMPLE_MESSAGE_ACTIONS: readonly MenuEntry[] = [
  {
    id: 'react',
    label: 'Tepki ekle',
    icon: 'reaction',
    sheetLayout: 'row',
    items: [
      { id: 'q1', label: '👍', onSelect: nothing },
      { id: 'q2', label: '❤\uFE0F', onSelect: nothing },
      { id: 'q3', label: '😂', onSelect: nothing },
      { id: 'q4', label: '🎉', onSelect: nothing },
      { id: 'more', label: 'Diğer tepkiler', icon: 'reaction', onSelect: nothing },
    ],
  },
  { id: 'reply', label: 'Yanıtla', icon: 'reply', onSelect: nothing },
  { id: 'thread', label: 'Akış oluştur', icon: 'thread', onSelect: nothing },
  { id: 'edit', label: 'Düzenle', icon: 'edit', onSelect: nothing },
  {
    id: 'mute',
    label: 'Sessize al',
    icon: 'bell-off',
    items: [
      { id: '15', label: '15 dakika', onSelect: nothing },
      { id: '60', label: '1 saat', onSelect: nothing },
      { id: 'forever', label: 'Ben açana kadar', onSelect: nothing },
    ],
  },
  '-',
  { id: 'copy', label: 'Metni kopyala', icon: 'copy', onSelect: nothing },
  { id: 'apps', label: 'Uygulamalar', icon: 'apps', disabled: true, hint: 'Yakında' },
  { id: 'report', label: 'Mesajı bildir', icon: 'report', onSelect: nothing },
  '-',
  { id: 'delete', label: 'Mesajı sil', icon: 'delete', danger: true, onSelect: nothing },
]

export const SAMPLE_COMMUNITY_MENU: readonly MenuEntry[] = [
  { label: 'Topluluk profili', icon: 'communities', onSelect: nothing },
  { label: 'Davet et', icon: 'invite', onSelect: nothing },
  { label: 'Topluluk ayarları', icon: 'settings', onSelect: nothing },
  '-',
  { label: 'Kanal oluştur', icon: 'plus', onSelect: nothing },
  { label: 'Kategori oluştur', icon: 'category', onSelect: nothing },
  '-',
  { label: 'Bildirim ayarları', icon: 'bell', onSelect: nothing },
  { label: 'Gizlilik ayarları', icon: 'shield', onSelect: nothing },
  '-',
  { label: 'Topluluktan ayrıl', icon: 'logout', danger: true, onSelect: nothing },
]

export const SAMPLE_CHANNEL_ROWS: readonly Pick<
  ChannelRowProps,
  'name' | 'type' | 'unread' | 'mentions' | 'muted' | 'hover'
>[] = [
  { name: 'genel-sohbet' },
  { name: 'medya', unread: true },
  { name: 'oyun', mentions: 2 },
  { name: 'teknoloji', type: 'forum', hover: true },
  { name: 'duyurular', type: 'announcement' },
  { name: 'moderasyon', type: 'private' },
  { name: 'öneriler', muted: true },
]
