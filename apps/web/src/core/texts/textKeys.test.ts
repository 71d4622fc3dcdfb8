import { expect, test } from 'vitest'

const contents = (files: Record<string, unknown>) => new Map(Object.entries(files) as [string, string][])
const sources = contents(
  import.meta.glob(['../../**/*.{ts,tsx}', '!../../**/*.test.{ts,tsx}'], {
    query: '?raw',
    import: 'default',
    eager: true,
  }),
)
const locales = import.meta.glob<object>('../../../../../locales/*/*.json', { import: 'default', eager: true })

function keysOf(texts: object, before = ''): string[] {
  return Object.entries(texts).flatMap(([name, value]) => {
    const key = before + name
    return typeof value === 'string' ? [key, key.replace(/_(one|other)$/, '')] : [key, ...keysOf(value, `${key}.`)]
  })
}
const texts = new Map(
  Object.entries(locales).map(([file, value]) => [
    file.split('/').slice(-2).join('/').replace('.json', ''),
    new Set(keysOf(value)),
  ]),
)

/** Hooks that return the texts of one namespace. */
const HOOKS = [...sources.values()].flatMap((source) =>
  [
    ...source.matchAll(
      /function (use(?:\w*I18n|(?:Market|Arena)Text))\(.*\n(?:.*\n){0,3}?.*useI18nNamespace\('(\w+)'\)/g,
    ),
  ].map(([, hook, namespace]) => [hook!, namespace!] as const),
)

const importers = new Map<string, string[]>()
for (const [file, source] of sources) {
  for (const [, path] of source.matchAll(/from '(\.[^']+)'/g)) {
    const target = new URL(path!, `file:///src/core/texts/${file}`).pathname
    importers.set(target, [...(importers.get(target) ?? []), file])
  }
}
/** The namespaces that a file's `t` may read: its own, or those of the files that pass it. */
function namespacesOf(file: string, seen = new Set<string>()): string[] {
  if (seen.has(file)) return []
  seen.add(file)
  const source = sources.get(file)!
  const own = [...source.matchAll(/(?:useTranslation|useI18nNamespace)\(\[?([^)]*)\)/g)].flatMap(
    ([, names]) => names!.match(/\w+/g) ?? [],
  )
  for (const [hook, namespace] of HOOKS) if (source.includes(`${hook}()`)) own.push(namespace)
  if (own.length > 0) return own
  const path = new URL(file, 'file:///src/core/texts/').pathname.replace(/(\/index)?\.tsx?$/, '')
  return (importers.get(path) ?? []).flatMap((importer) => namespacesOf(importer, seen))
}

test('every text that the code names is there in both languages', () => {
  const names = new Set(['t'])
  for (const source of sources.values()) {
    for (const [, name] of source.matchAll(/\{ t: (\w+) \} = use/g)) names.add(name!)
  }
  const call = new RegExp(`\\b(?:${[...names].join('|')})\\(\\s*(['\`])((?:(?!\\1).)+)\\1`, 'g')
  const missing: string[] = []
  let found = 0
  for (const [file, source] of sources) {
    const readable = ['common', ...namespacesOf(file)]
    for (const [, , written] of source.matchAll(call)) {
      const [, namespace, key] = /^(?:(\w+):)?(.*)$/.exec(written!)!
      const parts = key!.split(/\$\{[^}]*\}/).map((part) => part.replaceAll('.', '\\.'))
      const pattern = new RegExp(`^${parts.join('.*')}$`)
      found++
      for (const language of ['tr', 'en']) {
        const places = (namespace ? [namespace] : readable).map((place) => texts.get(`${language}/${place}`))
        const isThere = places.some(
          (keys) => keys && (parts.length > 1 ? [...keys].some((one) => pattern.test(one)) : keys.has(key!)),
        )
        if (!isThere) missing.push(`${file}: ${language} ${written}`)
      }
    }
  }
  expect(missing).toEqual([])
  expect(found).toBeGreaterThan(1000)
})

test('both languages have the same texts', () => {
  const withoutForms = (file: string) =>
    [...(texts.get(file) ?? [])].filter((key) => !/_(one|other)$/.test(key)).toSorted()
  const namespaces = [...texts.keys()].map((file) => file.split('/')[1]!)
  for (const namespace of new Set(namespaces)) {
    expect(withoutForms(`en/${namespace}`), namespace).toEqual(withoutForms(`tr/${namespace}`))
  }
})
