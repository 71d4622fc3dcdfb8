/** The outside providers that the platform works with: for payments, text messages and checks of age. */
import type { IsoTime } from '../records'

/** In the order in which they are shown. `credentials` lists what each needs, and what of it is secret. */
export const INTEGRATION_PROVIDERS = {
  paytr: { kind: 'PAYMENT', credentials: { merchantId: 'plain', merchantKey: 'secret', merchantSalt: 'secret' } },
  iyzico: { kind: 'PAYMENT', credentials: { apiKey: 'secret', secretKey: 'secret', baseUrl: 'plain' } },
  netgsm: { kind: 'SMS', credentials: { usercode: 'plain', password: 'secret', msgheader: 'plain' } },
  nvi: { kind: 'IDENTITY', credentials: {} },
} as const satisfies Record<string, { kind: string; credentials: Record<string, 'plain' | 'secret'> }>
export type IntegrationProvider = keyof typeof INTEGRATION_PROVIDERS
export type IntegrationKind = (typeof INTEGRATION_PROVIDERS)[IntegrationProvider]['kind']

/** What is known of a credential. The value itself never leaves the platform again. */
export interface IntegrationField {
  name: string
  secret: boolean
  set: boolean
  setAt?: IsoTime | null
  setBy?: { username: string } | null
}

export interface StaffIntegration {
  provider: IntegrationProvider
  kind: IntegrationKind
  /** Only one provider of each kind is active at a time. */
  active: boolean
  /** For payments: real cards pay real money. */
  live: boolean
  /** Whether all credentials are set. */
  complete: boolean
  /** Where the provider tells the platform of payments. */
  callbackUrl?: string | null
  fields: IntegrationField[]
}

/** GET /staff/integrations */
export interface StaffIntegrations {
  /** False where no provider is ever really called. */
  realCalls: boolean
  integrations: StaffIntegration[]
}

export type IntegrationChange = { active: boolean } | { live: boolean }

export const CREDENTIAL_MAX = 512
