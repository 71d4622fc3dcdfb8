/** Who may play, and in which group: adults whose age was verified, and teenagers once their own pool is open. */
import type { ArenaEligibility } from '@kelva/contract/arena'
import { ageInYears, MINIMUM_AGE } from '@kelva/contract/validators'
import { ADULT_AGE } from '../ages'
import { Refusal } from '../refusals'
import { suspensionOf } from '../staff/suspensions'
import type { Account, World } from '../state'

const REASONS = {
  unverified: 'Arena’ya girmek için 18 yaşını doğrulaman gerekiyor.',
  teen_closed: '15–17 yaş havuzu henüz açık değil.',
  no_birth_date: 'Arena için önce doğum tarihini girmen gerekiyor.',
  underage: 'Arena 15 yaş ve üzeri içindir.',
  suspended: 'Hesabın askıdayken Arena kullanılamaz.',
  restricted: 'Arena erişimin bir moderatör tarafından kısıtlandı.',
  cooldown: 'Kısa bir süre sonra tekrar deneyebilirsin.',
} as const satisfies Record<NonNullable<ArenaEligibility['reason']>, string>

export const isRestricted = ({ arenaRestriction }: Account, now: number) =>
  arenaRestriction !== null && (arenaRestriction.until ?? Number.POSITIVE_INFINITY) > now

export function eligibilityOf(world: World, account: Account): ArenaEligibility {
  const now = world.now()
  const { birthDate, ageCheck } = account
  const no = (reason: keyof typeof REASONS): ArenaEligibility => ({
    ok: false,
    reason,
    verifyAvailable: reason === 'unverified',
  })
  if (suspensionOf(account, now)) return no('suspended')
  if (isRestricted(account, now)) return no('restricted')
  if (!birthDate) return no('no_birth_date')
  const age = ageInYears(birthDate.year, birthDate.month, new Date(now))
  if (age < MINIMUM_AGE) return no('underage')
  const pool = age < ADULT_AGE ? 'TEEN' : 'ADULT'
  if (pool === 'TEEN' && !world.staff.setting('arena').teenPool) return no('teen_closed')
  if (pool === 'ADULT' && !ageCheck) return no('unverified')
  return { ok: true, reason: null, verifyAvailable: false, pool }
}

/** The pool of the person; refuses people who may not play. */
export function requirePool(world: World, account: Account): 'ADULT' | 'TEEN' {
  const { ok, reason, pool = 'ADULT' } = eligibilityOf(world, account)
  if (ok) return pool
  throw new Refusal(403, 'ARENA_CLOSED', REASONS[reason ?? 'restricted'], { details: { reason } })
}
