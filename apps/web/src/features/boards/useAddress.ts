import { useCallback, useLayoutEffect, useRef } from 'react'
import { type NavigateOptions, useSearchParams } from 'react-router'

/** Null takes a parameter out; those that are not named stay. */
export type ChangeAddress = (changes: Record<string, string | null>, options?: NavigateOptions) => void

/**
 * The parameters of the page's address, and the function that changes them. Unlike the router's own, it stays the same
 * object, so that hundreds of tiles are not rendered again whenever one of them opens its card.
 */
export function useAddress(): [URLSearchParams, ChangeAddress] {
  const [address, setAddress] = useSearchParams()
  const latest = useRef({ setAddress, asked: address })
  useLayoutEffect(() => {
    latest.current.setAddress = setAddress
  })
  useLayoutEffect(() => {
    latest.current.asked = address
  }, [address])
  const change = useCallback<ChangeAddress>((changes, options) => {
    const { asked } = latest.current
    const next = new URLSearchParams(asked)
    for (const [name, value] of Object.entries(changes)) {
      if (value === null) next.delete(name)
      else next.set(name, value)
    }
    // A double click opens a card once, so that one step back closes it.
    if (next.toString() === asked.toString()) return
    latest.current.asked = next
    latest.current.setAddress(next, options)
  }, [])
  return [address, change]
}
