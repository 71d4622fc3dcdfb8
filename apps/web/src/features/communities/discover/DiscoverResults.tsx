/*
 * Renders the lists of the discover page together with their loading, empty and failure states.
 * Results runs its own paged search from the filters it is given, while HomeSections draws from a
 * query its caller already holds. Both show the failure notice just when there is no data at all,
 * so a failed refresh leaves loaded communities on screen. The retry button in that notice
 * refetches whichever query failed.
 */
import type { DiscoveryCommunity } from '@kelva/contract/discovery'
import type { LocaleCode } from '@kelva/contract/records'
import type { CommunityCategory } from '@kelva/contract/tables'
import { Button, EmptyState, SectionTitle } from '@kelva/ui'
import { useNavigate } from 'react-router'
import { type useDiscoveryHome, useDiscoverySearch } from '../../../core/communities/discovery'
import { StatusPageLink } from '../../../core/routes/errorPages'
import { formatCompactNumber } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { CommunityGrid, CommunityGridSkeleton } from './CommunityGrid'

interface ResultsProps {
  q: string
  category: CommunityCategory | null
  lang: LocaleCode | null
  label: string
}

export function Results({ q, category, lang, label }: ResultsProps) {
  const { t } = useI18nNamespace('discover')
  const language = useLanguage()
  const navigate = useNavigate()
  // A null filter is passed on as an empty string, so null and '' lead to the same search.
  const search = useDiscoverySearch(q, category ?? '', lang ?? '')
  const pages = search.data?.pages
  const list = pages?.flatMap((page) => page.communities) ?? []
  // The total comes from the first page, so loading more pages lengthens the list without changing
  // the count in the heading.
  const total = pages?.[0]?.total ?? 0

  // A search text wins over a category for the title: q 'chess' with a category set still gives
  // results.for.
  return (
    <section className="discover-section">
      <SectionTitle
        title={q ? t('results.for', { q }) : category ? t(`categories.${category}`) : t('results.title')}
        sub={pages && t('results.count', { count: total, formatted: formatCompactNumber(total, language) })}
      />
      {search.isPending && <CommunityGridSkeleton />}
      {search.isError && !pages && <LoadFailure onRetry={() => void search.refetch()} />}
      {pages &&
        (list.length > 0 ? (
          <>
            <CommunityGrid list={list} label={label} />
            <LoadMore query={search} label={t('more')} placeholder={<CommunityGridSkeleton count={3} />} />
          </>
        ) : (
          <EmptyState
            kind="no-search-results"
            description={t('results.empty')}
            action={
              <Button variant="secondary" onClick={() => navigate('/discover')}>
                {t('results.clear')}
              </Button>
            }
          />
        ))}
    </section>
  )
}

export function HomeSections({ home }: { home: ReturnType<typeof useDiscoveryHome> }) {
  const { t } = useI18nNamespace('discover')
  // The id doubles as a text key: 'trending' reads 'trending' for the title and 'trendingSub' for
  // the line below it. An undefined list draws neither the grid nor the empty text, which is kept
  // for a list that arrived without entries.
  const section = (
    id: 'featured' | 'trending',
    list: readonly DiscoveryCommunity[] | undefined,
    placeholders: number,
  ) => (
    <section className="discover-section">
      <SectionTitle title={t(id)} sub={t(`${id}Sub`)} />
      {home.isPending && <CommunityGridSkeleton count={placeholders} />}
      {list &&
        (list.length > 0 ? <CommunityGrid list={list} label={t(id)} /> : <p className="qv-c-3">{t('nothing')}</p>)}
    </section>
  )
  if (home.isError && !home.data) return <LoadFailure onRetry={() => void home.refetch()} />
  return (
    <>
      {section('featured', home.data?.featured, 3)}
      {section('trending', home.data?.trending, 6)}
    </>
  )
}

function LoadFailure({ onRetry }: { onRetry: () => void }) {
  const { t } = useI18nNamespace('discover')
  return (
    <EmptyState
      kind="server-error"
      action={
        <>
          <Button variant="secondary" icon="refresh" onClick={onRetry}>
            {t('retry')}
          </Button>
          <StatusPageLink />
        </>
      }
    />
  )
}
