import type { Plugin } from 'vite'

const EXAMPLES: Record<string, string> = {
  VITE_API_URL: 'https://api.kelva.example',
  VITE_APP_URL: 'https://kelva.example',
  VITE_GATEWAY_URL: 'wss://api.kelva.example/gateway',
  VITE_SITE_URL: 'https://www.kelva.example',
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
  },
  closeBundle() {
    const { env, logger } = this.environment.config
    if (env.VITE_SITE_URL) return
    // Not a warning, which `npm start` would show too: the local platform has these pages itself.
    logger.info('\nVITE_SITE_URL is not set: links to the terms, the help and the status page will lead nowhere.')
  },
})
