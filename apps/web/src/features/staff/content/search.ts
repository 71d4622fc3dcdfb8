/** The possible searches, and the fields of each kind of content. */
import type { ContentKind } from '@kelva/contract/staff/content'

export const CONTENT_SEARCH_DEFAULTS = {
  kind: 'messages' as ContentKind,
  q: '',
  user: '',
  community: '',
  /** Only messages and files of this channel; it is chosen in the results. */
  channel: '',
  channelName: '',
  /** Calendar days. */
  from: '',
  to: '',
}
export type ContentSearchForm = typeof CONTENT_SEARCH_DEFAULTS

/** One click on the search button. */
export interface ContentSearch extends ContentSearchForm {
  run: number
}

/** Counted for the whole life of the page, so that a repeated search is sent, and logged, again. */
let runs = 0

export function startSearch({ q, user, community, ...rest }: ContentSearchForm): ContentSearch {
  runs += 1
  return { ...rest, q: q.trim(), user: user.trim(), community: community.trim(), run: runs }
}

export const hasAuthor = (kind: ContentKind) => kind !== 'profiles'
export const hasPlace = (kind: ContentKind) => kind === 'messages' || kind === 'attachments'

/** Fields that a kind does not have keep their text, but are not sent. */
export function searchQuery({ kind, q, user, community, channel, from, to }: ContentSearchForm) {
  return {
    kind,
    q: q || null,
    user: (hasAuthor(kind) && user) || null,
    community: (hasPlace(kind) && community) || null,
    channel: (hasPlace(kind) && channel) || null,
    from: from || null,
    to: to || null,
  }
}
