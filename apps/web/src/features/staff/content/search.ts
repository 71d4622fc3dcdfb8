/** What can be searched for, and which of it counts for which kind of content. */
import type { ContentKind } from '@kelva/contract/staff/content'

export const CONTENT_SEARCH_DEFAULTS = {
  kind: 'messages' as ContentKind,
  q: '',
  user: '',
  community: '',
  /** Only messages and files of this channel; chosen among the results. */
  channel: '',
  channelName: '',
  /** Calendar days. */
  from: '',
  to: '',
}
export type ContentSearchForm = typeof CONTENT_SEARCH_DEFAULTS

/** One press of the search button. */
export interface ContentSearch extends ContentSearchForm {
  run: number
}

/** Of the whole page load: a search that is asked for again reaches the platform, and its log, again. */
let runs = 0

export function startSearch({ q, user, community, ...rest }: ContentSearchForm): ContentSearch {
  runs += 1
  return { ...rest, q: q.trim(), user: user.trim(), community: community.trim(), run: runs }
}

export const hasAuthor = (kind: ContentKind) => kind !== 'profiles'
export const hasPlace = (kind: ContentKind) => kind === 'messages' || kind === 'attachments'

/** Fields that do not show for a kind keep what was typed, and are not sent. */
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
