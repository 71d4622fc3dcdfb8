/*
 * Computes the suggestions for a trigger from the realtime store, the commands or the emoji
 * library, depending on the character that began it. For people it also asks the gateway for
 * matching members; they reach the list through the store, whose change makes the memo run again.
 * So known members show at once and found ones join later.
 */
import { GatewayOp, type RequestMembersPayload } from '@kelva/contract/protocol'
import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useMemo } from 'react'
import { gateway } from '../../../core/gateway/gateway'
import { channelsOfCommunity } from '../../../core/realtime/channelIndex'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useEmojiCategories, useEmojiLibrary } from '../emoji/useEmojiCategories'
import type { AutocompleteTrigger } from './autocompleteTrigger'
import type { SlashCommandName } from './slashCommands'
import {
  type PeopleSources,
  type Suggestion,
  suggestChannels,
  suggestCommands,
  suggestEmoji,
  suggestPeople,
} from './suggestions'

const FOUND_EMOJI = 30
const MEMBER_SEARCH_DELAY_MS = 250
/**
 * Only the request is cut to this length; the members already known are matched against the full
 * query.
 */
const MEMBER_QUERY_LENGTH = 32
const MEMBER_RESULTS = 25
/**
 * One shared array, so that an empty result keeps its identity between renders.
 */
const NOTHING: Suggestion[] = []

export interface SuggestionSources extends PeopleSources {
  commands: readonly SlashCommandName[]
  /** The channel whose permissions count. */
  permissionChannelId: Snowflake
}

/** The suggestions for the text before the caret. Only the state that the trigger needs is followed. */
export function useSuggestions(trigger: AutocompleteTrigger | null, sources: SuggestionSources): Suggestion[] {
  const { commands, communityId, permissionChannelId, recipients, mentionEveryone } = sources
  const { t } = useI18nNamespace('chat')
  const kind = trigger?.kind
  const query = trigger?.query ?? ''
  // Hooks cannot be called conditionally, so this one and the next get a flag that is true only
  // for an emoji trigger.
  const library = useEmojiLibrary(kind === ':')
  const emoji = useEmojiCategories(communityId, permissionChannelId, kind === ':')
  // Returns just the slice in use, or undefined, so that changes elsewhere in the store cause no
  // render.
  const places = useGatewayStore(({ channels, members }) => {
    if (!communityId) return undefined
    return kind === '#' ? channelsOfCommunity(channels, communityId) : kind === '@' ? members[communityId] : undefined
  })

  useEffect(() => {
    // A bare "@" sends no search and shows only people who are already known.
    if (kind !== '@' || !communityId || !query) return
    const search: RequestMembersPayload = {
      communityId,
      query: query.slice(0, MEMBER_QUERY_LENGTH),
      limit: MEMBER_RESULTS,
    }
    // The answer arrives as members in the realtime store.
    const timer = setTimeout(() => gateway.send(GatewayOp.REQUEST_MEMBERS, search), MEMBER_SEARCH_DELAY_MS)
    // Each change of the query drops the waiting request: "a", "an" and "ann" typed within 250 ms
    // send one search, for "ann".
    return () => clearTimeout(timer)
  }, [kind, communityId, query])

  // biome-ignore lint/correctness/useExhaustiveDependencies: the functions read the state itself; `places` tells when it moved
  return useMemo(() => {
    const state = useGatewayStore.getState()
    switch (kind) {
      case '/':
        return suggestCommands(query, commands, t)
      case '#':
        return communityId ? suggestChannels(state, query, communityId) : NOTHING
      case '@':
        return suggestPeople(state, query, { communityId, recipients, mentionEveryone }, t)
      case ':':
        // Empty until both the library and the categories are there; their arrival runs the memo
        // again.
        return library && emoji ? suggestEmoji(library.searchEmoji(emoji, query, FOUND_EMOJI)) : NOTHING
      default:
        return NOTHING
    }
  }, [kind, query, commands, communityId, recipients, mentionEveryone, library, emoji, places, t])
}
