/** The staff's dealings with outside providers. */

import type { StaffIntegrations } from '@kelva/contract/staff/integrations'
import { CredentialsRequest, IntegrationChangeRequest } from '@kelva/contract/staff/requests'
import { body, type Family, param } from '../http'
import { Refusal } from '../refusals'
import { changeIntegration, integrationView, PROVIDERS, setCredentials } from '../staff/integrations'

export const staffIntegrations: Family = (app, platform) => {
  // Turns the free text of the path into one of the known providers. The routes call it before
  // they read the body, so an unknown name gives 404 whatever was sent.
  const providerOf = (name: string) => {
    const provider = PROVIDERS.find((one) => one === name)
    if (!provider) throw new Refusal(404, 'NOT_FOUND', 'Böyle bir sağlayıcı yok.')
    return provider
  }

  app.get('/staff/integrations', (c) => {
    platform.staff.enter(c, 'integrations.manage')
    const integrations = PROVIDERS.map((provider) => integrationView(platform, provider))
    return c.json({ realCalls: false, integrations } satisfies StaffIntegrations)
  })

  app.put('/staff/integrations/:provider/credentials', async (c) => {
    const actor = platform.staff.change(c, 'integrations.manage')
    const provider = providerOf(param(c, 'provider'))
    const { values, reason } = await body(c, CredentialsRequest)
    // Only the names of the filled-in fields are handed on. The values themselves go no further
    // than this handler, so neither the state nor the log can receive them from here.
    setCredentials(platform, actor, provider, Object.keys(values), reason)
    return c.json(integrationView(platform, provider))
  })

  app.post('/staff/integrations/:provider', async (c) => {
    const actor = platform.staff.change(c, 'integrations.manage')
    const provider = providerOf(param(c, 'provider'))
    const { reason, ...change } = await body(c, IntegrationChangeRequest)
    // When changeIntegration returns null or undefined, the reply is the provider's view as it
    // stands after the call; otherwise its own result is the reply.
    return c.json(changeIntegration(platform, actor, provider, change, reason) ?? integrationView(platform, provider))
  })
}
