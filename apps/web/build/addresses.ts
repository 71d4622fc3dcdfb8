import type { Plugin } from 'vite'

const EXAMPLES: Record<string, string> = {
  VITE_API_URL: 'https://api.kelva.example',
  VITE_APP_URL: 'https://kelva.example',
  VITE_GATEWAY_URL: 'wss://api.kelva.example/gateway',
  VITE_SITE_URL: 'https://www.kelva.example',
}

/** What happens without a variable. */
const CONSEQUENCES = {
  VITE_SITE_URL: 'links to the terms, the help and the status page will lead nowhere',
  VITE_CONTACT_EMAIL: 'people who ask about their data will write to nobody',
}

const kindOf = (address: string) => URL.canParse(address) && new URL(address).protocol.replace(/s?:$/, '')

/** Reports wrong or missing addresses of servers at once, instead of in the finished application. */
export const addresses = (): Plugin => ({
  name: 'kelva-addresses',
  apply: 'build',
  configResolved({ env }) {
    for (const [name, example] of Object.entries(EXAMPLES)) {
      const address = env[name]
      if (address === undefined || kindOf(address) === kindOf(example)) continue
      throw new Error(`${name} is "${address}", but it has to be a whole address, such as ${example}.`)
    }
    if (/\/api\/*$/.test(env.VITE_API_URL)) {
      throw new Error(`VITE_API_URL is "${env.VITE_API_URL}", but requests add "/api" themselves: leave it out.`)
    }
  },
  closeBundle() {
    const { env, logger } = this.environment.config
    if (env.VITE_API_URL && !env.VITE_APP_URL) {
      logger.warn(`\nVITE_APP_URL is not set: links that people copy in the apps will lead to ${env.VITE_API_URL}.`)
    }
    // No warnings, which `npm start` would show too: the local platform needs neither.
    for (const [name, consequence] of Object.entries(CONSEQUENCES)) {
      if (!env[name]) logger.info(`\n${name} is not set: ${consequence}.`)
    }
  },
})
