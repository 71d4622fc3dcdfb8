import { isEditableElement } from '../../core/frame/keybinds'
import { isLayerOpen } from './isLayerOpen'

/** For this long after their last key, somebody still counts as typing. */
const TYPING_PAUSE_MS = 2000

let lastKeyAt = Number.NEGATIVE_INFINITY
addEventListener('keydown', () => (lastKeyAt = performance.now()), true)

/** Whether the focus is in a text that is not finished, however long the person thinks about the next word. */
function isWriting(): boolean {
  const field = document.activeElement
  if (!isEditableElement(field)) return false
  return (
    (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement ? field.value : field?.textContent) !==
    ''
  )
}

/**
 * For dialogs that open by themselves: runs `callback` once nobody types and no other dialog or menu is open, perhaps
 * at once. Returns a function that cancels it.
 */
export function whenNobodyTypes(callback: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const look = () => {
    const pause = TYPING_PAUSE_MS - (performance.now() - lastKeyAt)
    if (pause > 0) timer = setTimeout(look, pause)
    else if (isLayerOpen() || isWriting()) timer = setTimeout(look, TYPING_PAUSE_MS)
    else callback()
  }
  look()
  return () => clearTimeout(timer)
}
