import { useEffect, useRef, useState } from 'react'
import { useSearchParams } from 'react-router'

/** The router has followed by then. */
const ROUTER_MS = 1000

/**
 * A filter that the address carries, so that a link shows the same list. The value is there at once, as a text field needs
 * it: the router follows a moment later. The fallback and the empty text leave the address.
 */
export function useAddressFilter(name: string, fallback = ''): [value: string, setValue: (value: string) => void] {
  const [params, setParams] = useSearchParams()
  const address = params.get(name) ?? fallback
  const [value, setValue] = useState(address)
  const written = useRef<{ value: string; at: number }[]>([])

  // The router may still bring what was written before the last letter. Anything else is a link or the way back.
  useEffect(() => {
    written.current = written.current.filter(({ at }) => Date.now() - at < ROUTER_MS)
    if (!written.current.some((one) => one.value === address)) setValue(address)
  }, [address])

  function write(next: string) {
    if (next === value) return
    setValue(next)
    written.current.push({ value: next || fallback, at: Date.now() })
    setParams(
      (current) => {
        const changed = new URLSearchParams(current)
        if (next && next !== fallback) changed.set(name, next)
        else changed.delete(name)
        return changed
      },
      { replace: true },
    )
  }
  return [value, write]
}
