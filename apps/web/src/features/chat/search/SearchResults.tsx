/*
 * Turns a settled search line into the content of the results panel. The five search hooks run on
 * each render, as hooks must, but at most the one of the open tab is enabled. Its answer then
 * passes through a fixed series of cases: tips, a hint, an error, a skeleton, hits or an empty
 * state. Messages and files are paged by an offset kept here, while the other tabs show a single
 * list. Opening a hit closes the search and goes to its path.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Button, EmptyState, Skeleton } from '@kelva/ui'
import { type ReactNode, useState } from 'react'
import { useNavigate } from 'react-router'
import { type SearchTab, useSearchStore } from '../../../core/frame/shellStores'
import { ApiError } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import {
  type ResultPage,
  useChannelSearch,
  useCommunitySearch,
  useFileSearch,
  useMessageSearch,
  usePeopleSearch,
} from './api'
import { FileResults, MessageResults } from './MessageResults'
import { ChannelResults, CommunityResults, PeopleResults } from './PlaceResults'
import { cappedTotal, SEARCH_PAGE_SIZE, SEARCH_RESULT_CAP } from './searchHits'
import { parseSearchQuery } from './searchQuery'

const TIPS = ['from', 'in', 'has', 'during'] as const
/**
 * Placeholder rows per tab while the first answer is awaited; the record type demands an entry for
 * a new tab.
 */
const SKELETON_ROWS: Readonly<Record<SearchTab, number>> = {
  messages: 5,
  people: 4,
  communities: 3,
  channels: 4,
  files: 4,
}

interface SearchResultsProps {
  /** The search line once it has settled. */
  line: string
  tab: SearchTab
  /**
   * Either a plain scope such as "dms" or "community:" followed by an id. It is sent to the server
   * as it is and is part of the query keys.
   */
  scope: string
  communityId: Snowflake | null
}

export function SearchResults({ line, tab, scope, communityId }: SearchResultsProps) {
  const { t } = useI18nNamespace('search')
  const navigate = useNavigate()
  // Handed to the result lists, which supply the path. The dialog is closed as well, since a
  // change of route alone does not touch the store's open state.
  const open = (path: string) => {
    useSearchStore.getState().setOpen(false)
    void navigate(path)
  }
  // Another search begins at its first page, already with its first request.
  const place = JSON.stringify([line, tab, scope])
  // The offset is stored with the search it belongs to. After paging to 50 for "film", the line
  // "dizi" has another place, so the offset is 0 in that same render. Resetting it in an effect
  // would first send a request for "dizi" at 50.
  const [page, setPage] = useState({ place, offset: 0 })
  const offset = page.place === place ? page.offset : 0
  const setOffset = (next: number) => setPage({ place, offset: next })

  // The free text without the filters. Messages are searched by the whole line instead, since the
  // server reads the filters there.
  const { text } = parseSearchQuery(line)
  const isOn = (wanted: SearchTab) => line !== '' && tab === wanted
  const resultPage: ResultPage = { scope, offset }
  const messages = useMessageSearch(line, resultPage, isOn('messages'))
  // People and communities need free text. Channels and files below are also asked for with an
  // empty text, as long as the line has something in it.
  const people = usePeopleSearch(text, isOn('people') && text !== '')
  const communities = useCommunitySearch(text, isOn('communities') && text !== '')
  const channels = useChannelSearch(text, communityId, isOn('channels'))
  const files = useFileSearch(text, resultPage, isOn('files'))

  const current = { messages, people, communities, channels, files }[tab]
  // Kept data can outlast its search, so an empty line or an error also has to rule it out before
  // anything is counted.
  const found = isOn(tab) && !current.isError && current.data
  // Messages and files carry a total that goes beyond the page; the other answers are plain arrays
  // and count as long as they are. An empty array gives 0, which is still announced.
  const total = found && ('total' in found ? found.total : found.length)
  const pager = (total: number) => <Pager offset={offset} total={total} onChange={setOffset} />
  // Functions rather than elements, so that only the open tab's list is built. Each gives a falsy
  // value when there is nothing to show, which leads to the empty state.
  const shown: Record<SearchTab, () => ReactNode> = {
    messages: () =>
      messages.data &&
      messages.data.messages.length > 0 && (
        <MessageResults hits={messages.data} onOpen={open} pager={pager(messages.data.total)} />
      ),
    people: () => people.data && people.data.length > 0 && <PeopleResults hits={people.data} onOpen={open} />,
    communities: () =>
      communities.data && communities.data.length > 0 && <CommunityResults hits={communities.data} onOpen={open} />,
    channels: () => channels.data && channels.data.length > 0 && <ChannelResults hits={channels.data} onOpen={open} />,
    files: () =>
      files.data &&
      files.data.files.length > 0 && <FileResults hits={files.data} onOpen={open} pager={pager(files.data.total)} />,
  }
  // The order matters. A disabled query has no data, so the missing line and the missing text must
  // be handled before the skeleton, or it would stay for good. The error comes before the data
  // because a failed refetch can leave older data in place.
  function results(): ReactNode {
    if (!line) return <SearchTips />
    if ((tab === 'people' || tab === 'communities') && !text)
      return <p className="search-hint">{t('results.needText')}</p>
    if (current.isError) return <SearchFailure error={current.error} />
    if (!current.data) return <SearchSkeleton rows={SKELETON_ROWS[tab]} />
    return shown[tab]() || <EmptyState kind="no-search-results" size={120} headingLevel={3} />
  }
  return (
    <>
      {/* Rendered before its text, since a live region that appears together with its text is not read out. */}
      <span className="qv-sr" role="status">
        {typeof total === 'number' && t('results.count', { count: total, total: cappedTotal(total) })}
      </span>
      {results()}
    </>
  )
}

function SearchTips() {
  const { t } = useI18nNamespace('search')
  return (
    <section className="search-tips">
      <h3 className="qv-t-label">{t('tips.title')}</h3>
      <ul>
        {TIPS.map((key) => (
          <li key={key}>
            <code>{t(`tips.${key}.example`)}</code>
            <span>{t(`tips.${key}.body`)}</span>
          </li>
        ))}
      </ul>
    </section>
  )
}

function SearchFailure({ error }: { error: unknown }) {
  const { t } = useI18nNamespace('search')
  // Status 429 means too many requests, and gets a text of its own.
  const isTooFast = error instanceof ApiError && error.status === 429
  return (
    <div role="alert">
      <EmptyState
        kind="server-error"
        size={110}
        headingLevel={3}
        title={t('error.title')}
        description={t(isTooFast ? 'error.rateLimited' : 'error.body')}
      />
    </div>
  )
}

/**
 * The remainders vary the widths without randomness, so a rerender keeps them: row 1 has 151 and
 * 63%, row 2 has 122 and 76%.
 */
const SearchSkeleton = ({ rows }: { rows: number }) =>
  Array.from({ length: rows }, (_, i) => (
    <div key={i} className="search-skeleton">
      <Skeleton circle w={32} h={32} />
      <div>
        <Skeleton w={120 + ((i * 31) % 60)} h={12} />
        <Skeleton w={`${50 + ((i * 13) % 40)}%`} h={12} />
      </div>
    </div>
  ))

interface PagerProps {
  offset: number
  total: number
  onChange: (offset: number) => void
}

function Pager({ offset, total, onChange }: PagerProps) {
  const { t } = useI18nNamespace('search')
  // Paging stops at the cap even if more was found: with a total of 1200 the last page starts at
  // 975, because 975 + 25 reaches 1000.
  const reachable = Math.min(total, SEARCH_RESULT_CAP)
  // Counted from 1 for the reader: offset 50 of 60 results gives 51 to 60.
  const range = {
    from: total === 0 ? 0 : offset + 1,
    to: Math.min(total, offset + SEARCH_PAGE_SIZE),
    total: cappedTotal(total),
  }
  return (
    <nav className="search-pager" aria-label={t('pager.label')}>
      <span className="qv-t-sm qv-c-3">{t('pager.range', range)}</span>
      <Button
        variant="ghost"
        size="sm"
        icon="back"
        disabled={offset === 0}
        onClick={() => onChange(Math.max(0, offset - SEARCH_PAGE_SIZE))}
      >
        {t('pager.prev')}
      </Button>
      <Button
        variant="ghost"
        size="sm"
        iconRight="forward"
        disabled={offset + SEARCH_PAGE_SIZE >= reachable}
        onClick={() => onChange(offset + SEARCH_PAGE_SIZE)}
      >
        {t('pager.next')}
      </Button>
    </nav>
  )
}
