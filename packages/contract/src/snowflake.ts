/**
 * Identifiers: 64-bit numbers carried as decimal strings. The upper bits hold the creation time, so identifiers order
 * in time.
 */
import type { Snowflake } from './records'

export type { Snowflake } from './records'

/** 2026-01-01T00:00:00Z, where identifier time begins. */
export const SNOWFLAKE_EPOCH_MS = 1_767_225_600_000
export const SNOWFLAKE_PATTERN = /^(0|[1-9]\d{0,19})$/

const TIME_SHIFT = 22n
const MAX_SNOWFLAKE = 2n ** 63n - 1n

/** The creation time in milliseconds since 1970. */
export function snowflakeTime(id: Snowflake | bigint): number {
  return Number(BigInt(id) >> TIME_SHIFT) + SNOWFLAKE_EPOCH_MS
}

export function snowflakeDate(id: Snowflake | bigint): Date {
  return new Date(snowflakeTime(id))
}

/** The smallest identifier of a moment; moments before the epoch give 0. */
export function snowflakeFromTime(ms: number): bigint {
  return BigInt(Math.max(0, Math.floor(ms) - SNOWFLAKE_EPOCH_MS)) << TIME_SHIFT
}

export function isValidSnowflake(value: unknown): value is Snowflake {
  return typeof value === 'string' && SNOWFLAKE_PATTERN.test(value) && BigInt(value) <= MAX_SNOWFLAKE
}

/** Orders by numeric value: −1, 0 or 1. */
export function compareSnowflakes(a: Snowflake | bigint, b: Snowflake | bigint): -1 | 0 | 1 {
  if (a === b) return 0
  const left = BigInt(a)
  const right = BigInt(b)
  return left < right ? -1 : left > right ? 1 : 0
}

export function maxSnowflake<A extends Snowflake | bigint>(a: A, b: A): A {
  return compareSnowflakes(a, b) >= 0 ? a : b
}

/** The numeric order of canonical identifiers without big-number arithmetic, for sorting long lists. */
export function compareIdStrings(a: Snowflake, b: Snowflake): number {
  if (a.length !== b.length) return a.length - b.length
  return a < b ? -1 : a > b ? 1 : 0
}
