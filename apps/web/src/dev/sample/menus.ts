/*
 * Menus and channel rows for the stories. A menu is a flat list in which the string '-' stands
 * between groups of entries. An entry that holds further `items` has no handler of its own, and
 * the entries that can be chosen share `doNothing`, so a story can show a whole menu without any
 * effect.
 */
import type { ChannelRowProps, MenuEntry } from '@kelva/ui'

import { doNothing } from './doNothing'

export const SAMPLE_MESSAGE_ACTIONS: readonly MenuEntry[] = [
  {
    id: 'react',
    label: 'Tepki ekle',
    icon: 'reaction',
    sheetLayout: 'row',
    items: [
      { id: 'q1', label: '👍', onSelect: doNothing },
      { id: 'q2', label: '❤\uFE0F', onSelect: doNothing },
      { id: 'q3', label: '😂', onSelect: doNothing },
      { id: 'q4', label: '🎉', onSelect: doNothing },
      { id: 'more', label: 'Diğer tepkiler', icon: 'reaction', onSelect: doNothing },
    ],
  },
  { id: 'reply', label: 'Yanıtla', icon: 'reply', onSelect: doNothing },
  { id: 'thread', label: 'Akış oluştur', icon: 'thread', onSelect: doNothing },
  { id: 'edit', label: 'Düzenle', icon: 'edit', onSelect: doNothing },
  {
    id: 'mute',
    label: 'Sessize al',
    icon: 'bell-off',
    items: [
      { id: '15', label: '15 dakika', onSelect: doNothing },
      { id: '60', label: '1 saat', onSelect: doNothing },
      { id: 'forever', label: 'Ben açana kadar', onSelect: doNothing },
    ],
  },
  '-',
  { id: 'copy', label: 'Metni kopyala', icon: 'copy', onSelect: doNothing },
  { id: 'apps', label: 'Uygulamalar', icon: 'apps', disabled: true, hint: 'Yakında' },
  { id: 'report', label: 'Mesajı bildir', icon: 'report', onSelect: doNothing },
  '-',
  { id: 'delete', label: 'Mesajı sil', icon: 'delete', danger: true, onSelect: doNothing },
]

/**
 * These entries carry no `id`, unlike those above, so their labels are what tells them apart; keep
 * the labels distinct.
 */
export const SAMPLE_COMMUNITY_MENU: readonly MenuEntry[] = [
  { label: 'Topluluk profili', icon: 'communities', onSelect: doNothing },
  { label: 'Davet et', icon: 'invite', onSelect: doNothing },
  { label: 'Topluluk ayarları', icon: 'settings', onSelect: doNothing },
  '-',
  { label: 'Kanal oluştur', icon: 'plus', onSelect: doNothing },
  { label: 'Kategori oluştur', icon: 'category', onSelect: doNothing },
  '-',
  { label: 'Bildirim ayarları', icon: 'bell', onSelect: doNothing },
  { label: 'Gizlilik ayarları', icon: 'shield', onSelect: doNothing },
  '-',
  { label: 'Topluluktan ayrıl', icon: 'logout', danger: true, onSelect: doNothing },
]

/**
 * The first row is plain and the others each add a state or a type, with `hover` set as data so
 * that it shows without a pointer. `Pick` limits the rows to these props and leaves the rest to
 * the story.
 */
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
