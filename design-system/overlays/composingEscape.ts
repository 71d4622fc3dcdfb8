import { isComposing } from '../composing'

/** The first Escape only cancels a text composition, so the layer in which somebody writes stays open. */
export const keepOpenForComposing = (event: KeyboardEvent): boolean => {
  const composing = isComposing(event)
  if (composing) event.preventDefault()
  return composing
}
