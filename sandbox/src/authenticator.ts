/** What authenticator apps compute: six digits that follow from a shared key and the time. */
import { createHmac, randomInt } from 'node:crypto'

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567'
const KEY_LENGTH = 32
const STEP_MS = 30_000

export const newAuthenticatorKey = (): string =>
  Array.from({ length: KEY_LENGTH }, () => ALPHABET[randomInt(ALPHABET.length)]).join('')

/** The address in the QR code that sets up an authenticator app. */
export const enrolmentAddress = (username: string, key: string): string =>
  `otpauth://totp/KELVA:${encodeURIComponent(username)}?secret=${key}&issuer=KELVA`

function codeOfStep(key: string, step: number): string {
  const bits = Array.from(key, (letter) => ALPHABET.indexOf(letter).toString(2).padStart(5, '0')).join('')
  const bytes = (bits.match(/.{8}/g) ?? []).map((byte) => Number.parseInt(byte, 2))
  const counter = Buffer.alloc(8)
  counter.writeBigUInt64BE(BigInt(step))
  const digest = createHmac('sha1', Buffer.from(bytes)).update(counter).digest()
  const number = digest.readUInt32BE((digest.at(-1) ?? 0) & 15) & 0x7fffffff
  return String(number % 1_000_000).padStart(6, '0')
}

/** Whether an app with this key shows the code about now; clocks differ a little. */
export function isAuthenticatorCode(key: string, code: string, now: number): boolean {
  const step = Math.floor(now / STEP_MS)
  return [step - 1, step, step + 1].some((near) => codeOfStep(key, near) === code)
}
