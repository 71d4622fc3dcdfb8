import { useLayoutEffect, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { useNewestQuery } from '../../../core/routes/useNewestQuery'

/**
 * A filter in the address, so that a link shows the same list. The returned value changes at once, as a text field
 * needs it; the address follows a moment later. The default and an empty text are left out of the address.
 */
export function useAddressFilter(name: string, fallback = ''): [value: string, setValue: (value: string) => void] {
  const navigate = useNavigate()
  const newestQuery = useNewestQuery()
  const valueIn = (query: URLSearchParams) => query.get(name) ?? fallback
  const drawn = valueIn(useSearchParams()[0])
  const [value, setValue] = useState(drawn)

  // A link or the back button has changed it. During typing, older addresses are rendered too; only the newest counts.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change of the address counts
  useLayoutEffect(() => {
    if (drawn === valueIn(newestQuery())) setValue(drawn)
  }, [drawn])

  function write(next: string) {
    if (next === value) return
    setValue(next)
    const query = newestQuery()
    if (next && next !== fallback) query.set(name, next)
    else query.delete(name)
    void navigate(`?${query}`, { replace: true })
  }
  return [value, write]
}
