/*
 * Gathers what the suggestions need and hands it to `searchSuggestions`, which builds the rows.
 * Lookups use the typed text only after it has rested for a moment, while the narrowing here uses
 * the text as it stands now, so the list follows each key press without waiting for a new answer.
 * People come from the gateway store instead as long as nothing is typed.
 */
import type { Snowflake } from '@kelva/contract/records'
import { foldForMatch, foldForSearch } from '@kelva/shared/folding'
import { useMemo } from 'react'
import { useDebouncedValue } from '../../../core/hooks/useDebouncedValue'
import { freshUser } from '../../../core/people/conversations'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { matchesPersonQuery } from '../../../core/texts/text'
import { useSuggestedChannels, useSuggestedPeople } from './api'
import type { FilterToken } from './searchFilters'
import { type NamedUser, type SearchSuggestion, searchSuggestions } from './searchSuggestions'

const SETTLE_MS = 200
const NEAREST_PEOPLE = 8

/** What can be chosen for the filter under the caret. `communityId` is the community that is searched, if one is. */
export function useFilterSuggestions(
  query: string,
  token: FilterToken | null,
  dismissed: string | null,
  communityId: Snowflake | null,
): SearchSuggestion[] {
  const { t } = useI18nNamespace('search')
  const partial = token?.partial ?? ''
  const settled = useDebouncedValue(partial, SETTLE_MS)
  // Hooks must run on each render, so these flags go into the lookups instead of deciding whether
  // they are called.
  const wantsPeople = token?.key === 'from' || token?.key === 'mentions'
  const wantsChannels = token?.key === 'in'
  const found = useSuggestedPeople(settled, wantsPeople && settled !== '').data
  const places = useSuggestedChannels(settled, communityId, wantsChannels).data
  const nearest = useNearestPeople(communityId)

  const people = useMemo((): readonly NamedUser[] => {
    if (!wantsPeople) return []
    // This looks at the live text, not the settled one, so the nearest people return as soon as
    // the field is emptied.
    if (!foldForSearch(partial)) return nearest
    // The answer may belong to an earlier, shorter text.
    return (found ?? [])
      .filter(({ user }) => matchesPersonQuery(user, partial))
      .map(({ user }) => ({ user, name: user.displayName }))
  }, [wantsPeople, partial, nearest, found])
  const channels = useMemo(() => {
    const wanted = foldForMatch(partial)
    // While typing is ahead of the settled text, the channels at hand may answer an older text and
    // are narrowed by name here. Once the two agree, the answer is taken as it is, including
    // channels that matched by something other than this name test.
    const isSettled = settled === partial
    return (places ?? []).filter(({ name }) => isSettled || foldForMatch(name ?? '').includes(wanted))
  }, [places, partial, settled])

  // The date is made inside the callback because a new `Date` among the dependencies would differ
  // on each render and defeat the memo.
  return useMemo(
    () => searchSuggestions({ query, token, dismissed, people, channels, today: new Date(), t }),
    [query, token, dismissed, people, channels, t],
  )
}

/** Some members of the searched community, or friends. */
function useNearestPeople(communityId: Snowflake | null): readonly NamedUser[] {
  const members = useGatewayStore((state) => (communityId ? state.members[communityId] : undefined))
  const relationships = useGatewayStore((state) => state.relationships)
  return useMemo(() => {
    // Users are read at the time of computing and not subscribed to, so a change to users alone
    // does not rebuild this list.
    const { users } = useGatewayStore.getState()
    if (communityId) {
      return Object.values(members ?? {})
        .slice(0, NEAREST_PEOPLE)
        .map((member) => {
          const user = freshUser(users, member.user)
          // An empty nickname falls back to the display name as well, which `??` would not do.
          return { user, name: member.nickname || user.displayName }
        })
    }
    return Object.values(relationships)
      .filter(({ type }) => type === 'FRIEND')
      .slice(0, NEAREST_PEOPLE)
      .map((friend) => {
        const user = freshUser(users, friend.user)
        return { user, name: user.displayName }
      })
  }, [communityId, members, relationships])
}
