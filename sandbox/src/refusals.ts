/** How the platform says no: a status, a code that the client reads, and a Turkish sentence. */

export interface RefusalExtras {
  /** A list where several fields are to blame. */
  details?: Record<string, unknown> | readonly Record<string, unknown>[]
  /** Seconds. */
  retryAfter?: number
}

/**
 * The functions below only build a refusal; the caller has to throw it. The status travels beside
 * the body, not in it.
 */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly extras: RefusalExtras = {},
  ) {
    super(message)
  }

  /**
   * JSON.stringify calls this, and the extras land at the top level. limitReached(100) becomes the
   * code LIMIT_REACHED, its sentence, and details with limit 100. An extra named code or message
   * would replace the real one.
   */
  toJSON() {
    return { code: this.code, message: this.message, ...this.extras }
  }
}

/**
 * The keys are part of what the client sees: unknown('FOLDER') answers with UNKNOWN_FOLDER.
 * Renaming a key changes that code.
 */
const UNKNOWN = {
  USER: 'Kullanıcı bulunamadı.',
  COMMUNITY: 'Topluluk bulunamadı.',
  CHANNEL: 'Kanal bulunamadı.',
  MESSAGE: 'Mesaj bulunamadı.',
  ROLE: 'Rol bulunamadı.',
  INVITE: 'Davet geçersiz veya süresi dolmuş.',
  EVENT: 'Etkinlik bulunamadı.',
  EMOJI: 'Emoji bulunamadı.',
  WEBHOOK: 'Webhook bulunamadı.',
  THREAD: 'Akış bulunamadı.',
  ATTACHMENT: 'Dosya bulunamadı.',
  FOLDER: 'Klasör bulunamadı.',
  NOTIFICATION: 'Bildirim bulunamadı.',
  RECORDING: 'Kayıt bulunamadı.',
  REPORT: 'Rapor bulunamadı.',
  BOARD: 'Pano bulunamadı.',
  CARD: 'Kart bulunamadı.',
  LIST: 'Sütun bulunamadı.',
  LABEL: 'Etiket bulunamadı.',
  ITEM: 'Madde bulunamadı.',
  COMMENT: 'Yorum bulunamadı.',
  SALON: 'Salon bulunamadı ya da kapandı.',
  GAME: 'Bu oyun Arena’da yok.',
  TEAM: 'Takım oturumu bulunamadı.',
  PARTY: 'Parti artık yok.',
  LISTING: 'İlan artık yok.',
  SQUAD: 'Bu grubun üyesi değilsin.',
  SQUAD_INVITE: 'Bu davet artık geçerli değil.',
  PROPOSAL: 'Bu eşleşme artık geçerli değil.',
  FILM: 'Bu film listede yok.',
  AUTOMOD_RULE: 'Kural bulunamadı.',
  QUEST: 'Görev bulunamadı.',
  PRODUCT: 'Ürün bulunamadı.',
  MARKET_GAME: 'Bu oyun Market’te yok.',
  ORDER: 'Sipariş bulunamadı.',
  SESSION: 'Bu cihazdan zaten çıkış yapılmış.',
}

export const unknown = (what: keyof typeof UNKNOWN) => new Refusal(404, `UNKNOWN_${what}`, UNKNOWN[what])

/** For the staff, whose console has one sentence for everything that is not found. */
export const notFound = (message: string) => new Refusal(404, 'NOT_FOUND', message)

/**
 * The sentence stays general; the missing permission is named only in details.
 */
export const missingPermission = (permission: string) =>
  new Refusal(403, 'MISSING_PERMISSIONS', 'Bunu yapmak için iznin yok.', { details: { permission } })

export const hierarchy = () =>
  new Refusal(
    403,
    'HIERARCHY',
    'Rol sıralaması buna izin vermiyor: yalnızca altındaki üyeleri ve rolleri yönetebilirsin.',
  )

/**
 * Without a reason, details is left out altogether instead of being sent empty.
 */
export const forbidden = (message = 'Bunu yapamazsın.', reason?: string) =>
  new Refusal(403, 'FORBIDDEN', message, reason ? { details: { reason } } : {})

export const limitReached = (limit: number) =>
  new Refusal(400, 'LIMIT_REACHED', `Sınıra ulaştın (${limit}).`, { details: { limit } })

/**
 * When only one of reason and field is given, the other is undefined, and JSON leaves it out.
 */
export const conflict = (message: string, reason?: string, field?: string) =>
  new Refusal(409, 'CONFLICT', message, reason || field ? { details: { reason, field } } : {})

/** For the second of two moderators who decide the same thing. */
export const alreadyDecided = () => new Refusal(409, 'ALREADY_DECIDED', 'Bu arada başka bir moderatör karar verdi.')

/**
 * The field is the name of the input to blame, so that a form can show the sentence beside it.
 */
export const invalid = (message: string, field?: string) =>
  new Refusal(400, 'VALIDATION_ERROR', message, field ? { details: { field } } : {})

/**
 * The sentence rounds up while retryAfter keeps the fraction: 2.3 seconds reads as 3 in the text
 * and stays 2.3 in the data. Rounding down would invite a retry that comes too early.
 */
export const tooFast = (seconds: number) =>
  new Refusal(429, 'RATE_LIMITED', `Çok hızlı gidiyorsun. ${Math.ceil(seconds)} saniye sonra tekrar dene.`, {
    retryAfter: seconds,
  })

export const unauthorized = () => new Refusal(401, 'UNAUTHORIZED', 'Oturumun geçerli değil. Tekrar giriş yap.')
