/** Outside providers and their credentials. Only whether a credential is set can be read, never its value. */

import type { IsoTime, Snowflake } from '@kelva/contract/records'
import {
  INTEGRATION_PROVIDERS,
  type IntegrationChange,
  type IntegrationKind,
  type IntegrationProvider,
  type StaffIntegration,
} from '@kelva/contract/staff/integrations'
import type { Platform } from '../platform'
import { conflict, invalid } from '../refusals'
import type { Account, World } from '../state'
import type { Target } from './state'

/**
 * Keeps for each outside provider whether it is on, whether it is live and which credentials have
 * been entered. `integrationOf` makes this state on first use and hands out the stored object
 * itself, so the functions here change it in place. `changeIntegration` checks a wish, then
 * carries it out at once or leaves it with `staff.hold` for a second person. `activePayments` and
 * `isServed` read the same state to tell what the platform can do now.
 */
export interface IntegrationState {
  active: boolean
  live: boolean
  /** By name, when each credential was set and by whom. No provider is ever really called, so no value is stored. */
  credentials: Map<string, { setAt: IsoTime; setBy: Snowflake }>
}

export const PROVIDERS = Object.keys(INTEGRATION_PROVIDERS) as IntegrationProvider[]

const NAMES: Record<IntegrationProvider, string> = { paytr: 'PayTR', iyzico: 'iyzico', netgsm: 'NETGSM', nvi: 'NVİ' }

const targetOf = (provider: IntegrationProvider, more = ''): Target => ({
  type: 'INTEGRATION',
  id: provider,
  label: `${NAMES[provider]}${more}`,
})
/** Describes the change to the second person. */
const wishOf = (change: IntegrationChange) => ('live' in change ? ': canlıya al' : change.active ? ': aç' : ': kapat')
const namesOf = (provider: IntegrationProvider) => Object.keys(INTEGRATION_PROVIDERS[provider].credentials)

/**
 * Even a mere read stores an entry for a provider not seen before. Callers rely on getting the
 * stored object and not a copy.
 */
export function integrationOf({ staff }: World, provider: IntegrationProvider): IntegrationState {
  const known = staff.integrations.get(provider)
  if (known) return known
  const state: IntegrationState = { active: false, live: false, credentials: new Map() }
  staff.integrations.set(provider, state)
  return state
}

const isComplete = (world: World, provider: IntegrationProvider) =>
  namesOf(provider).every((name) => integrationOf(world, provider).credentials.has(name))

/** The provider that takes the money now. */
export function activePayments(world: World): { provider: IntegrationProvider; live: boolean } | null {
  // `turnOffOthers` keeps it to one active payment provider at a time, so the first match is the
  // one. With none active the answer is null.
  const provider = PROVIDERS.find(
    (one) => INTEGRATION_PROVIDERS[one].kind === 'PAYMENT' && integrationOf(world, one).active,
  )
  return provider ? { provider, live: integrationOf(world, provider).live } : null
}

/** Whether the platform can do now what providers of this kind are for. */
export const isServed = (world: World, kind: IntegrationKind): boolean =>
  PROVIDERS.some((provider) => INTEGRATION_PROVIDERS[provider].kind === kind && integrationOf(world, provider).active)

export function integrationView(platform: Platform, provider: IntegrationProvider): StaffIntegration {
  const { world, origin } = platform
  const { active, live, credentials } = integrationOf(world, provider)
  const { kind, credentials: known } = INTEGRATION_PROVIDERS[provider]
  // Spreading `false` adds nothing, so providers of other kinds have no `callbackUrl` key at all.
  return {
    provider,
    kind,
    active,
    live,
    complete: isComplete(world, provider),
    ...(kind === 'PAYMENT' && { callbackUrl: `${origin}/api/v1/payments/${provider}/callback` }),
    fields: Object.entries(known).map(([name, secrecy]) => {
      // The list follows the contract's names and not the entered ones, so a missing credential
      // shows up with `set: false`.
      const entered = credentials.get(name)
      return {
        name,
        secret: secrecy === 'secret',
        set: entered !== undefined,
        setAt: entered?.setAt ?? null,
        setBy: entered ? platform.staff.person(entered.setBy) : null,
      }
    }),
  }
}

export function setCredentials(
  platform: Platform,
  actor: Account,
  provider: IntegrationProvider,
  names: string[],
  reason: string,
) {
  // One unknown name refuses the whole request before anything is stored, and so does an empty
  // list.
  const unknown = names.find((name) => !namesOf(provider).includes(name))
  if (unknown || !names.length) throw invalid('Bu sağlayıcının böyle bir bilgisi yok.', 'values')
  const { credentials } = integrationOf(platform.world, provider)
  // Entering a credential again replaces its time and person.
  for (const name of names) credentials.set(name, { setAt: platform.world.iso(), setBy: actor.user.id })
  platform.staff.log(actor, 'INTEGRATION_CREDENTIALS_SET', targetOf(provider), { reason, fields: names })
}

/** Going back to test payments is the only change that one person may make alone. */
export function changeIntegration(
  platform: Platform,
  actor: Account,
  provider: IntegrationProvider,
  change: IntegrationChange,
  reason: string,
) {
  const { world, staff } = platform
  const target = targetOf(provider)
  if ('live' in change && INTEGRATION_PROVIDERS[provider].kind !== 'PAYMENT') {
    throw invalid('Bu sağlayıcının test modu yok.', 'live')
  }
  // Covers both `{ active: true }` and `{ live: true }`. Switching off or going back to test needs
  // no complete credentials.
  if (Object.values(change).includes(true) && !isComplete(world, provider)) {
    throw conflict('Önce bütün bilgileri gir.')
  }
  // Used for both ways, at once and after approval. Completeness is checked only when asking,
  // which is enough because nothing here removes a credential.
  const apply = () => {
    // Has to come before the assignment, because it switches off the provider itself too. For
    // iyzico: paytr and iyzico both go off, then `change` puts iyzico on.
    if ('active' in change && change.active) turnOffOthers(world, provider)
    Object.assign(integrationOf(world, provider), change)
    staff.log(actor, 'INTEGRATION_CHANGE', target, { reason, ...change })
  }
  // `{ active: false }` does not end here: switching a provider off is held like the other
  // changes.
  if ('live' in change && !change.live) return apply()
  return staff.hold(actor, {
    action: 'INTEGRATION_CHANGE',
    target: targetOf(provider, wishOf(change)),
    payload: { ...change },
    reason,
    carryOut: apply,
  })
}

function turnOffOthers(world: World, provider: IntegrationProvider) {
  const { kind } = INTEGRATION_PROVIDERS[provider]
  for (const other of PROVIDERS) {
    if (INTEGRATION_PROVIDERS[other].kind === kind) integrationOf(world, other).active = false
  }
}

/** The sample platform sells, writes text messages and checks ages; a second provider for payments is being set up. */
export function connectProviders(world: World, setBy: Snowflake, start: number) {
  // 40 × 86,400,000 ms is forty days before the start.
  const setAt = world.iso(start - 40 * 86_400_000)
  const connect = (provider: IntegrationProvider, names = namesOf(provider), active = true) => {
    const state = integrationOf(world, provider)
    state.active = active
    for (const name of names) state.credentials.set(name, { setAt, setBy })
  }
  connect('paytr')
  // With only one of its credentials this provider is incomplete, so it cannot be switched on
  // until the others are entered. The remaining ones get all their names by default. None is set
  // live, so payments begin in test mode.
  connect('iyzico', ['apiKey'], false)
  connect('netgsm')
  connect('nvi')
}
