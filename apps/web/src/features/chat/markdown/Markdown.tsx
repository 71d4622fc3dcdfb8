/*
 * Draws parsed message markup as React elements. `Markdown` takes a ready document or parses the
 * string, decides for the whole document whether its emoji are drawn large, and passes the blocks
 * to `Blocks`, which gives each one to `Block`. A blockquote goes back through `Blocks`, so quotes
 * can nest to any depth. `trailing` travels down the same path with the last block only and so
 * lands inside the last paragraph, heading or list item, or behind a closing code block.
 */
import { isJumboEmoji, type MarkdownBlock, parseMarkdown } from '@kelva/contract/markup'
import { CodeBlock, joinClassNames } from '@kelva/ui'
import { memo, type ReactNode, useMemo } from 'react'
import { HighlightedCode } from './HighlightedCode'
import { Inlines } from './inlines'
import './markdown.css'

export interface MarkdownProps {
  content?: string
  /** A parsed document, in place of `content`. */
  ast?: MarkdownBlock[]
  /** Shown at the end of the last block, such as the mark of an edited message. */
  trailing?: ReactNode
  /** Never draws emoji large. */
  inline?: boolean
}

/** The first two levels are the page's own. */
const HEADINGS = { 1: 'h3', 2: 'h4', 3: 'h5' } as const

/** The text of a message. */
export const Markdown = memo(function Markdown({ content = '', ast, trailing, inline = false }: MarkdownProps) {
  // A given `ast` wins over `content`. A caller has to pass the same array again, or both memos
  // run on each render.
  const blocks = useMemo(() => ast ?? (content === '' ? [] : parseMarkdown(content)), [ast, content])
  const jumbo = useMemo(() => !inline && isJumboEmoji(blocks), [blocks, inline])
  const drawn = <Blocks blocks={blocks} trailing={trailing} />
  return jumbo ? <div className="c-md-jumbo">{drawn}</div> : drawn
})

function Blocks({ blocks, trailing }: { blocks: MarkdownBlock[]; trailing?: ReactNode }) {
  // Without a block there is no last one to carry the mark, so it stands alone.
  if (blocks.length === 0) return trailing
  return blocks.map((block, index) => (
    <Block key={index} block={block} trailing={index === blocks.length - 1 ? trailing : null} />
  ))
}

function Block({ block, trailing }: { block: MarkdownBlock; trailing: ReactNode }) {
  switch (block.type) {
    case 'paragraph':
      return (
        <p className="c-md-p">
          <Inlines nodes={block.children} />
          {trailing}
        </p>
      )
    case 'heading': {
      const Heading = HEADINGS[block.level]
      return (
        <Heading className={joinClassNames('c-md-h', `c-md-h${block.level}`)}>
          <Inlines nodes={block.children} />
          {trailing}
        </Heading>
      )
    }
    case 'codeBlock':
      // Without a language the frame says "text", while `HighlightedCode` gets the null and leaves
      // the code plain.
      return (
        <>
          <CodeBlock lang={block.lang ?? 'text'} code={block.value}>
            <HighlightedCode code={block.value} lang={block.lang} />
          </CodeBlock>
          {trailing}
        </>
      )
    case 'blockquote':
      return (
        <blockquote className="c-md-quote">
          <Blocks blocks={block.children} trailing={trailing} />
        </blockquote>
      )
    case 'list': {
      const List = block.ordered ? 'ol' : 'ul'
      return (
        <List className="c-md-list" start={block.ordered && block.start !== 1 ? block.start : undefined}>
          {block.items.map((item, index) => (
            <li key={index}>
              <Inlines nodes={item} />
              {index === block.items.length - 1 && trailing}
            </li>
          ))}
        </List>
      )
    }
  }
}
