import { useLayoutEffect, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { useNewestQuery } from '../../../core/routes/useNewestQuery'

/**
 * A filter that the address carries, so that a link shows the same list. The value is there at once, as a text field needs
 * it: what is drawn follows the address a moment later. The fallback and the empty text leave the address.
 */
export function useAddressFilter(name: string, fallback = ''): [value: string, setValue: (value: string) => void] {
  const navigate = useNavigate()
  const newestQuery = useNewestQuery()
  const valueIn = (query: URLSearchParams) => query.get(name) ?? fallback
  const drawn = valueIn(useSearchParams()[0])
  const [value, setValue] = useState(drawn)

  // A link or the way back has changed it. While somebody types, older texts come by, with the newest behind them.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the address brings news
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
