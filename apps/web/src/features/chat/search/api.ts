/** Searching on the server. Each query and page has an entry of its own, so an old answer never takes a new one's place. */

import type { Snowflake } from '@kelva/contract/records'
import { keepPreviousData, type UseQueryOptions, useQuery } from '@tanstack/react-query'
import { api } from '../../../core/server/api'
import {
  type ChannelHit,
  type CommunityHit,
  type FileHits,
  type MessageHits,
  type PersonHit,
  SEARCH_PAGE_SIZE,
} from './searchHits'

/**
 * How long an answer counts as fresh; mounting the same search again within this time uses the
 * cache without a new request.
 */
const RESULTS_FRESH_MS = 15_000
const SUGGESTIONS_FRESH_MS = 30_000
const PEOPLE_LIMIT = 20
const COMMUNITY_LIMIT = 25
const CHANNEL_LIMIT = 50
/**
 * Shorter than the limit of the people tab although the path is the same, which is one reason why
 * suggestions need separate query keys.
 */
const SUGGESTED_PEOPLE = 8
const SUGGESTED_CHANNELS = 10

type Query = Record<string, string | number | null | undefined>

/**
 * Shared settings of all searches here. The options are spread last, so a caller can replace the
 * fresh time, as the suggestions do.
 */
function searchQuery<Answer>(
  queryKey: readonly unknown[],
  path: string,
  query: Query,
  options: Partial<UseQueryOptions<Answer>>,
): UseQueryOptions<Answer> {
  return {
    queryKey,
    // The signal lets the query library abort a request whose answer is no longer wanted, for
    // instance when the text has moved on.
    queryFn: ({ signal }) => api.get<Answer>(path, { query, signal }),
    staleTime: RESULTS_FRESH_MS,
    retry: false,
    ...options,
  }
}

export interface ResultPage {
  /** The place of the search, in the server's form. */
  scope: string
  /**
   * Counted in results, not pages: the third page starts at 50.
   */
  offset: number
}

/** The whole line goes to the server, which reads its filters. */
export function useMessageSearch(line: string, { scope, offset }: ResultPage, enabled: boolean) {
  // The previous answer stays visible while another page or line loads, so the list does not drop
  // back to the skeleton.
  return useQuery(
    searchQuery<MessageHits>(
      ['search-messages', line, scope, offset],
      '/search/messages',
      { q: line, scope, offset, limit: SEARCH_PAGE_SIZE },
      { enabled, placeholderData: keepPreviousData },
    ),
  )
}

export function useFileSearch(text: string, { scope, offset }: ResultPage, enabled: boolean) {
  // Takes the free text, unlike the message search, so filters in the line have no effect on the
  // request.
  return useQuery(
    searchQuery<FileHits>(
      ['search-files', text, scope, offset],
      '/search/files',
      { q: text, scope, offset, limit: SEARCH_PAGE_SIZE },
      { enabled, placeholderData: keepPreviousData },
    ),
  )
}

export function usePeopleSearch(text: string, enabled: boolean) {
  // One list without an offset. No earlier data is kept, so a new text starts without an answer
  // unless it is cached.
  return useQuery(
    searchQuery<PersonHit[]>(['search-people', text], '/search/people', { q: text, limit: PEOPLE_LIMIT }, { enabled }),
  )
}

export function useCommunitySearch(text: string, enabled: boolean) {
  return useQuery(
    searchQuery<CommunityHit[]>(
      ['search-communities', text],
      '/search/communities',
      { q: text, limit: COMMUNITY_LIMIT },
      { enabled },
    ),
  )
}

export function useChannelSearch(text: string, communityId: Snowflake | null, enabled: boolean) {
  // The community is part of the key, since the same text gives other channels elsewhere.
  return useQuery(
    searchQuery<ChannelHit[]>(
      ['search-channels', text, communityId],
      '/search/channels',
      { q: text, communityId, limit: CHANNEL_LIMIT },
      { enabled },
    ),
  )
}

export function useSuggestedPeople(partial: string, enabled: boolean) {
  // The key differs from that of the people tab; sharing it would let a list of 8 stand in for one
  // of 20.
  return useQuery(
    searchQuery<PersonHit[]>(
      ['search-ac-people', partial],
      '/search/people',
      { q: partial, limit: SUGGESTED_PEOPLE },
      { enabled, staleTime: SUGGESTIONS_FRESH_MS },
    ),
  )
}

export function useSuggestedChannels(partial: string, communityId: Snowflake | null, enabled: boolean) {
  // Keeps the former channels while the next letters load, so the list does not vanish between
  // keystrokes.
  return useQuery(
    searchQuery<ChannelHit[]>(
      ['search-ac-channels', partial, communityId],
      '/search/channels',
      { q: partial, communityId, limit: SUGGESTED_CHANNELS },
      { enabled, staleTime: SUGGESTIONS_FRESH_MS, placeholderData: keepPreviousData },
    ),
  )
}
