// Builds the host into dist: its main process as one file, a file for each bridge script, its small pages, and a copy of
// the web application. `--quick` leaves that copy as it is, and `--package` is for programs that others install.
import { appendFileSync, cpSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { build } from 'vite'
import { LICENSES, licenses } from '../../scripts/licenses.mjs'
import { buildStamp, ensureBuilt, DIST as WEB } from '../../scripts/prepare.mjs'
import manifest from './package.json' with { type: 'json' }

const HERE = import.meta.dirname
const OUT = join(HERE, 'dist')
/** The version of Node.js inside the runtime. */
const NODE = 'node24'
const BROWSER = 'chrome140'
/** The runtime itself, and native code, which cannot be bundled. */
const OUTSIDE = ['electron', 'uiohook-napi']
/** The page needs no service worker here, and nobody fetches compressed copies from a disk. */
const WEB_ONLY = /^(sw\.js|offline\.(html|js)|\.well-known|\.vite|\.built-from|.*\.(br|gz))$/

/** One CommonJS file that needs nothing beside it. Sandboxed bridge scripts run in no other form. */
const script = (entry, name, external, plugins = []) =>
  build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    plugins,
    ssr: { noExternal: true, external },
    build: {
      ssr: join(HERE, 'src', entry),
      outDir: OUT,
      emptyOutDir: false,
      target: NODE,
      rolldownOptions: {
        external,
        output: { format: 'cjs', entryFileNames: `${name}.cjs`, codeSplitting: false },
      },
    },
  })

const PAGES = ['splash', 'overlay'].map((name) => join(HERE, 'src/pages', `${name}.html`))
const pages = () =>
  build({
    configFile: false,
    root: join(HERE, 'src/pages'),
    base: './',
    publicDir: false,
    logLevel: 'warn',
    build: {
      outDir: join(OUT, 'splash'),
      emptyOutDir: true,
      target: BROWSER,
      modulePreload: { polyfill: false },
      rolldownOptions: { input: PAGES },
    },
  })

function copyWebApplication() {
  rmSync(join(OUT, 'renderer'), { recursive: true, force: true })
  cpSync(WEB, join(OUT, 'renderer'), { recursive: true, filter: (file) => !WEB_ONLY.test(basename(file)) })
  // The page shows them all.
  appendFileSync(join(OUT, 'renderer', LICENSES), readFileSync(join(OUT, LICENSES)))
}

/** The same variables as for the web build say where the servers are. */
function writeBuildInfo() {
  const { VITE_API_URL: apiUrl, VITE_GATEWAY_URL: gatewayUrl, VITE_SITE_URL: siteUrl } = process.env
  const { commit, at } = buildStamp()
  const info = {
    version: manifest.version,
    sha: commit,
    builtAt: new Date(at).toISOString(),
    apiUrl,
    gatewayUrl,
    siteUrl,
    updateFeedUrl: process.env.KELVA_UPDATE_FEED_URL,
  }
  writeFileSync(join(OUT, 'build-info.json'), JSON.stringify(info, null, 2))
}

const forOthers = process.argv.includes('--package')
if (forOthers && !process.env.VITE_API_URL) {
  throw new Error('VITE_API_URL is not set: it tells the installed program its server, such as https://kelva.example.')
}
await Promise.all([
  script('main/index.ts', 'main', OUTSIDE, [licenses([...OUTSIDE, 'node-gyp-build'])]),
  script('bridges/main.ts', 'mainBridge', ['electron']),
  script('bridges/splash.ts', 'splashBridge', ['electron']),
  script('bridges/overlay.ts', 'overlayBridge', ['electron']),
  pages(),
])
writeBuildInfo()
if (!process.argv.includes('--quick')) {
  ensureBuilt({ forOthers })
  copyWebApplication()
}
