import type { TFunction } from 'i18next'
import type { ReactElement } from 'react'
import { translateWithTags } from './i18n'

interface TaggedTextProps {
  t: TFunction
  i18nKey: string
  values?: Record<string, unknown>
  /** The element drawn for each tag name of the text. */
  components?: Record<string, ReactElement>
}

/** A translated text with inline elements. */
export function TaggedText({ t, i18nKey, values, components }: TaggedTextProps) {
  return translateWithTags(t, i18nKey, values, components)
}
