// Finds elements whose classes are styled only by a sheet that loads with another screen or dialog: if theirs is opened
// first, they have no styles. Also finds CSS variables that are defined nowhere, and colours that are no tokens.
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { dirname, join, normalize } from 'node:path'
import { ROOT } from './prepare.mjs'

const ENTRY = 'apps/web/src/main.tsx'
const IMPORTS =
  /(?:^|\n)(?:import|export)\b(?! type\b)([^'"\n(;]*(?:\n[^'"(;]*)?)['"]([^'"\n]+)['"]|import\(\s*['"]([^'"]+)['"]/g

const memo = (compute) => {
  const known = new Map()
  return (key) => {
    if (!known.has(key)) known.set(key, compute(key))
    return known.get(key)
  }
}
const read = memo((file) => readFileSync(join(ROOT, file), 'utf8'))

function resolve(from, source) {
  const isKit = source === '@kelva/ui' || source.startsWith('@kelva/ui/')
  if (!isKit && !source.startsWith('.')) return null
  const path = isKit ? source.replace('@kelva/ui', 'design-system') : normalize(join(dirname(from), source))
  const found = ['.tsx', '.ts', '/index.ts', ''].map((ending) => path + ending)
  return found.find((file) => /\.(tsx?|css)$/.test(file) && existsSync(join(ROOT, file))) ?? null
}

const namesIn = (list) =>
  [...list.matchAll(/(type )?\b(\w+)(?: as \w+)?\s*[,}]/g)].flatMap(([, type, name]) => (type ? [] : name))

/** The file behind each name that an `index.ts` exports. Importing one of them does not load the others. */
const contents = memo((index) => {
  const files = new Map()
  for (const [, list, source] of read(index).matchAll(/export (\{[^}]*\}) from '([^']+)'/g)) {
    for (const name of namesIn(list)) files.set(name, resolve(index, source))
  }
  return files
})

/** What a file imports at once, and what it loads on demand. */
const importsOf = memo((file) => {
  if (file.endsWith('.css')) {
    return {
      fixed: [...read(file).matchAll(/@import "([^"]+)"/g)].map(([, source]) => resolve(file, source)).filter(Boolean),
      lazy: [],
    }
  }
  const [fixed, lazy] = [[], []]
  for (const [, list, source, onDemand] of read(file).matchAll(IMPORTS)) {
    const target = resolve(file, source ?? onDemand)
    if (!target) continue
    if (onDemand) lazy.push(target)
    else if (target.endsWith('/index.ts'))
      fixed.push(...namesIn(list).map((name) => contents(target).get(name) ?? target))
    else fixed.push(target)
  }
  return { fixed, lazy }
})

const loadedWith = memo((root) => {
  const files = new Set([root])
  for (const file of files) for (const next of importsOf(file).fixed) files.add(next)
  return [...files]
})

/** The classes that each selector of a sheet asks for. */
const selectorsOf = memo((sheet) =>
  [
    ...read(sheet)
      .replace(/\/\*[\s\S]*?\*\//g, '')
      .matchAll(/([^{};]+)\{/g),
  ]
    .flatMap(([, list]) => list.split(','))
    .map((selector) => [...selector.matchAll(/\.([a-z][\w-]*)/gi)].map(([, name]) => name)),
)

/** Every word inside the `className` properties of a component. */
const classesDrawnBy = memo((file) => {
  const drawn = new Set()
  for (const [, plain, start] of read(file).matchAll(/className=(?:"([^"]*)"|\{((?:[^{}]|\{[^{}]*\})*)\})/g)) {
    const texts = plain === undefined ? [...start.matchAll(/(['"`])(.*?)\1/gs)].map(([, , text]) => text) : [plain]
    for (const text of texts) for (const word of text.split(/[\s${}'"`?:]+/)) drawn.add(word)
  }
  return drawn
})

// Code that is loaded on demand can count on the styles that all its importers have in common.
const loaders = new Map([[ENTRY, new Set()]])
for (const [root] of loaders) {
  for (const next of loadedWith(root).flatMap((file) => importsOf(file).lazy)) {
    if (!loaders.has(next)) loaders.set(next, new Set())
    loaders.get(next).add(root)
  }
}
const sheetsOf = (root) => loadedWith(root).filter((file) => file.endsWith('.css'))
const allSheets = new Set([...loaders.keys()].flatMap(sheetsOf))
const present = new Map(
  [...loaders.keys()].map((root) => [root, root === ENTRY ? new Set(sheetsOf(ENTRY)) : allSheets]),
)
for (let changed = true; changed; ) {
  changed = false
  for (const [root, from] of loaders) {
    if (root === ENTRY) continue
    const common = [...allSheets].filter((sheet) => [...from].every((loader) => present.get(loader).has(sheet)))
    const now = new Set([...common, ...sheetsOf(root)])
    if (now.size < present.get(root).size) changed = Boolean(present.set(root, now))
  }
}

const borrowed = new Map()
for (const root of loaders.keys()) {
  for (const file of loadedWith(root).filter((name) => name.endsWith('.tsx'))) {
    const drawn = classesDrawnBy(file)
    const styles = (sheet, name) =>
      selectorsOf(sheet).some((classes) => classes.includes(name) && classes.every((other) => drawn.has(other)))
    for (const name of drawn) {
      const owners = [...allSheets].filter((sheet) => styles(sheet, name))
      if (owners.length === 0 || owners.some((sheet) => present.get(root).has(sheet))) continue
      borrowed.set(`${file}: "${name}" is styled by ${owners.join(' or ')}`, root)
    }
  }
}
for (const [problem, root] of borrowed) console.error(`${problem}, which ${root} does not load`)

const TOKENS = 'packages/tokens'
const tokenSheets = readdirSync(join(ROOT, TOKENS)).flatMap((name) =>
  name.endsWith('.css') ? `${TOKENS}/${name}` : [],
)
const scripts = new Set([...loaders.keys()].flatMap(loadedWith).filter((file) => /\.tsx?$/.test(file)))
const defined = new Set(
  [...tokenSheets, ...allSheets].flatMap((sheet) =>
    [...read(sheet).matchAll(/(--[\w-]+)\s*:/g)].map(([, name]) => name),
  ),
)
/** Names in scripts, also those that end in a computed part: `--column-${index}`. */
const written = [...scripts].flatMap((file) => read(file).match(/--[a-z][\w-]*(\$\{)?/g) ?? [])
const isWritten = (name) =>
  written.some((text) => (text.endsWith('${') ? name.startsWith(text.slice(0, -2)) : name === text))
const unknown = [...allSheets].flatMap((sheet) =>
  [...read(sheet).matchAll(/var\((--[\w-]+)\)/g)]
    .filter(([, name]) => !defined.has(name) && !isWritten(name))
    .map(([, name]) => `${sheet}: nothing defines ${name}`),
)
for (const problem of unknown) console.error(problem)

/** Black and white lie on pictures, which no theme changes. The gallery draws over whole screens. */
const OWN_COLOUR = /#(?!(?:000|fff){1,2}\b)(?:[\da-f]{3}){1,2}\b/gi
const byHand = [...allSheets]
  .filter((sheet) => !sheet.startsWith('apps/web/src/dev/'))
  .flatMap((sheet) =>
    [...read(sheet).matchAll(OWN_COLOUR)].map(([colour]) => `${sheet}: ${colour} is no token, so no theme changes it`),
  )
for (const problem of byHand) console.error(problem)
process.exitCode = borrowed.size + unknown.length + byHand.length > 0 ? 1 : 0
