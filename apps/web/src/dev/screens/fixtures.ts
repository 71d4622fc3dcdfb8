/*
 * Holds the fixed data behind the sample screens: channels, conversations, picks, profile details
 * and design notes. Most lists are plain literals, but the conversations and one channel pick are
 * built while the module loads, with names looked up from the sample people. The helpers for that
 * are constants and must therefore stand above the lists that call them.
 */
import type { ChannelRowType, IconName, RailItemProps } from '@kelva/ui'
import type { ShownStatus } from '@kelva/ui/views'
import { TALK_LINES } from '../sample/messages'
import { PERSON, samplePerson } from '../sample/people'

/** The contents of the sample screens' sidebars, lists and notes. People are given by identifier. */

const { lavo, nuve, pirel, tiko, ferin, obel, lirya, suvo, dagen } = PERSON

/**
 * Looks the name up by identifier, so that a person renamed in the sample people is renamed here
 * too.
 */
const nameOf = (id: string) => samplePerson(id).name

export interface SidebarItem {
  type: ChannelRowType
  name: string
  unread?: boolean
  mentions?: number
  muted?: boolean
  /** Who is in the channel. */
  users?: readonly string[]
  /**
   * The identifier of one person, who in the sample is also among the users.
   */
  speaking?: string
  /**
   * An identifier as well, not a flag: in the sample it is pirel, who is among the users of that
   * room.
   */
  live?: string
}

/**
 * Labels and channel names are also used as keys elsewhere: VoiceRoomScreen collapses two groups
 * by label and joins a room by name, and the sidebar test expects 'genel-sohbet' and an empty
 * 'Lobi'. Rename them together. The users here are a default picture; VoiceRoomScreen passes six
 * people for 'Oyun Odası' instead of these three.
 */
export const SAMPLE_SIDEBAR: readonly { label: string; items: readonly SidebarItem[] }[] = [
  {
    label: 'HOŞ GELDİN',
    items: [
      { type: 'announcement', name: 'duyurular', unread: true },
      { type: 'text', name: 'kurallar' },
      { type: 'text', name: 'rol-seçimi' },
    ],
  },
  {
    label: 'SOHBET',
    items: [
      { type: 'text', name: 'genel-sohbet' },
      { type: 'text', name: 'medya', unread: true },
      { type: 'text', name: 'oyun', mentions: 2 },
      { type: 'forum', name: 'teknoloji' },
      { type: 'text', name: 'öneriler', muted: true },
      { type: 'private', name: 'moderasyon' },
    ],
  },
  {
    label: 'SES',
    items: [
      { type: 'voice', name: 'Lobi' },
      { type: 'voice', name: 'Sohbet', users: [suvo, lirya] },
      { type: 'voice', name: 'Oyun Odası', users: [pirel, nuve, tiko], speaking: nuve, live: pirel },
      { type: 'stage', name: 'Film Gecesi' },
    ],
  },
]

export interface SampleDm {
  /**
   * For one person this is the person's identifier, from which the row finds picture, status and
   * activity. It is also the React key, so it must be unique in the list.
   */
  id: string
  name: string
  unread?: number
  /** Who is in a group. */
  group?: readonly string[]
}

/**
 * When unread is left out it stays undefined, and the row then shows neither a count nor the
 * unread style.
 */
const directMessage = (id: string, unread?: number): SampleDm => ({ id, name: nameOf(id), unread })

/**
 * The arrow function around directMessage matters: map also passes the index, so handing the
 * function over directly would give suvo 1 unread message and lirya 2.
 */
export const SAMPLE_DMS: readonly SampleDm[] = [
  directMessage(nuve, 2),
  directMessage(pirel),
  { id: 'group', name: 'Haftasonu Ekibi', group: [tiko, ferin, obel] },
  ...[ferin, suvo, lirya, dagen].map((id) => directMessage(id)),
]

interface ChannelPick {
  icon: IconName
  name: string
  desc: string
  /**
   * The identifier of the person to whom the text below belongs, not a name to show.
   */
  who: string
  text: string
  meta: string
}

/**
 * The first text joins the looked-up name of lavo with ferin's line from the sample talk, so who
 * must stay ferin for author and words to agree. The figures in meta are written by hand.
 */
export const SAMPLE_CHANNEL_PICKS: readonly ChannelPick[] = [
  {
    icon: 'text-channel',
    name: 'genel-sohbet',
    desc: 'Tanış, sohbet et, paylaş.',
    who: ferin,
    text: `@${nameOf(lavo)} ${TALK_LINES.ferin}`,
    meta: '24 yeni',
  },
  {
    icon: 'text-channel',
    name: 'oyun',
    desc: 'Takım arkadaşı bul, taktik konuş.',
    who: obel,
    text: 'Bu akşam 5v5 kurmak isteyen?',
    meta: '2 bahsedilme',
  },
  {
    icon: 'forum',
    name: 'teknoloji',
    desc: 'Donanım, yazılım, yeni çıkanlar.',
    who: suvo,
    text: 'Yeni sistem toplama rehberi yayında',
    meta: '8 gönderi',
  },
]

interface ForumPick {
  icon: IconName
  title: string
  channel: string
  users: readonly string[]
  replies: string
}

/**
 * The reply counts are texts of their own and do not follow from users: the first entry lists four
 * people beside 148 replies.
 */
export const SAMPLE_FORUM_PICKS: readonly ForumPick[] = [
  {
    icon: 'forum',
    title: '2026’da hangi oyunları bekliyorsunuz?',
    channel: 'teknoloji',
    users: [pirel, obel, suvo, tiko],
    replies: '148 yanıt',
  },
  {
    icon: 'image',
    title: 'Haftalık ekran görüntüsü paylaşımı',
    channel: 'medya',
    users: [pirel, ferin, nuve],
    replies: '64 yanıt',
  },
]

export const SAMPLE_CONNECTIONS: readonly { icon: IconName; service: string; handle: string }[] = [
  { icon: 'code', service: 'GitHub', handle: 'pirelpng' },
  { icon: 'video', service: 'YouTube', handle: 'Pirel Çekim' },
  { icon: 'music', service: 'Spotify', handle: 'pirel.png' },
  { icon: 'gamepad', service: 'Steam', handle: 'pirelpng' },
  { icon: 'globe', service: 'Website', handle: 'pirel.example' },
]

export const SAMPLE_PROFILE_BADGES: readonly { icon: IconName; label: string }[] = [
  { icon: 'verified', label: 'Doğrulanmış' },
  { icon: 'sparkle', label: 'İçerik üreticisi' },
  { icon: 'star', label: 'Erken üye' },
  { icon: 'moderator', label: 'Moderatör' },
]

export const SAMPLE_ACCENT = '#2FB5A0'

/** The grounds of the frame, from the window up. */
export const SURFACE_LEVELS = [
  ['bg-base', 'L0 · Uygulama zemini, rail'],
  ['bg-panel', 'L1 · Gezinme panelleri'],
  ['bg-content', 'L2 · Ana içerik'],
  ['bg-card', 'L3 · Kartlar, gömüler'],
  ['bg-float', 'L4 · Açılır menü, popover'],
  ['bg-modal', 'L5 · Modal'],
] as const

export const BREAKPOINT_NOTES = [
  ['≥1440', 'Rail + kenar çubuğu + içerik + bağlam paneli (4 sütun)'],
  ['1280', 'Bağlam paneli isteğe bağlı; açılırsa içeriğin üzerine kayar'],
  ['1024', 'Rail + kenar çubuğu + içerik; sağ panel çekmeceye dönüşür'],
  ['768', 'Rail gizlenir; kenar çubuğu kaplama çekmece'],
  ['390', 'Tek içerik + alt gezinme çubuğu (5 sekme)'],
] as const

/**
 * The type rejects a status that the kit does not know, but it does not notice one that is absent
 * from the list.
 */
export const STATUS_NOTES: readonly (readonly [status: ShownStatus, label: string])[] = [
  ['online', 'Çevrimiçi'],
  ['idle', 'Boşta'],
  ['dnd', 'Rahatsız etmeyin'],
  ['offline', 'Çevrimdışı'],
  ['streaming', 'Yayında'],
]

/**
 * Each entry after the first sets exactly one property, so that every state is seen by itself. The
 * properties are picked from the kit's own type, so renaming one there fails the type check here.
 */
export const RAIL_ITEM_STATES: readonly (readonly [
  label: string,
  props: Pick<RailItemProps, 'hover' | 'active' | 'unread' | 'mentions' | 'voice'>,
])[] = [
  ['Varsayılan', {}],
  ['Üzerine gelme', { hover: true }],
  ['Aktif', { active: true }],
  ['Okunmamış', { unread: true }],
  ['Bahsedilme', { mentions: 4 }],
  ['Seste', { voice: true }],
]
