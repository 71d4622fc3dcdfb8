/** What proves who somebody is: name, address, password, second step, phone, age, and the devices they are signed in on. */

import { birthDateSchema, emailSchema, passwordSchema, usernameSchema } from '@kelva/contract/authSchemas'
import { DAY_MS, MINUTE_MS } from '@kelva/contract/durations'
import { isValidIdentityNumber, normalizeMobileNumber } from '@kelva/contract/identity'
import { toDataURL } from 'qrcode'
import { z } from 'zod'
import { isAdult } from '../ages'
import { enrolmentAddress, newAuthenticatorKey } from '../authenticator'
import { body, type Family, me, param, text } from '../http'
import { digestOf, hashPassword } from '../passwords'
import type { Platform, SignIn } from '../platform'
import { conflict, invalid, Refusal, unauthorized, unknown } from '../refusals'
import { isServed } from '../staff/integrations'
import type { Account } from '../state'
import { ownUserView } from '../views'
import { SAMPLE_CODE } from '../world'
import { isAppCode, isOldEnough, requirePassword, requireProof, requireSecondStep, sendMailToken } from './auth'

/** How long somebody too young has until the account is deleted. */
const AGE_BLOCK_DAYS = 30
const ENROLMENT_MS = 15 * MINUTE_MS
const SMS_CODE_MS = 10 * MINUTE_MS
const SMS_TRIES = 5
const BACKUP_CODES = 8

/** No SMS leaves this machine and no register is queried, so certain entries cause the possible errors. */
const UNREACHABLE_NUMBER_ENDS = '00'
/**
 * Compared with a name that has already been lower-cased, so this and the next one must stay in
 * lower case.
 */
const UNKNOWN_LAST_NAME = 'bilinmeyen'
const REGISTER_DOWN_LAST_NAME = 'kesinti'

/**
 * A key waiting in platform.pending. The account itself stays unchanged until a code made with
 * this key has been entered.
 */
interface Enrolment {
  key: string
  expiresAt: number
}

/**
 * A phone number awaiting its code. The number itself is not kept: the digest serves for comparing
 * and the hint for showing.
 */
interface SmsCode {
  hint: string
  digest: string
  expiresAt: number
  triesLeft: number
}

const password = z.string().min(1)
const sixDigits = z.string().regex(/^\d{6}$/, '6 haneli kodu gir.')
const serviceUnavailable = (message: string) => new Refusal(503, 'SERVICE_UNAVAILABLE', message)

/**
 * Takes the first ten characters of a fresh key and puts a hyphen after the fifth, so "ABCDEFGHIJ"
 * becomes "abcde-fghij".
 */
const newBackupCodes = () =>
  Array.from({ length: BACKUP_CODES }, () => newAuthenticatorKey().slice(0, 10).toLowerCase().replace(/^.{5}/, '$&-'))

/** Stores a date of birth, with all that follows from it: a block, or the settings that protect the young. */
export function writeBirthDate(platform: Platform, account: Account, dateOfBirth: NonNullable<Account['birthDate']>) {
  account.birthDate = dateOfBirth
  // Written in both cases, so storing a date that is old enough also lifts an earlier block.
  // Otherwise the deletion time is set 30 days from now.
  account.ageBlock = isOldEnough(platform, dateOfBirth)
    ? null
    : { deleteAt: platform.world.iso(platform.now() + AGE_BLOCK_DAYS * DAY_MS) }
  // isAdult is given the account and not the date, so the date of birth has to be stored before
  // this line.
  account.settings.privacy.minor = !isAdult(account, platform.now())
  platform.settingsChanged(account)
  platform.userChanged(account)
}

export const credentials: Family = (app, platform) => {
  // ── Name, address, password ─────────────────────────────────────────────────────────────────────────────────────

  app.put('/users/@me/birth-date', async (c) => {
    const own = me(c)
    const { dateOfBirth } = await body(c, z.object({ dateOfBirth: birthDateSchema }))
    // The date can be set once through this route; a later attempt is a conflict, even with the
    // same date.
    if (own.birthDate) throw conflict('Doğum tarihin zaten kayıtlı.')
    writeBirthDate(platform, own, dateOfBirth)
    return c.json(ownUserView(own))
  })

  app.patch('/users/@me/username', async (c) => {
    const own = me(c)
    const given = await body(c, z.object({ username: usernameSchema, password }))
    requirePassword(own, given.password)
    const holder = platform.world.accountByName(given.username)
    // Finding oneself is no conflict, so sending one's present name again succeeds.
    if (holder && holder !== own) throw conflict('Bu kullanıcı adı alınmış.', 'USERNAME_TAKEN', 'username')
    own.user.username = given.username
    platform.userChanged(own)
    return c.json(ownUserView(own))
  })

  app.patch('/users/@me/email', async (c) => {
    const own = me(c)
    const given = await body(c, z.object({ email: emailSchema, password }))
    requirePassword(own, given.password)
    // Unlike with the username there is no exception for one's own account, so an address that
    // leads back to it is refused as well.
    if (platform.world.accountByName(given.email))
      throw conflict('Bu e-posta adresi kullanılıyor.', 'EMAIL_TAKEN', 'email')
    // The address on the account stays as it is here; the new one travels with the token until it
    // is confirmed.
    sendMailToken(platform, own, 'confirm-email-change', given.email)
    return c.body(null, 204)
  })

  app.patch('/users/@me/password', async (c) => {
    const own = me(c)
    const given = await body(c, z.object({ currentPassword: password, newPassword: passwordSchema }))
    requirePassword(own, given.currentPassword)
    own.passwordHash = hashPassword(given.newPassword)
    // The device that changed the password stays signed in. signInOf is declared further down,
    // which works because handlers run only after this whole function has set up its constants.
    platform.closeOtherSignIns(signInOf(c.get('signIn')))
    return c.body(null, 204)
  })

  // ── Two-step sign-in ────────────────────────────────────────────────────────────────────────────────────────────

  const enrolmentOf = (own: Account) => `authenticator:${own.user.id}`

  app.post('/users/@me/mfa', async (c) => {
    const own = me(c)
    requirePassword(own, (await body(c, z.object({ password }))).password)
    // backupCodes doubles as the switch for two-step sign-in: null means off, and a set means on,
    // even an empty one.
    if (own.backupCodes) throw conflict('İki adımlı doğrulama zaten açık.')
    const key = newAuthenticatorKey()
    // Each account has one slot, so starting again replaces the key, and codes from a previously
    // scanned picture no longer fit.
    platform.pending.set(enrolmentOf(own), { key, expiresAt: platform.now() + ENROLMENT_MS } satisfies Enrolment)
    const qrDataUrl = await toDataURL(enrolmentAddress(own.user.username, key), { margin: 2, width: 360 })
    return c.json({ qrDataUrl, secret: key })
  })

  app.post('/users/@me/mfa/enable', async (c) => {
    const own = me(c)
    const { code } = await body(c, z.object({ code: sixDigits }))
    const enrolment = platform.pending.get(enrolmentOf(own)) as Enrolment | undefined
    if (!enrolment || enrolment.expiresAt < platform.now()) {
      throw conflict('Kurulumun süresi doldu. Baştan başla.', 'NO_ENROLMENT')
    }
    // A wrong code leaves the enrolment in place, so the user can try again until the 15 minutes
    // are over.
    if (!isAppCode(platform, enrolment.key, code)) {
      throw new Refusal(400, 'INVALID_MFA_CODE', 'Kod hatalı.', { details: { field: 'code' } })
    }
    platform.pending.delete(enrolmentOf(own))
    const backupCodes = newBackupCodes()
    // The key and the backup codes are set together, and only now, when the app has shown that it
    // holds the key.
    own.authenticatorKey = enrolment.key
    own.backupCodes = new Set(backupCodes)
    platform.userChanged(own)
    return c.json({ backupCodes })
  })

  app.delete('/users/@me/mfa', async (c) => {
    const own = me(c)
    requireProof(platform, own, await body(c, z.object({ code: text(20, 6), password })))
    // Clearing both returns the account to the state in which a new enrolment is accepted.
    own.backupCodes = null
    own.authenticatorKey = null
    platform.userChanged(own)
    return c.body(null, 204)
  })

  // ── Phone and age ───────────────────────────────────────────────────────────────────────────────────────────────

  const smsCodeOf = (own: Account) => `sms:${own.user.id}`
  // An expired code counts as absent but stays in the map until a new one replaces it or the phone
  // is removed. Callers get the stored object itself, so changes to it last.
  const pendingSms = (own: Account) => {
    const sent = platform.pending.get(smsCodeOf(own)) as SmsCode | undefined
    return sent && sent.expiresAt > platform.now() ? sent : null
  }
  // Of a pending code only the hint is shown. A verified number and a pending one can appear
  // together, since the old number stays until the new one is confirmed.
  const phoneView = (own: Account) => {
    const sent = pendingSms(own)
    return {
      available: isServed(platform.world, 'SMS'),
      verified: own.phone !== null,
      hint: own.phone?.hint ?? null,
      verifiedAt: own.phone?.verifiedAt ?? null,
      pending: sent && { hint: sent.hint },
    }
  }
  // The own account is left out, so somebody can verify the same number again. Accounts without a
  // phone or age check compare as undefined and never match a digest.
  const isTaken = (own: Account, kind: 'phone' | 'ageCheck', digest: string) =>
    [...platform.world.accounts.values()].some((account) => account !== own && account[kind]?.digest === digest)

  app.get('/users/@me/phone', (c) => c.json(phoneView(me(c))))

  app.post('/users/@me/phone', async (c) => {
    const own = me(c)
    const number = normalizeMobileNumber((await body(c, z.object({ phone: text(40) }))).phone)
    if (!number) throw invalid('Geçerli bir cep telefonu numarası gir.', 'phone')
    const sent = { hint: number.slice(-2), digest: digestOf(number), triesLeft: SMS_TRIES }
    if (isTaken(own, 'phone', sent.digest)) throw conflict('Bu numara başka bir hesapta.', 'PHONE_TAKEN', 'phone')
    // Refused before anything is stored, so a code that was already pending for another number
    // remains usable.
    if (sent.hint === UNREACHABLE_NUMBER_ENDS || !isServed(platform.world, 'SMS'))
      throw serviceUnavailable('SMS gönderilemedi.')
    // A new request replaces the pending code and starts again with five tries and a full ten
    // minutes.
    platform.pending.set(smsCodeOf(own), { ...sent, expiresAt: platform.now() + SMS_CODE_MS } satisfies SmsCode)
    return c.json(phoneView(own))
  })

  app.post('/users/@me/phone/verify', async (c) => {
    const own = me(c)
    const { code } = await body(c, z.object({ code: sixDigits }))
    const sent = pendingSms(own)
    if (!sent) throw conflict('Kodun süresi doldu.', 'NO_CODE')
    if (code !== SAMPLE_CODE) {
      // Counts down on the stored object. Wrong codes one to four report 4, 3, 2 and 1 tries left;
      // the fifth reaches 0, deletes the entry and answers TOO_MANY. After that the user gets
      // NO_CODE until a new one is requested.
      sent.triesLeft -= 1
      if (sent.triesLeft === 0) platform.pending.delete(smsCodeOf(own))
      const details = { reason: sent.triesLeft ? 'WRONG_CODE' : 'TOO_MANY', attemptsLeft: sent.triesLeft }
      throw new Refusal(409, 'CONFLICT', 'Kod hatalı.', { details })
    }
    platform.pending.delete(smsCodeOf(own))
    // Checked again because another account may have verified the same number since the code was
    // requested. The code is used up even if this refuses.
    if (isTaken(own, 'phone', sent.digest)) throw conflict('Bu numara başka bir hesapta.', 'PHONE_TAKEN', 'phone')
    own.phone = { hint: sent.hint, digest: sent.digest, verifiedAt: platform.world.iso() }
    platform.userChanged(own)
    return c.json(phoneView(own))
  })

  app.delete('/users/@me/phone', (c) => {
    const own = me(c)
    own.phone = null
    platform.userChanged(own)
    // Without this, a code requested earlier could still attach its number after the removal.
    platform.pending.delete(smsCodeOf(own))
    return c.json(phoneView(own))
  })

  // The two answers are independent: "verified" tells whether a check is on record, "adult" what
  // isAdult makes of the account now.
  const ageView = (own: Account) => ({
    available: isServed(platform.world, 'IDENTITY'),
    verified: own.ageCheck !== null,
    verifiedAt: own.ageCheck?.verifiedAt ?? null,
    adult: isAdult(own, platform.now()),
  })

  app.get('/users/@me/age-verification', (c) => c.json(ageView(me(c))))

  app.post('/users/@me/age-verification', async (c) => {
    const own = me(c)
    const given = await body(
      c,
      z.object({
        tcNo: text(11).refine(isValidIdentityNumber, 'T.C. kimlik numarası geçerli değil.'),
        firstName: text(80, 1),
        lastName: text(80, 1),
        birthYear: z.int(),
        consent: z.literal(true, 'Devam etmek için açık rızanı ver.'),
      }),
    )
    // An account that is already verified gets its present state back, and the submitted details
    // neither replace nor test the stored ones.
    if (own.ageCheck) return c.json(ageView(own))
    if (!isAdult(own, platform.now())) throw conflict('Yaş doğrulaması 18 yaş ve üzeri içindir.', 'UNDER_18')
    // The check must agree with the date of birth on the account. Without a stored date the year
    // is undefined, which no submitted number equals.
    if (given.birthYear !== own.birthDate?.year) throw conflict('Doğum yılı tutmuyor.', 'BIRTH_YEAR', 'birthYear')
    // Only this digest of the identity number is stored. It is enough to notice the same number on
    // a second account.
    const digest = digestOf(given.tcNo)
    if (isTaken(own, 'ageCheck', digest)) throw conflict('Bu kimlik başka bir hesapta.', 'IDENTITY_TAKEN')
    // Turkish rules are needed for the comparison: "KESİNTİ" becomes "kesinti", whereas plain
    // lower-casing would leave a combining dot after each i and miss it.
    const lastName = given.lastName.toLocaleLowerCase('tr')
    // An unreachable service is reported before a mismatch, since without an answer nothing could
    // be said about the details.
    if (lastName === REGISTER_DOWN_LAST_NAME || !isServed(platform.world, 'IDENTITY'))
      throw serviceUnavailable('Doğrulama servisine ulaşılamıyor.')
    if (lastName === UNKNOWN_LAST_NAME) throw conflict('Bilgiler nüfus kaydıyla eşleşmedi.', 'NOT_MATCHED')
    own.ageCheck = { digest, verifiedAt: platform.world.iso() }
    platform.userChanged(own)
    return c.json(ageView(own))
  })

  // ── Devices ─────────────────────────────────────────────────────────────────────────────────────────────────────

  const signInOf = (signIn: SignIn | null) => {
    // The context may hold no sign-in; refusing here gives the callers a value that is not null.
    if (!signIn) throw unauthorized()
    return signIn
  }

  app.get('/users/@me/sessions', (c) => {
    const current = signInOf(c.get('signIn'))
    // Filtering a copy means the sort below does not touch the shared map. In the result, the
    // device's own platform field is renamed while mapping, because the outer platform is still
    // needed there to format the time.
    const own = [...platform.signIns.values()].filter(({ userId }) => userId === current.userId)
    return c.json(
      own
        .sort((a, b) => b.lastActiveAt - a.lastActiveAt)
        .map(({ id, platform: system, deviceName, place, lastActiveAt }) => ({
          id,
          platform: system,
          deviceName,
          current: id === current.id,
          lastActiveAt: platform.world.iso(lastActiveAt),
          approxLocation: place,
        })),
    )
  })

  app.post('/users/@me/sessions/logout-others', (c) =>
    c.json({ revoked: platform.closeOtherSignIns(signInOf(c.get('signIn'))) }),
  )

  app.delete('/users/@me/sessions/:id', (c) => {
    const signIn = platform.signIns.get(param(c, 'id'))
    // An unknown id and somebody else's device get the same answer, so the reply does not reveal
    // which ids exist.
    if (signIn?.userId !== me(c).user.id) throw unknown('SESSION')
    platform.closeSignIn(signIn.id)
    return c.body(null, 204)
  })

  // ── Leaving ─────────────────────────────────────────────────────────────────────────────────────────────────────

  const proof = z.object({ password, code: text(20).optional() })

  app.post('/users/@me/delete', async (c) => {
    const own = me(c)
    const given = await body(c, proof)
    requirePassword(own, given.password)
    // Owning even one community stops the deletion, since it would otherwise be left without its
    // owner.
    if ([...platform.world.communities.values()].some(({ ownerId }) => ownerId === own.user.id)) {
      throw conflict('Önce sahibi olduğun toplulukları devret veya sil.', 'OWNS_COMMUNITIES')
    }
    // Asked last, so an owner of communities is turned away before the second step is looked at.
    requireSecondStep(platform, own, given.code)
    // Only marks the account with the time of the request; its data is not removed here.
    own.deletionScheduledAt = platform.world.iso()
    platform.expire(own.user.id, true)
    return c.body(null, 204)
  })

  app.post('/users/@me/deactivate', async (c) => {
    const own = me(c)
    // Password and second step are checked in one go. Owning communities is no obstacle here,
    // unlike with deletion.
    requireProof(platform, own, await body(c, proof))
    own.deactivatedAt = platform.world.iso()
    platform.userChanged(own)
    platform.expire(own.user.id, true)
    return c.body(null, 204)
  })
}
