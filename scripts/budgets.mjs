// Checks what a page loads before it can be used against apps/web/budgets.json: gzip sizes of the production build,
// following the static imports of the modules that the page needs.
import { readFileSync } from 'node:fs'
import { join, parse } from 'node:path'
import { gzipSync } from 'node:zlib'
import { DIST, ROOT } from './prepare.mjs'

const KB = 1000

const manifest = JSON.parse(readFileSync(join(DIST, '.vite/manifest.json'), 'utf8'))
const budgets = JSON.parse(readFileSync(join(ROOT, 'apps/web/budgets.json'), 'utf8'))
const sizes = new Map()

/** The chunk of a module; one that others import as well is listed under its chunk's name. */
const chunkOf = (key) =>
  manifest[key] ?? Object.values(manifest).find(({ name, file }) => name === parse(key).name && file.endsWith('.js'))

function size(file) {
  if (!sizes.has(file)) sizes.set(file, gzipSync(readFileSync(join(DIST, file))).length)
  return sizes.get(file)
}

function filesOf(modules) {
  const files = new Set()
  const seen = new Set()
  const visit = (key) => {
    if (seen.has(key)) return
    seen.add(key)
    const chunk = chunkOf(key)
    if (!chunk) throw new Error(`budgets.json names ${key}, which is no module with a chunk of its own.`)
    files.add(chunk.file)
    for (const css of chunk.css ?? []) files.add(css)
    for (const next of chunk.imports ?? []) visit(next)
  }
  modules.forEach(visit)
  return [...files]
}

let over = 0
for (const { page, modules, after, script, style } of budgets.pages) {
  // What an earlier page has brought along is there already.
  const loaded = after ? filesOf(budgets.pages.find((other) => other.page === after).modules) : []
  const files = filesOf(modules).filter((file) => !loaded.includes(file))
  for (const [kind, limit, ending] of [
    ['script', script, '.js'],
    ['style', style, '.css'],
  ]) {
    if (!limit) continue
    const total = files.filter((file) => file.endsWith(ending)).reduce((sum, file) => sum + size(file), 0) / KB
    const fits = total <= limit
    if (!fits) over++
    console.log(`${fits ? '  ' : '! '}${page} ${kind}: ${total.toFixed(1)} of ${limit} KB`)
    if (!fits || process.argv.includes('-v')) {
      for (const file of files
        .filter((name) => name.endsWith(ending))
        .sort((a, b) => size(b) - size(a))
        .slice(0, 12)) {
        console.log(`      ${(size(file) / KB).toFixed(1).padStart(7)}  ${file}`)
      }
    }
  }
}
process.exitCode = over ? 1 : 0
