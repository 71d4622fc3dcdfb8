import type { Plugin } from 'vite'
import { allFirstFiles } from './firstPages.ts'

/**
 * Lets the browser compile the code of the first pages beside the page while it arrives, since most of it runs there.
 * Otherwise each function is compiled when it is first called, while the page waits. The browser only looks for the word
 * at the very beginning.
 */
export const compileAhead = (): Plugin => ({
  name: 'kelva-compile-ahead',
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      for (const file of allFirstFiles(bundle)) file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
    },
  },
})
