import type { Plugin } from 'vite'

/** What the first pages are made of, by the names in `chunks.ts`: most of it runs there. */
const FIRST = ['first', 'index', 'entrance', 'common', 'frame', 'shared', 'writing', 'members', 'chat', 'homePage']

/**
 * Lets the browser compile these files beside the page while they arrive. Otherwise it compiles each function when it is
 * first called, while the page waits. It only looks for the word at the very beginning.
 */
export const compileAhead = (): Plugin => ({
  name: 'kelva-compile-ahead',
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type === 'chunk' && FIRST.includes(file.name)) {
          file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
        }
      }
    },
  },
})
