import { useEffect, useRef, useState } from 'react'
import type { CodeToken } from './codeHighlight'

interface Highlighted {
  code: string
  lang: string
  tokens: CodeToken[]
}

/** Code that takes on its colours once it has come into view. */
export function HighlightedCode({ code, lang }: { code: string; lang: string | null }) {
  const body = useRef<HTMLSpanElement>(null)
  const [result, setResult] = useState<Highlighted | null>(null)

  useEffect(() => {
    if (!lang || !body.current) return
    let current = true
    async function highlight(language: string) {
      // Without its colours the code can still be read.
      const module = await import('./codeHighlight').catch(() => null)
      if (current && module?.canHighlight(language)) {
        setResult({ code, lang: language, tokens: module.tokenize(code, language) })
      }
    }
    if (typeof IntersectionObserver === 'undefined') {
      void highlight(lang)
      return () => {
        current = false
      }
    }
    const observer = new IntersectionObserver((entries) => {
      if (!entries.some((entry) => entry.isIntersecting)) return
      observer.disconnect()
      void highlight(lang)
    })
    observer.observe(body.current)
    return () => {
      current = false
      observer.disconnect()
    }
  }, [code, lang])

  const isCurrent = result?.code === code && result.lang === lang
  return (
    <span ref={body}>
      {isCurrent
        ? result.tokens.map(({ t, v }, index) =>
            t ? (
              <span key={index} className={t}>
                {v}
              </span>
            ) : (
              v
            ),
          )
        : code}
    </span>
  )
}
