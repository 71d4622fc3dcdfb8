/** Signing in and everything on the way there: two-step codes, new devices, QR codes, registration, lost passwords. */

import { emailSchema, passwordSchema, platformSchema, registerSchema } from '@kelva/contract/authSchemas'
import type { Snowflake } from '@kelva/contract/records'
import { ageInYears, MINIMUM_AGE } from '@kelva/contract/validators'
import type { Context } from 'hono'
import { deleteCookie, getCookie, setCookie } from 'hono/cookie'
import { z } from 'zod'
import { isAuthenticatorCode } from '../authenticator'
import { createAccount } from '../founding'
import { body, type Env, type Family, me } from '../http'
import { hashPassword, newSecret, passwordMatches } from '../passwords'
import type { Platform, SignIn } from '../platform'
import { conflict, Refusal, tooFast, unauthorized } from '../refusals'
import { suspensionOf } from '../staff/suspensions'
import type { Account } from '../state'
import { ownUserView } from '../views'
import { SAMPLE_CODE } from '../world'

/**
 * Wrong passwords in a row that an account may collect; a completed sign-in sets the count back to
 * 0.
 */
const MAX_FAILED_SIGN_INS = 8
const LOCK_SECONDS = 30
/**
 * Fifteen minutes for a new device to be confirmed, counted afresh when the mail is sent again.
 */
const CHALLENGE_MS = 15 * 60_000
/**
 * Told to the client, which polls at this pace. It has to stay well below STILL_WAITING_MS, or a
 * device that is still polling would be reported as away.
 */
const POLL_INTERVAL_MS = 2000
const QR_MS = 3 * 60_000
/** How long a QR poll is held back when nothing happens. */
const QR_HOLD_MS = 20_000
/** A device that polled this recently still shows its sign-in screen. */
const STILL_WAITING_MS = 15_000

const REFRESH_COOKIE = 'kelva_refresh'
const DEVICE_COOKIE = 'kelva_device'
const CHALLENGE_COOKIE = 'kelva_challenge'
const HINT_COOKIE = 'kelva_hint'
/**
 * The path limits these cookies to the auth routes, so other requests do not carry them. Deleting
 * one needs the same path. The age is in seconds: 90 days.
 */
const SECRET_COOKIE = { httpOnly: true, sameSite: 'Lax', path: '/api/v1/auth', maxAge: 90 * 86_400 } as const

/** What a device says of itself when it signs in. */
interface DeviceInfo {
  platform: string
  deviceName?: string
  deviceToken?: string
}

/**
 * Stands for a password that was already checked, while a second step or a restore is still open.
 * It remembers the device, so that the sign-in at the end can be opened under its name.
 */
interface Ticket {
  kind: 'mfa' | 'restore'
  userId: Snowflake
  from: DeviceInfo
}

/**
 * Two secrets lead to one challenge: the waiting device polls with id, and the mailed link carries
 * token. The status goes from waiting to approved to signed-in when the waiting device gets the
 * session, or to elsewhere when the browser that opened the link takes it.
 */
interface DeviceChallenge {
  kind: 'device'
  id: string
  userId: Snowflake
  token: string
  platform: string
  deviceName: string
  expiresAt: number
  resendsLeft: number
  lastPoll: number
  status: 'waiting' | 'approved' | 'signed-in' | 'elsewhere'
}

/**
 * The desktop that shows the code polls with pollSecret, while the phone that approves it knows
 * the id alone.
 */
interface QrCode {
  kind: 'qr'
  pollSecret: string
  platform: string
  expiresAt: number
  approvedBy: Snowflake | null
  /**
   * Ends the poll that is being held, if there has been one; set by the poll route and called by
   * the approve route.
   */
  wake: (() => void) | null
}

/**
 * The address is kept with the token because a change of email takes effect only when the link is
 * opened, and the new address has to be known then.
 */
interface MailToken {
  kind: 'verify-email' | 'confirm-email-change' | 'reset'
  userId: Snowflake
  email: string
}

/**
 * All kinds live in the one map platform.pending, so kind has to be checked whenever an entry is
 * read.
 */
type Pending = Ticket | DeviceChallenge | QrCode | MailToken

/** These hold their tokens in cookies, out of reach of any script. */
const COOKIE_PLATFORMS = ['web', 'mobile-web']

const platformName = platformSchema.default('web')
/**
 * Spread into the schemas of the routes where a device introduces itself.
 */
const device = {
  platform: platformName,
  deviceName: z.string().max(64).optional(),
  deviceToken: z.string().max(128).optional(),
}
const ticket = z.string().min(10)
const token = z.string().min(10).max(256)

/**
 * Reckons with year and month alone, by the clock of the platform rather than that of the system.
 */
export const isOldEnough = (platform: Platform, date: { year: number; month: number }, minAge: number = MINIMUM_AGE) =>
  ageInYears(date.year, date.month, new Date(platform.now())) >= minAge

/** Limits for newcomers do not apply to people who already have an account. */
function requireOpenDoor(platform: Platform, date: { year: number; month: number }) {
  const { open, closedMessage } = platform.world.staff.setting('registration')
  // A closed registration is reported before the age is looked at. The text falls back to a fixed
  // sentence when the setting has no Turkish one, and the details carry the whole message object.
  if (!open) {
    throw new Refusal(403, 'REGISTRATION_CLOSED', closedMessage.tr || 'Yeni kayıtlar şu an kapalı.', {
      details: { message: closedMessage },
    })
  }
  // The minimum age comes from the staff setting here, not from the default of isOldEnough.
  const { minAge } = platform.world.staff.setting('signupAge')
  if (isOldEnough(platform, date, minAge)) return
  throw new Refusal(403, 'UNDERAGE', `KELVA'yı kullanmak için en az ${minAge} yaşında olmalısın.`, {
    details: { minAge, field: 'dateOfBirth' },
  })
}

export function requirePassword(account: Account, password: string) {
  if (passwordMatches(password, account.passwordHash)) return
  throw new Refusal(403, 'REAUTH_REQUIRED', 'Şifre hatalı.', { details: { field: 'password' } })
}

/** The codes of the authenticator app; the sample code works for people who have none. */
export const isAppCode = (platform: Platform, key: string | null, code: string) =>
  code === SAMPLE_CODE || (key !== null && isAuthenticatorCode(key, code, platform.now()))

/** Refuses a wrong code while two-step sign-in is on. A backup code is used up by this. */
export function requireSecondStep(platform: Platform, account: Account, code = '') {
  // Without backup codes two-step sign-in is off and any code passes, even a missing one. The app
  // code is tried first, so a right one uses up no backup code.
  if (!account.backupCodes || isAppCode(platform, account.authenticatorKey, code)) return
  // Deleting tells whether the code was there, so checking it and using it up are a single step.
  if (account.backupCodes.delete(code)) return
  throw new Refusal(403, 'INVALID_MFA_CODE', 'İki adımlı doğrulama kodu hatalı veya eksik.', {
    details: { field: 'code' },
  })
}

export function requireProof(platform: Platform, account: Account, proof: { password: string; code?: string }) {
  // The password goes first, so that a wrong one does not cost a backup code.
  requirePassword(account, proof.password)
  requireSecondStep(platform, account, proof.code)
}

/**
 * Keeps a one-time token under a random secret and mails the link that holds it. For a change of
 * email, the new address is passed as the last argument; otherwise the mail goes to the current
 * one.
 */
export function sendMailToken(platform: Platform, account: Account, kind: MailToken['kind'], to = account.email) {
  const secret = newSecret()
  platform.pending.set(secret, { kind, userId: account.user.id, email: to } satisfies MailToken)
  // Confirming a first address and confirming a changed one share a page; change=1 tells them
  // apart.
  const path = {
    'verify-email': '/verify-email?token=',
    'confirm-email-change': '/verify-email?change=1&token=',
    reset: '/reset?token=',
  }[kind]
  platform.sendMail(account, kind, path, secret, to)
}

/**
 * The order matters, as the first match wins: Edge also names Chrome and Safari in its user agent,
 * and Chrome also names Safari.
 */
const BROWSERS = [
  [/Edg\//, 'Edge'],
  [/Firefox\//, 'Firefox'],
  [/Chrome\//, 'Chrome'],
  [/Safari\//, 'Safari'],
] as const
/**
 * Android has to stand before Linux, since its user agents contain both words.
 */
const SYSTEMS = [
  [/iPhone|iPad/, 'iOS'],
  [/Android/, 'Android'],
  [/Windows/, 'Windows'],
  [/Macintosh/, 'macOS'],
  [/Linux/, 'Linux'],
] as const

/** Names a device that has not named itself, as "Firefox · Windows". */
function deviceNameOf(userAgent = ''): string {
  // Takes the first match from each table. A part that is not recognised is dropped, so an unknown
  // browser on Windows is called "Windows", and if both are unknown the general word is used.
  const parts = [BROWSERS, SYSTEMS].map((table) => table.find(([pattern]) => pattern.test(userAgent))?.[1])
  return parts.filter(Boolean).join(' · ') || 'Tarayıcı'
}

export const auth: Family = (app, platform) => {
  // Looks an entry up without using it up. The kind is compared so that, say, a reset token cannot
  // pass as a QR code. Expiry is not checked here: callers compare expiresAt for the kinds that
  // have one.
  const find = <K extends Pending['kind']>(key: string | undefined, kind: K) => {
    const found = platform.pending.get(key ?? '') as Pending | undefined
    return found?.kind === kind ? (found as Pending & { kind: K }) : undefined
  }
  // For links that work once: the entry is gone as soon as it is found, and a second use is
  // refused as invalid.
  const take = <K extends Pending['kind']>(key: string, kind: K) => {
    const found = find(key, kind)
    if (!found) throw new Refusal(400, 'INVALID_TOKEN', 'Bu bağlantı geçersiz veya süresi dolmuş.')
    platform.pending.delete(key)
    return found
  }

  // Sets the cookies and builds the answer for a new or renewed sign-in. The hint cookie, unlike
  // the others, can be read by scripts on every page; it holds no secret, just a 1. On a renewal
  // there is no device token, and the device cookie stays as it is.
  const session = (c: Context<Env>, account: Account, signIn: SignIn, deviceToken?: string) => {
    setCookie(c, REFRESH_COOKIE, signIn.refreshToken, SECRET_COOKIE)
    setCookie(c, HINT_COOKIE, '1', { sameSite: 'Lax', path: '/', maxAge: SECRET_COOKIE.maxAge })
    if (deviceToken) setCookie(c, DEVICE_COOKIE, deviceToken, SECRET_COOKIE)
    // Apps get the refresh token in the body because they do not rely on cookies. For the web
    // platforms it is left out, or scripts could read it after all.
    return {
      kind: 'session' as const,
      accessToken: platform.newAccessToken(signIn),
      ...(!COOKIE_PLATFORMS.includes(signIn.platform) && { refreshToken: signIn.refreshToken, deviceToken }),
      user: ownUserView(account),
    }
  }

  const refuseSuspended = (account: Account) => {
    const suspension = suspensionOf(account, platform.now())
    if (!suspension) return
    const { until, reason } = suspension
    throw new Refusal(403, 'ACCOUNT_SUSPENDED', 'Hesabın askıya alındı.', { details: { until, reason } })
  }

  /** Every way of signing in ends here, some of them long after the password was checked. */
  const signIn = (
    c: Context<Env>,
    account: Account,
    platformName: string,
    deviceName = deviceNameOf(c.req.header('user-agent')),
  ) => {
    // A suspension may have come since the password was checked, so it is looked up once more.
    refuseSuspended(account)
    account.failedSignIns = 0
    // Each sign-in gives the device a fresh token and remembers it with the account, which lets
    // outcome recognise the device next time. An account whose devices are null remembers none.
    const deviceToken = newSecret()
    account.devices?.add(deviceToken)
    return session(c, account, platform.openSignIn(account, platformName, deviceName), deviceToken)
  }

  /** The next step for somebody whose password was right. */
  const outcome = (c: Context<Env>, account: Account, from: DeviceInfo) => {
    const userId = account.user.id
    // The ticket is the key of the pending entry; the client sends it back with the next step.
    const newTicket = (kind: Ticket['kind']) => {
      const key = newSecret()
      platform.pending.set(key, { kind, userId, from } satisfies Ticket)
      return key
    }
    // The order of these cases counts. A deactivated or deleted account is restored first, and the
    // restore route then comes back here for the remaining steps. Both cases use a restore ticket,
    // as that route clears both dates.
    if (account.deactivatedAt) return { kind: 'reactivate', ticket: newTicket('restore') }
    if (account.deletionScheduledAt) {
      return { kind: 'restore', ticket: newTicket('restore'), deletionScheduledAt: account.deletionScheduledAt }
    }
    // With two-step sign-in on, the code takes the place of the device mail.
    if (account.backupCodes) return { kind: 'mfa', ticket: newTicket('mfa') }
    // Apps send their device token in the body and browsers in the cookie; one that the account
    // knows is enough.
    const known = [from.deviceToken, getCookie(c, DEVICE_COOKIE)].some((key) => key && account.devices?.has(key))
    const { enabled } = platform.world.staff.setting('deviceVerification')
    // The mail is sent only if the setting is on, the account keeps a list of devices and this
    // device is not on it.
    if (enabled && account.devices && !known) return challenge(c, account, from)
    return signIn(c, account, from.platform, from.deviceName)
  }

  // Holds the sign-in back until the link in a mail is opened. The device gets the id to poll
  // with; the token goes into the mail and not into the answer.
  const challenge = (c: Context<Env>, account: Account, from: { platform: string; deviceName?: string }) => {
    const pending: DeviceChallenge = {
      kind: 'device',
      id: newSecret(),
      userId: account.user.id,
      token: newSecret(),
      platform: from.platform,
      deviceName: from.deviceName ?? 'Yeni cihaz',
      expiresAt: platform.now() + CHALLENGE_MS,
      resendsLeft: 3,
      lastPoll: platform.now(),
      status: 'waiting',
    }
    platform.pending.set(pending.id, pending)
    platform.sendMail(account, 'verify-device', '/verify-device?token=', pending.token)
    // Lets verify-device notice that the link was opened in the browser that asked. Cookies count
    // in seconds, so the milliseconds are divided: 900.
    setCookie(c, CHALLENGE_COOKIE, pending.id, { ...SECRET_COOKIE, maxAge: CHALLENGE_MS / 1000 })
    return {
      kind: 'device-verification',
      challenge: pending.id,
      email: account.email.replace(/^(.).*(@.*)$/, '$1•••$2'),
      expiresAt: new Date(pending.expiresAt).toISOString(),
      pollIntervalMs: POLL_INTERVAL_MS,
    }
  }

  // The map is keyed by the id of the challenge, so the token has to be searched for. A resend
  // replaces the token, after which the link in the older mail finds nothing.
  const challengeOfToken = (secret: string) => {
    const all = [...platform.pending.values()] as Pending[]
    const found = all.find((pending) => pending.kind === 'device' && pending.token === secret)
    if (found?.kind !== 'device' || found.expiresAt < platform.now()) {
      throw new Refusal(400, 'INVALID_TOKEN', 'Bu bağlantı geçersiz veya süresi dolmuş. Tekrar giriş yap.')
    }
    return found
  }

  app.post('/auth/login', async (c) => {
    const given = await body(
      c,
      z.object({ login: z.string().trim().max(254), password: z.string().min(1).max(128), ...device }),
    )
    const account = platform.world.accountByName(given.login)
    // Stands before the password check, so after eight failures the next attempt is refused even
    // with the right password.
    if (account && account.failedSignIns >= MAX_FAILED_SIGN_INS) {
      account.failedSignIns = 0
      throw new Refusal(429, 'ACCOUNT_LOCKED', 'Çok fazla başarısız deneme.', { retryAfter: LOCK_SECONDS })
    }
    // An unknown name and a wrong password get the same answer, which does not tell whether the
    // account exists.
    if (!account || !passwordMatches(given.password, account.passwordHash)) {
      if (account) account.failedSignIns += 1
      throw new Refusal(401, 'INVALID_CREDENTIALS', 'E-posta, kullanıcı adı veya şifre hatalı.')
    }
    // Comes after the password check, so the reason of a suspension is shown only to somebody who
    // knows the password.
    refuseSuspended(account)
    return c.json(outcome(c, account, given))
  })

  app.post('/auth/restore', async (c) => {
    const given = await body(c, z.object({ ticket, deviceToken: device.deviceToken }))
    // The ticket is used up here, so the steps that follow need a ticket or challenge of their
    // own.
    const { userId, from } = take(given.ticket, 'restore')
    const account = platform.account(userId)
    account.deactivatedAt = null
    account.deletionScheduledAt = null
    platform.userChanged(account)
    // With both dates cleared, outcome now goes on to the two-step code, the device mail or the
    // session. A device token sent with this request wins over the one from the login.
    return c.json(outcome(c, account, { ...from, deviceToken: given.deviceToken ?? from.deviceToken }))
  })

  // Builds the handler for both kinds of code; accepts decides whether the code is right and may
  // use it up.
  const secondStep = (accepts: (account: Account, code: string) => boolean) => async (c: Context<Env>) => {
    const given = await body(c, z.object({ ticket, code: z.string().trim().min(6, '6 haneli kodu gir.').max(20) }))
    // Only looked up, not taken: after a wrong code the same ticket can be tried again. It is
    // deleted once a code is accepted.
    const pending = find(given.ticket, 'mfa')
    if (!pending) throw new Refusal(401, 'INVALID_TICKET', 'Giriş isteğinin süresi doldu. Tekrar giriş yap.')
    const account = platform.account(pending.userId)
    if (!accepts(account, given.code)) throw new Refusal(401, 'INVALID_CODE', 'Kod hatalı veya süresi dolmuş.')
    platform.pending.delete(given.ticket)
    return c.json(signIn(c, account, pending.from.platform, pending.from.deviceName))
  }
  app.post(
    '/auth/mfa/totp',
    secondStep((account, code) => isAppCode(platform, account.authenticatorKey, code)),
  )
  app.post(
    '/auth/mfa/backup',
    secondStep((account, code) => account.backupCodes?.delete(code) ?? false),
  )

  app.post('/auth/register', async (c) => {
    const given = await body(c, registerSchema)
    requireOpenDoor(platform, given.dateOfBirth)
    const { world } = platform
    // Both names are checked before anything is created, so a refusal leaves no half-made account
    // behind.
    if (world.accountByName(given.username)) throw conflict('Bu kullanıcı adı alınmış.', 'USERNAME_TAKEN', 'username')
    if (world.accountByName(given.email)) throw conflict('Bu e-posta adresi kullanılıyor.', 'EMAIL_TAKEN', 'email')
    const { email: address, displayName } = given
    const account = createAccount(world, {
      username: given.username,
      displayName,
      email: address,
      passwordHash: hashPassword(given.password),
      avatarArt: null,
    })
    account.emailVerified = false
    account.birthDate = given.dateOfBirth
    account.user.locale = given.locale
    account.settings.locale = given.locale
    sendMailToken(platform, account, 'verify-email')
    // The new account is signed in at once; its email address can be confirmed later.
    return c.json(signIn(c, account, given.platform, given.deviceName))
  })

  app.post('/auth/refresh', async (c) => {
    const given = await body(c, z.object({ refreshToken: z.string().max(512).optional() }))
    // A token in the body goes before the cookie: apps send the first, browsers the second.
    const renewed = platform.refresh(given.refreshToken ?? getCookie(c, REFRESH_COOKIE))
    if (!renewed) throw unauthorized()
    // The answer of a renewal has the fields of a session without its kind.
    const { kind: _, ...payload } = session(c, platform.account(renewed.userId), renewed)
    return c.json(payload)
  })

  app.post('/auth/logout', (c) => {
    // When the request itself carries no sign-in, the refresh cookie is used to find the one to
    // close. If neither leads to one, the cookies are still cleared.
    const current = c.get('signIn') ?? platform.refresh(getCookie(c, REFRESH_COOKIE))
    if (current) platform.closeSignIn(current.id)
    // A browser removes a cookie only if the path is the one it was set with. The device cookie
    // stays, so the device is still known at the next sign-in.
    deleteCookie(c, REFRESH_COOKIE, { path: SECRET_COOKIE.path })
    deleteCookie(c, HINT_COOKIE, { path: '/' })
    return c.body(null, 204)
  })

  app.post('/auth/device-verification/poll', async (c) => {
    const given = await body(c, z.object({ challenge: z.string().min(20).max(128), ...device }))
    const pending = find(given.challenge, 'device')
    // A challenge that has ended is a status and not an error, since the client meets it in the
    // normal course of polling.
    if (!pending || pending.expiresAt < platform.now()) return c.json({ status: 'expired', reason: null })
    // verify-device reads this to tell whether the device is still waiting.
    pending.lastPoll = platform.now()
    if (pending.status === 'elsewhere') return c.json({ status: 'expired', reason: 'signed-in-elsewhere' })
    if (pending.status !== 'approved') return c.json({ status: 'pending', reason: null })
    // Set before the session is opened, so one approval leads to one sign-in.
    pending.status = 'signed-in'
    return c.json(signIn(c, platform.account(pending.userId), given.platform, given.deviceName))
  })

  app.post('/auth/device-verification/resend', async (c) => {
    const given = await body(c, z.object({ challenge: z.string().min(20).max(128) }))
    const pending = find(given.challenge, 'device')
    if (!pending) throw new Refusal(400, 'INVALID_TOKEN', 'Giriş isteğinin süresi doldu. Tekrar giriş yap.')
    // The count starts at 3, so the fourth request for another mail is refused.
    if (pending.resendsLeft === 0) throw tooFast(60)
    pending.resendsLeft -= 1
    // The id stays the same, so the device can go on polling while the new mail is on its way.
    pending.token = newSecret()
    pending.expiresAt = platform.now() + CHALLENGE_MS
    platform.sendMail(platform.account(pending.userId), 'verify-device', '/verify-device?token=', pending.token)
    return c.json({ expiresAt: new Date(pending.expiresAt).toISOString(), resendsLeft: pending.resendsLeft })
  })

  app.post('/auth/device-verification/cancel', async (c) => {
    const given = await body(c, z.object({ challenge: z.string().min(20).max(128) }))
    // The kind is checked so that this route cannot delete a pending entry of another sort. The
    // answer is 204 either way.
    if (find(given.challenge, 'device')) platform.pending.delete(given.challenge)
    return c.body(null, 204)
  })

  app.post('/auth/verify-device', async (c) => {
    const given = await body(c, z.object({ token, platform: platformName, signInHere: z.boolean().optional() }))
    const pending = challengeOfToken(given.token)
    const account = platform.account(pending.userId)
    const askedHere = getCookie(c, CHALLENGE_COOKIE) === pending.id
    // In the browser that asked, the link signs in directly. In another one this happens only on
    // request; otherwise the link just approves the waiting device, which then gets its session at
    // the next poll.
    if (pending.status !== 'signed-in' && (askedHere || given.signInHere)) {
      pending.status = 'elsewhere'
      return c.json(signIn(c, account, given.platform))
    }
    // Opening the link again must not put a finished challenge back to approved.
    if (pending.status === 'waiting') pending.status = 'approved'
    // For example, a last poll 4 seconds ago means waiting and one 20 seconds ago means away.
    const waiting = platform.now() - pending.lastPoll < STILL_WAITING_MS
    const deviceStatus = pending.status === 'approved' ? (waiting ? 'waiting' : 'away') : 'signed-in'
    return c.json({ deviceName: pending.deviceName, platform: pending.platform, deviceStatus })
  })

  app.post('/auth/device-verification/sign-in-here', async (c) => {
    const given = await body(c, z.object({ token, platform: platformName }))
    const pending = challengeOfToken(given.token)
    // The waiting device was faster and already has its session, so there is nothing left to take
    // over.
    if (pending.status === 'signed-in') {
      throw new Refusal(409, 'DEVICE_SIGNED_IN', 'Bu giriş diğer cihazda tamamlandı.')
    }
    // The next poll of the waiting device reads this and learns that the sign-in was completed
    // elsewhere.
    pending.status = 'elsewhere'
    return c.json(signIn(c, platform.account(pending.userId), given.platform))
  })

  app.post('/auth/qr/create', async (c) => {
    const given = await body(c, z.object({ platform: platformName }))
    const qrId = newSecret()
    const code: QrCode = {
      kind: 'qr',
      pollSecret: newSecret(),
      platform: given.platform,
      expiresAt: platform.now() + QR_MS,
      approvedBy: null,
      wake: null,
    }
    platform.pending.set(qrId, code)
    // The address in the picture holds the id but not pollSecret, so whoever scans the code can
    // approve it but cannot fetch the session.
    return c.json({ qrId, pollSecret: code.pollSecret, url: `${new URL(c.req.url).origin}/qr?id=${qrId}` })
  })

  app.post('/auth/qr/poll', async (c) => {
    const given = await body(c, z.object({ qrId: z.string().min(8).max(64), pollSecret: z.string() }))
    const code = find(given.qrId, 'qr')
    if (!code || code.pollSecret !== given.pollSecret || code.expiresAt < platform.now()) {
      return c.json({ status: 'expired' })
    }
    if (!code.approvedBy) {
      // Holds the request open until the code is approved or 20 seconds have passed, so an
      // approval arrives at once without frequent polling. Waking clears the timer.
      await new Promise<void>((resolve) => {
        const timer = setTimeout(resolve, QR_HOLD_MS)
        timer.unref()
        code.wake = () => {
          clearTimeout(timer)
          resolve()
        }
      })
    }
    // Checked again because the wait may have ended by the timer, and the code may have run out in
    // the meantime.
    if (!code.approvedBy) return c.json({ status: code.expiresAt < platform.now() ? 'expired' : 'pending' })
    // The code is used up before the session is opened; a later poll is told that it has expired.
    platform.pending.delete(given.qrId)
    return c.json(signIn(c, platform.account(code.approvedBy), code.platform, 'KELVA Masaüstü'))
  })

  app.post('/auth/qr/approve', async (c) => {
    const account = me(c)
    const given = await body(c, z.object({ qrId: z.string().min(8).max(64) }))
    const code = find(given.qrId, 'qr')
    if (!code || code.expiresAt < platform.now()) {
      throw new Refusal(400, 'INVALID_TOKEN', 'Bu kodun süresi dolmuş. Masaüstünde yeni bir kod oluştur.')
    }
    // Approving needs a signed-in person, whose account the desktop then gets. If no poll is being
    // held right now, the next one finds approvedBy set and does not wait.
    code.approvedBy = account.user.id
    code.wake?.()
    return c.json({ deviceName: 'KELVA Masaüstü' })
  })

  app.post('/auth/verify-email', async (c) => {
    const given = await body(c, z.object({ token }))
    const account = platform.account(take(given.token, 'verify-email').userId)
    account.emailVerified = true
    platform.userChanged(account)
    return c.json({ user: ownUserView(account) })
  })

  app.post('/auth/confirm-email-change', async (c) => {
    const given = await body(c, z.object({ token }))
    const change = take(given.token, 'confirm-email-change')
    const account = platform.account(change.userId)
    // The address comes from the token, not from the request, so it is the one to which the link
    // was sent.
    account.email = change.email
    account.emailVerified = true
    platform.userChanged(account)
    return c.json({ user: ownUserView(account) })
  })

  app.post('/auth/resend-verification', (c) => {
    const account = me(c)
    // For an address that is already confirmed no mail is sent, and the answer is the same.
    if (!account.emailVerified) sendMailToken(platform, account, 'verify-email')
    return c.body(null, 204)
  })

  app.post('/auth/forgot', async (c) => {
    const given = await body(c, z.object({ email: emailSchema }))
    const account = platform.world.accountByName(given.email)
    // The answer is 204 with or without an account, so it does not reveal which addresses are
    // registered.
    if (account) sendMailToken(platform, account, 'reset')
    return c.body(null, 204)
  })

  app.post('/auth/reset', async (c) => {
    // The new password is validated before the token is taken, so one that breaks the rules does
    // not use up the link.
    const given = await body(c, z.object({ token, password: passwordSchema }))
    const account = platform.account(take(given.token, 'reset').userId)
    account.passwordHash = hashPassword(given.password)
    platform.expire(account.user.id, true)
    return c.body(null, 204)
  })
}
