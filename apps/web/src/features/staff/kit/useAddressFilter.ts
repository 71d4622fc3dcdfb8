import { useContext, useLayoutEffect, useState } from 'react'
import { UNSAFE_DataRouterContext as RouterContext, useLocation, useNavigate } from 'react-router'

/**
 * A filter that the address carries, so that a link shows the same list. The value is there at once, as a text field needs
 * it: what is drawn follows the address a moment later. The fallback and the empty text leave the address.
 */
export function useAddressFilter(name: string, fallback = ''): [value: string, setValue: (value: string) => void] {
  // The only way to the address as it is. The one of the last drawing may lack what was chosen right before.
  const { router } = useContext(RouterContext)!
  const navigate = useNavigate()
  const drawn = useLocation().search
  const [value, setValue] = useState(() => readFrom(drawn))

  function readFrom(search: string) {
    return new URLSearchParams(search).get(name) ?? fallback
  }

  // A link or the way back has changed it. An older address comes while somebody types, with the newest behind it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the filter is the same for as long as its page is open
  useLayoutEffect(() => {
    if (drawn === router.state.location.search) setValue(readFrom(drawn))
  }, [drawn])

  function write(next: string) {
    if (next === value) return
    setValue(next)
    const params = new URLSearchParams(router.state.location.search)
    if (next && next !== fallback) params.set(name, next)
    else params.delete(name)
    void navigate(`?${params}`, { replace: true })
  }
  return [value, write]
}
