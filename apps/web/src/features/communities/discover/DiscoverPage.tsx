import {
  Button,
  EmptyState,
  Icon,
  type IconName,
  Input,
  joinClassNames,
  SectionTitle,
  Segmented,
  Skeleton,
  Topbar,
} from '@kelva/ui'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { Link, Navigate, useNavigate, useParams, useSearchParams } from 'react-router'
import { useLoadMoreSentinel } from '../../../core/communities'
import {
  type DiscoveryCommunity,
  type DiscoveryHome,
  useDiscoveryHome,
  useDiscoverySearch,
} from '../../../core/discovery'
import { CATEGORY_ICONS, type CommunityCategory, isCommunityCategory } from '../../../core/domain/tables'
import { StatusPageLink } from '../../../core/errorPages'
import { formatCompactNumber } from '../../../core/format'
import { useI18nNamespace, useLanguage } from '../../../core/i18n'
import type { LocaleCode } from '../../../core/records'
import { CommunityGrid, CommunityGridSkeleton } from './CommunityGrid'
import './discover.css'

const SEARCH_DELAY_MS = 300
const SEARCH_LENGTH = 100
const LANGUAGES = ['all', 'tr', 'en'] as const

/** The directory of public communities. Its address holds the search, so that it can be shared and returned to. */
export function DiscoverPage() {
  const { category } = useParams()
  if (category !== undefined && !isCommunityCategory(category)) return <Navigate to="/discover" replace />
  return <Directory category={category ?? null} />
}

function Directory({ category }: { category: CommunityCategory | null }) {
  const { t } = useI18nNamespace('discover')
  const [params, setParams] = useSearchParams()
  const home = useDiscoveryHome()
  const q = params.get('q')?.trim() ?? ''
  const lang = LANGUAGES.find((language) => language !== 'all' && language === params.get('lang')) ?? 'all'

  const categoryName = category && t(`categories.${category}`)
  const title = categoryName ?? t('title')
  const lead = categoryName ? t('categoryLead', { name: categoryName }) : null

  /** Replaces the address. Empty values leave it. */
  function setParam(name: 'q' | 'lang', value: string) {
    const next = new URLSearchParams(params)
    if (value) next.set(name, value)
    else next.delete(name)
    setParams(next, { replace: true })
  }

  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={title}>
      <Topbar
        icon={category ? CATEGORY_ICONS[category] : 'discover'}
        title={title}
        description={lead ?? t('lead')}
        actions={false}
      />
      <div className="discover-scroll">
        <div className="discover-body">
          <header className="discover-hero">
            <h2 className="qv-t-h1">{categoryName ?? t('heroTitle')}</h2>
            <p className="qv-c-2">{lead ?? t('heroBody')}</p>
          </header>
          <div className="discover-tools">
            <SearchField
              q={q}
              label={categoryName ? t('searchIn', { name: categoryName }) : t('search')}
              onSearch={(text) => setParam('q', text)}
            />
            <Segmented
              label={t('language')}
              value={lang}
              options={LANGUAGES.map((value) => ({
                value,
                label: value === 'all' ? t('langAll') : t(`common:language.${value}`),
              }))}
              onValueChange={(value) => setParam('lang', value === 'all' ? '' : value)}
            />
          </div>
          <CategoryLinks chosen={category} home={home.data} query={params.toString()} />
          {q || category || lang !== 'all' ? (
            <Results q={q} category={category} lang={lang === 'all' ? null : lang} label={title} />
          ) : (
            <HomeSections home={home} />
          )}
        </div>
      </div>
    </main>
  )
}

/** Searches once the person pauses. What they type stays as they typed it. */
function SearchField({ q, label, onSearch }: { q: string; label: string; onSearch: (text: string) => void }) {
  const [text, setText] = useState(q)
  // The address follows a little later; only what somebody else put there may replace the text.
  const ownQuery = useRef(q)
  useEffect(() => {
    if (q === ownQuery.current) return
    ownQuery.current = q
    setText(q)
  }, [q])

  // Another category or language may be chosen while the timer runs: it has to write the address of that time.
  const latestSearch = useRef(onSearch)
  useEffect(() => {
    latestSearch.current = onSearch
  })
  const wanted = text.trim()
  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of the text, blanks too, starts the wait anew.
  useEffect(() => {
    if (wanted === q) return
    const timer = setTimeout(() => {
      ownQuery.current = wanted
      latestSearch.current(wanted)
    }, SEARCH_DELAY_MS)
    return () => clearTimeout(timer)
  }, [text, wanted, q])

  return (
    <Input
      type="search"
      icon="search"
      fieldClassName="discover-search"
      aria-label={label}
      placeholder={label}
      maxLength={SEARCH_LENGTH}
      value={text}
      onChange={(event) => setText(event.target.value)}
    />
  )
}

interface CategoryLinksProps {
  chosen: CommunityCategory | null
  home: DiscoveryHome | undefined
  /** The rest of the search, which a change of category keeps. */
  query: string
}

function CategoryLinks({ chosen, home, query }: CategoryLinksProps) {
  const { t } = useI18nNamespace('discover')
  const search = query && `?${query}`
  const link = (id: CommunityCategory | null, icon: IconName, content: ReactNode) => (
    <Link
      key={id}
      to={`/discover${id ? `/${id}` : ''}${search}`}
      className={joinClassNames('discover-cat', id === chosen && 'is-on')}
      aria-current={id === chosen ? 'page' : undefined}
    >
      <Icon name={icon} size={16} />
      {content}
    </Link>
  )
  return (
    <nav className="discover-cats" aria-label={t('categoriesLabel')}>
      {link(null, 'discover', t('all'))}
      {home
        ? home.categories.map(({ id, count = 0 }) =>
            link(
              id,
              CATEGORY_ICONS[id] ?? CATEGORY_ICONS.other,
              <>
                {t(`categories.${id}`)}
                <span className="discover-cat-count" role="img" aria-label={t('categoryCount', { count })}>
                  {count}
                </span>
              </>,
            ),
          )
        : Array.from({ length: 8 }, (_, index) => <Skeleton key={index} w={96} h={32} r={16} />)}
    </nav>
  )
}

interface ResultsProps {
  q: string
  category: CommunityCategory | null
  lang: LocaleCode | null
  label: string
}

function Results({ q, category, lang, label }: ResultsProps) {
  const { t } = useI18nNamespace('discover')
  const language = useLanguage()
  const navigate = useNavigate()
  const search = useDiscoverySearch(q, category ?? '', lang ?? '')
  const pages = search.data?.pages
  const list = pages?.flatMap((page) => page.communities) ?? []
  const total = pages?.[0]?.total ?? 0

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
            {search.hasNextPage && <MorePages search={search} />}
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

function MorePages({ search }: { search: ReturnType<typeof useDiscoverySearch> }) {
  const { t } = useI18nNamespace('discover')
  const { isFetchingNextPage, isFetchNextPageError } = search
  const loadMore = () => void search.fetchNextPage()
  // After a failure only the button goes on: the end of the list is still in view.
  const sentinel = useLoadMoreSentinel(!isFetchingNextPage && !isFetchNextPageError, loadMore)
  return (
    <div ref={sentinel} className="discover-more">
      {isFetchingNextPage ? (
        <CommunityGridSkeleton count={3} />
      ) : (
        <Button variant="secondary" onClick={loadMore}>
          {t('more')}
        </Button>
      )}
    </div>
  )
}

function HomeSections({ home }: { home: ReturnType<typeof useDiscoveryHome> }) {
  const { t } = useI18nNamespace('discover')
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
