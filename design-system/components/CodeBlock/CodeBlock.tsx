import { type CSSProperties, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { IconButton } from '../IconButton/IconButton'
import './CodeBlock.css'

const COPIED_MS = 2000

export interface CodeBlockProps {
  lang?: string
  /** The code as shown, possibly coloured. */
  children?: ReactNode
  /** The plain code, for counting and copying; without it, the shown text is used. */
  code?: string
  /** Longer code starts collapsed. */
  maxLines?: number
  onCopy?: (text: string) => void
}

export function CodeBlock({ lang = 'text', children, code, maxLines = 16, onCopy }: CodeBlockProps) {
  const text = useUiText()
  const body = useRef<HTMLElement>(null)
  const [lines, setLines] = useState(() => countLines(code ?? ''))
  const [expanded, setExpanded] = useState(false)
  const [copies, setCopies] = useState(0)

  const shownText = () => code ?? body.current?.textContent ?? ''
  // Without dependencies: what is shown may change at any time, and counting it again costs little.
  useLayoutEffect(() => setLines(countLines(shownText())))

  useEffect(() => {
    if (copies === 0) return
    const timer = setTimeout(() => setCopies(0), COPIED_MS)
    return () => clearTimeout(timer)
  }, [copies])

  async function copy() {
    const copied = shownText()
    try {
      await navigator.clipboard.writeText(copied)
    } catch {
      // Browsers may refuse the clipboard; the text can still be selected by hand.
      return
    }
    onCopy?.(copied)
    setCopies((count) => count + 1)
  }

  const collapsible = lines > maxLines
  const collapsed = collapsible && !expanded
  return (
    <div
      className={joinClassNames('qv-code', collapsed && 'is-collapsed')}
      style={collapsed ? ({ '--qv-code-lines': maxLines } as CSSProperties) : undefined}
    >
      <div className="qv-code-head">
        <span className="qv-code-lang">{lang}</span>
        <IconButton
          icon={copies ? 'check' : 'copy'}
          size="sm"
          iconSize={16}
          label={text(copies ? 'chat.code.copied' : 'chat.code.copy')}
          onClick={copy}
        />
        <span className="qv-sr" aria-live="polite">
          {copies > 0 && text('chat.code.copied')}
        </span>
      </div>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: wide code is scrolled by keyboard */}
      <pre className="qv-code-body" role="group" tabIndex={0} aria-label={text('chat.code.label', { lang })}>
        <code ref={body}>{children ?? code}</code>
      </pre>
      {collapsible && (
        <button
          type="button"
          className="qv-code-toggle"
          aria-expanded={expanded}
          onClick={() => setExpanded((open) => !open)}
        >
          {expanded ? text('chat.code.collapse') : text('chat.code.expand', { count: lines - maxLines })}
        </button>
      )}
    </div>
  )
}

function countLines(text: string): number {
  return text.split('\n').length
}
