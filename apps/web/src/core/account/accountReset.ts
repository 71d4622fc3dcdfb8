import { useSessionStore } from './session'

const resets = new Set<() => void>()

/**
 * Registers a function that clears a page-wide store of the signed-in user's data. It runs at the end of a session, and
 * again when another user signs in, for answers that came in between. Returns the function that removes it.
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
