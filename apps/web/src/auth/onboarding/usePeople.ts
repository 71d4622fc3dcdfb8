import { useEffect, useState } from 'react'
import { useSessionStore } from '../../core/account/session'
import { fetchSuggestions, type PeopleSuggestion, searchPeople } from './api'

const SEARCH_DELAY_MS = 250
const SEARCH_MIN = 2

/** People the user may know; null while they load. */
export function useSuggestions(): PeopleSuggestion[] | null {
  const [people, setPeople] = useState<PeopleSuggestion[] | null>(null)
  useEffect(() => {
    const leaving = new AbortController()
    fetchSuggestions(leaving.signal).then(setPeople, () => !leaving.signal.aborted && setPeople([]))
    return () => leaving.abort()
  }, [])
  return people
}

/** The results of a search among the people of the user's communities; null while there is none. */
export function usePeopleSearch(query: string): PeopleSuggestion[] | null {
  const [results, setResults] = useState<PeopleSuggestion[] | null>(null)
  const text = query.trim()
  useEffect(() => {
    if (text.length < SEARCH_MIN) return setResults(null)
    const changed = new AbortController()
    const timer = setTimeout(() => {
      searchPeople(text, changed.signal).then(
        (found) => {
          const ownId = useSessionStore.getState().me?.id
          if (!changed.signal.aborted) setResults(found.filter(({ user }) => user.id !== ownId))
        },
        () => !changed.signal.aborted && setResults([]),
      )
    }, SEARCH_DELAY_MS)
    return () => {
      clearTimeout(timer)
      changed.abort()
    }
  }, [text])
  return results
}
