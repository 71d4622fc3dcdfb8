/*
 * Runs one content search and turns its pages into rows for messages, files, communities or
 * profiles. The kind of each page picks the row component, and the rows of the loaded pages go
 * into one list. Message rows can ask for their context, and both message and file rows can narrow
 * the search to their channel; the parent handles these requests.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { ContentPlace, ContentSearchPage } from '@kelva/contract/staff/content'
import { EmptyState } from '@kelva/ui'
import type { ReactElement } from 'react'
import { StaffList, useStaffI18n } from '../kit'
import { useContentSearch } from './api'
import { ContentFileResult, ContentMessageResult } from './MessageResults'
import { ContentCommunityResult, ContentProfileResult } from './ProfileResults'
import type { ContentSearch } from './search'
import '../kit/staffLists.css'

interface ContentSearchResultsProps {
  search: ContentSearch
  onContext: (messageId: Snowflake) => void
  /** Limits the search to this channel. */
  onChannel: (place: ContentPlace) => void
}

export function ContentSearchResults({ search, onContext, onChannel }: ContentSearchResultsProps) {
  const { t } = useStaffI18n()
  const query = useContentSearch(search)

  // The kind also narrows the type of the items, so each case can use the fields of its own
  // records. What is left for the default are profiles, which take their key from the user.
  function rowsOf(page: ContentSearchPage): ReactElement[] {
    switch (page.kind) {
      case 'messages':
        return page.items.map((message) => (
          <ContentMessageResult key={message.id} message={message} onContext={onContext} onChannel={onChannel} />
        ))
      case 'attachments':
        return page.items.map((file) => <ContentFileResult key={file.id} file={file} onChannel={onChannel} />)
      case 'communities':
        return page.items.map((community) => <ContentCommunityResult key={community.id} community={community} />)
      default:
        return page.items.map((profile) => <ContentProfileResult key={profile.user.id} profile={profile} />)
    }
  }

  return (
    <StaffList
      query={query}
      rows={5}
      empty={
        <EmptyState
          kind="no-search-results"
          size={100}
          headingLevel={2}
          title={t('content.empty')}
          description={t('content.emptyHelp')}
        />
      }
    >
      {() => (
        <ul className="staff-items" aria-label={t('content.results')}>
          {query.data?.pages.flatMap(rowsOf)}
        </ul>
      )}
    </StaffList>
  )
}
