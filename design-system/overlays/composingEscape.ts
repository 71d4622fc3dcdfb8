import { isComposing } from '../composing'

/** Escape gives up a text composition first; the layer in which somebody writes stays open for that one. */
export const keepOpenForComposing = (event: KeyboardEvent): boolean => {
  const composing = isComposing(event)
  if (composing) event.preventDefault()
  return composing
}
