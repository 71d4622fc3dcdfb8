import type { Plugin, Rolldown } from 'vite'

const STYLES = /^ *<link rel="stylesheet".*\n/gm
const PRELOADER = 'vite/preload-helper'

/**
 * Arranges the host page for its first paint. The page's ground stands before the styles, which hold back only what
 * follows them. What the sign-in page needs comes together with the application's start instead of after it.
 */
export const firstPaint = (): Plugin => ({
  name: 'kelva-first-paint',
  apply: 'build',
  /** Styles that are loaded later refine the first ones, and so must stand behind them: in the body too. */
  transform(code, id) {
    if (!id.includes(PRELOADER)) return
    const behind = code.replace('document.head.appendChild(', 'document.body.appendChild(')
    if (behind === code) throw new Error('Styles that are loaded later would stand before the first ones.')
    return behind
  },
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {} }) {
      const entrance = Object.values(bundle).find((file) => file.type === 'chunk' && file.name === 'entrance')
      if (!entrance) throw new Error('The build has no chunk for the sign-in page.')
      const styles = [...(entrance as Rolldown.OutputChunk).viteMetadata!.importedCss]
      return {
        html: html.replace(STYLES, '').replace('</body>', `${(html.match(STYLES) ?? []).join('')}</body>`),
        tags: [
          {
            tag: 'link',
            attrs: { rel: 'modulepreload', crossorigin: true, href: `/${entrance.fileName}` },
            injectTo: 'head',
          },
          ...styles.map((file) => ({
            tag: 'link',
            attrs: { rel: 'stylesheet', crossorigin: true, href: `/${file}` },
            injectTo: 'body' as const,
          })),
        ],
      }
    },
  },
})
