import { useEffect, useRef } from 'react'

/** Code that takes on its colours once it has come into view. */
export function HighlightedCode({ code, lang }: { code: string; lang: string | null }) {
  const body = useRef<HTMLSpanElement>(null)

  useEffect(() => {
    const element = body.current
    if (!lang || !element) return
    let current = true
    async function highlight(language: string) {
      // Without its colours the code can still be read.
      const module = await import('./codeHighlight').catch(() => null)
      if (!current || !module?.canHighlight(language)) return
      const tokens = module.tokenize(code, language).map(({ t, v }) => {
        if (!t) return v
        const token = document.createElement('span')
        token.className = t
        token.textContent = v
        return token
      })
      // At once, which React would not do: while the code is empty, Safari moves a reader at the end of a conversation.
      element!.replaceChildren(...tokens)
    }
    const observer = new IntersectionObserver((entries) => {
      if (!entries.some((entry) => entry.isIntersecting)) return
      observer.disconnect()
      void highlight(lang)
    })
    observer.observe(element)
    return () => {
      current = false
      observer.disconnect()
    }
  }, [code, lang])

  return (
    <span key={lang} ref={body}>
      {code}
    </span>
  )
}
