export const TOKEN_INPUT_TEXTS = {
  tr: {
    remove: '{value} öğesini kaldır',
    added: '{value} eklendi',
    addedMany: '{count} öğe eklendi',
    removed: '{value} kaldırıldı',
    duplicate: 'Bu öğe zaten listede.',
    tooLong: 'Bir öğe en fazla {max} karakter olabilir.',
    full: 'En fazla {max} öğe eklenebilir.',
    invalid: 'geçersiz',
    list: '{label}: {count} öğe',
  },
  en: {
    remove: 'Remove {value}',
    added: '{value} added',
    addedMany: '{count} items added',
    removed: '{value} removed',
    duplicate: 'This item is already in the list.',
    tooLong: 'An item can be at most {max} characters.',
    full: 'You can add at most {max} items.',
    invalid: 'invalid',
    list: '{label}: {count} items',
  },
} as const

export type TokenInputTexts = Record<keyof (typeof TOKEN_INPUT_TEXTS)['tr'], string>

export type Validate = (value: string) => string | null | undefined

/** Splits a text at every character of the separators, and at line breaks. */
export function splitTokens(text: string, separators: readonly string[]): string[] {
  const ends = new Set([...separators.join(''), '\r', '\n'])
  const parts = ['']
  for (const character of text) {
    if (ends.has(character)) parts.push('')
    else parts[parts.length - 1] += character
  }
  return parts
}

/** Puts refused pieces back together, so that the next split finds them again. */
export function joinTokens(parts: readonly string[], separators: readonly string[]): string {
  return parts.filter(Boolean).join(separators[0] ? `${separators[0]} ` : ' ')
}

export interface TokenRules {
  maxItems?: number
  maxLength?: number
  validate?: Validate
  normalize?: (value: string) => string
}

export const normalizeToken = (piece: string, normalize?: (value: string) => string): string => {
  const trimmed = piece.trim()
  return normalize && trimmed ? normalize(trimmed) : trimmed
}

export interface Addition {
  values: string[]
  added: string[]
  /** As they were typed, without the blanks around them. */
  refused: string[]
  /** Why the first of them was refused, with its placeholder's value. */
  refusal: { key: 'tooLong' | 'duplicate' | 'full'; max?: number } | string | null
}

/** Adds pieces to a list one after the other, each checked against what the ones before it left. */
export function addTokens(values: readonly string[], pieces: readonly string[], rules: TokenRules): Addition {
  const { maxItems = Number.POSITIVE_INFINITY, maxLength = Number.POSITIVE_INFINITY, validate, normalize } = rules
  const list = new Set(values)
  let size = values.length
  const result: Addition = { values: [...values], added: [], refused: [], refusal: null }

  const refusalOf = (value: string): Addition['refusal'] => {
    if (value.length > maxLength) return { key: 'tooLong', max: maxLength }
    if (list.has(value)) return { key: 'duplicate' }
    if (size >= maxItems) return { key: 'full', max: maxItems }
    return validate?.(value) || null
  }

  for (const piece of pieces) {
    const value = normalizeToken(piece, normalize)
    if (!value) continue
    const refusal = refusalOf(value)
    if (refusal) {
      result.refused.push(piece.trim())
      result.refusal ??= refusal
      continue
    }
    list.add(value)
    size += 1
    result.values.push(value)
    result.added.push(value)
  }
  return result
}
