/** Room tokens: who may enter which media room. Signed, so that nobody can write their own, and good for a while only. */
import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { Snowflake } from '@kelva/contract/records'

export interface RoomClaims {
  /** The voice connection that the token belongs to. When it ends, so does the token. */
  connectionId: string
  channelId: Snowflake
  /** The user's identifier; the page beside a phone's native connection has `~v` behind it. */
  identity: string
  name: string
  /** When it was issued and until when it is good, in seconds since 1970. */
  iat: number
  exp: number
}

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url')
const HEADER = encode({ alg: 'HS256', typ: 'JWT' })

export class RoomTokens {
  private readonly key = randomBytes(32)

  issue(claims: RoomClaims): string {
    const text = `${HEADER}.${encode(claims)}`
    return `${text}.${this.sign(text).toString('base64url')}`
  }

  /** The claims of a token that is ours and still good. */
  read(token: string | null, now: number): RoomClaims | null {
    const [header, claims, signature] = token?.split('.') ?? []
    if (!header || !claims || !signature) return null
    const expected = this.sign(`${header}.${claims}`)
    const given = Buffer.from(signature, 'base64url')
    if (given.length !== expected.length || !timingSafeEqual(given, expected)) return null
    const read = JSON.parse(Buffer.from(claims, 'base64url').toString()) as RoomClaims
    return read.exp * 1000 > now ? read : null
  }

  private sign(text: string) {
    return createHmac('sha256', this.key).update(text).digest()
  }
}
