import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { build, type Plugin, type Rolldown } from 'vite'
import en from '../../../locales/en/offline.json' with { type: 'json' }
import tr from '../../../locales/tr/offline.json' with { type: 'json' }
import { THEME_TOKENS } from '../../../packages/tokens/index.ts'
import { linkAssociations } from './linkAssociations.ts'

/** Writes what makes the application installable and useful without a network, all at the site's root. */
export function installablePages({ commit, at }: { commit: string; at: number }): Plugin {
  return {
    name: 'kelva-installable-pages',
    apply: 'build',
    async generateBundle() {
      const version = `${commit}-${new Date(at).toISOString().replace(/\D/g, '').slice(0, 14)}`
      const files: Record<string, string> = {
        'sw.js': await script('worker/serviceWorker.ts', { __VERSION__: version }),
        'offline.js': await script('offlinePage.ts', { __OFFLINE_TEXTS__: { tr, en } }),
        'offline.html': offlinePage(),
        ...linkAssociations(process.env),
      }
      for (const [fileName, source] of Object.entries(files)) this.emitFile({ type: 'asset', fileName, source })
    },
  }
}

/** One classic script that needs no other file; the application's own build would share code between its files. */
async function script(entry: string, values: Record<string, unknown>): Promise<string> {
  const define = Object.fromEntries(Object.entries(values).map(([name, value]) => [name, JSON.stringify(value)]))
  const result = await build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    define,
    build: {
      write: false,
      target: 'es2022',
      rolldownOptions: { input: join(import.meta.dirname, entry), output: { format: 'iife' } },
    },
  })
  const { output } = result as Rolldown.RolldownOutput
  return output[0].code
}

/** The page with its Turkish texts, and with those colours of the dark theme that it names. */
function offlinePage(): string {
  const template = readFileSync(join(import.meta.dirname, 'offline.html'), 'utf8')
  const names = new Set(Array.from(template.matchAll(/var\(--([\w-]+)\)/g), ([, name = '']) => name))
  const colors = Array.from(names, (name) => `--${name}: ${entryOf(THEME_TOKENS.midnight, name)};`)
  return template
    .replace('<!-- colours -->', `<style>:root { ${colors.join(' ')} }</style>`)
    .replace(/\{\{(\w+)\}\}/g, (_, key: string) => entryOf(tr, key))
}

function entryOf(record: Record<string, string>, name: string): string {
  const value = record[name]
  if (value === undefined) throw new Error(`offline.html asks for ${name}, which does not exist`)
  return value
}
