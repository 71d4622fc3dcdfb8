import type { Plugin } from 'vite'
import { buildCsp, policyTag } from '../../../packages/shared/src/contentPolicy.ts'

const CHARSET = '<meta charset="utf-8" />'

/** Puts the content security policy into the page itself, for servers that send none. */
export function contentPolicy(): Plugin {
  let policy: string
  return {
    name: 'kelva-content-policy',
    apply: 'build',
    configResolved({ env }) {
      const api: string = env.VITE_API_URL ?? ''
      policy = buildCsp(api, env.VITE_GATEWAY_URL ?? api.replace(/^http/, 'ws'))
    },
    // The policy applies only to what follows it.
    transformIndexHtml: (html) => html.replace(CHARSET, `${CHARSET}\n    ${policyTag(policy)}`),
  }
}
