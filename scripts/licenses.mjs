// Collects the licences of everything that a build contains, and of nothing else.
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'
import { ROOT } from './prepare.mjs'

export const LICENSES = 'licenses.txt'

const LINE = '─'.repeat(72)
const TEXT = /^(licen[cs]e|copying|notice)/i
const PACKAGE = /.*node_modules\/((?:@[^/]+\/)?[^/]+)/

/** Licences that packages leave out, for themselves or for what they contain: names of files in `licenses/`. */
const LEFT_OUT = {
  '@bufbuild/protobuf': ['protobuf', 'apache-2.0'],
  '@sapphi-red/web-noise-suppressor': ['rnnoise', 'apache-2.0'],
  'lazy-val': ['lazy-val'],
  'uiohook-napi': ['libuiohook', 'lgpl-3.0', 'gpl-3.0'],
}

/** Writes the texts beside what the build makes. `more` are packages that are shipped without being built in. */
export const licenses = (more = []) => ({
  name: 'kelva-licenses',
  apply: 'build',
  generateBundle(_options, bundle) {
    const files = Object.values(bundle).flatMap((file) =>
      file.type === 'chunk'
        ? file.moduleIds
        : file.originalFileNames.map((name) => resolve(this.environment.config.root, name)),
    )
    // Optional ones may be missing.
    const folders = new Set(more.map((name) => join(ROOT, 'node_modules', name)).filter(existsSync))
    for (const file of files) for (const folder of packagesOf(file.replaceAll('\\', '/'))) folders.add(folder)
    const source = [...folders].map(textOf).sort().join('')
    this.emitFile({ type: 'asset', fileName: LICENSES, source })
  },
})

/** The package of a file, and those that its makers have built into it: its source map names them. */
function packagesOf(file) {
  const [folder] = PACKAGE.exec(file) ?? []
  if (!folder) return []
  const map = `${file}.map`
  const sources = existsSync(map) ? JSON.parse(readFileSync(map, 'utf8')).sources : []
  const names = new Set(sources.flatMap((source) => PACKAGE.exec(source)?.[1] ?? []))
  return [folder, ...[...names].flatMap((name) => installed(name, folder) ?? [])]
}

/** Where the package finds the other one, as Node.js looks for it. */
function installed(name, from) {
  const folder = join(from, 'node_modules', name)
  if (existsSync(folder)) return folder
  return from === dirname(from) ? null : installed(name, dirname(from))
}

function textOf(folder) {
  const { name, version } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  const own = readdirSync(folder).filter((file) => TEXT.test(file))
  const files = [
    ...own.map((file) => join(folder, file)),
    ...(LEFT_OUT[name] ?? []).map((file) => join(import.meta.dirname, 'licenses', `${file}.txt`)),
  ]
  if (files.length === 0) throw new Error(`${name} comes without its license: put the text into scripts/licenses.`)
  return [`${LINE}\n${name} ${version}`, ...files.map((file) => readFileSync(file, 'utf8').trim()), ''].join('\n\n')
}
