import { useCallback, useMemo } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { previousAddress } from './historyAddresses'
import { useNewestLocation } from './useNewestQuery'

/**
 * Returns a function that closes what stands in the address, such as a thread, and shows the given address of the page
 * below. The way back never leads through it again: if it was opened from there, closing it is one step back itself.
 */
export function useCloseTo(): (address: string) => void {
  const navigate = useNavigate()
  const newest = useNewestLocation()
  return useCallback(
    (address) =>
      void (address === previousAddress()
        ? navigate(-1)
        : navigate(address, { replace: true, state: newest()?.state })),
    [navigate, newest],
  )
}

type Changes = Readonly<Record<string, string | null | undefined>>

export interface AddressChanges {
  /** Adds a step to the way back. Where something like it is open already, this takes its place. */
  open: (changes: Changes) => void
  /** Takes the parameters of what was opened out again. */
  close: (...names: string[]) => void
  /** Changes how the page looks, which is no step. */
  set: (changes: Changes) => void
}

/**
 * The parameters of the page's address, and the functions that change them. Null takes a parameter out; those that are
 * not named stay. The functions stay the same objects, so that hundreds of tiles are not rendered again whenever one of
 * them opens its card.
 */
export function useAddress(): [URLSearchParams, AddressChanges] {
  const [address] = useSearchParams()
  const navigate = useNavigate()
  const newest = useNewestLocation()
  const closeTo = useCloseTo()
  const changes = useMemo<AddressChanges>(() => {
    function change(changes: Changes, go: (search: string, isOpen: boolean) => void) {
      const query = new URLSearchParams(newest()?.search)
      const before = query.toString()
      const isOpen = Object.keys(changes).some((name) => query.has(name))
      for (const [name, value] of Object.entries(changes)) {
        if (value) query.set(name, value)
        else query.delete(name)
      }
      // The second click of a double click changes nothing.
      const search = query.toString()
      if (search !== before) go(search && `?${search}`, isOpen)
    }
    const show = (search: string, replace: boolean) => void navigate({ search }, { replace, state: newest()?.state })
    return {
      open: (changes) => change(changes, show),
      close: (...names) =>
        change(Object.fromEntries(names.map((name) => [name, null])), (search) => closeTo(newest()?.pathname + search)),
      set: (changes) => change(changes, (search) => show(search, true)),
    }
  }, [navigate, newest, closeTo])
  return [address, changes]
}
