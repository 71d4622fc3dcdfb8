import type { Plugin } from 'vite'

/**
 * Lets the bundler leave out the parts of the router that the application does not use: giving a component a name for
 * developers, or wrapping it, counts as using it. The warnings for developers go too.
 */
export const leanRouter = (): Plugin => ({
  name: 'kelva-lean-router',
  apply: 'build',
  enforce: 'pre',
  transform: {
    filter: { id: /node_modules.react-router.dist/ },
    handler: (code) => ({
      code: code
        .replace(/^\w+\.displayName = .*;$/gm, '')
        .replace(/ = (React\d*\.forwardRef\()/g, ' = /* @__PURE__ */ $1')
        .replace('ENABLE_DEV_WARNINGS = true', 'ENABLE_DEV_WARNINGS = false'),
      map: null,
    }),
  },
})
