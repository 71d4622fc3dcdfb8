import { createHmac, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'

// Cheap on purpose: these passwords last only as long as the process.
const SCRYPT = { N: 1024 }

export function hashPassword(password: string): string {
  const salt = randomBytes(12).toString('base64url')
  return `${salt}:${scryptSync(password, salt, 32, SCRYPT).toString('base64url')}`
}

export function passwordMatches(password: string, hash: string): boolean {
  const [salt = '', digest = ''] = hash.split(':')
  const given = scryptSync(password, salt, 32, SCRYPT)
  const known = Buffer.from(digest, 'base64url')
  return given.length === known.length && timingSafeEqual(given, known)
}

const digestKey = randomBytes(32)

/** A digest to compare two secrets without storing either. */
export const digestOf = (secret: string): string => createHmac('sha256', digestKey).update(secret).digest('base64url')

export const newSecret = (): string => randomBytes(24).toString('base64url')
