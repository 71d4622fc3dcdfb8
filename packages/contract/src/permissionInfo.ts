/*
 * Holds the wording and grouping with which permissions are presented to people, in Turkish and
 * English. Each permission name maps to a group, a danger flag and a label with a description per
 * language; the group in turn leads to its own heading and to its place in the display order.
 * Everything here is constant data without functions, so a reader picks a group from the order,
 * takes its heading, and then selects the permissions whose `group` matches. Nothing here decides
 * what a member may do. The import is type-only and disappears at run time, so loading these texts
 * does not load the permissions module.
 */
import type { PermissionName } from './permissions'

/**
 * A new group has to be added in several places, and the compiler points out just some of them.
 * `PERMISSION_GROUP_LABELS` is a Record over this union, so a missing heading is a type error.
 * `PERMISSION_GROUP_ORDER` is a plain array of these names, so a group left out there still
 * compiles, and a screen that walks the order would skip it with all its permissions. Removing or
 * renaming a group is caught wherever the old name is still written in this module.
 */
export type PermissionGroup = 'general' | 'membership' | 'text' | 'voice' | 'admin'

/**
 * The shape of one entry in `PERMISSION_INFO`. Since that table is a Record over `PermissionName`,
 * a permission added to the union does not compile until it has a complete entry here: group, flag
 * and both languages. No field is optional, so readers need no fallback for a missing text. The
 * types check presence but not meaning: an empty label or a description that no longer fits what
 * the permission does would compile, so a change in behaviour calls for a look at both texts.
 */
export interface PermissionInfo {
  /**
   * Selects the heading under which the permission appears, and is the sole link between the two,
   * because the table itself is not sorted by group. `MANAGE_BOARDS`, for example, is written
   * after `ADMINISTRATOR` but belongs to 'general', and `RECORD_VOICE` and `HOST_CINEMA` follow it
   * but belong to 'voice'. Code that starts a new heading whenever the group changes along the
   * table would therefore show 'general' and 'voice' twice; filter by this field instead.
   * Filtering keeps the written order within a group, which puts `MANAGE_BOARDS` last in
   * 'general'.
   */
  group: PermissionGroup
  /**
   * Marks permissions that give power over other members or over the community as a whole, such as
   * `BAN_MEMBERS`, `MANAGE_ROLES` and `ADMINISTRATOR`. It is set by hand for each entry and cannot
   * be derived from the name or the group: `MANAGE_MESSAGES` is true while `MANAGE_THREADS` is
   * false, and in 'voice' `RECORD_VOICE` is true while `MUTE_MEMBERS` is false. A new entry needs
   * its own decision, since the field is required and has no default. The flag is information for
   * whoever shows the permission; it grants and blocks nothing by itself.
   */
  dangerous: boolean
  /**
   * Turkish texts. The label is a short name, and the description is a full sentence about what
   * the holder can do or what happens for them. Some descriptions carry a limit that the label
   * leaves out: `MANAGE_ROLES` reaches only roles below the holder's highest one, and
   * `CREATE_EVENTS` covers editing one's own events, whereas `MANAGE_EVENTS` covers all of them.
   * Keep such limits when shortening a text, because the label alone does not tell these
   * permissions apart.
   */
  tr: { label: string; description: string }
  /**
   * English texts, with the same two parts as `tr`. They are written for the language and not word
   * for word: for `MODERATE_MEMBERS` the Turkish description names messages and voice, while the
   * English one just says talking. When a permission changes, update both, as nothing compares
   * them. Another language would be a further field beside these two, and a further key in
   * `PERMISSION_GROUP_LABELS`; once the field is required here, the compiler lists each entry that
   * still lacks it.
   */
  en: { label: string; description: string }
}

/** The order in which the groups are shown. */
export const PERMISSION_GROUP_ORDER: readonly PermissionGroup[] = ['general', 'membership', 'text', 'voice', 'admin']

/**
 * Headings for the groups, one plain string per language and no description, unlike the entries of
 * `PERMISSION_INFO`. The language keys are the same `tr` and `en`, so one language code can index
 * both tables. Look headings up by group and take the sequence from `PERMISSION_GROUP_ORDER`: the
 * Record type guarantees that each group has a heading but says nothing about order, although the
 * two happen to be written alike. A heading can be wider than its key suggests, as 'voice' reads
 * 'Voice & video' and also covers the camera and screen sharing.
 */
export const PERMISSION_GROUP_LABELS: Record<PermissionGroup, { tr: string; en: string }> = {
  general: { tr: 'Genel', en: 'General' },
  membership: { tr: 'Üyelik', en: 'Membership' },
  text: { tr: 'Metin kanalları', en: 'Text channels' },
  voice: { tr: 'Ses ve görüntü', en: 'Voice & video' },
  admin: { tr: 'Yönetim', en: 'Administration' },
}

/** The words for every permission. Loaded on demand: only dialogs, editors and one error text need them. */
export const PERMISSION_INFO: Record<PermissionName, PermissionInfo> = {
  VIEW_CHANNEL: {
    group: 'general',
    dangerous: false,
    tr: { label: 'Kanalları görüntüle', description: 'Kanalları görebilir ve okuyabilir.' },
    en: { label: 'View channels', description: 'Can see and open channels.' },
  },
  MANAGE_CHANNELS: {
    group: 'general',
    dangerous: true,
    tr: { label: 'Kanalları yönet', description: 'Kanal ve kategori oluşturabilir, düzenleyebilir, silebilir.' },
    en: { label: 'Manage channels', description: 'Can create, edit and delete channels and categories.' },
  },
  MANAGE_ROLES: {
    group: 'general',
    dangerous: true,
    tr: { label: 'Rolleri yönet', description: 'Kendi en yüksek rolünün altındaki rolleri oluşturup düzenleyebilir.' },
    en: { label: 'Manage roles', description: 'Can create and edit roles below their highest role.' },
  },
  MANAGE_EMOJIS: {
    group: 'general',
    dangerous: false,
    tr: { label: 'Emojileri yönet', description: 'Topluluk emojisi ekleyebilir, düzenleyebilir, silebilir.' },
    en: { label: 'Manage emoji', description: 'Can add, rename and delete community emoji.' },
  },
  VIEW_AUDIT_LOG: {
    group: 'general',
    dangerous: false,
    tr: { label: 'Denetim kaydını görüntüle', description: 'Topluluktaki yönetim eylemlerinin kaydını görebilir.' },
    en: { label: 'View audit log', description: 'Can read the record of administrative actions.' },
  },
  MANAGE_WEBHOOKS: {
    group: 'general',
    dangerous: true,
    tr: { label: "Webhook'ları yönet", description: 'Webhook oluşturabilir, düzenleyebilir, silebilir.' },
    en: { label: 'Manage webhooks', description: 'Can create, edit and delete webhooks.' },
  },
  MANAGE_COMMUNITY: {
    group: 'general',
    dangerous: true,
    tr: {
      label: 'Topluluğu yönet',
      description: 'Topluluk adını, simgesini, ana sayfasını ve ayarlarını değiştirebilir.',
    },
    en: { label: 'Manage community', description: "Can change the community's name, icon, home page and settings." },
  },
  MANAGE_EVENTS: {
    group: 'general',
    dangerous: false,
    tr: {
      label: 'Etkinlikleri yönet',
      description: 'Tüm etkinlikleri düzenleyebilir, başlatabilir ve iptal edebilir.',
    },
    en: { label: 'Manage events', description: 'Can edit, start and cancel any event.' },
  },
  CREATE_EVENTS: {
    group: 'general',
    dangerous: false,
    tr: {
      label: 'Etkinlik oluştur',
      description: 'Yeni etkinlik planlayabilir ve kendi etkinliklerini düzenleyebilir.',
    },
    en: { label: 'Create events', description: 'Can schedule events and edit their own.' },
  },
  CREATE_INVITE: {
    group: 'membership',
    dangerous: false,
    tr: { label: 'Davet oluştur', description: 'Topluluğa davet bağlantısı oluşturabilir.' },
    en: { label: 'Create invite', description: 'Can create invite links.' },
  },
  CHANGE_NICKNAME: {
    group: 'membership',
    dangerous: false,
    tr: { label: 'Takma adı değiştir', description: 'Kendi takma adını değiştirebilir.' },
    en: { label: 'Change nickname', description: 'Can change their own nickname.' },
  },
  MANAGE_NICKNAMES: {
    group: 'membership',
    dangerous: false,
    tr: { label: 'Takma adları yönet', description: 'Diğer üyelerin takma adlarını değiştirebilir.' },
    en: { label: 'Manage nicknames', description: "Can change other members' nicknames." },
  },
  KICK_MEMBERS: {
    group: 'membership',
    dangerous: true,
    tr: { label: 'Üyeleri at', description: 'Üyeleri topluluktan çıkarabilir; tekrar davetle katılabilirler.' },
    en: { label: 'Kick members', description: 'Can remove members; they can rejoin with an invite.' },
  },
  BAN_MEMBERS: {
    group: 'membership',
    dangerous: true,
    tr: { label: 'Üyeleri yasakla', description: 'Üyeleri kalıcı olarak yasaklayabilir.' },
    en: { label: 'Ban members', description: 'Can permanently ban members.' },
  },
  MODERATE_MEMBERS: {
    group: 'membership',
    dangerous: true,
    tr: { label: 'Zaman aşımı uygula', description: 'Üyelere geçici olarak mesaj ve ses kısıtlaması uygulayabilir.' },
    en: { label: 'Time out members', description: 'Can temporarily stop members from talking.' },
  },
  SEND_MESSAGES: {
    group: 'text',
    dangerous: false,
    tr: { label: 'Mesaj gönder', description: 'Metin kanallarına mesaj gönderebilir.' },
    en: { label: 'Send messages', description: 'Can send messages in text channels.' },
  },
  SEND_MESSAGES_IN_THREADS: {
    group: 'text',
    dangerous: false,
    tr: { label: 'Akışlarda mesaj gönder', description: 'Akışlara ve forum gönderilerine yanıt yazabilir.' },
    en: { label: 'Send messages in threads', description: 'Can reply in threads and forum posts.' },
  },
  CREATE_PUBLIC_THREADS: {
    group: 'text',
    dangerous: false,
    tr: {
      label: 'Herkese açık akış oluştur',
      description: 'Kanalı görebilen herkesin katılabileceği akışlar başlatabilir.',
    },
    en: { label: 'Create public threads', description: 'Can start threads everyone in the channel can join.' },
  },
  CREATE_PRIVATE_THREADS: {
    group: 'text',
    dangerous: false,
    tr: { label: 'Özel akış oluştur', description: 'Yalnızca davet edilenlerin görebileceği akışlar başlatabilir.' },
    en: { label: 'Create private threads', description: 'Can start invite-only threads.' },
  },
  EMBED_LINKS: {
    group: 'text',
    dangerous: false,
    tr: { label: 'Bağlantı önizlemesi', description: 'Gönderdiği bağlantıların önizlemesi gösterilir.' },
    en: { label: 'Embed links', description: 'Links they send show previews.' },
  },
  ATTACH_FILES: {
    group: 'text',
    dangerous: false,
    tr: { label: 'Dosya ekle', description: 'Mesajlara dosya ve görsel ekleyebilir.' },
    en: { label: 'Attach files', description: 'Can upload files and images.' },
  },
  ADD_REACTIONS: {
    group: 'text',
    dangerous: false,
    tr: { label: 'Tepki ekle', description: 'Mesajlara yeni tepkiler ekleyebilir.' },
    en: { label: 'Add reactions', description: 'Can add new reactions to messages.' },
  },
  USE_EXTERNAL_EMOJIS: {
    group: 'text',
    dangerous: false,
    tr: { label: 'Harici emoji kullan', description: 'Diğer toplulukların emojilerini kullanabilir.' },
    en: { label: 'Use external emoji', description: "Can use other communities' emoji." },
  },
  MENTION_EVERYONE: {
    group: 'text',
    dangerous: true,
    tr: { label: '@everyone ve @here', description: 'Herkese ve çevrimiçi olanlara bildirim gönderebilir.' },
    en: { label: 'Mention @everyone and @here', description: 'Can notify everyone or everyone online.' },
  },
  MANAGE_MESSAGES: {
    group: 'text',
    dangerous: true,
    tr: { label: 'Mesajları yönet', description: 'Başkalarının mesajlarını silebilir ve sabitleyebilir.' },
    en: { label: 'Manage messages', description: "Can delete and pin other people's messages." },
  },
  MANAGE_THREADS: {
    group: 'text',
    dangerous: false,
    tr: { label: 'Akışları yönet', description: 'Akışları kilitleyebilir, arşivleyebilir, silebilir.' },
    en: { label: 'Manage threads', description: 'Can lock, archive and delete threads.' },
  },
  READ_MESSAGE_HISTORY: {
    group: 'text',
    dangerous: false,
    tr: { label: 'Mesaj geçmişini oku', description: 'Kanala girmeden önce gönderilen mesajları görebilir.' },
    en: { label: 'Read message history', description: 'Can read messages sent before they arrived.' },
  },
  SEND_VOICE_MESSAGES: {
    group: 'text',
    dangerous: false,
    tr: { label: 'Sesli mesaj gönder', description: 'Sesli mesaj kaydedip gönderebilir.' },
    en: { label: 'Send voice messages', description: 'Can record and send voice messages.' },
  },
  CREATE_POLLS: {
    group: 'text',
    dangerous: false,
    tr: { label: 'Anket oluştur', description: 'Kanala anket gönderebilir.' },
    en: { label: 'Create polls', description: 'Can post polls.' },
  },
  BYPASS_SLOWMODE: {
    group: 'text',
    dangerous: false,
    tr: { label: 'Yavaş moddan muaf', description: 'Yavaş mod sınırına takılmaz.' },
    en: { label: 'Bypass slow mode', description: 'Is not affected by slow mode.' },
  },
  CONNECT: {
    group: 'voice',
    dangerous: false,
    tr: { label: 'Bağlan', description: 'Sesli odalara katılabilir.' },
    en: { label: 'Connect', description: 'Can join voice rooms.' },
  },
  SPEAK: {
    group: 'voice',
    dangerous: false,
    tr: { label: 'Konuş', description: 'Sesli odalarda konuşabilir.' },
    en: { label: 'Speak', description: 'Can talk in voice rooms.' },
  },
  VIDEO: {
    group: 'voice',
    dangerous: false,
    tr: { label: 'Kamera', description: 'Sesli odalarda kamerasını açabilir.' },
    en: { label: 'Video', description: 'Can turn on their camera.' },
  },
  STREAM: {
    group: 'voice',
    dangerous: false,
    tr: { label: 'Ekran paylaş', description: 'Ekranını veya bir uygulamayı yayınlayabilir.' },
    en: { label: 'Share screen', description: 'Can stream their screen or an app.' },
  },
  USE_VOICE_ACTIVITY: {
    group: 'voice',
    dangerous: false,
    tr: { label: 'Ses etkinliği', description: 'Bas-konuş zorunlu olmadan konuşabilir.' },
    en: { label: 'Use voice activity', description: 'Can talk without push-to-talk.' },
  },
  PRIORITY_SPEAKER: {
    group: 'voice',
    dangerous: false,
    tr: { label: 'Öncelikli konuşmacı', description: 'Konuşurken diğerlerinin sesi kısılır.' },
    en: { label: 'Priority speaker', description: 'Others get quieter while they talk.' },
  },
  MUTE_MEMBERS: {
    group: 'voice',
    dangerous: false,
    tr: { label: 'Üyeleri sustur', description: 'Sesli odalarda başkalarının mikrofonunu kapatabilir.' },
    en: { label: 'Mute members', description: "Can mute others' microphones in voice." },
  },
  DEAFEN_MEMBERS: {
    group: 'voice',
    dangerous: false,
    tr: { label: 'Üyeleri sağırlaştır', description: 'Sesli odalarda başkalarının sesini kapatabilir.' },
    en: { label: 'Deafen members', description: 'Can deafen others in voice.' },
  },
  MOVE_MEMBERS: {
    group: 'voice',
    dangerous: false,
    tr: {
      label: 'Üyeleri taşı',
      description: 'Üyeleri sesli odalar arasında taşıyabilir veya bağlantılarını kesebilir.',
    },
    en: { label: 'Move members', description: 'Can move members between rooms or disconnect them.' },
  },
  REQUEST_TO_SPEAK: {
    group: 'voice',
    dangerous: false,
    tr: { label: 'Konuşmak için el kaldır', description: 'Sahne kanallarında söz isteyebilir.' },
    en: { label: 'Request to speak', description: 'Can ask to speak on stages.' },
  },
  ADMINISTRATOR: {
    group: 'admin',
    dangerous: true,
    tr: { label: 'Yönetici', description: 'Tüm izinlere sahip olur ve kanal izinlerini atlar. Dikkatli ver.' },
    en: {
      label: 'Administrator',
      description: 'Has every permission and bypasses channel overwrites. Grant carefully.',
    },
  },
  MANAGE_BOARDS: {
    group: 'general',
    dangerous: false,
    tr: {
      label: 'Panoları yönet',
      description: 'Pano açıp silebilir; sütunları, etiketleri, kimlerin gördüğünü ve tüm kartları düzenleyebilir.',
    },
    en: {
      label: 'Manage boards',
      description: 'Can create and delete boards and edit their columns, labels, access and every card.',
    },
  },
  RECORD_VOICE: {
    group: 'voice',
    dangerous: true,
    tr: {
      label: 'Kayıt başlat',
      description:
        'Ses ve sahne kanallarında kayıt başlatıp durdurabilir ve o kanalın kayıtlarını dinleyip indirebilir. Odadaki herkes kaydı görür.',
    },
    en: {
      label: 'Start recordings',
      description:
        "Can start and stop recordings in voice and stage channels and play or download that channel's recordings. Everyone in the room sees the recording.",
    },
  },
  HOST_CINEMA: {
    group: 'voice',
    dangerous: false,
    tr: {
      label: 'Sinema salonu aç',
      description:
        'Ses ve sahne kanallarında sinema salonu açabilir ve topluluk gösterimi düzenleyebilir. Salonda herkes aynı videoyu aynı anda izler.',
    },
    en: {
      label: 'Host cinema salons',
      description:
        'Can open cinema salons in voice and stage channels and host community showings. Everyone in a salon watches the same video at the same moment.',
    },
  },
}
