/** Passwords and numbers are known by heart, a link stands elsewhere, and a search is not a text to keep. */
const NEVER_LOST = '[type="password"], [type="tel"], [type="url"], [type="search"]'

const wordsOf = (text: string) => text.split(/\s+/)

/** How many characters of a text are new. Words that it had before are not, although others around them changed. */
export function newLength(before: string, now: string): number {
  const shorter = Math.min(before.length, now.length)
  let start = 0
  while (start < shorter && before[start] === now[start]) start++
  let end = 0
  while (end < shorter - start && before.at(-1 - end) === now.at(-1 - end)) end++
  const known = new Set(wordsOf(before.slice(start, before.length - end)))
  const added = wordsOf(now.slice(start, now.length - end)).filter((word) => !known.has(word))
  return added.join(' ').length
}

const textOf = (field: HTMLElement) => (field as HTMLInputElement).value ?? field.textContent

/** Follows what the user writes and chooses in the fields of a layer. */
export function followWriting() {
  /** The text that each field had before the user wrote there; null for boxes, sliders and lists. */
  const before = new Map<HTMLElement, string | null>()

  function remember({ type, target }: Event) {
    const field = target as HTMLInputElement
    if (before.has(field) || field.matches(NEVER_LOST)) return
    // Boxes, sliders and lists announce no input. Neither does software that fills a whole field, but a text has a caret.
    const unannounced = typeof field.selectionStart === 'number' ? '' : null
    const text = type === 'beforeinput' ? textOf(field) : unannounced
    // Without a form to send, a choice takes effect at once.
    if (text !== null || field.closest('form')) before.set(field, text)
  }

  return {
    /**
     * The length of the new text. Every other change counts as one character. Fields that are gone still count, since
     * they may belong to an earlier step.
     */
    amount() {
      let sum = 0
      for (const [field, text] of before) {
        const now = textOf(field)
        if (now !== text) sum += (text !== null && newLength(text, now)) || 1
      }
      return sum
    },
    forget: () => before.clear(),
    /** For the `ref` of the layer. */
    follow(layer: HTMLElement | null) {
      layer?.addEventListener('beforeinput', remember)
      layer?.addEventListener('input', remember)
      return () => {
        layer?.removeEventListener('beforeinput', remember)
        layer?.removeEventListener('input', remember)
      }
    },
  }
}
