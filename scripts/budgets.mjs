// Checks what a page loads before it can be used against apps/web/budgets.json: gzip sizes of the production build.
// A page without `modules` is one of apps/web/build/firstPages.ts, whose files the host page names; for the others the
// static imports of their modules are followed.
import { readFileSync } from 'node:fs'
import { join, parse } from 'node:path'
import { gzipSync } from 'node:zlib'
import { DIST, ROOT } from './prepare.mjs'

const KB = 1000

const manifest = JSON.parse(readFileSync(join(DIST, '.vite/manifest.json'), 'utf8'))
const budgets = JSON.parse(readFileSync(join(ROOT, 'apps/web/budgets.json'), 'utf8'))
const hostPage = readFileSync(join(DIST, 'index.html'), 'utf8')
const sizes = new Map()

/** The chunk of a module; one that others import as well is listed under its chunk's name. */
const chunkOf = (key) =>
  manifest[key] ?? Object.values(manifest).find(({ name, file }) => name === parse(key).name && file.endsWith('.js'))

function size(file) {
  if (!sizes.has(file)) sizes.set(file, gzipSync(readFileSync(join(DIST, file))).length)
  return sizes.get(file)
}

/** What the host page names for it, in Turkish, with what every visit needs. */
function filesOfFirstPage(page) {
  if (!hostPage.includes(`data-page="${page}"`)) throw new Error(`firstPages.ts does not know the page ${page}.`)
  const named = hostPage.replace(
    /<template data-page="(.*?)" data-language="(.*?)">.*?<\/template>/gs,
    (links, address, language) => (page.startsWith(address) && language !== 'en' ? links : ''),
  )
  return [...new Set(Array.from(named.matchAll(/"\/(assets\/.+?)"/g), ([, file]) => file))]
}

function filesOf({ page, modules }) {
  if (!modules) return filesOfFirstPage(page)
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

for (const [, address] of hostPage.matchAll(/data-page="(.*?)"/g)) {
  if (!budgets.pages.some(({ page }) => page.startsWith(address))) {
    throw new Error(`firstPages.ts names ${address}, for which budgets.json has no limit.`)
  }
}

let over = 0
for (const budget of budgets.pages) {
  const { page, after, script, style } = budget
  // What an earlier page has brought along is there already.
  const loaded = after ? filesOf(budgets.pages.find((other) => other.page === after)) : []
  const files = filesOf(budget).filter((file) => !loaded.includes(file))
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
