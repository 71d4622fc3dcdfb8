import { useSessionStore } from './session'

const resets = new Set<() => void>()

/**
 * Registers what empties a page-wide store of the signed-in user's data. It runs when that user goes, and once more when
 * somebody else arrives, for answers that came in between. Returns the function that takes it back.
 */
export function onAccountChange(reset: () => void): () => void {
  resets.add(reset)
  return () => void resets.delete(reset)
}

let lastUser = useSessionStore.getState().me?.id ?? null

useSessionStore.subscribe((state, previous) => {
  const id = state.me?.id ?? null
  if (id === (previous.me?.id ?? null)) return
  const dataIsForeign = lastUser !== null && id !== lastUser
  if (id !== null) lastUser = id
  if (dataIsForeign) for (const reset of [...resets]) reset()
})
