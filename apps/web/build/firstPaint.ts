import { readFileSync } from 'node:fs'
import type { HtmlTagDescriptor, Plugin, Rolldown } from 'vite'

const SCRIPT = /<script type="module".*<\/script>/
const STYLES = /^ *<link rel="stylesheet".*\n/gm
const PRELOADER = 'vite/preload-helper'

/** The mark costs a phone less as a part of the page than as a picture, which is a document of its own. */
const MARK = /<img src="\/favicon.svg"[^>]*>/
const drawnMark = readFileSync(new URL('../public/favicon.svg', import.meta.url), 'utf8')
  .replace(/\s+/g, ' ')
  .replace('<svg', '<svg width="64" height="64" aria-hidden="true"')

/** What a signed-in conversation shows first, by the names in `chunks.ts`. */
const CONVERSATION = ['frame', 'chat']
const CONVERSATION_TEXTS = ['frame', 'community', 'chat']

/**
 * Arranges the host page for its first paint. The page's ground stands before the styles, which hold back only what
 * follows them. What the sign-in page needs comes together with the application's start instead of after it; what a
 * conversation needs is named, so that the first script can ask for it.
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
      const chunkOf = (name: string) => {
        const found = Object.values(bundle).find((file) => file.type === 'chunk' && file.name === name)
        if (!found) throw new Error(`The build has no chunk ${name}.`)
        return found as Rolldown.OutputChunk
      }
      const textsIn = (language: string) => CONVERSATION_TEXTS.map((name) => chunkOf(`${name}-${language}`))
      const entrance = chunkOf('entrance')
      const styles = [...entrance.viteMetadata!.importedCss]
      return {
        html: html
          .replace(MARK, drawnMark)
          // The first script lets it run.
          .replace(SCRIPT, '<template data-application>$&</template>')
          .replace(STYLES, '')
          .replace('</body>', `${(html.match(STYLES) ?? []).join('')}</body>`),
        tags: [
          {
            tag: 'script',
            attrs: { type: 'module', async: true, crossorigin: true, src: `/${chunkOf('first').fileName}` },
            injectTo: 'head-prepend',
          },
          preload(chunkOf('index')),
          preload(entrance),
          filesOf(bundle, CONVERSATION.map(chunkOf)),
          ...['tr', 'en'].map((language) => filesOf(bundle, textsIn(language), language)),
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

const preload = ({ fileName }: Rolldown.OutputChunk): HtmlTagDescriptor => ({
  tag: 'link',
  attrs: { rel: 'modulepreload', crossorigin: true, href: `/${fileName}` },
  injectTo: 'head',
})

/** Links to the chunks and to all that they need. They do nothing where they stand. */
function filesOf(bundle: Rolldown.OutputBundle, chunks: Rolldown.OutputChunk[], language = ''): HtmlTagDescriptor {
  const all = new Set(chunks)
  // A set also visits what is added to it meanwhile.
  for (const { imports } of all) {
    for (const name of imports) {
      const next = bundle[name]
      if (next?.type === 'chunk' && !next.isEntry) all.add(next)
    }
  }
  const styles = new Set([...all].flatMap(({ viteMetadata }) => [...viteMetadata!.importedCss]))
  const link = (attrs: HtmlTagDescriptor['attrs']) => ({ tag: 'link', attrs: { crossorigin: true, ...attrs } })
  return {
    tag: 'template',
    attrs: { 'data-conversation': language },
    injectTo: 'head',
    children: [
      ...[...all].map(({ fileName }) => link({ rel: 'modulepreload', href: `/${fileName}` })),
      ...[...styles].map((file) => link({ rel: 'preload', as: 'style', href: `/${file}` })),
    ],
  }
}
