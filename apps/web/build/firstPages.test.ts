import { expect, test, vi } from 'vitest'
import { FIRST_PAGES } from './firstPages'

const { awaitedTexts } = vi.hoisted(() => ({ awaitedTexts: new Map<string, readonly string[]>() }))

vi.mock('../src/core/texts/i18n', async (original) => ({
  ...(await original<object>()),
  loaderWithNamespaces: (load: () => unknown, namespaces: readonly string[]) => {
    awaitedTexts.set(String(load), namespaces)
    return load
  },
}))
await import('../src/core/routes/routeTable')

// A section of the settings is no page with texts of its own.
const { '/settings/account': _, ...pages } = FIRST_PAGES

test.each(Object.entries(pages))('all texts that %s waits for are asked for with its code', (_, { code, texts }) => {
  const [, awaited] = [...awaitedTexts].find(([load]) => load.includes(`/${code[0]}`))!
  expect(texts.toSorted()).toEqual(awaited.toSorted())
})
