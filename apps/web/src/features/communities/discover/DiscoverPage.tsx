import { CATEGORY_ICONS, type CommunityCategory, isCommunityCategory } from '@kelva/contract/tables'
import { Icon, type IconName, Input, joinClassNames, Segmented, Skeleton, Topbar } from '@kelva/ui'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { Link, Navigate, useParams, useSearchParams } from 'react-router'
import { useDiscoveryHome } from '../../../core/communities/discovery'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { NotificationBell } from '../../../shell/NotificationBell'
import { HomeSections, Results } from './DiscoverResults'
import './discover.css'

const SEARCH_DELAY_MS = 300
const SEARCH_LENGTH = 100
const LANGUAGES = ['all', 'tr', 'en'] as const

/** The directory of public communities. Its address contains the search, so that it can be shared and returned to. */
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

  /** Replaces the address. Empty values are removed from it. */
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
        actions={<NotificationBell />}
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
          <CategoryLinks chosen={category} home={home} query={params.toString()} />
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

/** Searches after a pause in typing. The typed text stays as it is. */
function SearchField({ q, label, onSearch }: { q: string; label: string; onSearch: (text: string) => void }) {
  const [text, setText] = useState(q)
  // The address follows a little later, so only a change from elsewhere replaces the text.
  const ownQuery = useRef(q)
  useEffect(() => {
    if (q === ownQuery.current) return
    ownQuery.current = q
    setText(q)
  }, [q])

  // If the category or language changes during the wait, the search must write the newest address.
  const latestSearch = useRef(onSearch)
  useEffect(() => {
    latestSearch.current = onSearch
  })
  const wanted = text.trim()
  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of the text, blanks too, restarts the wait.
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
  home: ReturnType<typeof useDiscoveryHome>
  /** The search text, which stays when the category changes. */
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
      {home.isPending
        ? Array.from({ length: 8 }, (_, index) => <Skeleton key={index} w={96} h={32} r={16} />)
        : home.data?.categories.map(({ id, count = 0 }) =>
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
          )}
    </nav>
  )
}
